#include "filters/common/cell_points.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

using namespace Project;

namespace {

constexpr uint8_t kCanvas = 200;

CellPoints MakeCells(int32_t width, int32_t height, int32_t cellSize)
{
    CellPoints cells;
    EXPECT_EQ(SetUpCellPoints(cells, width, height, cellSize, 1, 8), kNoError);
    cells.colours[cells.Count()] = static_cast<char>(kCanvas);
    return cells;
}

std::vector<uint8_t> Paint(const CellPoints& cells, int32_t reach, const Rect32& rect)
{
    const int32_t width = rect.right - rect.left;
    std::vector<uint8_t> pixels(width * (rect.bottom - rect.top));
    PaintCellPoints(cells, rect, reach, {reinterpret_cast<char*>(pixels.data()), width, 1});
    return pixels;
}

// Pixel by pixel, point by point.
class PlainPainter {
public:
    PlainPainter(const CellPoints& cells, int32_t reach)
        : m_cells(cells)
        , m_reach(reach)
    {
    }

    uint8_t Paint(int32_t row, int32_t column)
    {
        for (int32_t i = 0; i < 3; ++i)
            m_nearest[i] = {m_reach, m_cells.Count()};
        const int32_t cellRow = row / m_cells.cellSize;
        const int32_t cellColumn = column / m_cells.cellSize;
        for (int32_t r = cellRow - 1; r <= cellRow + 1; ++r) {
            for (int32_t c = cellColumn - 1; c <= cellColumn + 1; ++c) {
                if (r < 0 || c < 0 || r * m_cells.cellSize >= m_cells.height || c >= m_cells.Columns())
                    continue;
                const int64_t index = 2 * (int64_t{r} * m_cells.Columns() + c);
                Consider(index, row, column);
                Consider(index + 1, row, column);
            }
        }
        const int32_t second = m_nearest[1].distance - m_nearest[0].distance;
        const int32_t third = m_nearest[2].distance - m_nearest[0].distance;
        int32_t value = Colour(0);
        if (second < 16)
            value = (Colour(1) * (16 - second) + value * (16 + second) + 16) >> 5;
        if (third < 16)
            value = (Colour(2) * (16 - third) + value * (16 + third) + 16) >> 5;
        return static_cast<uint8_t>(value);
    }

private:
    struct Near {
        int32_t distance;
        int64_t index;
    };

    int32_t Colour(int32_t rank) const
    {
        return static_cast<uint8_t>(m_cells.colours[m_nearest[rank].index]);
    }

    void Consider(int64_t index, int32_t row, int32_t column)
    {
        const float down = static_cast<float>((m_cells.points[index].row - row) * 16) / 16384;
        const float across = static_cast<float>((m_cells.points[index].column - column) * 16) / 16384;
        const int32_t distance = static_cast<int32_t>(std::sqrt(across * across + down * down) * 16384);
        for (int32_t place = 0; place < 3; ++place) {
            if (distance < m_nearest[place].distance) {
                std::copy_backward(m_nearest + place, m_nearest + 2, m_nearest + 3);
                m_nearest[place] = {distance, index};
                return;
            }
        }
    }

    const CellPoints& m_cells;
    int32_t m_reach;
    Near m_nearest[3];
};

}  // namespace

TEST(CellPoints, APixelTakesTheNearestColourAndBlendsWithinAPixelOfTheBorder)
{
    CellPoints cells = MakeCells(9, 9, 10);
    cells.points[0] = {0, 0};
    cells.points[1] = {0, 3};
    cells.colours[1] = 100;
    const std::vector<uint8_t> pixels = Paint(cells, 80, {0, 0, 9, 9});
    const struct {
        int32_t row, column;
        uint8_t colour;
    } cases[] = {
        {0, 0, 0},       {0, 1, 0},  // 16 and 32 sixteenths away
        {1, 1, 9},                   // 22 and 35
        {1, 2, 91},                  // the same from the other side
        {0, 7, 100},                 // 64 away, and the reach begins a pixel farther
        {0, 8, kCanvas},             // out of reach
        {8, 0, kCanvas},
    };
    for (const auto& c : cases)
        EXPECT_EQ(pixels[c.row * 9 + c.column], c.colour) << c.row << ", " << c.column;
}

TEST(CellPoints, PointsAreDrawnColumnFirstAndTakeTheColourBeneath)
{
    // The sequence begins with 41, 18467, 6334, 26500, 19169, 15724, 11478, 29358.
    const struct {
        int32_t height;
        CellPoint points[4];
    } cases[] = {
        {10, {{7, 1}, {0, 4}, {4, 9}, {8, 9}}},  // the second cell lies beyond the last column
        {1, {{0, 1}, {0, 4}, {0, 9}, {0, 9}}},   // the last row takes points however close
    };
    std::vector<uint8_t> source(100);
    for (size_t i = 0; i < source.size(); ++i)
        source[i] = static_cast<uint8_t>(i);
    for (const auto& c : cases) {
        CellPoints cells = MakeCells(10, c.height, 10);
        SeededRandom random(1);
        DrawCellPoints(cells, 10, random);
        TakeCellColours(cells, {0, 0, 1, 2}, {reinterpret_cast<char*>(source.data()), 10, 1}, {});
        for (int32_t i = 0; i < 4; ++i) {
            EXPECT_EQ(cells.points[i].row, c.points[i].row) << i;
            EXPECT_EQ(cells.points[i].column, c.points[i].column) << i;
            EXPECT_EQ(cells.colours[i], c.points[i].row * 10 + c.points[i].column) << i;
        }
    }
}

TEST(CellPoints, PaintsTheSameAsPixelByPixel)
{
    std::vector<uint8_t> source(300 * 300);
    SeededRandom random(3);
    for (uint8_t& sample : source)
        sample = static_cast<uint8_t>(random.Next());
    const struct {
        int32_t width, height, cellSize;
        Rect32 rect;
    } cases[] = {
        {40, 30, 3, {0, 0, 30, 40}},         {61, 47, 7, {0, 0, 47, 61}}, {60, 40, 10, {13, 8, 27, 51}},
        {290, 300, 100, {90, 95, 300, 290}}, {5, 5, 300, {0, 0, 5, 5}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "cells of " << c.cellSize);
        CellPoints cells = MakeCells(c.width, c.height, c.cellSize);
        DrawCellPoints(cells, c.cellSize, random);
        TakeCellColours(cells, FindCellsAround(cells, c.rect),
                        {reinterpret_cast<char*>(source.data()), 300, 1}, {});
        for (const int32_t reach : {c.cellSize * 64, c.cellSize * 8}) {
            const std::vector<uint8_t> pixels = Paint(cells, reach, c.rect);
            PlainPainter plain(cells, reach);
            auto pixel = pixels.begin();
            for (int32_t row = c.rect.top; row < c.rect.bottom; ++row) {
                for (int32_t column = c.rect.left; column < c.rect.right; ++column, ++pixel)
                    ASSERT_EQ(*pixel, plain.Paint(row, column)) << row << ", " << column;
            }
        }
    }
}
