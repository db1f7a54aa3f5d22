/*
 * Keeps a white 64 x 64 picture in memory that the drawing code paints through a device context
 * and the tests read directly.
 */
#include "drawing/port/memory_port.h"

#include <algorithm>

namespace Velmar {

MemoryPort::MemoryPort(double scale)
    : m_dc(CreateCompatibleDC(nullptr))
    , m_scale(scale)
{
    BITMAPINFO format{};
    // The negative height puts the top row first in memory, which the index y * kSize + x relies
    // on.
    format.bmiHeader = {sizeof format.bmiHeader, kSize, -kSize, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* pixels = nullptr;
    m_bitmap.reset(CreateDIBSection(m_dc, &format, DIB_RGB_COLORS, &pixels, nullptr, 0));
    m_pixels = static_cast<uint32_t*>(pixels);
    m_formerBitmap = SelectObject(m_dc, m_bitmap.get());
    // SetWorldTransform fails unless the advanced mode is set before it.
    SetGraphicsMode(m_dc, GM_ADVANCED);
    const XFORM matrix{static_cast<float>(scale), 0, 0, static_cast<float>(scale), 0, 0};
    SetWorldTransform(m_dc, &matrix);
    Clear();
}

MemoryPort::~MemoryPort()
{
    // A bitmap can't be deleted while it is selected, and m_bitmap goes only after this body.
    SelectObject(m_dc, m_formerBitmap);
    DeleteDC(m_dc);
}

CRectD MemoryPort::GetBounds() const
{
    const CPointD origin = GetOrigin();
    const CRectD bounds = GetContentBounds();
    return {origin.x, origin.y, origin.x + bounds.right, origin.y + bounds.bottom};
}

uint32_t MemoryPort::GetPixel(int x, int y) const
{
    // The system may hold drawing calls back; without the flush, old pixels could be read.
    GdiFlush();
    return m_pixels[y * kSize + x] & 0xFFFFFF;
}

void MemoryPort::Clear()
{
    // Otherwise a call still waiting could draw onto the cleared picture.
    GdiFlush();
    std::fill_n(m_pixels, kSize * kSize, 0xFFFFFF);
}

std::string MemoryPort::Show(int left, int top, int right, int bottom) const
{
    std::string picture;
    for (int y = top; y < bottom; ++y) {
        for (int x = left; x < right; ++x) {
            const uint32_t pixel = GetPixel(x, y);
            picture += pixel == 0 ? '#' : pixel == 0xFFFFFF ? '.' : '?';
        }
        picture += '|';
    }
    return picture;
}

CRectI MemoryPort::GetInk() const
{
    // Starts inside out, so the first pixel found sets all four sides. Right is then at least 1,
    // and 0 means no ink.
    CRectI ink{{kSize, kSize, 0, 0}};
    for (LONG y = 0; y < kSize; ++y) {
        for (LONG x = 0; x < kSize; ++x) {
            if (GetPixel(x, y) != 0xFFFFFF)
                ink = {{std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1),
                        std::max(ink.bottom, y + 1)}};
        }
    }
    return ink.right ? ink : CRectI{};
}

}  // namespace Velmar
