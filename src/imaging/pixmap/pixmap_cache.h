#pragma once
// An image in memory with a descriptor of its pixels at hand, for images that are used again and again. The
// descriptor follows every change that is made here.

#include "imaging/pixmap/pixmap.h"

namespace Velmar {

class CPixmapCache {
public:
    CPixmapCache(const CRectI& bounds, int32_t depth, int32_t planeCount, int32_t alignment = 4,
                 uint32_t blockQuantum = 0)
        : m_pixmap(bounds, depth, planeCount, alignment, blockQuantum)
        , m_buffer(m_pixmap.GetWholePixelBuffer())
    {
    }
    CPixmapCache(const CPixmapCache& other)
        : m_pixmap(other.m_pixmap)
        , m_buffer(m_pixmap.GetWholePixelBuffer())
    {
    }
    CPixmapCache& operator=(const CPixmapCache& other)
    {
        m_pixmap = other.m_pixmap;
        m_buffer = m_pixmap.GetWholePixelBuffer();
        return *this;
    }

    const CMemoryPixmap& GetPixmap() const { return m_pixmap; }
    const CPixelBuffer& GetBuffer() const { return m_buffer; }

    // Aims the descriptor at what the image has of the rectangle, until the next change.
    const CPixelBuffer& LockRect(const CRectI& rect, PlaneRange planes = {})
    {
        return m_buffer = m_pixmap.GetClippedPixelBuffer(rect, planes);
    }

    void SetBounds(const CRectI& bounds)
    {
        m_pixmap.SetBounds(bounds);
        m_buffer = m_pixmap.GetWholePixelBuffer();
    }
    void Reset()
    {
        m_pixmap.Reset();
        m_buffer = {};
    }

private:
    CMemoryPixmap m_pixmap;
    CPixelBuffer m_buffer;
};

}  // namespace Velmar
