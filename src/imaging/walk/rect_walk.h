#pragma once
// Presents any rectangle of an image as one piece of memory, also where it spans tiles or reaches beyond the
// image. It is the image's own memory where possible, else a copy that is written back.

#include "imaging/walk/pixmap_walk.h"

#include <cstdint>

namespace Velmar {

class CRectWalk {
public:
    // What the presented pixels are outside the image.
    enum BorderMode : uint32_t {
        kBorder_Undefined = 0,
        kBorder_Values = 1,
        kBorder_Repeat = 2,  // both give the nearest ones of the image
        kBorder_Extend = 3,
    };

    // The values are one for each plane, as wide as its samples, and stay with the caller; null gives zeros.
    CRectWalk(CPixmap& pixmap, const CRectI& rect, PlaneRange planes = {},
              BorderMode borderMode = kBorder_Undefined, const void* borderValues = nullptr);
    // For reading only.
    CRectWalk(const CPixmap& pixmap, const CRectI& rect, PlaneRange planes = {},
              BorderMode borderMode = kBorder_Undefined, const void* borderValues = nullptr);

    void SetRect(const CRectI& rect);
    const CPixelBuffer& GetBuffer() const { return m_buffer; }

    // Who has written into the buffer says so, and calls Flush at the end. SetRect does that itself.
    void MarkWritten();
    void Flush();
    void Close();

private:
    CRectWalk(const CPixmap& pixmap, CPixmap* destination, const CRectI& rect, PlaneRange planes,
              BorderMode borderMode, const void* borderValues);
    void Present();
    void PresentCopy();
    void FillMargins();

    const CPixmap& m_pixmap;
    CPixmap* m_destination;  // the same one, unless it is only read
    const PlaneRange m_planes;
    const BorderMode m_borderMode;
    const void* m_borderValues;
    CPixmapWalk m_walk;
    CMemoryPixmap m_copy;
    CPixelBuffer m_buffer;
    CRectI m_rect{};
    bool m_isCopy = false;
    bool m_isWritten = false;
};

}  // namespace Velmar
