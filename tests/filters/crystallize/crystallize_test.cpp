#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

TEST(Crystallize, KeepsItsPromisesToTheHost)
{
    CheckFilter("Crystallize", {{"ClSz", 7}, {"FlRs", 5}});
}

TEST(Crystallize, PaintsCellsAroundRandomPoints)
{
    // The first numbers of seed 1 give points in the columns 1 and 6 of the first cell. Those of the second
    // cell lie in the last column.
    Document document(MakeColumnRamp(10, 1));
    ASSERT_TRUE(Filter("Crystallize").Run(document, {.script = {{"ClSz", 10}, {"FlRs", 1}}}).Succeeded());
    const std::vector<uint8_t> expected = {2, 2, 2, 2, 12, 12, 12, 12, 18, 18};
    EXPECT_EQ(document.picture.samples, expected);
}

TEST(Crystallize, LeavesWhatIsNotSelected)
{
    const Picture source = MakePicture(80, 80, 3);
    Document document(source);
    document.selection = Picture(80, 80, 1);
    std::fill_n(document.selection.samples.begin(), 80 * 40, 255);
    ASSERT_TRUE(Filter("Crystallize").Run(document, {.script = {{"ClSz", 20}}}).Succeeded());
    const size_t half = source.samples.size() / 2;
    EXPECT_NE(memcmp(document.picture.samples.data(), source.samples.data(), half), 0);
    EXPECT_EQ(memcmp(document.picture.samples.data() + half, source.samples.data() + half, half), 0);
}

TEST(Crystallize, ScriptsArePinnedAndRecordedWithTheSeed)
{
    const struct {
        Script script;
        Script recorded;
    } cases[] = {
        {{{"ClSz", 2}, {"FlRs", 7}}, {{"ClSz", 3}, {"FlRs", 7}}},
        {{{"ClSz", 5000}, {"FlRs", -7}}, {{"ClSz", 300}, {"FlRs", -7}}},
        {{{"FlRs", 1}}, {{"ClSz", 10}, {"FlRs", 1}}},
    };
    for (const auto& c : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("Crystallize").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
    }
}

TEST(Crystallize, NeedsAHostThatAdvances)
{
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome outcome =
        Filter("Crystallize").Run(document, {.changeFilterRecord = [](FilterRecord& record) {
                                      record.advanceState = nullptr;
                                  }});
    EXPECT_EQ(outcome.result, kHostLacksCapability);
    EXPECT_TRUE(outcome.IsClean());
}
