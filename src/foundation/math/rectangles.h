#pragma once
// Reckoning with rectangles of doubles, as a whole or one axis at a time. An empty one has no width or no
// height; where nothing is left, the result is all zero.

#include "foundation/math/geometry.h"

#include <algorithm>

namespace Velmar {

constexpr double RectWidth(const CRectD& rect)
{
    return rect.right - rect.left;
}

constexpr double RectHeight(const CRectD& rect)
{
    return rect.bottom - rect.top;
}

constexpr CPointD TopLeft(const CRectD& rect)
{
    return {rect.left, rect.top};
}

constexpr CPointD RectSize(const CRectD& rect)
{
    return {RectWidth(rect), RectHeight(rect)};
}

constexpr CPointD GetCentre(const CRectD& rect)
{
    return {(rect.left + rect.right) * 0.5, (rect.top + rect.bottom) * 0.5};
}

constexpr bool IsEmptyRect(const CRectD& rect)
{
    return rect.left >= rect.right || rect.top >= rect.bottom;
}

constexpr CRectD MoveRect(const CRectD& rect, const CPointD& delta)
{
    return {rect.left + delta.x, rect.top + delta.y, rect.right + delta.x, rect.bottom + delta.y};
}

constexpr CRectD GrowRect(const CRectD& rect, double distance)
{
    return {rect.left - distance, rect.top - distance, rect.right + distance, rect.bottom + distance};
}

constexpr CRectD IntersectRects(const CRectD& a, const CRectD& b)
{
    const CRectD common{std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
                        std::min(a.bottom, b.bottom)};
    return IsEmptyRect(common) ? CRectD{} : common;
}

constexpr bool RectsOverlap(const CRectD& a, const CRectD& b)
{
    return !IsEmptyRect(IntersectRects(a, b));
}

// Edge by edge: how far each has moved, and moved by that.
constexpr CRectD operator-(const CRectD& a, const CRectD& b)
{
    return {a.left - b.left, a.top - b.top, a.right - b.right, a.bottom - b.bottom};
}

constexpr CRectD operator+(const CRectD& a, const CRectD& b)
{
    return {a.left + b.left, a.top + b.top, a.right + b.right, a.bottom + b.bottom};
}

// Where the rectangle comes to lie when one frame is stretched over another. A frame without a width or a
// height maps that axis onto the other frame's left or top edge.
constexpr CRectD MapRect(const CRectD& rect, const CRectD& from, const CRectD& to)
{
    const double sx = RectWidth(from) != 0 ? RectWidth(to) / RectWidth(from) : 0;
    const double sy = RectHeight(from) != 0 ? RectHeight(to) / RectHeight(from) : 0;
    return {(rect.left - from.left) * sx + to.left, (rect.top - from.top) * sy + to.top,
            (rect.right - from.left) * sx + to.left, (rect.bottom - from.top) * sy + to.top};
}

constexpr CPointD MapPoint(const CPointD& point, const CRectD& from, const CRectD& to)
{
    return TopLeft(MapRect({point.x, point.y, point.x, point.y}, from, to));
}

// One axis of a rectangle, from the left or top edge to the right or bottom one.
struct Span {
    double low = 0;
    double high = 0;

    constexpr double GetLength() const { return high - low; }
    constexpr double GetCentre() const { return (low + high) * 0.5; }
};

constexpr Span HorizontalSpan(const CRectD& rect)
{
    return {rect.left, rect.right};
}

constexpr Span VerticalSpan(const CRectD& rect)
{
    return {rect.top, rect.bottom};
}

constexpr CRectD RectFromSpans(const Span& horizontal, const Span& vertical)
{
    return {horizontal.low, vertical.low, horizontal.high, vertical.high};
}

}  // namespace Velmar
