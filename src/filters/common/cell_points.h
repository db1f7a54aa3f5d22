#pragma once
// An image as a grid of square cells with two random points in each. A point has the colour beneath it, and a
// pixel takes the colour of the nearest point, blended along the border with the next ones. Rows and columns
// count from the corner of the area that the grid covers.

#include "filters/common/pixel_block.h"
#include "filters/common/seeded_random.h"
#include "host/memory/work_buffer.h"

namespace Project {

struct CellPoint {
    int16_t row;
    int16_t column;
};

struct CellPoints {
    int32_t Columns() const { return width / cellSize + 1; }  // of cells
    int32_t Rows() const { return height / cellSize + 1; }
    int64_t Count() const { return FirstPoint(Rows(), 0); }
    int64_t FirstPoint(int32_t cellRow, int32_t cellColumn) const
    {
        return 2 * (int64_t{cellRow} * Columns() + cellColumn);
    }

    int32_t width = 0;
    int32_t height = 0;
    int32_t cellSize = 0;
    int32_t planes = 0;
    int32_t depth = 0;
    WorkBuffer<CellPoint> points = {};  // cell by cell
    WorkBuffer<char> colours = {};      // of the points, and then what shows where no point is near enough
};

ResultCode SetUpCellPoints(CellPoints& cells, int32_t width, int32_t height, int32_t cellSize, int32_t planes,
                           int32_t depth);

// The points fall on the first `spread` rows and columns of each cell.
void DrawCellPoints(CellPoints& cells, int32_t spread, SeededRandom& random);

// A part of the grid counts in cells: here those whose points may show in a rectangle of the area.
Rect32 FindCellsAround(const CellPoints& cells, const Rect32& rect);

// The points of these cells take the colours beneath them from the block, which begins at the corner.
void TakeCellColours(CellPoints& cells, const Rect32& part, const PixelBlock& source, const Point32& corner);

// Paints a rectangle of the area. Points farther than `reach`, in sixteenths of a pixel, don't show.
void PaintCellPoints(const CellPoints& cells, const Rect32& rect, int32_t reach,
                     const PixelBlock& destination);

}  // namespace Project
