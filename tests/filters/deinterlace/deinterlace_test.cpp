#include "filters/deinterlace/globals.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace StandIn;

namespace {

const Enumeration kOddLines = {"ElmO"};
const Enumeration kEvenLines = {"ElmE"};
const Enumeration kDuplication = {"CrtD"};
const Enumeration kInterpolation = {"CrtI"};

Picture Deinterlaced(const Picture& source, const Enumeration& eliminate, const Enumeration& create)
{
    Document document(source);
    const Script script = {{"IntE", eliminate}, {"IntC", create}};
    EXPECT_TRUE(Filter("Deinterlace").Run(document, {.script = script}).Succeeded());
    return document.picture;
}

template <typename Sample>
std::vector<Sample> DeinterlacedColumn(const std::vector<Sample>& column, const Enumeration& eliminate,
                                       const Enumeration& create)
{
    Picture picture(1, static_cast<int32_t>(column.size()), 1, 8 * sizeof(Sample));
    std::ranges::copy(column, picture.Row<Sample>(0));
    const Picture result = Deinterlaced(picture, eliminate, create);
    return {result.Row<Sample>(0), result.Row<Sample>(0) + column.size()};
}

}  // namespace

TEST(Deinterlace, KeepsItsPromisesToTheHost)
{
    CheckFilter("Deinterlace", {});
    CheckFilter("Deinterlace", {{"IntE", kEvenLines}, {"IntC", kDuplication}});
}

TEST(Deinterlace, MakesLinesFromThoseThatStay)
{
    // The curve through 10, 30, 90 and 100 is at ((30 + 90) * 6 - 10 - 100 + 5) / 10 = 61 in its middle.
    // Below the last kept line there is none, and that line has the curve's value.
    const struct {
        Enumeration eliminate, create;
        std::vector<uint8_t> lines, result;
    } cases[] = {
        {kOddLines, kDuplication, {1, 2, 3, 4, 5}, {2, 2, 4, 4, 5}},
        {kEvenLines, kDuplication, {1, 2, 3, 4, 5}, {1, 1, 3, 3, 5}},
        {kOddLines, kInterpolation, {0, 10, 0, 30, 0, 90, 0, 100}, {10, 10, 20, 30, 61, 90, 101, 101}},
        {kEvenLines, kInterpolation, {10, 0, 30, 0, 90, 0, 100, 0}, {10, 20, 30, 61, 90, 101, 100, 101}},
        {kEvenLines, kInterpolation, {255, 9, 0, 9, 0, 9, 255, 9}, {255, 128, 0, 0, 0, 128, 255, 255}},
        {kOddLines, kInterpolation, {7}, {7}},
        {kOddLines, kInterpolation, {7, 8}, {8, 8}},
        {kOddLines, kInterpolation, {7, 8, 11}, {8, 8, 10}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(DeinterlacedColumn(c.lines, c.eliminate, c.create), c.result) << &c - cases;
}

TEST(Deinterlace, KnowsDeepSamples)
{
    EXPECT_EQ(DeinterlacedColumn<uint16_t>({0, 9, 32768, 9, 32768, 9, 0, 9}, kEvenLines, kInterpolation),
              (std::vector<uint16_t>{0, 16384, 32768, 32768, 32768, 16384, 0, 0}));
    EXPECT_EQ(DeinterlacedColumn<float>({0, 9, 2, 9, 5, 9, 0, 9}, kEvenLines, kInterpolation),
              (std::vector<float>{0, 1, 2, 3.5f, 5, 2.5f, 0, 0}));
}

TEST(Deinterlace, BandsDoNotShow)
{
    Picture source = MakePicture(9, 700, 3);
    for (const int32_t eliminate : {Project::kEliminate_OddLines, Project::kEliminate_EvenLines}) {
        for (const int32_t create : {Project::kCreate_ByDuplication, Project::kCreate_ByInterpolation}) {
            Picture whole = source;
            const Project::DeinterlaceSteps steps = {{eliminate, create}, 700};
            Project::DeinterlaceProcess(
                steps, 0, steps.Count(),
                {0, 27, 8, {source.Row<char>(0), 27, 3}, {whole.Row<char>(0), 27, 3}});
            EXPECT_EQ(Deinterlaced(source, eliminate == Project::kEliminate_OddLines ? kOddLines : kEvenLines,
                                   create == Project::kCreate_ByDuplication ? kDuplication : kInterpolation),
                      whole);
        }
    }
}

TEST(Deinterlace, LeavesWhatIsNotSelected)
{
    const Picture source = MakePicture(20, 20, 3);
    Document document(source);
    document.area = Rect32{5, 0, 6, 20};
    ASSERT_TRUE(Filter("Deinterlace").Run(document).Succeeded());
    EXPECT_EQ(document.picture, source);  // a single line has nothing to be made from
    document.area = Rect32{5, 4, 9, 20};
    ASSERT_TRUE(Filter("Deinterlace").Run(document).Succeeded());
    for (int32_t row = 0; row < 20; ++row) {
        const int32_t kept = row >= 5 && row < 9 ? 4 * 3 : 20 * 3;
        EXPECT_TRUE(std::equal(source.Row(row), source.Row(row) + kept, document.picture.Row(row))) << row;
    }
}

TEST(Deinterlace, ScriptsAreRecorded)
{
    Document document(MakePicture(4, 4, 1));
    const FilterOutcome outcome =
        Filter("Deinterlace").Run(document, {.script = {{"IntE", Enumeration{"What"}}}});
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, (Script{{"IntE", kEvenLines}, {"IntC", kInterpolation}}));
}

TEST(Deinterlace, RefusesOtherDepths)
{
    Document document(MakePicture(4, 4, 1));
    const FilterOutcome outcome =
        Filter("Deinterlace").Run(document, {.changeFilterRecord = [](FilterRecord& record) {
                                      record.depth = 1;
                                  }});
    EXPECT_EQ(outcome.result, kFilterBadParameters);
    EXPECT_TRUE(outcome.IsClean());
}
