#include "cropphotos/tiles.h"

#include <algorithm>

namespace CropPhotos {

namespace {

int32_t TilesAlong(int32_t length, int32_t core)
{
    return length > 0 ? (length + core - 1) / core : 0;
}

}  // namespace

TileIterator::TileIterator(const CropRect& area, TileSize tile, int32_t margin, int32_t overlap)
    : m_area(area.GrownBy(-margin))
    , m_core(tile.GrownBy(-overlap))
    , m_overlap(overlap)
    , m_rows(TilesAlong(m_area.Height(), m_core.height))
    , m_columns(TilesAlong(m_area.Width(), m_core.width))
{
}

TileEntry TileIterator::operator[](int32_t index) const
{
    const int32_t top = m_area.top + index / m_columns * m_core.height;
    const int32_t left = m_area.left + index % m_columns * m_core.width;
    const int32_t height = std::min(m_area.bottom - top, m_core.height);
    const int32_t width = std::min(m_area.right - left, m_core.width);
    return {top - m_overlap, left - m_overlap, height + 2 * m_overlap, width + 2 * m_overlap, m_overlap};
}

TileEntry TileIterator::TileAt(int32_t x, int32_t y) const
{
    return (*this)[(y - m_area.top) / m_core.height * m_columns + (x - m_area.left) / m_core.width];
}

DetectorCode ReadTile(const An8BitImage& image, int32_t plane, const TileEntry& tile,
                      const CropBuffer& buffer, PaddingMode mode)
{
    return image.GetPixels(plane, tile.LocalRect(), tile.left, tile.top, buffer.Bytes(), buffer.width,
                           buffer.height, mode);
}

DetectorCode WriteTile(An8BitImage& image, int32_t plane, const TileEntry& tile, const CropBuffer& buffer)
{
    return image.SetPixels(plane, tile.CoreRect(), tile.left, tile.top, buffer.Bytes(), buffer.width,
                           buffer.height);
}

}  // namespace CropPhotos
