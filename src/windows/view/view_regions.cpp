// What a view covers and what shows of it; and asking for it to be drawn, later or at once.

#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/view/context.h"
#include "windows/view/view.h"

namespace Velmar {
namespace {

CBRVRegion Moved(CBRVRegion region, const CPointD& delta)
{
    region.Offset(delta);
    return region;
}

CBRVRegion Common(CBRVRegion region, const CBRVRegion& other)
{
    region.Intersect(other);
    return region;
}

}  // namespace

CBRVRegion CView::GetShapeRegion() const
{
    return CBRVRegion(m_bounds);
}

CBRVRegion CView::GetBoundsRegion() const
{
    return CBRVRegion(m_bounds);
}

CBRVRegion CView::GetVisibleRegion() const
{
    CBRVRegion region = GetBoundsRegion();
    SubtractSubviews(region);
    return region;
}

void CView::SubtractSubviews(CBRVRegion& region, const CPane* stop) const
{
    for (const CPane* pane : m_subviews) {
        if (pane == stop || region.IsEmpty())
            return;
        if (!pane->IsVisible())
            continue;
        const CBRVRegion shape = Moved(pane->GetPaneRegion(), pane->GetOriginInParent());
        if (RectsOverlap(shape.GetBounds(), region.GetBounds()))
            region.Subtract(shape);
    }
}

bool CView::IsVisibleInWindow() const
{
    return IsVisible() && GetBoundsRegion().IntersectsRect(m_layout);
}

// ---- later ----

void CView::InvalidateArea(const std::function<CBRVRegion()>& getArea) noexcept
{
    if (!m_context)
        return;
    try {
        const CBRVRegion area = getArea();
        if (!area.IsEmpty())
            m_context->InvalidateUpdateRegion(Moved(area, GetOriginInPort()));
    } catch (...) {
        RedrawWindow(m_context->GetHWND(), nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
    }
}

void CView::InvalidateRegionRaw(const CBRVRegion& region)
{
    InvalidateArea([&] { return region; });
}

void CView::Invalidate()
{
    InvalidateBounds();
}

void CView::InvalidateInBounds(const CBRVRegion& region)
{
    InvalidateArea([&] { return Common(GetBoundsRegion(), region); });
}

void CView::InvalidateBounds()
{
    InvalidateArea([this] { return GetBoundsRegion(); });
}

void CView::InvalidateRegion(const CBRVRegion& region)
{
    InvalidateArea([&] { return Common(GetVisibleRegion(), region); });
}

void CView::InvalidateVisible()
{
    InvalidateArea([this] { return GetVisibleRegion(); });
}

// ---- at once, what is pending of it ----

void CView::DrawNow(const CBRVRegion& region)
{
    if (m_context)
        m_context->DrawRegion(Moved(region, GetOriginInPort()));
}

void CView::DrawBoundsNow()
{
    DrawNow(GetBoundsRegion());
}

void CView::DrawVisibleNow()
{
    DrawNow(GetVisibleRegion());
}

void CView::Refresh(bool)
{
    DrawBoundsNow();
}

// ---- at once, pending or not ----

void CView::DrawAtOnce(const CBRVRegion& region, bool withSubviews)
{
    if (region.IsEmpty() || !m_port)
        return;
    const CPortState state(*m_port);
    FocusPort();
    m_port->SetClipRegion(region);
    const CViewRegion request{*m_port, region};
    withSubviews ? DrawTree(request) : DrawView(request);
    GdiFlush();
}

void CView::Redraw(bool now)
{
    RedrawBounds(now);
}

void CView::RedrawBounds(bool now)
{
    if (!IsVisible())
        return;
    if (now)
        DrawAtOnce(GetBoundsRegion(), true);
    else
        InvalidateBounds();
}

void CView::RedrawBoundsPart(const CBRVRegion& region, bool now)
{
    if (!IsVisible())
        return;
    if (!now)
        return InvalidateInBounds(region);
    CBRVRegion part = GetBoundsRegion();
    part.Intersect(region);
    DrawAtOnce(part, true);
}

void CView::RedrawVisible(bool now)
{
    if (!IsVisible())
        return;
    if (now)
        DrawAtOnce(GetVisibleRegion(), false);
    else
        InvalidateVisible();
}

void CView::RedrawVisiblePart(const CBRVRegion& region, bool now)
{
    if (!IsVisible())
        return;
    if (!now)
        return InvalidateRegion(region);
    CBRVRegion part = GetVisibleRegion();
    part.Intersect(region);
    DrawAtOnce(part, false);
}

void CView::RedrawContent(bool now)
{
    RedrawVisiblePart(CBRVRegion(IntersectRects(m_layout, m_bounds)), now);
}

}  // namespace Velmar
