#include "filters/extrude/polygon.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

using namespace Project;

namespace {

// The columns 0 to 5 of a row.
std::vector<int32_t> Coverage(const ExtrudePolygon& polygon, int32_t row)
{
    uint8_t coverage[6];
    const PixelSpan columns = polygon.CoverRow(row, {0, 6}, coverage);
    std::vector<int32_t> pixels(6);
    std::copy(coverage + columns.first, coverage + columns.end, pixels.begin() + columns.first);
    return pixels;
}

}  // namespace

TEST(ExtrudePolygon, CoversPartsOfPixels)
{
    const struct {
        ExtrudePolygon polygon;
        int32_t row;
        std::vector<int32_t> pixels;
    } cases[] = {
        {{{1, 0}, {4, 0}, {4, 3}, {1, 3}}, 2, {0, 255, 255, 255, 0, 0}},
        {{{1, 0}, {4, 0}, {4, 3}, {1, 3}}, 3, {0, 0, 0, 0, 0, 0}},
        {{{1, 0}, {5, 0}, {1, 4}}, 1, {0, 255, 255, 127, 0, 0}},  // a half: 127.5
        {{{0, 0}, {4, 0}, {0, 1}}, 0, {224, 160, 96, 32, 0, 0}},  // 7, 5, 3 and 1 eighths
        {{{4, 0}, {4, 1}, {0, 1}}, 0, {32, 96, 160, 224, 0, 0}},
        {{{0, 0}, {1, 2}, {0, 2}}, 0, {64, 0, 0, 0, 0, 0}},  // a quarter
        {{{0, 0}, {1, 2}, {0, 2}}, 1, {192, 0, 0, 0, 0, 0}},
        {{{-3, 0}, {9, 0}, {9, 2}, {-3, 2}}, 1, {255, 255, 255, 255, 255, 255}},
    };
    for (const auto& c : cases) {
        const std::vector<int32_t> pixels = Coverage(c.polygon, c.row);
        for (size_t column = 0; column < pixels.size(); ++column)
            EXPECT_NEAR(pixels[column], c.pixels[column], 1) << &c - cases << ", column " << column;
    }
}

TEST(ExtrudePolygon, LongEdgesLeaveNoHoles)
{
    // The edge comes so close to whole columns that it counts as on them.
    const ExtrudePolygon polygon = {{0, 0}, {6, 0}, {6, 1801}, {3, 1801}};
    for (int32_t row = 0; row < 1801; ++row) {
        const std::vector<int32_t> pixels = Coverage(polygon, row);
        EXPECT_TRUE(std::ranges::is_sorted(pixels)) << row;
        EXPECT_EQ(pixels[5], 255) << row;
    }
}
