#pragma once
// Presents a rectangle of any image as pixels in memory, tile by tile, row after row of tiles. An image in
// memory is one tile. Of an image in the virtual heap the current tiles are locked until the walk goes on.

#include "imaging/pixmap/pixmap.h"

#include <cstdint>
#include <vector>

namespace Velmar {

class CPixmapWalk {
public:
    // The pixmap stays and keeps its size. A walk begins before the first tile.
    CPixmapWalk(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes = {});
    CPixmapWalk(CPixmapWalk&&) = default;

    void SetRect(const CRectI& rect);
    const CRectI& GetRect() const { return m_rect; }  // what the pixmap has of it
    bool HasTiles() const { return m_columns > 0; }
    bool IsTiled() const { return m_columns > 1 || m_rows > 1; }
    int32_t GetColumnCount() const { return m_columns; }  // of tiles
    int32_t GetRowCount() const { return m_rows; }

    bool NextTile();  // false after the last, and then nothing is locked
    // In any order, and NextTile goes on from there. The rectangle's first tile is 0, 0; false where there is
    // none.
    bool GoToTile(int32_t column, int32_t row);
    void Release();  // back to before the first

    const CRectI& GetPiece() const { return m_piece; }  // the current tile's part of the rectangle
    // The pixels of the piece, or of what was last asked for.
    const CPixelBuffer& GetBuffer() const { return m_buffer; }
    const CPixelBuffer& SetPiece(const CRectI& part);  // inside the piece

    void FlagWritten();  // the pixels of the current tiles have changed

private:
    void LockTiles();

    const CPixmap& m_pixmap;
    PlaneRange m_planes;
    CRectI m_rect{};
    CRectI m_piece{};
    int32_t m_firstColumn = 0;
    int32_t m_firstRow = 0;
    int32_t m_columns = 0;
    int32_t m_rows = 0;
    int32_t m_column = -1;
    int32_t m_row = 0;
    std::vector<CTileLock> m_tiles;
    CPixelBuffer m_buffer;
};

}  // namespace Velmar
