#pragma once
// Cuts an area into tiles, row by row, so that a stage can walk an image in a buffer of bounded size. Each
// tile has a core; the cores cover the area without gaps. On request a tile also shows a band around its
// core.

#include "cropphotos/image.h"

namespace CropPhotos {

struct TileSize {
    int32_t width = 0;
    int32_t height = 0;

    TileSize GrownBy(int32_t band) const { return {width + 2 * band, height + 2 * band}; }
};

// Its place in the image, the band included.
struct TileEntry {
    int32_t top = 0;
    int32_t left = 0;
    int32_t height = 0;
    int32_t width = 0;
    int32_t overlap = 0;

    // Both count from the tile's own first pixel.
    CropRect CoreRect() const { return {overlap, overlap, height - overlap, width - overlap}; }
    CropRect LocalRect() const { return {0, 0, height, width}; }

    // The core in the image.
    CropRect Core() const { return CoreRect().MovedBy(left, top); }
    double CoreArea() const { return CoreRect().Area(); }
};

class TileIterator {
public:
    // The tile's size includes the overlap on both sides. The margin is left out on every side of the area.
    TileIterator(const CropRect& area, TileSize tile, int32_t margin = 0, int32_t overlap = 0);

    int32_t Count() const { return m_rows * m_columns; }
    TileEntry operator[](int32_t index) const;
    // The tile whose core holds a point of the area.
    TileEntry TileAt(int32_t x, int32_t y) const;

    struct Position {
        const TileIterator* tiles;
        int32_t index;

        TileEntry operator*() const { return (*tiles)[index]; }
        Position& operator++()
        {
            ++index;
            return *this;
        }
        bool operator==(const Position& other) const { return index == other.index; }
    };
    Position begin() const { return {this, 0}; }
    Position end() const { return {this, Count()}; }

private:
    CropRect m_area;
    TileSize m_core;
    int32_t m_overlap;
    int32_t m_rows;
    int32_t m_columns;
};

// An image that a stage reads tile by tile: the part that may be read, and the buffer for one tile.
struct TiledImage {
    An8BitImage& image;
    CropRect area;
    TileSize tile;
    CropBuffer buffer;
};

// Reads a whole tile, band included, to the beginning of the buffer.
DetectorCode ReadTile(const An8BitImage& image, int32_t plane, const TileEntry& tile,
                      const CropBuffer& buffer, PaddingMode mode = kPad_Mirror);
// Writes the tile's core back.
DetectorCode WriteTile(An8BitImage& image, int32_t plane, const TileEntry& tile, const CropBuffer& buffer);

}  // namespace CropPhotos
