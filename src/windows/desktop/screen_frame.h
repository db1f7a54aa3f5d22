#pragma once
// A frame on the screen has its corner in pixels and its size in interface units.

#include "foundation/math/rectangles.h"

namespace Velmar {

constexpr CRectD RectAt(const CPointD& corner, double width, double height)
{
    return {corner.x, corner.y, corner.x + width, corner.y + height};
}

// The scale says how many pixels make a unit.
constexpr CRectD FrameToPixels(const CRectD& frame, double scale)
{
    return RectAt(TopLeft(frame), RectWidth(frame) * scale, RectHeight(frame) * scale);
}

constexpr CRectD FrameFromPixels(const CRectD& pixels, double scale)
{
    return RectAt(TopLeft(pixels), RectWidth(pixels) / scale, RectHeight(pixels) / scale);
}

}  // namespace Velmar
