#include "filters/color_halftone/globals.h"
#include "filters/common/fixed_point.h"

#include <bit>
#include <cstdlib>
#include <utility>

namespace Project {

namespace {

// The dot's radius for each grey level, in 65536ths of the largest.
constexpr Fixed kDotRadii[kGreyLevels] = {
    65536, 62656, 61478, 60581, 59829, 59170, 58578, 58036, 57534, 57064, 56623, 56205, 55807, 55428, 55064,
    54715, 54379, 54055, 53742, 53439, 53145, 52860, 52583, 52313, 52051, 51796, 51547, 51304, 51066, 50835,
    50608, 50387, 50171, 49959, 49752, 49549, 49350, 49156, 48966, 48779, 48597, 48418, 48243, 48071, 47903,
    47739, 47578, 47421, 47268, 47118, 46971, 46829, 46691, 46557, 46429, 46308, 46193, 46076, 45960, 45843,
    45726, 45609, 45491, 45373, 45255, 45136, 45017, 44898, 44778, 44658, 44538, 44417, 44297, 44175, 44054,
    43932, 43810, 43687, 43564, 43441, 43318, 43194, 43069, 42945, 42820, 42694, 42568, 42442, 42316, 42189,
    42062, 41934, 41806, 41678, 41549, 41419, 41290, 41160, 41029, 40898, 40767, 40635, 40503, 40371, 40238,
    40104, 39970, 39836, 39701, 39566, 39430, 39294, 39157, 39020, 38882, 38744, 38606, 38467, 38327, 38187,
    38046, 37905, 37763, 37621, 37478, 37335, 37191, 37047, 36902, 36756, 36610, 36463, 36316, 36168, 36019,
    35870, 35720, 35570, 35419, 35267, 35115, 34962, 34808, 34654, 34499, 34343, 34187, 34029, 33872, 33713,
    33554, 33393, 33232, 33071, 32908, 32745, 32581, 32416, 32250, 32083, 31916, 31747, 31578, 31408, 31237,
    31064, 30891, 30717, 30542, 30366, 30189, 30011, 29832, 29652, 29470, 29288, 29104, 28919, 28733, 28546,
    28358, 28168, 27977, 27785, 27591, 27396, 27200, 27002, 26803, 26602, 26400, 26196, 25990, 25783, 25574,
    25364, 25152, 24938, 24722, 24504, 24284, 24062, 23838, 23613, 23384, 23154, 22921, 22686, 22449, 22208,
    21966, 21720, 21472, 21221, 20967, 20709, 20449, 20185, 19918, 19647, 19372, 19093, 18810, 18523, 18231,
    17935, 17633, 17327, 17014, 16696, 16372, 16041, 15704, 15358, 15005, 14644, 14273, 13892, 13501, 13098,
    12682, 12252, 11806, 11343, 10860, 10354, 9823,  9261,  8663,  8020,  7322,  6549,  5671,  4630,  3274,
    0,
};

// A circle around the origin, in 16.16 pixels.
class Circle {
public:
    explicit Circle(Fixed radius)
        : m_squaredRadius(FixMul(radius, radius))
    {
    }

    Fixed HeightAt(Fixed x) const { return FixedSquareRoot(m_squaredRadius - FixMul(x, x)); }
    Fixed AreaBelow(Fixed from, Fixed to) const;

private:
    Fixed m_squaredRadius;
};

// By trapezoids: every step halves their widths, until that hardly changes the sum.
Fixed Circle::AreaBelow(Fixed from, Fixed to) const
{
    constexpr int32_t kHalvings = 19;
    constexpr int64_t kCloseEnough = 131;
    const int64_t width = to - from;
    int64_t area = ((width * (HeightAt(from) + HeightAt(to)) + 0x8000) >> 16) / 2;
    for (int32_t halving = 0; halving < kHalvings; ++halving) {
        const int64_t newPoints = int64_t{1} << halving;
        const int64_t distance = (width + newPoints / 2) / newPoints;
        int64_t heights = 0;
        for (int64_t point = 0, x = from + distance / 2; point < newPoints; ++point, x += distance)
            heights += HeightAt(static_cast<Fixed>(x));
        const int64_t newArea = (((width * heights + 0x8000) >> 16) + newPoints / 2) / newPoints;
        const int64_t previous = std::exchange(area, (area + newArea) / 2);
        if (std::abs(area - previous) < kCloseEnough)
            return static_cast<Fixed>(area);
    }
    return 0;
}

constexpr uint8_t kUncovered = 255;

// A quarter of a dot. Its squares are the pixels: column b and row a reach from there to b + 1 and a + 1.
class QuarterDot {
public:
    QuarterDot(int32_t size, Fixed dotRadius)
        : m_size(size)
        , m_circle(dotRadius)
    {
        for (int32_t column = 0; column <= size; ++column)
            m_heights[column] = m_circle.HeightAt(column * kFixedOne);
    }

    // What the dot leaves of the row's pixels from the diagonal on, which is a mirror.
    template <typename Put>
    void FillRow(int32_t row, const Put& put) const
    {
        for (int32_t column = row; column < m_size; ++column)
            put(column, Uncovered(row, column));
    }

private:
    uint8_t Uncovered(int32_t row, int32_t column) const
    {
        if (m_heights[column + 1] >= (row + 1) * kFixedOne)
            return 0;
        if (m_heights[column] <= row * kFixedOne)
            return kUncovered;
        return PartlyUncovered(row, column);
    }

    // The circle is its own mirror, so it crosses a height where it has that height as a column.
    uint8_t PartlyUncovered(int32_t row, int32_t column) const
    {
        const Fixed left = column * kFixedOne;
        const Fixed bottom = row * kFixedOne;
        const Fixed from = m_heights[column] <= bottom + kFixedOne ? left : m_heights[row + 1];
        const Fixed to = m_heights[column + 1] >= bottom ? left + kFixedOne : m_heights[row];
        const Fixed area = from - left + m_circle.AreaBelow(from, to) - row * (to - from);
        return static_cast<uint8_t>(kUncovered - (FixMul(area, kUncovered * kFixedOne) >> 16));
    }

    int32_t m_size;
    Circle m_circle;
    Fixed m_heights[kLargestDotRadius + 1];
};

}  // namespace

// Newton's iteration, from half the number's bits.
Fixed FixedSquareRoot(Fixed value)
{
    if (value < 1)
        return 0;
    const int32_t leadingZeros = std::countl_zero(static_cast<uint32_t>(value));
    Fixed root = leadingZeros < 16 ? value >> (16 - leadingZeros) / 2 : value << (leadingZeros - 15) / 2;
    for (;;) {
        const Fixed previous = std::exchange(root, (root + FixDiv(value, root)) >> 1);
        if (std::abs(root - previous) <= 2)
            return root;
    }
}

void ColorHalftoneBuildDotTable(uint8_t* table, int32_t radius, Fixed dotRadius)
{
    const QuarterDot quarter(radius, dotRadius);
    const int32_t size = 2 * radius;
    const auto putMirrored = [&](int32_t row, int32_t column, uint8_t uncovered) {
        for (const int32_t tableRow : {radius + row, radius - 1 - row}) {
            table[tableRow * size + radius + column] = uncovered;
            table[tableRow * size + radius - 1 - column] = uncovered;
        }
    };
    for (int32_t row = 0; row < radius; ++row) {
        quarter.FillRow(row, [&](int32_t column, uint8_t uncovered) {
            putMirrored(row, column, uncovered);
            putMirrored(column, row, uncovered);
        });
    }
}

void ColorHalftoneBuildDotTables(uint8_t* tables, int32_t radius, int32_t firstLevel, int32_t endLevel)
{
    for (int32_t level = firstLevel; level < endLevel; ++level)
        ColorHalftoneBuildDotTable(tables + int64_t{level} * 4 * radius * radius, radius,
                                   FixMul(radius * kFixedOne, kDotRadii[level]));
}

}  // namespace Project
