#include "imaging/walk/pixmap_walk.h"

namespace Velmar {

CPixmapWalk::CPixmapWalk(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes)
    : m_pixmap(pixmap)
    , m_planes(planes.CutTo(pixmap.GetPlaneCount()))
{
    m_tiles.reserve(m_planes.count);
    m_buffer.planePtrs.resize(m_planes.count);
    m_buffer.firstPlane = m_planes.first;
    m_buffer.rowBytes = pixmap.GetRowBytes();
    m_buffer.pixelBits = pixmap.GetDepth();
    SetRect(rect);
}

void CPixmapWalk::SetRect(const CRectI& rect)
{
    Release();
    m_rect = IntersectRects(rect, m_pixmap.GetBounds());
    if (IsEmptyRect(m_rect) || m_planes.count == 0) {
        m_columns = m_rows = 0;
        return;
    }
    m_firstColumn = m_pixmap.GetTileColumn(m_rect.left);
    m_firstRow = m_pixmap.GetTileRow(m_rect.top);
    m_columns = m_pixmap.GetTileColumn(m_rect.right - 1) - m_firstColumn + 1;
    m_rows = m_pixmap.GetTileRow(m_rect.bottom - 1) - m_firstRow + 1;
}

void CPixmapWalk::Release()
{
    m_tiles.clear();
    m_column = -1;
    m_row = 0;
    m_piece = {};
}

bool CPixmapWalk::NextTile()
{
    const bool isRowDone = m_column + 1 >= m_columns;
    return isRowDone ? GoToTile(0, m_row + 1) : GoToTile(m_column + 1, m_row);
}

bool CPixmapWalk::GoToTile(int32_t column, int32_t row)
{
    Release();
    if (column < 0 || column >= m_columns || row < 0 || row >= m_rows)
        return false;
    m_column = column;
    m_row = row;
    LockTiles();
    return true;
}

void CPixmapWalk::LockTiles()
{
    const int32_t column = m_firstColumn + m_column;
    const int32_t row = m_firstRow + m_row;
    const int32_t left = m_pixmap.GetLeft(column);
    const int32_t top = m_pixmap.GetTop(row);
    const CRectI tile{left, top, left + m_pixmap.GetTileWidth(), top + m_pixmap.GetTileHeight()};
    for (int32_t i = 0; i < m_planes.count; ++i) {
        m_tiles.push_back(m_pixmap.LockTile(column, row, m_planes.first + i));
        m_buffer.planePtrs[i] = m_tiles.back().GetData();
    }
    m_buffer.bitOffset = 0;
    m_buffer.left = left;
    m_buffer.top = top;
    m_piece = IntersectRects(tile, m_rect);
    m_buffer.MoveTo(m_piece);
}

const CPixelBuffer& CPixmapWalk::SetPiece(const CRectI& part)
{
    m_buffer.MoveTo(part);
    return m_buffer;
}

void CPixmapWalk::FlagWritten()
{
    for (CTileLock& tile : m_tiles)
        tile.MarkDirty();
}

}  // namespace Velmar
