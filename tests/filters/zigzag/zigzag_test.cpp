#include "filters/zigzag/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Project;
using namespace StandIn;

namespace {

class RidgedArea {
public:
    RidgedArea(int32_t width, int32_t height, const ZigzagSettings& settings)
        : m_width(width)
    {
        LoadHypotTable(m_hypotTable);
        EXPECT_EQ(BuildZigzagField(m_field, m_hypotTable, width, height, settings), kNoError);
    }

    // Where the pixel's colour comes from.
    MapPoint At(int32_t row, int32_t column, const std::vector<uint8_t>& mask = {})
    {
        return MapOfRow(m_width, row, mask,
                        [&](const MapStrip& strip) { ZigzagWorker(m_field, m_hypotTable, strip); })[column];
    }

private:
    int32_t m_width;
    ZigzagField m_field;
    uint16_t m_hypotTable[kHypotEntries];
};

}  // namespace

TEST(ZigZag, KeepsItsPromisesToTheHost)
{
    for (const char* style : {"ArnC", "OtFr", "PndR"}) {
        SCOPED_TRACE(style);
        CheckFilter("ZigZag", {{"Amnt", -70}, {"NmbR", 7}, {"ZZTy", Enumeration{style}}});
    }
}

TEST(ZigZag, MovesPixelsByTheWavesStyle)
{
    // One ridge; half way to the edge the wave has its full height of 2, so half of twice the amount counts.
    const struct {
        int32_t width, height;
        ZigzagSettings settings;
        int32_t row, column;
        double sourceRow, sourceColumn;
    } cases[] = {
        {400, 400, {20, 1, kZigzag_PondRipples}, 200, 300, 220, 320},
        {400, 400, {20, 1, kZigzag_PondRipples}, 200, 0, 200, 0},
        {400, 200, {20, 1, kZigzag_PondRipples}, 100, 300, 110, 320},  // an ellipse
        {200, 400, {20, 1, kZigzag_PondRipples}, 200, 50, 220, 60},
        // 2 * 20 eighth pixels
        {400, 400, {20, 1, kZigzag_OutFromCentre}, 200, 300, 200, 295},
        {400, 400, {-20, 1, kZigzag_OutFromCentre}, 100, 200, 95, 200},
        // One radian backwards: sine 0.8415, cosine 0.5403.
        {400, 400, {57, 1, kZigzag_AroundCentre}, 200, 300, 200 - 84.147, 200 + 54.030},
        {400, 400, {0, 5, kZigzag_AroundCentre}, 120, 300, 120, 300},
        {400, 400, {100, 0, kZigzag_AroundCentre}, 120, 300, 120, 300},
        {400, 400, {100, 0, kZigzag_OutFromCentre}, 120, 300, 120, 300},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << c.width << " x " << c.height << ", " << c.row << ", " << c.column << ", amount "
                     << c.settings.amount << ", style " << c.settings.style);
        ExpectPosition(RidgedArea(c.width, c.height, c.settings).At(c.row, c.column), c.sourceRow,
                       c.sourceColumn, 0.05);
    }
}

TEST(ZigZag, TheHighestWavesDontTurnOver)
{
    // Here a wave is exactly 2 high, one more than a fraction can hold.
    uint16_t hypotTable[kHypotEntries];
    LoadHypotTable(hypotTable);
    ZigzagField field;
    ASSERT_EQ(BuildZigzagField(field, hypotTable, 808, 808, {100, 19, kZigzag_PondRipples}), kNoError);
    EXPECT_GE(*std::ranges::min_element(field.displacements), 0);
}

TEST(ZigZag, TheSelectionWeightsTheWaves)
{
    for (const ZigzagStyle style : {kZigzag_AroundCentre, kZigzag_OutFromCentre, kZigzag_PondRipples}) {
        RidgedArea area(400, 400, {20, 1, style});
        std::vector<uint8_t> mask(400);
        ExpectPosition(area.At(200, 300, mask), 200, 300);
    }
    RidgedArea area(400, 400, {20, 1, kZigzag_PondRipples});
    ExpectPosition(area.At(200, 300, std::vector<uint8_t>(400, 128)), 210, 310, 0.05);
}

TEST(ZigZag, ScriptsArePinnedAndRecorded)
{
    const struct {
        Script script;
        Script recorded;
    } cases[] = {
        {{}, {{"Amnt", 10}, {"NmbR", 5}, {"ZZTy", Enumeration{"PndR"}}}},
        {{{"Amnt", 150}, {"NmbR", 21}, {"ZZTy", Enumeration{"OtFr"}}},
         {{"Amnt", 100}, {"NmbR", 20}, {"ZZTy", Enumeration{"OtFr"}}}},
        {{{"ZZTy", Enumeration{"ArnC"}}}, {{"Amnt", 10}, {"NmbR", 5}, {"ZZTy", Enumeration{"ArnC"}}}},
    };
    for (const auto& c : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("ZigZag").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
    }
}
