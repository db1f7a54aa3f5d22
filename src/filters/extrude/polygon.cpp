#include "filters/extrude/polygon.h"

#include "filters/common/fixed_point.h"

#include <algorithm>
#include <cstdlib>

namespace Project {

namespace {

constexpr int32_t kCloseToWhole = 131;  // in 65536ths of a pixel

int64_t DivideDown(int64_t dividend, int32_t divisor)
{
    return dividend / divisor - (dividend % divisor < 0);
}

int32_t Floor(int64_t position)
{
    return static_cast<int32_t>(position >> 16);
}

int32_t Ceiling(int64_t position)
{
    return static_cast<int32_t>((position + 0xFFFF) >> 16);
}

}  // namespace

// Where the edge enters a row, in 16.16 columns. What misses a whole column by a hair counts as on it.
int64_t ExtrudePolygon::Edge::ColumnAt(int32_t row) const
{
    const int64_t position =
        int64_t{column} * kFixedOne + DivideDown(int64_t{row - top} * kFixedOne * columns, rows);
    const int64_t part = position & 0xFFFF;
    if (part < kCloseToWhole)
        return position - part;
    return part > kFixedOne - kCloseToWhole ? position - part + kFixedOne : position;
}

// How far down the row the edge passes from one column to the next.
int32_t ExtrudePolygon::Edge::DepthAt(int32_t boundary, int32_t row) const
{
    const int64_t steps = std::abs(boundary - column);
    return static_cast<int32_t>(steps * kFixedOne * rows / std::abs(columns) -
                                int64_t{row - top} * kFixedOne);
}

// An edge on its way through a row.
struct ExtrudePolygon::Crossing {
    const Edge* edge;
    int64_t from;  // 16.16 columns
    int64_t to;
};

// The pixels of a row while edge after edge passes through. An edge adds what lies to its right: a part of
// each pixel that it touches and the whole of those beyond. What has been added twice is out again.
class ExtrudePolygon::RowCoverage {
public:
    RowCoverage(int32_t row, const PixelSpan& columns, uint8_t* coverage)
        : m_row(row)
        , m_columns(columns)
        , m_coverage(coverage)
    {
        std::fill_n(coverage, columns.Count(), uint8_t{0});
    }

    void Add(const Crossing& crossing)
    {
        const int64_t left = std::min(crossing.from, crossing.to);
        const int64_t right = std::max(crossing.from, crossing.to);
        // The boundaries between columns that it passes on the way, unless it is about to leave the row.
        PixelSpan boundaries = {Floor(left) + 1, Ceiling(right)};
        while (boundaries.Count() > 0 && !IsWithinRow(crossing, boundaries.first))
            ++boundaries.first;
        while (boundaries.Count() > 0 && !IsWithinRow(crossing, boundaries.end - 1))
            --boundaries.end;

        if (boundaries.Count() > 0) {
            AddSlanted(crossing, left, right, boundaries);
            return;
        }
        const int64_t rest = Ceiling(right) * int64_t{kFixedOne} - ((left + right) >> 1);
        AddPart(Floor(left), left == right ? kFixedOne : static_cast<Fixed>(rest));
        AddAllFrom(Floor(left) + 1);
    }

private:
    bool IsWithinRow(const Crossing& crossing, int32_t boundary) const
    {
        const int32_t depth = crossing.edge->DepthAt(boundary, m_row);
        return depth > kCloseToWhole && depth < kFixedOne - kCloseToWhole;
    }

    // A triangle at either end, and between them pixels that the edge crosses from side to side.
    void AddSlanted(const Crossing& crossing, int64_t left, int64_t right, const PixelSpan& boundaries)
    {
        const bool leadsRight = crossing.from < crossing.to;
        const auto heightAt = [&](int32_t boundary) {  // of what lies to the right
            const int32_t depth = crossing.edge->DepthAt(boundary, m_row);
            return leadsRight ? depth : kFixedOne - depth;
        };
        const auto triangle = [](int64_t width, Fixed height) {
            return FixMulInRange(static_cast<Fixed>(width), height) >> 1;
        };
        const int32_t last = boundaries.end - 1;
        AddPart(Floor(left),
                triangle(int64_t{boundaries.first} * kFixedOne - left, heightAt(boundaries.first)));
        const PixelSpan between = {std::max(boundaries.first, m_columns.first),
                                   std::min(last, m_columns.end)};
        if (between.Count() > 0) {
            Fixed height = heightAt(between.first);
            for (int32_t column = between.first; column < between.end; ++column) {
                const Fixed next = heightAt(column + 1);
                AddPart(column, (height + next + !leadsRight) >> 1);
                height = next;
            }
        }
        AddPart(last, kFixedOne - triangle(right - int64_t{last} * kFixedOne, kFixedOne - heightAt(last)));
        AddAllFrom(last + 1);
    }

    void AddPart(int32_t column, Fixed area)
    {
        if (column < m_columns.first || column >= m_columns.end)
            return;
        uint8_t& coverage = m_coverage[column - m_columns.first];
        coverage = static_cast<uint8_t>(std::abs(coverage - (area * 255 >> 16 & 255)));
    }

    void AddAllFrom(int32_t column)
    {
        for (int32_t i = std::max(column - m_columns.first, 0); i < m_columns.Count(); ++i)
            m_coverage[i] = static_cast<uint8_t>(~m_coverage[i]);
    }

    int32_t m_row;
    PixelSpan m_columns;
    uint8_t* m_coverage;
};

ExtrudePolygon::ExtrudePolygon(std::initializer_list<Corner> corners)
{
    const Corner* previous = corners.end() - 1;
    for (const Corner& corner : corners) {
        const auto& [upper, lower] =
            previous->row < corner.row ? std::pair(*previous, corner) : std::pair(corner, *previous);
        if (upper.row < lower.row)
            m_edges[m_edgeCount++] = {upper.row, lower.row - upper.row, upper.column,
                                      lower.column - upper.column};
        previous = &corner;
    }
}

PixelSpan ExtrudePolygon::CoverRow(int32_t row, const PixelSpan& limits, uint8_t* coverage) const
{
    Crossing crossings[kMaximumEdges];
    int32_t count = 0;
    PixelSpan columns = {limits.end, limits.first};
    for (int32_t index = 0; index < m_edgeCount; ++index) {
        const Edge& edge = m_edges[index];
        if (row < edge.top || row >= edge.top + edge.rows)
            continue;
        const Crossing crossing = {&edge, edge.ColumnAt(row), edge.ColumnAt(row + 1)};
        columns.first = std::min(columns.first, Floor(std::min(crossing.from, crossing.to)));
        columns.end = std::max(columns.end, Ceiling(std::max(crossing.from, crossing.to)));
        crossings[count++] = crossing;
    }
    columns = {std::max(columns.first, limits.first), std::min(columns.end, limits.end)};
    if (columns.Count() <= 0)
        return {limits.first, limits.first};
    RowCoverage pixels(row, columns, coverage + (columns.first - limits.first));
    for (int32_t index = 0; index < count; ++index)
        pixels.Add(crossings[index]);
    return columns;
}

}  // namespace Project
