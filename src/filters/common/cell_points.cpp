#include "filters/common/cell_points.h"

#include "filters/common/samples.h"
#include "foundation/base/vector_kernel.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Project {

namespace {

constexpr int32_t kUnitsPerPixel = 16;  // of distances
constexpr int32_t kPointsNearby = 18;   // in a cell and its neighbours

// Points of a cell that lie closer together are drawn again.
int32_t MinimumSpacing(int32_t cellSize)
{
    if (cellSize < 5)
        return 4;
    return cellSize < 20 ? 32 : 128;
}

int32_t Distance(int32_t rows, int32_t columns)
{
    return static_cast<int32_t>(std::sqrt(static_cast<float>(rows * rows + columns * columns)) *
                                kUnitsPerPixel);
}

// The points that a pixel of a cell may be nearest to, in the order in which they win ties. Number 0 stands
// for none.
struct NearbyPoints {
    int32_t count = 1;
    int32_t rows[1 + kPointsNearby];
    int32_t columns[1 + kPointsNearby];
    int64_t indexes[1 + kPointsNearby];
};

NearbyPoints FindNearbyPoints(const CellPoints& cells, int32_t cellRow, int32_t cellColumn)
{
    const int32_t lastRow = std::min(cellRow + 1, (cells.height - 1) / cells.cellSize);
    const int32_t lastColumn = std::min(cellColumn + 1, cells.Columns() - 1);
    NearbyPoints nearby;
    nearby.indexes[0] = cells.Count();
    for (int32_t row = std::max(cellRow - 1, 0); row <= lastRow; ++row) {
        const int64_t rowStart = int64_t{row} * cells.Columns();
        const int64_t end = 2 * (rowStart + lastColumn + 1);
        for (int64_t index = 2 * (rowStart + std::max(cellColumn - 1, 0)); index < end; ++index) {
            nearby.rows[nearby.count] = cells.points[index].row;
            nearby.columns[nearby.count] = cells.points[index].column;
            nearby.indexes[nearby.count++] = index;
        }
    }
    return nearby;
}

// The three nearest points of a few neighbouring pixels, found side by side. A rank is the distance with the
// point's number below it, so that the smaller rank also wins a tie.
constexpr int32_t kLanes = 8;
constexpr int32_t kRankShift = 5;
static_assert(kPointsNearby < 1 << kRankShift);

struct NearestRanks {
    int32_t first[kLanes];
    int32_t second[kLanes];
    int32_t third[kLanes];
};

VECTOR_KERNEL inline void RankPoints(const NearbyPoints& nearby, int32_t reach, int32_t row, int32_t column,
                                     NearestRanks& ranks)
{
    int32_t first[kLanes];
    int32_t second[kLanes];
    int32_t third[kLanes];
    for (int32_t lane = 0; lane < kLanes; ++lane)
        first[lane] = second[lane] = third[lane] = reach << kRankShift;
    for (int32_t number = 1; number < nearby.count; ++number) {
        const int32_t down = nearby.rows[number] - row;
        const int32_t across = nearby.columns[number] - column;
        for (int32_t lane = 0; lane < kLanes; ++lane) {
            const int32_t rank = Distance(down, across - lane) << kRankShift | number;
            const int32_t beyondFirst = std::max(first[lane], rank);
            first[lane] = std::min(first[lane], rank);
            const int32_t beyondSecond = std::max(second[lane], beyondFirst);
            second[lane] = std::min(second[lane], beyondFirst);
            third[lane] = std::min(third[lane], beyondSecond);
        }
    }
    std::copy_n(first, kLanes, ranks.first);
    std::copy_n(second, kLanes, ranks.second);
    std::copy_n(third, kLanes, ranks.third);
}

// Half of each on the border itself, and less of the farther one up to a pixel away.
template <typename Sample>
Sample Blend(Sample nearer, Sample farther, int32_t difference)
{
    const int32_t nearerShare = kUnitsPerPixel + difference;
    const int32_t fartherShare = kUnitsPerPixel - difference;
    if constexpr (std::is_floating_point_v<Sample>)
        return (nearer * nearerShare + farther * fartherShare) * 0.03125f;
    else
        return static_cast<Sample>((nearer * nearerShare + farther * fartherShare + 16) >> 5);
}

template <typename Sample>
class CellPainter {
public:
    CellPainter(const CellPoints& cells, int32_t reach)
        : m_cells(cells)
        , m_colours(reinterpret_cast<const Sample*>(cells.colours.Data()))
        , m_reach(reach)
    {
    }

    VECTOR_KERNEL void PaintCell(const Rect32& part, char* data, const PixelBlock& destination) const
    {
        const NearbyPoints nearby =
            FindNearbyPoints(m_cells, part.top / m_cells.cellSize, part.left / m_cells.cellSize);
        for (int32_t row = part.top; row < part.bottom; ++row, data += destination.rowBytes) {
            char* pixel = data;
            for (int32_t column = part.left; column < part.right; column += kLanes) {
                NearestRanks ranks;
                RankPoints(nearby, m_reach, row, column, ranks);
                const int32_t count = std::min(part.right - column, kLanes);
                for (int32_t lane = 0; lane < count; ++lane, pixel += destination.columnBytes)
                    PaintPixel(nearby, ranks, lane, reinterpret_cast<Sample*>(pixel));
            }
        }
    }

private:
    const Sample* Colour(const NearbyPoints& nearby, int32_t rank) const
    {
        return m_colours + nearby.indexes[rank & ((1 << kRankShift) - 1)] * m_cells.planes;
    }

    void PaintPixel(const NearbyPoints& nearby, const NearestRanks& ranks, int32_t lane, Sample* pixel) const
    {
        const Sample* first = Colour(nearby, ranks.first[lane]);
        const int32_t distance = ranks.first[lane] >> kRankShift;
        const int32_t toSecond = (ranks.second[lane] >> kRankShift) - distance;
        if (toSecond >= kUnitsPerPixel) {
            std::copy_n(first, m_cells.planes, pixel);
            return;
        }
        const Sample* second = Colour(nearby, ranks.second[lane]);
        const Sample* third = Colour(nearby, ranks.third[lane]);
        const int32_t toThird = (ranks.third[lane] >> kRankShift) - distance;
        for (int32_t plane = 0; plane < m_cells.planes; ++plane) {
            pixel[plane] = Blend(first[plane], second[plane], toSecond);
            if (toThird < kUnitsPerPixel)
                pixel[plane] = Blend(pixel[plane], third[plane], toThird);
        }
    }

    const CellPoints& m_cells;
    const Sample* m_colours;
    int32_t m_reach;
};

template <typename Sample>
void PaintCells(const CellPoints& cells, const Rect32& rect, int32_t reach, const PixelBlock& destination)
{
    const CellPainter<Sample> painter(cells, reach);
    RunVectorKernel([=, size = cells.cellSize]() VECTOR_KERNEL {
        const auto endOfCell = [size](int32_t position, int32_t end) {
            return std::min((position / size + 1) * size, end);
        };
        for (Rect32 part = rect; part.top < rect.bottom; part.top = part.bottom) {
            part.bottom = endOfCell(part.top, rect.bottom);
            char* row = destination.data + int64_t{part.top - rect.top} * destination.rowBytes;
            for (part.left = rect.left; part.left < rect.right; part.left = part.right) {
                part.right = endOfCell(part.left, rect.right);
                painter.PaintCell(part, row + int64_t{part.left - rect.left} * destination.columnBytes,
                                  destination);
            }
        }
    });
}

}  // namespace

ResultCode SetUpCellPoints(CellPoints& cells, int32_t width, int32_t height, int32_t cellSize, int32_t planes,
                           int32_t depth)
{
    cells = {.width = width, .height = height, .cellSize = cellSize, .planes = planes, .depth = depth};
    if (const ResultCode error = cells.points.Allocate(cells.Count()))
        return error;
    return cells.colours.Allocate((cells.Count() + 1) * planes * (depth / 8));
}

void DrawCellPoints(CellPoints& cells, int32_t spread, SeededRandom& random)
{
    const int32_t minimumSpacing = MinimumSpacing(cells.cellSize);
    const auto drawPoint = [&](int32_t top, int32_t left) -> CellPoint {
        const int32_t column = std::min(left + random.Next() % spread, cells.width - 1);
        const int32_t row = std::min(top + random.Next() % spread, cells.height - 1);
        return {static_cast<int16_t>(row), static_cast<int16_t>(column)};
    };
    CellPoint* point = cells.points.Data();
    for (int32_t top = 0; top < cells.height; top += cells.cellSize) {
        const bool isLastRow = top / cells.cellSize == cells.Rows() - 1;
        for (int32_t cellColumn = 0; cellColumn < cells.Columns(); ++cellColumn) {
            const int32_t left = cellColumn * cells.cellSize;
            const CellPoint first = drawPoint(top, left);
            CellPoint second;
            do
                second = drawPoint(top, left);
            while (!isLastRow &&
                   Distance(second.row - first.row, second.column - first.column) < minimumSpacing);
            *point++ = first;
            *point++ = second;
        }
    }
}

Rect32 FindCellsAround(const CellPoints& cells, const Rect32& rect)
{
    const auto cellOf = [&](int32_t position) { return position / cells.cellSize; };
    return {std::max(cellOf(rect.top) - 1, 0), std::max(cellOf(rect.left) - 1, 0),
            std::min(cellOf(rect.bottom - 1) + 1, cellOf(cells.height - 1)) + 1,
            std::min(cellOf(rect.right - 1) + 1, cells.Columns() - 1) + 1};
}

void TakeCellColours(CellPoints& cells, const Rect32& part, const PixelBlock& source, const Point32& corner)
{
    const int32_t colourBytes = cells.planes * cells.depth / 8;
    for (int32_t row = part.top; row < part.bottom; ++row) {
        const int64_t end = cells.FirstPoint(row, part.right);
        for (int64_t index = cells.FirstPoint(row, part.left); index < end; ++index) {
            const CellPoint& point = cells.points[index];
            std::memcpy(cells.colours.Data() + index * colourBytes,
                        source.data + int64_t{point.row - corner.v} * source.rowBytes +
                            int64_t{point.column - corner.h} * source.columnBytes,
                        colourBytes);
        }
    }
}

void PaintCellPoints(const CellPoints& cells, const Rect32& rect, int32_t reach,
                     const PixelBlock& destination)
{
    WithSampleType(cells.depth,
                   [&](auto sample) { PaintCells<decltype(sample)>(cells, rect, reach, destination); });
}

}  // namespace Project
