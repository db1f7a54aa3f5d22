// Scrolling moves the bounds over the image. A view with big coordinates keeps its bounds and moves the image
// and the layout rectangle under them, so that its coordinates stay small.

#include "foundation/math/rectangles.h"
#include "foundation/run/messenger_watch.h"
#include "windows/pane/pane.h"
#include "windows/view/context.h"
#include "windows/view/view.h"

#include <algorithm>

namespace Velmar {
namespace {

constexpr double kNoDistance = 5e-5;

bool IsNoDistance(double distance)
{
    return IsWithinTolerance(distance, 0, kNoDistance);
}

// By how much the bounds have to move along one axis.
double DistanceIntoView(const Span& bounds, const Span& target, bool keepInside)
{
    const bool isShorter = target.GetLength() < bounds.GetLength();
    if (target.high > bounds.high && (keepInside || target.low >= bounds.high))
        return isShorter ? target.high - bounds.high : target.low - bounds.low;
    if (target.low < bounds.low && (keepInside || target.high <= bounds.low))
        return isShorter ? target.low - bounds.low : target.high - bounds.high;
    return 0;
}

double DistanceToCentre(const Span& bounds, const Span& target)
{
    const bool beyondLow = target.low < bounds.low;
    const bool beyondHigh = target.high > bounds.high;
    if (beyondLow == beyondHigh)
        return 0;
    if (target.GetLength() < bounds.GetLength())
        return target.GetCentre() - bounds.GetCentre();
    return beyondLow ? target.high - bounds.high : target.low - bounds.low;
}

// The strip along one edge of the rectangle that a move by the distance lays bare.
CRectD ExposedColumn(const CRectD& rect, double dx)
{
    return dx > 0 ? CRectD{rect.right - dx, rect.top, rect.right, rect.bottom}
                  : CRectD{rect.left, rect.top, rect.left - dx, rect.bottom};
}

CRectD ExposedRow(const CRectD& rect, double dy)
{
    return dy > 0 ? CRectD{rect.left, rect.bottom - dy, rect.right, rect.bottom}
                  : CRectD{rect.left, rect.top, rect.right, rect.top - dy};
}

CBRVRegion TakeStrip(CBRVRegion& exposed, const CBRVRegion& scrolled, const CRectD& rect)
{
    CBRVRegion strip(rect);
    strip.Intersect(scrolled);
    exposed.Subtract(strip);
    return strip;
}

}  // namespace

CPointD CView::GetScrollPosition() const
{
    return TopLeft(m_bounds) - TopLeft(m_image);
}

CPointD CView::GetScrollRange() const
{
    return RectSize(m_image) - RectSize(m_bounds);
}

CPointD CView::GetBoundsSize() const
{
    return RectSize(m_bounds);
}

bool CView::IsOutsideBounds(const CPointD& point) const
{
    return point.x < m_bounds.left || point.y < m_bounds.top || point.x > m_bounds.right - 1 ||
           point.y > m_bounds.bottom - 1;
}

CPointD CView::ClampScrollPosition(const CPointD& position) const
{
    const CPointD range = GetScrollRange();
    return {position.x < 0 ? 0 : std::min(range.x, position.x),
            position.y < 0 ? 0 : std::min(range.y, position.y)};
}

void CView::MoveContent(double dx, double dy)
{
    const CRectD before = m_layout;
    if (HasOption(kView_BigCoordinates)) {
        m_image = MoveRect(m_image, {-dx, -dy});
        m_layout = MoveRect(m_layout, {-dx, -dy});
    } else {
        m_bounds = MoveRect(m_bounds, {dx, dy});
    }
    LayoutRectChanged(before);
}

void CView::SetScrollPosition(const CPointD& position)
{
    const CPointD delta = ClampScrollPosition(position) - GetScrollPosition();
    if (delta == CPointD{})
        return;
    MoveContent(delta.x, delta.y);
    if (IsVisible())
        InvalidateBounds();
}

void CView::ScrollTo(const CPointD& position, bool notify, bool useCurrentPortState)
{
    const CPointD delta = ClampScrollPosition(position) - GetScrollPosition();
    ScrollBy(static_cast<float>(delta.x), static_cast<float>(delta.y), notify, useCurrentPortState);
}

void CView::ScrollBy(double dx, double dy, bool notify, bool useCurrentPortState)
{
    if (IsNoDistance(dx) && IsNoDistance(dy))
        return;
    const bool wasVisible = IsVisible();
    if (wasVisible) {
        ScrollPixels(dx, dy, useCurrentPortState);
    } else {
        BroadcastWillScroll(dx, dy);
        MoveContent(dx, dy);
    }
    const CMessengerWatch self(*this);
    if (notify)
        ScrollChanged({dx, dy});
    if (!self.IsThere())
        return;
    if (OfferToSubviews(dx, dy) && wasVisible)
        InvalidateBounds();
    GdiFlush();
    DidScroll(dx, dy);
}

void CView::ScrollPixels(double dx, double dy, bool useCurrentPortState)
{
    const CPortState state(*m_port);
    if (!useCurrentPortState) {
        FocusPort();
        ClipToBounds();
    }
    BroadcastWillScroll(dx, dy);

    CBRVRegion scrolled = m_port->GetClipRegion();
    AdjustScrollRegion(scrolled);
    const CRectD rect = scrolled.GetBounds();
    CBRVRegion exposed = scrolled;
    CBRVRegion row, column;
    if (!HasOption(kView_EntireScroll) && RectWidth(rect) > Abs(dx) && RectHeight(rect) > Abs(dy)) {
        DrawNow(scrolled);  // so that no outdated pixels are moved
        m_port->Scroll(rect, -dx, -dy, exposed);
        if (HasOption(kView_ChunkyScroll)) {
            if (dx != 0)
                column = TakeStrip(exposed, scrolled, ExposedColumn(rect, dx));
            if (dy != 0)
                row = TakeStrip(exposed, scrolled, ExposedRow(rect, dy));
        }
    }

    MoveContent(dx, dy);
    for (CBRVRegion* part : {&row, &column, &exposed}) {
        if (!HasOption(kView_BigCoordinates))
            part->Offset(dx, dy);
        InvalidateInBounds(*part);
    }
}

void CView::BroadcastWillScroll(double dx, double dy)
{
    WillScroll(dx, dy);
    for (size_t i = m_subviews.size(); i-- > 0;)
        m_subviews[i]->BroadcastWillScroll(dx, dy);
}

bool CView::OfferToSubviews(double dx, double dy)
{
    bool isRedrawDue = MoveForScroll(dx, dy);
    for (size_t i = m_subviews.size(); i-- > 0;)
        isRedrawDue |= m_subviews[i]->OfferToSubviews(dx, dy);
    return isRedrawDue;
}

// ---- bringing something into view ----

void CView::ScrollRectIntoView(const CRectD& rect, bool keepInside, bool notify, bool useCurrentPortState)
{
    const CPointD delta{DistanceIntoView(HorizontalSpan(m_bounds), HorizontalSpan(rect), keepInside),
                        DistanceIntoView(VerticalSpan(m_bounds), VerticalSpan(rect), keepInside)};
    if (delta != CPointD{})
        ScrollTo(GetScrollPosition() + delta, notify, useCurrentPortState);
}

void CView::CenterRectInView(const CRectD& rect, bool notify, bool useCurrentPortState)
{
    const CPointD delta{DistanceToCentre(HorizontalSpan(m_bounds), HorizontalSpan(rect)),
                        DistanceToCentre(VerticalSpan(m_bounds), VerticalSpan(rect))};
    if (delta != CPointD{})
        ScrollTo(GetScrollPosition() + delta, notify, useCurrentPortState);
}

void CView::RevealInScrollers()
{
    const CRectD shown = GetBoundsRegion().GetBounds();
    const bool fitsX = m_layout.left >= shown.left && m_layout.right <= shown.right;
    const bool fitsY = m_layout.top >= shown.top && m_layout.bottom <= shown.bottom;
    if (fitsX && fitsY)
        return;
    CView* scroller = GetEnclosingView();
    while (scroller && !(!fitsX && scroller->IsXScrollable()) && !(!fitsY && scroller->IsYScrollable()))
        scroller = scroller->GetEnclosingView();
    if (scroller)
        scroller->ScrollRectIntoView(scroller->PortToLocal(LocalToPort(m_bounds)), true, true, false);
}

// ---- another content ----

void CView::SetContentRect(const CRectD& rect, bool invalidate)
{
    CPointD point = TopLeft(m_bounds);
    if (HasOption(kView_BigCoordinates))
        point = point - TopLeft(m_layout) + TopLeft(rect);
    SetContentRectAt(rect, point, 0, 0, invalidate);
}

void CView::SetContentRectAt(const CRectD& rect, const CPointD& point, double anchorX, double anchorY,
                             bool invalidate)
{
    if (invalidate && IsVisible())
        InvalidateBounds();
    const CRectD before = m_layout;
    const CPointD size = RectSize(m_bounds);
    const CPointD corner = point - CPointD{size.x * anchorX, size.y * anchorY};
    CRectD layout = rect;
    CRectD bounds = RectFromCorners(corner, corner + size);
    if (HasOption(kView_BigCoordinates)) {
        layout = MoveRect(rect, TopLeft(m_bounds) - corner);
        bounds = m_bounds;
    }
    if (IsXScrollable()) {
        m_layout = RectFromSpans(HorizontalSpan(layout), VerticalSpan(m_layout));
        m_bounds = RectFromSpans(HorizontalSpan(bounds), VerticalSpan(m_bounds));
    }
    if (IsYScrollable()) {
        m_layout = RectFromSpans(HorizontalSpan(m_layout), VerticalSpan(layout));
        m_bounds = RectFromSpans(HorizontalSpan(m_bounds), VerticalSpan(bounds));
    }
    UpdateImageRect();
    LayoutRectChanged(before);
}

}  // namespace Velmar
