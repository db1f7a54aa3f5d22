#include "filters/color_halftone/globals.h"

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

using namespace Project;

TEST(ColorHalftoneAlgorithm, TakesSquareRoots)
{
    const struct {
        double value;
        double root;
    } cases[] = {{-4, 0}, {0, 0}, {1.0 / 65536, 1.0 / 256}, {0.25, 0.5}, {2, 1.41421}, {16129, 127}};
    for (const auto& [value, root] : cases)
        EXPECT_NEAR(FixedSquareRoot(static_cast<Fixed>(value * kFixedOne)), root * kFixedOne, 2) << value;
}

TEST(ColorHalftoneAlgorithm, ADotLeavesThePartOfAPixelBeyondItsCircle)
{
    // A circle of 2 pixels in a square of 8: a quarter covers one pixel, 0.9132 of its neighbours and 0.3151
    // of the one between them.
    std::vector<uint8_t> table(64);
    ColorHalftoneBuildDotTable(table.data(), 4, 2 * kFixedOne);
    const int32_t quarter[4][4] = {
        {0, 23, 255, 255}, {23, 175, 255, 255}, {255, 255, 255, 255}, {255, 255, 255, 255}};
    for (int32_t row = 0; row < 4; ++row) {
        for (int32_t column = 0; column < 4; ++column) {
            for (const int32_t tableRow : {4 + row, 3 - row}) {
                EXPECT_NEAR(table[tableRow * 8 + 4 + column], quarter[row][column], 1);
                EXPECT_NEAR(table[tableRow * 8 + 3 - column], quarter[row][column], 1);
            }
        }
    }
}

TEST(ColorHalftoneAlgorithm, ADotIsAsLargeAsItsLevelIsDark)
{
    for (const int32_t radius : {4, 8, 127}) {
        const int32_t pixels = 4 * radius * radius;
        std::vector<uint8_t> tables(kGreyLevels * pixels);
        ColorHalftoneBuildDotTables(tables.data(), radius, 0, kGreyLevels);
        // Dots stand so close that each has half of its square for itself. Darker ones overlap.
        for (const int32_t level : {80, 128, 200, 240, 255}) {
            const uint8_t* table = tables.data() + level * pixels;
            const double covered = 1 - std::accumulate(table, table + pixels, 0) / 255.0 / pixels;
            EXPECT_NEAR(covered * 2, 1 - level / 255.0, 0.006) << radius << ", " << level;
        }
    }
}
