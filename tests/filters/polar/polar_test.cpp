#include "filters/polar/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Project;
using namespace StandIn;

namespace {

std::vector<MapPoint> RowFromRectangular(const AreaSize& size, int32_t row)
{
    return MapOfRow(size.width, row, {}, [&](const MapStrip& strip) { MapFromRectangular(size, strip); });
}

std::vector<MapPoint> RowToRectangular(const AreaSize& size, int32_t row)
{
    std::vector<PolarDirection> directions(size.width);
    ComputePolarDirections(size, 0, size.width, directions.data());
    return MapOfRow(size.width, row, {},
                    [&](const MapStrip& strip) { MapToRectangular(size, directions.data(), strip); });
}

}  // namespace

TEST(Polar, KeepsItsPromisesToTheHost)
{
    for (const char* conversion : {"RctP", "PlrR"}) {
        SCOPED_TRACE(conversion);
        CheckFilter("Polar", {{"Cnvr", Enumeration{conversion}}});
    }
}

TEST(Polar, BendsRowsIntoCircles)
{
    const struct {
        AreaSize size;
        int32_t row, column;
        double sourceRow, sourceColumn;
    } cases[] = {
        {{400, 400}, 200, 200, 0, 200},    // the centre shows the top row
        {{400, 400}, 300, 200, 200, 200},  // straight down: half way, the middle column
        {{400, 400}, 100, 200, 200, 400},  // straight up: both sides meet
        {{400, 400}, 200, 300, 200, 300},  // to the right
        {{400, 400}, 200, 100, 200, 100}, {{400, 200}, 150, 200, 100, 200},  // an ellipse
        {{400, 200}, 100, 300, 100, 300},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << c.size.width << " x " << c.size.height << ", " << c.row << ", " << c.column);
        ExpectPosition(RowFromRectangular(c.size, c.row)[c.column], c.sourceRow, c.sourceColumn, 0.001);
    }
}

TEST(Polar, UnrollsCirclesIntoRows)
{
    // The directions begin one column after straight up and go round to the left.
    const struct {
        AreaSize size;
        int32_t row, column;
        double sourceRow, sourceColumn;
    } cases[] = {
        {{400, 400}, 0, 77, 200, 200},    // the top row is the centre
        {{400, 400}, 200, 99, 200, 100},  // a quarter turn
        {{400, 400}, 200, 199, 300, 200}, {{400, 400}, 200, 299, 200, 300},
        {{400, 400}, 200, 399, 100, 200}, {{400, 200}, 100, 99, 100, 100},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << c.size.width << " x " << c.size.height << ", " << c.row << ", " << c.column);
        ExpectPosition(RowToRectangular(c.size, c.row)[c.column], c.sourceRow, c.sourceColumn, 0.01);
    }
}

TEST(Polar, TheQuickAnglesAreTheLibrarysOwn)
{
    constexpr AreaSize size = {1000, 700};
    constexpr float width = size.width;
    for (int32_t row = 0; row < size.height; row += 7) {
        const std::vector<MapPoint> map = RowFromRectangular(size, row);
        for (int32_t column = 0; column < size.width; ++column) {
            const float down = static_cast<float>(row - size.height / 2) * (width / size.height);
            const float angle = static_cast<float>(std::atan2(column - size.width / 2, double{down}));
            const float position = angle * (width * 65536 / 6.2831854820251465f) + size.width / 2 * 65536.0f;
            ASSERT_EQ(map[column].h, static_cast<Fixed>(position)) << row << " " << column;
        }
    }
}

TEST(Polar, CornersOfTheTallestImageShowItsLastRow)
{
    const std::vector<MapPoint> map = RowFromRectangular({30, 30'000}, 0);
    EXPECT_GE(map[0].v, 29'999 * kFixedOne);
}

TEST(Polar, TheHostAppliesTheSelection)
{
    Document document(MakeRowRamp(100, 100));
    document.selection = Picture(100, 100, 1);
    std::fill_n(document.selection.samples.begin(), 100 * 50, 255);
    document.area = Rect32{0, 0, 100, 100};
    ASSERT_TRUE(Filter("Polar").Run(document).Succeeded());
    EXPECT_NEAR(document.picture.Row(25)[50], 2 * 50, 2);
    EXPECT_EQ(document.picture.Row(75)[50], 2 * 75);  // bent, it would show row 50
}
