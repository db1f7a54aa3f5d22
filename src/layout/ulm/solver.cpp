#include "layout/ulm/solver.h"

#include "foundation/math/geometry.h"
#include "layout/ulm/view_proxy.h"

#include <algorithm>

namespace Velmar {

namespace {

void Grow(UlmLength& length, UlmLength minimum)
{
    length = std::max(length, minimum);
}

bool IsStartAligned(int32_t align)
{
    return align == kUlmAlign_Unset || align == kUlmAlign_Start;
}

bool IsCentred(int32_t align)
{
    return align == kUlmAlign_Center || align == kUlmAlign_Proportional;
}

bool IsWithin(int32_t align, UlmAlign first, UlmAlign last)
{
    return align >= first && align <= last;
}

UlmLength GetGaps(const CViewProxy& view)
{
    return (static_cast<UlmLength>(view.children.size()) - 1) * view.spacing;
}

UlmLength LimitHeight(const CViewProxy& view, UlmLength height)
{
    return view.maxHeight > 0 ? std::min(height, view.maxHeight) : height;
}

void GrowAround(CViewProxy& view, UlmLength contentWidth, UlmLength contentHeight)
{
    Grow(view.width, view.margin.left + contentWidth + view.margin.right);
    Grow(view.height, view.margin.top + contentHeight + view.margin.bottom);
    view.height = LimitHeight(view, view.height);
}

// ---- measuring ----

void MeasureColumn(CViewProxy& view)
{
    Grow(view.outset.top, view.children.front()->outset.top - view.margin.top);
    Grow(view.outset.bottom, view.children.back()->outset.bottom - view.margin.bottom);

    // Labelled views share a column for their labels; what is behind the labels makes another one.
    UlmLength plainWidth = 0;
    UlmLength labelWidth = 0;
    UlmLength widthBehindLabels = 0;
    view.sumOfHeights = 0;
    for (const auto& child : view.children) {
        Grow(view.outset.left, child->outset.left - view.margin.left);
        Grow(view.outset.right, child->outset.right - view.margin.right);
        if (!IsStartAligned(child->horizontal) && child->horizontal != kUlmAlign_Fill) {
            Grow(plainWidth, child->width);
        } else if (child->hasLabelWidth) {
            view.hasLabelWidth = true;
            Grow(labelWidth, child->labelWidth);
            Grow(widthBehindLabels, child->width - child->labelWidth);
        } else {
            Grow(plainWidth, child->inset + child->width);
        }
        view.sumOfHeights += child->height;
    }
    if (view.hasLabelWidth)
        Grow(view.labelWidth, view.margin.left + labelWidth);
    GrowAround(view, std::max(plainWidth, widthBehindLabels + labelWidth), view.sumOfHeights + GetGaps(view));
}

bool SharesLabelColumn(const CViewProxy& firstOfRow)
{
    return firstOfRow.hasLabelWidth && firstOfRow.horizontal != kUlmAlign_Center;
}

void MeasureRow(CViewProxy& view)
{
    const auto& first = *view.children.front();
    const auto& last = *view.children.back();
    Grow(view.outset.left, std::max<UlmLength>(0, first.outset.left - view.margin.left) - view.outset.left);
    Grow(view.outset.right,
         std::max<UlmLength>(0, last.outset.right - view.margin.right) - view.outset.right);
    if (SharesLabelColumn(first)) {
        view.hasLabelWidth = true;
        view.labelWidth = first.labelWidth + view.margin.left + view.outset.left;
    }

    UlmLength heightBelowLine = 0;
    view.sumOfWidths = 0;
    for (const auto& child : view.children) {
        Grow(view.topInset, child->topInset);
        Grow(heightBelowLine, child->height - child->topInset);
        Grow(view.outset.top, child->outset.top - view.margin.top);
        Grow(view.outset.bottom, child->outset.bottom - view.margin.bottom);
        view.sumOfWidths += child->width;
    }
    GrowAround(view, view.sumOfWidths + GetGaps(view), view.topInset + heightBelowLine);
}

void MeasureOverlay(CViewProxy& view)
{
    UlmLength width = 0;
    UlmLength height = 0;
    for (const auto& child : view.children) {
        Grow(view.outset.left, child->outset.left - view.margin.left);
        Grow(view.outset.top, child->outset.top - view.margin.top);
        Grow(view.outset.right, child->outset.right - view.margin.right);
        Grow(view.outset.bottom, child->outset.bottom - view.margin.bottom);
        Grow(width, child->width);
        Grow(height, child->height);
    }
    GrowAround(view, width, height);
}

void Measure(CViewProxy& view)
{
    for (const auto& child : view.children)
        Measure(*child);
    if (view.children.empty())
        return;
    if (view.isReversed)
        std::ranges::reverse(view.children);
    switch (view.placement) {
    case kUlmPlace_Column:
        return MeasureColumn(view);
    case kUlmPlace_Row:
        return MeasureRow(view);
    case kUlmPlace_OffScreen:
        return MeasureOverlay(view);
    }
}

// ---- placing ----

// The room that each of count views gets beyond what all views need.
UlmLength GetShare(UlmLength room, UlmLength needed, ptrdiff_t count)
{
    return count > 0 && room > needed ? (room - needed) / count : 0;
}

// Moves a view as far into its share as it lies along the way from the first place to the last one.
UlmLength PlaceProportionally(UlmLength position, UlmLength start, UlmLength way, UlmLength share)
{
    if (way == 0)
        return position + share / 2;
    const double offset = static_cast<double>(position - start) / static_cast<double>(way);
    return TruncateToInt32(
        RoundHalfAwayFromZero(offset * static_cast<double>(share) + static_cast<double>(position)));
}

// Between the margins, in a view whose subviews don't stand side by side.
void PlaceAcross(const CViewProxy& view, CViewProxy& child)
{
    const UlmLength start = view.outset.left + view.margin.left;
    const UlmLength room = view.width - view.margin.left - view.margin.right;
    if (child.horizontal == kUlmAlign_Fill) {
        child.width = room;
        child.left = start;
    } else if (IsCentred(child.horizontal)) {
        child.left = start + (room - child.width) / 2;
    } else if (child.horizontal == kUlmAlign_End) {
        child.left = view.width - view.outset.right - view.margin.right - child.width;
    } else if (IsStartAligned(child.horizontal)) {
        child.left = child.inset + start;
    }
}

void AdoptLabelColumn(const CViewProxy& view, CViewProxy& child)
{
    const UlmLength labelWidth = view.labelWidth - view.margin.left;
    if (child.horizontal == kUlmAlign_Fill) {
        child.labelWidth = labelWidth;
    } else if (IsStartAligned(child.horizontal) && child.hasLabelWidth) {
        child.width += labelWidth - child.labelWidth;
        child.labelWidth = labelWidth;
    }
}

void PlaceColumn(CViewProxy& view)
{
    const auto& children = view.children;
    const UlmLength start = view.outset.top + view.margin.top;
    const UlmLength room = view.height - GetGaps(view) - view.margin.bottom - view.margin.top;
    const UlmLength span = view.height - view.outset.bottom - view.margin.bottom - start;
    const auto sharing = std::ranges::count_if(children, [](const auto& child) {
        return IsWithin(child->vertical, kUlmAlign_Unset, kUlmAlign_Proportional);
    });
    const UlmLength share = GetShare(room, view.sumOfHeights, sharing);

    // The last views stand at the end as far as they are aligned to it.
    auto endOfFlow = children.end();
    UlmLength distance = view.margin.bottom;
    while (endOfFlow != children.begin() &&
           !IsWithin((*std::prev(endOfFlow))->vertical, kUlmAlign_Unset, kUlmAlign_Start)) {
        auto& child = **--endOfFlow;
        if (child.vertical == kUlmAlign_End)
            child.top = view.height - child.height - distance;
        distance += child.height + view.spacing;
    }

    UlmLength position = start;
    for (auto next = children.begin(); next != endOfFlow; ++next) {
        auto& child = **next;
        UlmLength unusedShare = 0;
        switch (child.vertical) {
        case kUlmAlign_Unset:
        case kUlmAlign_Center:
            child.top = position + share / 2;
            unusedShare = share;
            break;
        case kUlmAlign_Fill:
            child.height = LimitHeight(child, child.height + share);
            child.top = position;
            break;
        case kUlmAlign_Proportional:
            child.top = PlaceProportionally(position, start, span - child.height - share, share);
            unusedShare = share;
            break;
        case kUlmAlign_Start:
        case kUlmAlign_End:
            child.top = position;
            break;
        }
        position += unusedShare + child.height + view.spacing;
    }
    for (const auto& child : children) {
        PlaceAcross(view, *child);
        if (view.hasLabelWidth)
            AdoptLabelColumn(view, *child);
    }
}

void PlaceAcrossRow(const CViewProxy& view, CViewProxy& child)
{
    const UlmLength top = view.outset.top + view.topInset - child.topInset + view.margin.top;
    const UlmLength bottom = view.outset.top - view.margin.bottom + view.height;
    switch (child.vertical) {
    case kUlmAlign_Fill:
        child.top = top;
        child.height = LimitHeight(child, bottom - top);
        break;
    case kUlmAlign_Unset:
    case kUlmAlign_Center:
        child.top = top + (bottom - child.height - top) / 2;
        break;
    case kUlmAlign_Start:
        child.top = top;
        break;
    case kUlmAlign_End:
        child.top = bottom - child.height;
        break;
    }
}

// The label of a row's first view is as wide as those in the column that the row stands in.
void WidenFirstLabel(CViewProxy& view, UlmLength start)
{
    auto& first = *view.children.front();
    if (view.labelWidth <= 0 || !SharesLabelColumn(first))
        return;
    const UlmLength labelWidth = view.labelWidth - start;
    const UlmLength growth = labelWidth - first.labelWidth;
    first.width += growth;
    first.labelWidth = labelWidth;
    view.sumOfWidths += growth;
}

void PlaceRow(CViewProxy& view)
{
    const auto& children = view.children;
    const UlmLength start = view.outset.left + view.margin.left;
    WidenFirstLabel(view, start);

    // Other than in a column, a view that isn't aligned stays at its place and takes no share.
    const UlmLength room = view.width - GetGaps(view) - view.margin.right - view.margin.left;
    const UlmLength span = view.width - view.outset.right - view.margin.right - start;
    const auto sharing = std::ranges::count_if(children, [](const auto& child) {
        return IsWithin(child->horizontal, kUlmAlign_Fill, kUlmAlign_Proportional);
    });
    const UlmLength share = GetShare(room, view.sumOfWidths, sharing);

    auto endOfFlow = children.end();
    UlmLength distance = view.margin.right;
    while (endOfFlow != children.begin() &&
           !IsWithin((*std::prev(endOfFlow))->horizontal, kUlmAlign_Unset, kUlmAlign_Start)) {
        auto& child = **--endOfFlow;
        if (child.horizontal == kUlmAlign_End)
            child.left = view.width - child.width - distance;
        distance += child.width + view.spacing;
    }

    UlmLength position = start;
    for (auto next = children.begin(); next != endOfFlow; ++next) {
        auto& child = **next;
        UlmLength unusedShare = 0;
        switch (child.horizontal) {
        case kUlmAlign_Fill:
            child.width += share;
            child.left = position;
            break;
        case kUlmAlign_Center:
            child.left = position + share / 2;
            unusedShare = share;
            break;
        case kUlmAlign_Proportional:
            child.left = PlaceProportionally(position, start, span - child.width - share, share);
            unusedShare = share;
            break;
        case kUlmAlign_Unset:
        case kUlmAlign_Start:
        case kUlmAlign_End:
            child.left = position;
            break;
        }
        position += unusedShare + child.width + view.spacing;
    }
    for (const auto& child : children)
        PlaceAcrossRow(view, *child);
}

void PlaceOverlay(CViewProxy& view)
{
    for (const auto& child : view.children) {
        PlaceAcross(view, *child);
        child->top = view.outset.top + view.margin.top;
        child->height = LimitHeight(*child, view.height - view.margin.top - view.margin.bottom);
    }
}

void Place(CViewProxy& view)
{
    if (view.children.empty())
        return;
    switch (view.placement) {
    case kUlmPlace_Row:
        PlaceRow(view);
        break;
    case kUlmPlace_OffScreen:
        PlaceOverlay(view);
        break;
    default:
        PlaceColumn(view);
    }
    for (const auto& child : view.children) {
        child->left += child->leftOffset;
        child->top += child->topOffset;
        Place(*child);
    }
}

}  // namespace

void LayOut(CViewProxy& root)
{
    Measure(root);
    Place(root);
}

}  // namespace Velmar
