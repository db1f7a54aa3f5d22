#include "filters/pinch/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace Project;
using namespace StandIn;

namespace {

using PinchedArea = RoundArea<PinchField, BuildPinchField, PinchWorker>;

}  // namespace

TEST(Pinch, KeepsItsPromisesToTheHost)
{
    CheckFilter("Pinch", {{"Amnt", 70}});
}

TEST(Pinch, MovesPixelsInPartsOfTheirDistance)
{
    // Half way to the edge the rest is 0.5: amount / 32 * 0.5^2 * 0.75^2 = amount * 0.00439453.
    const struct {
        int32_t width, height;
        int16_t amount;
        int32_t row, column;
        double sourceRow, sourceColumn;
    } cases[] = {
        {400, 400, 50, 200, 200, 200, 200},  // the centre stays
        {400, 400, 50, 200, 300, 200, 200 + 121.973},
        {400, 400, -100, 100, 200, 200 - 56.055, 200},
        {400, 400, 50, 200, 250, 200, 200 + 67.166},   // a rest of 0.75
        {400, 400, 100, 200, 201, 200, 200 + 1.7813},  // nearly the full 100 / 128
        {400, 400, 100, 0, 200, 0, 200},               // the edge stays
        {400, 200, 50, 150, 200, 100 + 60.986, 200},   // an ellipse
        {200, 400, 50, 200, 150, 200, 100 + 60.986},
        {400, 400, 0, 300, 250, 300, 250},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.width << " x " << c.height << ", " << c.row << ", " << c.column);
        ExpectPosition(PinchedArea(c.width, c.height, c.amount).At(c.row, c.column), c.sourceRow,
                       c.sourceColumn, 0.005);
    }
}

TEST(Pinch, TheSelectionWeightsTheDisplacement)
{
    PinchedArea area(400, 400, 50);
    std::vector<uint8_t> mask(400);
    ExpectPosition(area.At(200, 300, mask), 200, 300);
    mask[300] = 128;
    ExpectPosition(area.At(200, 300, mask), 200, 300 + 21.973 / 2, 0.005);
}

TEST(Pinch, TheLargestImageKeepsItsCorners)
{
    PinchedArea area(11'500, 11'500, 100);
    ExpectPosition(area.At(0, 0), 0, 0);
    ExpectPosition(area.At(11'499, 11'499), 11'499, 11'499);
}

TEST(Pinch, ScriptsArePinnedAndRecorded)
{
    const struct {
        Script script;
        int32_t recorded;
    } cases[] = {{{{"Amnt", -30}}, -30}, {{{"Amnt", 101}}, 100}, {{}, 50}};
    for (const auto& c : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("Pinch").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, (Script{{"Amnt", c.recorded}}));
    }
}

TEST(Pinch, RefusesTooLargeAnImage)
{
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome outcome = Filter("Pinch").Run(
        document, {.changeFilterRecord = [](FilterRecord& record) { record.filterRect.right = 11'501; }});
    EXPECT_EQ(outcome.result, kGeneralFailure);
}
