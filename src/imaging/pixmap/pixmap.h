#pragma once
// An image in planes: one holds one sample of every pixel, 8, 16 or 32 bits deep. A colour image with alpha
// has four 8-bit planes; the images that the system draws have one 32-bit plane whose bytes are blue, green,
// red and alpha.
//
// Every image is a grid of tiles, each holding a piece of one plane: one tile for an image in memory, many
// for one in the virtual heap. CPixmapWalk visits them alike.

#include "foundation/memory/block.h"
#include "imaging/heap/tile_lock.h"
#include "imaging/pixmap/pixel_buffer.h"

#include <cstdint>

namespace Velmar {

class CPixmap {
public:
    virtual ~CPixmap() = default;

    // In the coordinates of whoever owns the image.
    CPointI GetOrigin() const { return {m_left, m_top}; }
    void SetOrigin(int32_t x, int32_t y);
    void SetOrigin(const CPointI& origin) { SetOrigin(origin.x, origin.y); }
    CRectI GetBounds() const { return {m_left, m_top, m_left + m_width, m_top + m_height}; }
    void SetBounds(const CRectI& bounds);
    CPointI GetSize() const { return {m_width, m_height}; }
    virtual void SetSize(int32_t width, int32_t height) = 0;  // another size loses the contents
    virtual void Reset();                                     // to nothing

    void Clear();  // to zero

    int32_t GetWidth() const { return m_width; }
    int32_t GetHeight() const { return m_height; }
    int32_t GetPlaneCount() const { return m_planeCount; }
    int32_t GetDepth() const { return m_depth; }  // bits per sample
    int32_t GetBytesPerSample() const { return m_depth / 8; }

    int32_t GetRowBytes() const { return m_rowBytes; }  // in a tile
    int32_t GetTileWidth() const { return m_tileWidth; }
    int32_t GetTileHeight() const { return m_tileHeight; }
    int32_t GetLeft(int32_t column) const { return m_left + column * m_tileWidth; }
    int32_t GetTop(int32_t row) const { return m_top + row * m_tileHeight; }
    int32_t GetTileColumn(int32_t x) const { return (x - m_left) / m_tileWidth; }
    int32_t GetTileRow(int32_t y) const { return (y - m_top) / m_tileHeight; }

    // A tile's first sample, whose coordinates are GetLeft and GetTop.
    virtual CTileLock LockTile(int32_t column, int32_t row, int32_t plane) const = 0;

protected:
    CPixmap(int32_t depth, int32_t planeCount)
        : m_depth(depth)
        , m_planeCount(planeCount)
    {
    }
    CPixmap(const CPixmap&) = default;
    CPixmap& operator=(const CPixmap&) = default;

    int32_t m_left = 0;
    int32_t m_top = 0;
    int32_t m_width = 0;
    int32_t m_height = 0;
    int32_t m_depth;
    int32_t m_planeCount;
    int32_t m_tileWidth = 0;
    int32_t m_tileHeight = 0;
    int32_t m_rowBytes = 0;
};

// An image in one piece of memory, plane after plane.
class CBasicPixmap : public CPixmap {
public:
    virtual uint8_t* GetBaseAddress() const = 0;
    int64_t GetPlaneBytes() const { return static_cast<int64_t>(m_rowBytes) * m_height; }

    CPixelBuffer GetWholePixelBuffer() const { return GetPixelBuffer(0, 0); }
    // Relative to the origin, and inside the image. Without a size it reaches to the right and the bottom.
    CPixelBuffer GetPixelBuffer(int32_t x, int32_t y, int32_t width = 0, int32_t height = 0,
                                PlaneRange planes = {}) const;
    // What the image has of the rectangle.
    CPixelBuffer GetClippedPixelBuffer(const CRectI& rect, PlaneRange planes = {}) const;

    void SetSize(int32_t width, int32_t height) override;
    CTileLock LockTile(int32_t column, int32_t row, int32_t plane) const override;

protected:
    // Rows begin at multiples of the alignment, in bytes.
    CBasicPixmap(int32_t depth, int32_t width, int32_t height, int32_t planeCount, int32_t alignment);

private:
    int32_t m_alignment;
};

class CMemoryPixmap : public CBasicPixmap {
public:
    // With a quantum the memory only grows, in steps of so many bytes, until Reset.
    CMemoryPixmap(int32_t depth, int32_t width, int32_t height, int32_t planeCount, int32_t alignment = 4,
                  uint32_t blockQuantum = 0);
    CMemoryPixmap(const CRectI& bounds, int32_t depth, int32_t planeCount, int32_t alignment = 4,
                  uint32_t blockQuantum = 0);
    CMemoryPixmap(const CMemoryPixmap&) = default;
    CMemoryPixmap& operator=(const CMemoryPixmap& other);  // keeps its quantum

    uint8_t* GetBaseAddress() const override { return const_cast<uint8_t*>(m_pixels.GetData()); }
    void SetSize(int32_t width, int32_t height) override;
    void Reset() override;

private:
    void EnsureBlockSize();

    CMemoryBlock m_pixels;
    uint32_t m_blockQuantum;
};

}  // namespace Velmar
