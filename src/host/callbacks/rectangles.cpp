#include "host/callbacks/rectangles.h"

#include "foundation/base/platform.h"

#include <algorithm>

bool IsRectEmpty16(const Rect16* rect)
{
    return !rect || rect->left >= rect->right || rect->top >= rect->bottom;
}

void SetRect16(Rect16* rect, int16_t left, int16_t top, int16_t right, int16_t bottom)
{
    if (rect)
        *rect = {.top = top, .left = left, .bottom = bottom, .right = right};
}

bool OffsetRect16(Rect16* rect, int16_t dh, int16_t dv)
{
    if (!rect)
        return false;
    rect->left += dh;
    rect->right += dh;
    rect->top += dv;
    rect->bottom += dv;
    return true;
}

bool InsetRect16(Rect16* rect, int16_t dh, int16_t dv)
{
    if (!rect)
        return false;
    rect->left += dh;
    rect->right -= dh;
    rect->top += dv;
    rect->bottom -= dv;
    return true;
}

bool IntersectRect16(const Rect16* a, const Rect16* b, Rect16* common)
{
    if (!a || !b || !common)
        return false;
    *common = {
        .top = std::max(a->top, b->top),
        .left = std::max(a->left, b->left),
        .bottom = std::min(a->bottom, b->bottom),
        .right = std::min(a->right, b->right),
    };
    if (!IsRectEmpty16(common))
        return true;
    *common = {};
    return false;
}

bool PointInRect16(Point16 point, const Rect16* rect)
{
    return rect && rect->left <= point.h && point.h < rect->right && rect->top <= point.v &&
           point.v < rect->bottom;
}

void RectToNative(const Rect16& rect, RECT& native)
{
    native = {rect.left, rect.top, rect.right, rect.bottom};
}

void RectFromNative(const RECT& native, Rect16& rect)
{
    rect = {
        .top = static_cast<int16_t>(native.top),
        .left = static_cast<int16_t>(native.left),
        .bottom = static_cast<int16_t>(native.bottom),
        .right = static_cast<int16_t>(native.right),
    };
}
