/*
 * Cuts plane ranges to the planes there are, and shifts a buffer's pointers to another rectangle.
 */
#include "imaging/pixmap/pixel_buffer.h"

namespace Velmar {

PlaneRange PlaneRange::CutTo(int32_t planeCount) const
{
    if (planeCount <= 0)
        return {0, 0};
    // Of 4 planes, {1, -1} becomes {1, 3} and {2, 5} becomes {2, 2}.
    const int32_t from = std::clamp(first, 0, planeCount - 1);
    const int32_t left = planeCount - from;
    return {from, count < 0 ? left : std::min(count, left)};
}

void CPixelBuffer::SetBounds(const CRectI& rect)
{
    left = rect.left;
    top = rect.top;
    width = RectWidth(rect);
    height = RectHeight(rect);
}

void CPixelBuffer::MoveTo(const CRectI& rect)
{
    // From bit 3, five 1-bit samples to the left make -2: the shift rounds down to byte -1 and the
    // mask leaves bit 6.
    const int64_t bit = bitOffset + static_cast<int64_t>(rect.left - left) * pixelBits;
    const int64_t distance = static_cast<int64_t>(rect.top - top) * rowBytes + (bit >> 3);
    bitOffset = static_cast<int32_t>(bit & 7);
    for (uint8_t*& plane : planePtrs)
        plane += distance;
    // Comes last, since the distance is measured from the old left and top.
    SetBounds(rect);
}

}  // namespace Velmar
