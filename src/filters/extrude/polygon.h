#pragma once

#include <cstdint>
#include <initializer_list>

namespace Project {

// Rows or columns.
struct PixelSpan {
    int32_t Count() const { return end - first; }

    int32_t first;
    int32_t end;
};

// A polygon whose corners are corners of pixels.
class ExtrudePolygon {
public:
    struct Corner {
        int32_t column;
        int32_t row;
    };

    ExtrudePolygon() = default;
    ExtrudePolygon(std::initializer_list<Corner> corners);  // at most 4

    // How much of each pixel of a row the polygon covers, 0 .. 255, by the even-odd rule. The coverage begins
    // with the first column of the limits and is set for the columns of the answer only; others are not
    // covered.
    PixelSpan CoverRow(int32_t row, const PixelSpan& limits, uint8_t* coverage) const;

private:
    static constexpr int32_t kMaximumEdges = 4;

    struct Edge {  // from the upper to the lower end
        int64_t ColumnAt(int32_t row) const;
        int32_t DepthAt(int32_t column, int32_t row) const;

        int32_t top;
        int32_t rows;
        int32_t column;
        int32_t columns;  // negative when it leads to the left
    };
    struct Crossing;
    class RowCoverage;

    int32_t m_edgeCount = 0;
    Edge m_edges[kMaximumEdges] = {};
};

}  // namespace Project
