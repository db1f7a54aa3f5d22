#pragma once
// An image whose pixels lie in the virtual heap, so it may be larger than the memory. Its size and depth
// decide how many tiles it has; a fresh tile's samples are undefined, so clear what isn't written whole.

#include "imaging/heap/tile_store.h"
#include "imaging/pixmap/pixmap.h"

#include <cstdint>

namespace Velmar {

// Where a tile size is asked for, these give square tiles of 64 << preset samples a side (up to 4) at every
// depth. A number below 0x80 is the heap's tile class itself.
constexpr uint8_t kTilePreset = 0x80;

class CVirtualPixmap : public CPixmap {
public:
    // A sample has 1 << depthShift bits, up to 32. Interleaved, the tiles of all planes at one place follow
    // each other in the heap, else plane follows plane.
    CVirtualPixmap(uint8_t depthShift, int32_t width, int32_t height, int32_t planeCount, uint8_t tileSize,
                   bool interleavePlanes, bool acquireNow);
    // Copies have the size but not the contents.
    CVirtualPixmap(const CVirtualPixmap&) = default;
    CVirtualPixmap& operator=(const CVirtualPixmap& other);

    void SetSize(int32_t width, int32_t height) override;  // a failure leaves the old one
    CTileLock LockTile(int32_t column, int32_t row, int32_t plane) const override;

    size_t TileIndex(int32_t column, int32_t row, int32_t plane) const;

private:
    void ComputeGrid(int32_t width, int32_t height);
    size_t GetTileCount() const;

    mutable CTileStore m_tiles;  // acquired when they are first used
    int32_t m_tilesAcross = 0;
    int32_t m_tilesDown = 0;
    bool m_interleavePlanes;
};

}  // namespace Velmar
