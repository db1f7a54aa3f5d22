#pragma once
// Pixels are addressed by whole rectangles whose right and bottom edges lie outside. Every empty result is
// all zero.

#include "foundation/math/geometry.h"

#include <algorithm>

namespace Velmar {

constexpr bool IsEmptyRect(const CRectI& rect)
{
    return rect.left >= rect.right || rect.top >= rect.bottom;
}

constexpr int32_t RectWidth(const CRectI& rect)
{
    return rect.right - rect.left;
}

constexpr int32_t RectHeight(const CRectI& rect)
{
    return rect.bottom - rect.top;
}

constexpr CRectI MoveRect(const CRectI& rect, int32_t dx, int32_t dy)
{
    return {rect.left + dx, rect.top + dy, rect.right + dx, rect.bottom + dy};
}

constexpr CRectI IntersectRects(const CRectI& a, const CRectI& b)
{
    const CRectI common{std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
                        std::min(a.bottom, b.bottom)};
    return IsEmptyRect(common) ? CRectI{} : common;
}

// The smallest rectangle around both; an empty one doesn't count.
constexpr CRectI UniteRects(const CRectI& a, const CRectI& b)
{
    if (IsEmptyRect(a))
        return IsEmptyRect(b) ? CRectI{} : b;
    if (IsEmptyRect(b))
        return a;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
            std::max(a.bottom, b.bottom)};
}

constexpr bool RectContains(const CRectI& outer, const CRectI& inner)
{
    return outer.left <= inner.left && outer.top <= inner.top && outer.right >= inner.right &&
           outer.bottom >= inner.bottom;
}

}  // namespace Velmar
