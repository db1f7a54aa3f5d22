#include "filters/color_halftone/globals.h"
#include "filters/common/fixed_point.h"
#include "filters/common/samples.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Project {

namespace {

constexpr Fixed kSquareRootOfTwo = 92682;
constexpr Fixed kRadiansPerDegree = 1144;

// Visits the places of a plane's dots, which form squares around the area's centre. Those count whose dots
// may reach into the area.
template <typename Visit>
void VisitCells(const HalftoneScreen& screen, int16_t angle, const Visit& visit)
{
    const Fixed radians = FixMul(angle * kFixedOne, kRadiansPerDegree);
    const Fixed sine = Frac2Fix(FracSin(radians));
    const Fixed cosine = Frac2Fix(FracCos(radians));
    const int64_t squares =
        int64_t{screen.width} * screen.width / 4 + int64_t{screen.height} * screen.height / 4;
    // A single pixel has a dot, too.
    const int64_t reach = std::max<int64_t>(X2Fix(std::sqrt(static_cast<double>(squares))), 1);
    const int64_t distance = FixMul(screen.radius * kFixedOne, kSquareRootOfTwo);
    const auto isNear = [&](int64_t position, int32_t length) {
        return position > -screen.radius && position < length + screen.radius;
    };
    for (int64_t v = -reach; v < reach; v += distance) {
        const Fixed down = static_cast<Fixed>(v);
        const int64_t middleColumn = int64_t{screen.width} * kFixedOne / 2 + FixMulInRange(down, cosine);
        const int64_t middleRow = int64_t{screen.height} * kFixedOne / 2 + FixMulInRange(down, sine);
        for (int64_t u = -reach; u < reach; u += distance) {
            const Fixed along = static_cast<Fixed>(u);
            const int64_t column = (middleColumn - FixMulInRange(along, sine) + 0x8000) >> 16;
            const int64_t row = (middleRow + FixMulInRange(along, cosine) + 0x8000) >> 16;
            if (isNear(column, screen.width) && isNear(row, screen.height))
                visit(static_cast<int32_t>(row), static_cast<int32_t>(column));
        }
    }
}

// A cell's square as far as it lies in the band, in rows and columns of the band.
struct CellSquare {
    CellSquare(const HalftoneScreen& screen, const HalftoneBand& band, const ScreenCell& cell,
               int32_t firstColumn, int32_t endColumn)
        : top(cell.row - screen.radius - band.top)
        , left(cell.column - screen.radius)
        , firstRow(std::max(top, 0))
        , endRow(std::min(top + screen.DotSize(), band.rows))
        , firstColumn(std::max(left, firstColumn))
        , endColumn(std::min(left + screen.DotSize(), endColumn))
    {
    }

    int32_t Rows() const { return std::max(endRow - firstRow, 0); }
    int32_t Columns() const { return std::max(endColumn - firstColumn, 0); }

    int32_t top;
    int32_t left;
    int32_t firstRow;
    int32_t endRow;
    int32_t firstColumn;
    int32_t endColumn;
};

template <typename Sample>
uint8_t LevelOf(std::conditional_t<std::is_floating_point_v<Sample>, float, uint32_t> sum, int32_t count)
{
    if constexpr (std::is_floating_point_v<Sample>) {
        const float level = sum * 255 / static_cast<float>(count);
        return level > 0 ? static_cast<uint8_t>(std::min(level, 255.0f)) : 0;
    } else {
        const uint32_t average = sum / count;
        return static_cast<uint8_t>(
            sizeof(Sample) == 1 ? average : std::min<uint32_t>((average * 255 + 16384) >> 15, 255));
    }
}

template <typename Sample>
uint8_t CellAverage(const HalftoneBand& band, const CellSquare& square, int32_t plane)
{
    const int32_t count = square.Rows() * square.Columns();
    if (count == 0)
        return 0;
    const int32_t step = band.source.columnBytes / sizeof(Sample);
    std::conditional_t<std::is_floating_point_v<Sample>, float, uint32_t> sum = 0;
    for (int32_t row = square.firstRow; row < square.endRow; ++row) {
        const Sample* samples = band.source.Row<Sample>(row) + plane;
        for (int32_t column = square.firstColumn; column < square.endColumn; ++column)
            sum += samples[column * step];
    }
    return LevelOf<Sample>(sum, count);
}

template <typename Sample>
Sample Darken(Sample sample, uint8_t uncovered)
{
    if constexpr (std::is_floating_point_v<Sample>)
        return static_cast<Sample>(uncovered * static_cast<double>(sample) / 255);
    else
        return static_cast<Sample>((uncovered + (uncovered == 255)) * sample >> 8);
}

template <typename Sample>
void WriteDot(const HalftoneScreen& screen, const HalftoneBand& band, const CellSquare& square,
              const ScreenCell& cell, const uint8_t* dot)
{
    const int32_t step = band.planes;
    const int32_t columns = square.Columns();
    dot += square.firstColumn - square.left;
    for (int32_t row = square.firstRow; row < square.endRow; ++row) {
        Sample* samples = band.destination.Row<Sample>(row) + square.firstColumn * step + cell.plane;
        const uint8_t* uncovered = dot + (row - square.top) * screen.DotSize();
        for (int32_t column = 0; column < columns; ++column)
            samples[column * step] = Darken(samples[column * step], uncovered[column]);
    }
}

}  // namespace

ResultCode ColorHalftoneStartScreen(HalftoneScreen& screen, int32_t width, int32_t height, int32_t radius)
{
    screen.width = width;
    screen.height = height;
    screen.radius = radius;
    return screen.rowStarts.Allocate(height + 2 * radius + 1);
}

void ColorHalftoneCountCells(HalftoneScreen& screen, int16_t angle)
{
    VisitCells(screen, angle, [&](int32_t row, int32_t) { ++screen.rowStarts[row + screen.radius + 1]; });
}

ResultCode ColorHalftonePlaceCells(HalftoneScreen& screen, const int16_t* angles, int32_t planes)
{
    std::partial_sum(screen.rowStarts.begin(), screen.rowStarts.end(), screen.rowStarts.begin());
    const int32_t count = *(screen.rowStarts.end() - 1);
    if (const ResultCode error = screen.cells.Allocate(count))
        return error;
    for (int32_t plane = 0; plane < planes; ++plane) {
        VisitCells(screen, angles[plane], [&](int32_t row, int32_t column) {
            screen.cells[screen.rowStarts[row + screen.radius]++] = {
                static_cast<int16_t>(row), static_cast<int16_t>(column), static_cast<int16_t>(plane)};
        });
    }
    return screen.levels.Allocate(count);
}

void ColorHalftoneMeasureCells(HalftoneScreen& screen, const HalftoneBand& band, int64_t firstCell,
                               int64_t endCell)
{
    WithSampleType(band.depth, [&]<typename Sample>(Sample) {
        for (int64_t index = firstCell; index < endCell; ++index) {
            const ScreenCell& cell = screen.cells[index];
            screen.levels[index] =
                CellAverage<Sample>(band, {screen, band, cell, 0, screen.width}, cell.plane);
        }
    });
}

void ColorHalftoneWriteDots(const HalftoneScreen& screen, const HalftoneBand& band, int64_t firstCell,
                            int64_t endCell, int32_t firstColumn, int32_t endColumn)
{
    WithSampleType(band.depth, [&]<typename Sample>(Sample) {
        for (int64_t index = firstCell; index < endCell; ++index) {
            const ScreenCell& cell = screen.cells[index];
            const CellSquare square(screen, band, cell, firstColumn, endColumn);
            if (square.Columns() > 0)
                WriteDot<Sample>(screen, band, square, cell, screen.Dot(screen.levels[index]));
        }
    });
}

}  // namespace Project
