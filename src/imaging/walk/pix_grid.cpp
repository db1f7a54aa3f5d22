#include "imaging/walk/pix_grid.h"

namespace Velmar {

namespace {

int32_t GetFittedSize(int32_t length, int32_t otherLength, int32_t size)
{
    if (size <= 0)
        return length;
    const int32_t count = std::max({(otherLength + size - 1) / size, (length + size - 1) / size, 1});
    return std::max(length / count, 1);
}

}  // namespace

CPixGridAxis::CPixGridAxis(int32_t start, int32_t end, int32_t latticeLine, int32_t cellSize)
    : m_start(start)
    , m_length(std::max(end - start, 0))
    , m_cellSize(std::max(cellSize, 1))
{
    if (m_length == 0)
        return;
    int32_t toNextLine = (latticeLine - start) % m_cellSize;
    if (toNextLine < 1)
        toNextLine += m_cellSize;
    m_firstSize = std::min(toNextLine, m_length);
    const int32_t rest = m_length - m_firstSize;
    m_count = 1 + (rest + m_cellSize - 1) / m_cellSize;
    if (rest > 0)
        m_lastSize = rest - (m_count - 2) * m_cellSize;
}

int32_t CPixGridAxis::GetStart(int32_t index) const
{
    return index == 0 ? m_start : m_start + m_firstSize + (index - 1) * m_cellSize;
}

int32_t CPixGridAxis::GetEnd(int32_t index) const
{
    return index == m_count - 1 ? m_start + m_length : GetStart(index + 1);
}

int32_t CPixGridAxis::GetIndexAt(int32_t position) const
{
    const int32_t distance = position - m_start;
    if (distance < 0 || distance >= m_length)
        return -1;
    return distance < m_firstSize ? 0 : (distance - m_firstSize) / m_cellSize + 1;
}

bool CPixGridAxis::IsSameTiling(const CPixGridAxis& other) const
{
    return m_count == other.m_count && m_firstSize == other.m_firstSize && m_lastSize == other.m_lastSize &&
           (m_count < 3 || m_cellSize == other.m_cellSize);
}

void CPixGrid::Reset()
{
    m_columns = {};
    m_rows = {};
}

void CPixGrid::SetGrid(const CRectI& bounds, const CRectI& cell)
{
    m_columns = CPixGridAxis(bounds.left, bounds.right, cell.left, RectWidth(cell));
    m_rows = CPixGridAxis(bounds.top, bounds.bottom, cell.top, RectHeight(cell));
}

void CPixGrid::SetCellSize(const CRectI& bounds, int32_t cellWidth, int32_t cellHeight)
{
    SetGrid(bounds, {bounds.left, bounds.top, bounds.left + cellWidth, bounds.top + cellHeight});
}

void CPixGrid::SetFitted(const CRectI& bounds, const CRectI& other, int32_t columnSize, int32_t rowSize)
{
    if (IsEmptyRect(bounds) || IsEmptyRect(other))
        return Reset();
    SetCellSize(bounds, GetFittedSize(RectWidth(bounds), RectWidth(other), columnSize),
                GetFittedSize(RectHeight(bounds), RectHeight(other), rowSize));
}

void CPixGrid::SetOrigin(int32_t x, int32_t y)
{
    m_columns.MoveTo(x);
    m_rows.MoveTo(y);
}

bool CPixGrid::IsSameTiling(const CPixGrid& other) const
{
    return m_columns.IsSameTiling(other.m_columns) && m_rows.IsSameTiling(other.m_rows);
}

CRectI CPixGrid::GetBounds() const
{
    return {m_columns.GetStart(0), m_rows.GetStart(0), m_columns.GetEnd(GetColumnCount() - 1),
            m_rows.GetEnd(GetRowCount() - 1)};
}

CRectI CPixGrid::GetCellRect(int32_t column, int32_t row) const
{
    return {m_columns.GetStart(column), m_rows.GetStart(row), m_columns.GetEnd(column), m_rows.GetEnd(row)};
}

bool CPixGrid::GetCellAt(int32_t x, int32_t y, int32_t& column, int32_t& row) const
{
    column = m_columns.GetIndexAt(x);
    row = m_rows.GetIndexAt(y);
    return column >= 0 && row >= 0;
}

CellRange CPixGrid::GetCellRange(const CRectI& rect) const
{
    const CRectI part = IntersectRects(rect, GetBounds());
    if (IsEmptyRect(part))
        return {};
    const int32_t column = m_columns.GetIndexAt(part.left);
    const int32_t row = m_rows.GetIndexAt(part.top);
    return {column, row, m_columns.GetIndexAt(part.right - 1) - column + 1,
            m_rows.GetIndexAt(part.bottom - 1) - row + 1};
}

CRectI CPixGrid::GetCellAlignedRect(const CRectI& rect) const
{
    const CellRange cells = GetCellRange(rect);
    if (cells.IsEmpty())
        return {};
    return UniteRects(GetCellRect(cells.column, cells.row),
                      GetCellRect(cells.column + cells.columns - 1, cells.row + cells.rows - 1));
}

}  // namespace Velmar
