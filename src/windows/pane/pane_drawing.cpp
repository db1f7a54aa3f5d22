// Drawing a pane: its interior, the frame around it, and what shows through from beneath.

#include "windows/pane/pane.h"
#include "windows/track/tracker.h"
#include "windows/view/context.h"

namespace Velmar {

void CPane::Invalidate()
{
    if (IsVisible())
        InvalidateArea([this] { return GetVisiblePaneRegion(); });
}

void CPane::Refresh(bool)
{
    if (IsVisible())
        DrawNow(GetVisiblePaneRegion());
}

void CPane::Redraw(bool now)
{
    if (!now)
        return Invalidate();
    const CBRVRegion region = IsVisible() ? GetVisiblePaneRegion() : CBRVRegion();
    if (region.IsEmpty())
        return;
    CSystemPort& port = *GetPort();
    const CPortState state(port);
    FocusPort();
    port.SetClipRegion(region);
    DrawPane({port, region});
    GdiFlush();
}

void CPane::DrawPane(const CViewRegion& request)
{
    if (const auto tracker = CTracker::Of(*this))
        tracker->DrawPane(request);
    else
        DrawPaneContent(request);
}

void CPane::DrawFrame(const CViewRegion& request)
{
    if (const auto tracker = CTracker::Of(*this))
        tracker->DrawFrame(request);
    else
        DrawBorder(request);
}

void CPane::DrawPaneContent(const CViewRegion& request)
{
    const CPortState state(request.port);
    CBRVRegion interior = GetShapeRegion();
    CBRVRegion frame = request.region;
    frame.Subtract(interior);
    if (interior.Intersect(request.region)) {
        request.port.SetClipRegion(interior);
        DrawTree({request.port, interior});
    }
    if (!frame.IsEmpty()) {
        request.port.SetClipRegion(frame);
        DrawFrame({request.port, frame});
    }
}

void CPane::DrawBorder(const CViewRegion& request)
{
    if (m_border)
        m_border->Draw(request);
    else
        DrawEnclosingBackground(request);
}

void CPane::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);
}

void CPane::DrawEnclosingBackground(const CViewRegion& request)
{
    if (!m_enclosingView)
        return;
    const CPointD origin = GetOriginInParent();
    CBRVRegion region = request.region;
    region.Offset(origin);
    const CPortState state(request.port);
    request.port.ApplyState(state.GetOrigin() + origin, region);
    m_enclosingView->DrawView({request.port, region});
}

// ---- what panes have from the view around them ----

CFont CPane::GetFont() const
{
    return m_enclosingView ? m_enclosingView->GetFont() : CView::GetFont();
}

CFont CPane::GetBoldFont() const
{
    return m_enclosingView ? m_enclosingView->GetBoldFont() : CView::GetBoldFont();
}

CBrush CPane::GetBackgroundBrush(CPointD* origin) const
{
    const CBrush brush = CView::GetBackgroundBrush(origin);
    // A pattern goes on from the one around the pane, until the pane is scrolled: then it moves along.
    if (origin)
        *origin = *origin - GetOriginInParent() - GetScrollPosition();
    return brush;
}

}  // namespace Velmar
