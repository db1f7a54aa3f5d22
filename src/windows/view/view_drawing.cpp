// The drawing pass through a view and its subviews, and the paint that it takes.

#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/track/tracker.h"
#include "windows/view/context.h"
#include "windows/view/view.h"

namespace Velmar {

// ---- the port ----

void CView::FocusPort() const
{
    m_port->SetOrigin(-GetOriginInPort());
}

void CView::ClipToBounds() const
{
    m_port->SetClipRegion(GetBoundsRegion());
}

void CView::ClipToVisible() const
{
    m_port->SetClipRegion(GetVisibleRegion());
}

void CView::ClipToContent() const
{
    CBRVRegion region = GetVisibleRegion();
    region.Intersect(CBRVRegion(IntersectRects(m_layout, m_bounds)));
    m_port->SetClipRegion(region);
}

// ---- the pass; a tracker may draw the view that it tracks in another way ----

void CView::DrawTree(const CViewRegion& request)
{
    if (const auto tracker = CTracker::Of(*this))
        tracker->DrawSubviews(request);
    else
        DrawSubviews(request);
}

// From the topmost subview down, so that every pixel is drawn once, by what lies on top there.
void CView::DrawSubviews(const CViewRegion& request)
{
    CSystemPort& port = request.port;
    const CPortState state(port);
    CBRVRegion rest = request.region;
    for (size_t i = 0; i < m_subviews.size() && !rest.IsEmpty(); ++i) {
        CPane* pane = m_subviews[i];
        if (!pane->IsVisible())
            continue;
        CBRVRegion region = pane->GetPaneRegion();
        region.Offset(pane->GetOriginInParent());
        if (!region.Intersect(rest))
            continue;
        rest.Subtract(region);
        region.Offset(-pane->GetOriginInParent());
        pane->FocusPort();
        pane->DrawPane({port, region});
    }
    if (rest.IsEmpty())
        return;
    port.ApplyState(state.GetOrigin(), rest);
    DrawView({port, rest});
}

void CView::DrawView(const CViewRegion& request)
{
    if (const auto tracker = CTracker::Of(*this))
        tracker->DrawContent(request);
    else
        DrawContent(request);
}

void CView::DrawContent(const CViewRegion& request)
{
    if (HasOption(kView_DrawParts))
        DrawInParts(request);
    else if (const auto tracker = CTracker::Of(*this))
        tracker->Draw(request);
    else
        Draw(request);
}

void CView::DrawInParts(const CViewRegion& request)
{
    const auto tracker = CTracker::Of(*this);
    const auto drawClipped = [&](const CBRVRegion& region, bool isContent) {
        if (region.IsEmpty())
            return;
        const CPortState state(request.port);
        request.port.SetClipRegion(region);
        const CViewRegion part{request.port, region};
        if (isContent)
            tracker ? tracker->DrawContentArea(part) : DrawContentArea(part);
        else
            tracker ? tracker->DrawFrameArea(part) : DrawFrameArea(part);
    };
    CBRVRegion content(IntersectRects(m_layout, m_bounds));
    content.Intersect(request.region);
    CBRVRegion frame = request.region;
    frame.Subtract(content);
    drawClipped(frame, false);
    drawClipped(content, true);
}

void CView::Draw(const CViewRegion& request)
{
    CPointD origin;
    const CBrush brush = GetBackgroundBrush(&origin);
    request.port.SetPatternOrigin(origin);
    request.port.DrawRegion(request.region, &brush);
}

void CView::DrawContentArea(const CViewRegion& request)
{
    CView::Draw(request);
}

void CView::DrawFrameArea(const CViewRegion& request)
{
    CView::Draw(request);
}

// ---- paint ----

CBrush CView::GetBackgroundBrush(CPointD* origin) const
{
    if (const auto& own = m_brushes[Has(kEnabledSelf)])
        return *own;
    if (const CView* enclosing = GetEnclosingView())
        return enclosing->GetBackgroundBrush(origin);
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_Panel);
}

CPen CView::GetForegroundPen() const
{
    if (const auto& own = m_pens[Has(kEnabledSelf)])
        return *own;
    const CView* enclosing = GetEnclosingView();
    return enclosing ? enclosing->GetForegroundPen() : CPen(1, -1);
}

CFont CView::GetFont() const
{
    return CDrawTools::Get().GetFont(kFont_UI);
}

CFont CView::GetBoldFont() const
{
    return CDrawTools::Get().GetFont(kFont_UIBold);
}

void CView::SetBackgroundBrush(const CBrush& brush, bool enabled)
{
    m_brushes[enabled] = std::make_unique<CBrush>(brush);
    InvalidateBounds();
}

void CView::SetForegroundPen(const CPen& pen, bool enabled)
{
    m_pens[enabled] = std::make_unique<CPen>(pen);
    InvalidateBounds();
}

bool CView::HasForegroundPen(bool enabled) const
{
    const CView* enclosing = GetEnclosingView();
    return m_pens[enabled] || (enclosing && enclosing->HasForegroundPen(enabled));
}

void CView::SelectBackgroundBrush() const
{
    CPointD origin;
    const CBrush brush = GetBackgroundBrush(&origin);
    m_port->SetPatternOrigin(origin);
    m_port->SelectBrush(brush);
}

}  // namespace Velmar
