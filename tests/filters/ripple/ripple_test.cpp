#include "filters/ripple/globals.h"
#include "foundation/base/platform.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

using namespace Project;
using namespace StandIn;

namespace {

class RippledArea {
public:
    explicit RippledArea(const RippleParameters& parameters) { ScaleRippleTable(parameters, 1, m_table); }

    MapPoint At(int32_t row, int32_t column, const std::vector<uint8_t>& mask = {}) const
    {
        return MapOfRow(400, row, mask,
                        [&](const MapStrip& strip) { RippleWorker(m_table, 1, strip); })[column];
    }

private:
    RippleTable m_table;
};

}  // namespace

TEST(Ripple, KeepsItsPromisesToTheHost)
{
    CheckFilter("Ripple", {{"Amnt", 300}, {"RplS", Enumeration{"Lrg "}}});
}

TEST(RippleTables, AreSmoothFieldsThatWrapAround)
{
    constexpr int32_t steepest = 120'000;  // from one entry to the next
    const struct {
        int32_t first[6];
        int32_t smallest, largest;
    } expected[] = {
        {{112657, 135722, 52363, 25553, 81514, 97743}, -128203, 146144},
        {{191029, 227191, 245101, 244011, 225913, 195135}, -209087, 262217},
        {{490505, 503883, 506529, 498699, 480978, 454236}, -517701, 518040},
    };
    for (int32_t size = 0; size < 3; ++size) {
        SCOPED_TRACE(size);
        const int32_t* table = rippleSizeTables[size];
        EXPECT_TRUE(std::ranges::equal(expected[size].first, std::span(table, 6)));
        const auto [smallest, largest] = std::minmax_element(table, table + kRippleTableEntries);
        EXPECT_EQ(*smallest, expected[size].smallest);
        EXPECT_EQ(*largest, expected[size].largest);
        EXPECT_EQ(table[kRippleTableEntries - 1], 0);
        for (int32_t row = 0; row < kRipplePeriod; ++row) {
            EXPECT_EQ(table[kRippleRow * row + kRipplePeriod], table[kRippleRow * row]);
            for (int32_t column = 0; column < kRipplePeriod; ++column) {
                const int32_t* entry = table + kRippleRow * row + column;
                EXPECT_LT(std::abs(entry[0] - entry[1]), steepest);
                EXPECT_LT(std::abs(entry[0] - entry[kRippleRow]), steepest);
            }
        }
    }
}

TEST(RippleTables, AreResourcesOfTheModule)
{
    const HMODULE module = GetModuleHandleW(nullptr);
    for (int32_t size = 0; size < 3; ++size) {
        const HRSRC resource = FindResourceW(module, MAKEINTRESOURCEW(kRipple_Small + size), L"DSMP");
        ASSERT_TRUE(resource);
        ASSERT_EQ(SizeofResource(module, resource), sizeof(rippleSizeTables[size]));
        EXPECT_EQ(std::memcmp(LockResource(LoadResource(module, resource)), rippleSizeTables[size],
                              sizeof(rippleSizeTables[size])),
                  0);
    }
}

TEST(Ripple, MovesPixelsByTheTable)
{
    // At an amount of 128 the table's values count as they are. Column 62 reads entry 62 + 37 = 0.
    const RippledArea area({128, kRipple_Large});
    ExpectPosition(area.At(0, 62), 490505 / 65536.0, 62 + 490505 / 65536.0);
    ExpectPosition(area.At(2, 62), 2 + 506529 / 65536.0, 62 + rippleSizeTables[2][2 * kRippleRow] / 65536.0);
    ExpectPosition(area.At(0, 64), rippleSizeTables[2][2 * kRippleRow] / 65536.0, 64 + 506529 / 65536.0);
    ExpectPosition(area.At(99, 62 + 99), 99 + 490505 / 65536.0, 161 + 490505 / 65536.0);

    ExpectPosition(RippledArea({0, kRipple_Small}).At(5, 7), 5, 7);
    ExpectPosition(RippledArea({-64, kRipple_Medium}).At(0, 62), -191029 / 131072.0, 62 - 191029 / 131072.0);
}

TEST(Ripple, TheSelectionWeightsAndExchangesTheDirections)
{
    const RippledArea area({128, kRipple_Large});
    const std::vector<uint8_t> half(400, 128);
    ExpectPosition(area.At(5, 9, std::vector<uint8_t>(400)), 5, 9);
    ExpectPosition(area.At(0, 64, half), 506529 / 131072.0,
                   64 + rippleSizeTables[2][2 * kRippleRow] / 131072.0);
}

TEST(Ripple, AReducedPreviewKeepsInStep)
{
    RippleTable table;
    ScaleRippleTable({128, kRipple_Large}, 2, table);
    const MapPoint point =
        MapOfRow(200, 1, {}, [&](const MapStrip& strip) { RippleWorker(table, 2, strip); })[32];
    const MapPoint whole = RippledArea({128, kRipple_Large}).At(2, 64);
    ExpectPosition(point, whole.v / 131072.0, whole.h / 131072.0);
}

TEST(Ripple, ScriptsArePinnedAndRecorded)
{
    const struct {
        Script script;
        Script recorded;
    } cases[] = {
        {{}, {{"Amnt", 100}, {"RplS", Enumeration{"Mdm "}}}},
        {{{"Amnt", -2000}, {"RplS", Enumeration{"Sml "}}}, {{"Amnt", -999}, {"RplS", Enumeration{"Sml "}}}},
        {{{"RplS", Enumeration{"Huge"}}}, {{"Amnt", 100}, {"RplS", Enumeration{"Sml "}}}},
    };
    for (const auto& c : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("Ripple").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
    }
}
