#include "imaging/pixmap/virtual_pixmap.h"

namespace Velmar {

namespace {

uint8_t GetTileClass(uint8_t tileSize, uint8_t depthShift)
{
    if (tileSize < kTilePreset)
        return tileSize;
    const int preset = tileSize - kTilePreset;
    return preset < 5 ? static_cast<uint8_t>(2 * preset + depthShift + 1) : 0;
}

}  // namespace

CVirtualPixmap::CVirtualPixmap(uint8_t depthShift, int32_t width, int32_t height, int32_t planeCount,
                               uint8_t tileSize, bool interleavePlanes, bool acquireNow)
    : CPixmap(1 << depthShift, planeCount)
    , m_tiles(GetTileClass(tileSize, depthShift))
    , m_interleavePlanes(interleavePlanes)
{
    // A tile is square, or twice as wide as high, when it has 2, 8, 32 ... samples.
    const int sampleBits = 11 + m_tiles.GetTileClass() - depthShift;
    m_tileWidth = 1 << (sampleBits + 1) / 2;
    m_tileHeight = 1 << sampleBits / 2;
    m_rowBytes = (m_tileWidth << depthShift) / 8;
    ComputeGrid(width, height);
    m_tiles.Resize(GetTileCount());
    if (acquireNow)
        m_tiles.AcquireAll();
}

CVirtualPixmap& CVirtualPixmap::operator=(const CVirtualPixmap& other)
{
    m_tiles = other.m_tiles;
    CPixmap::operator=(other);
    m_tilesAcross = other.m_tilesAcross;
    m_tilesDown = other.m_tilesDown;
    m_interleavePlanes = other.m_interleavePlanes;
    return *this;
}

void CVirtualPixmap::ComputeGrid(int32_t width, int32_t height)
{
    m_width = std::max(width, 0);
    m_height = std::max(height, 0);
    m_tilesAcross = (m_width + m_tileWidth - 1) / m_tileWidth;
    m_tilesDown = (m_height + m_tileHeight - 1) / m_tileHeight;
}

size_t CVirtualPixmap::GetTileCount() const
{
    return static_cast<size_t>(m_tilesAcross) * m_tilesDown * m_planeCount;
}

void CVirtualPixmap::SetSize(int32_t width, int32_t height)
{
    if (width == m_width && height == m_height)
        return;
    const CPointI oldSize = GetSize();
    ComputeGrid(width, height);
    try {
        m_tiles.Resize(GetTileCount());
        m_tiles.AcquireAll();
    } catch (...) {
        ComputeGrid(oldSize.x, oldSize.y);
        m_tiles.Resize(GetTileCount());
        throw;
    }
}

size_t CVirtualPixmap::TileIndex(int32_t column, int32_t row, int32_t plane) const
{
    const size_t place = static_cast<size_t>(row) * m_tilesAcross + column;
    if (m_interleavePlanes)
        return place * m_planeCount + plane;
    return static_cast<size_t>(plane) * m_tilesAcross * m_tilesDown + place;
}

CTileLock CVirtualPixmap::LockTile(int32_t column, int32_t row, int32_t plane) const
{
    return CTileLock(m_tiles.UseTile(TileIndex(column, row, plane)));
}

}  // namespace Velmar
