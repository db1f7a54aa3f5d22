#pragma once
// Lengths in interface units become whole device pixels. A fraction of 0.49 or more rounds up, so that edges
// which lie on half a pixel, give or take an error of calculation, always go the same way.

#include "foundation/math/geometry.h"

namespace Velmar {

inline double RoundToPixel(double pixels)
{
    return std::floor(pixels + 0.51);
}

// Drops the fraction, with the same regard for errors of calculation.
inline double TruncateToPixel(double pixels)
{
    return std::floor(pixels + 0.01);
}

inline CPointD RoundPointToPixels(const CPointD& point, double scale = 1)
{
    return {RoundToPixel(point.x * scale), RoundToPixel(point.y * scale)};
}

inline CRectD ScaleRoundRect(const CRectD& rect, double scale)
{
    return {RoundToPixel(rect.left * scale), RoundToPixel(rect.top * scale), RoundToPixel(rect.right * scale),
            RoundToPixel(rect.bottom * scale)};
}

}  // namespace Velmar
