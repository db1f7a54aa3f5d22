// The drawing pass through a view and its subviews, and the paint that it takes.

#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/theme/draw_tools.h"
#include "drawing/theme/scratch_images.h"
#include "foundation/math/rectangles.h"
#include "windows/pane/pane.h"
#include "windows/track/tracker.h"
#include "windows/view/context.h"
#include "windows/view/view.h"

namespace Velmar {

// ---- the port ----

void CView::FocusPort() const
{
    // A view at (30, 20) in the port gives the port the origin (-30, -20), so that its own (0, 0)
    // falls on (30, 20).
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
    // What no subview has taken yet, in this view's coordinates; once it is empty, the subviews
    // further down are skipped.
    CBRVRegion rest = request.region;
    for (size_t i = 0; i < m_subviews.size() && !rest.IsEmpty(); ++i) {
        CPane* pane = m_subviews[i];
        if (!pane->IsVisible())
            continue;
        CBRVRegion region = pane->GetPaneRegion();
        // Moved into this view's coordinates, in which the rest is kept. It must be cut and
        // subtracted there, before it is moved back into the pane's own coordinates for drawing.
        region.Offset(pane->GetOriginInParent());
        if (!region.Intersect(rest))
            continue;
        rest.Subtract(region);
        region.Offset(-pane->GetOriginInParent());
        port.SetOrigin(-pane->GetOriginInPort());
        pane->DrawPane({port, region});
    }
    if (rest.IsEmpty())
        return;
    // The loop leaves the port at the origin of the last subview drawn, so this view's origin is
    // put back first. The clip to the rest keeps its background off the subviews.
    port.ApplyState(state.GetOrigin(), rest);
    DrawView({port, rest});
}

void CView::DrawView(const CViewRegion& request)
{
    // What is drawn off the screen already, needs no other buffer.
    if (HasOption(kView_DrawBuffer) && &request.port == m_context)
        DrawBuffered(request);
    else
        DrawInto(request.port, request.region);
}

void CView::DrawBuffered(const CViewRegion& request)
{
    const CPointD origin = request.port.GetOrigin();
    const double scale = request.port.GetScaleFactor();
    const CRectD area = request.region.GetBounds();
    // The origin is taken off before scaling: with the origin (-30, -20) and scale 2, the area {0,
    // 0, 100, 50} becomes {30, 20, 130, 70} and then the pixels {60, 40, 260, 140}.
    const CRectD pixels = ScaleRoundRect(MoveRect(area, -origin), scale);
    // The image stands for the whole port, so that everything falls on the same pixels as it would there.
    CImage& image =
        GetScratchImage(ScratchImage::Views, ToIntRect(CRectD{0, 0, pixels.right, pixels.bottom}));
    {
        // The inner block ends the temporary matrix before the copy, whose source rectangle is in
        // pixels.
        const stSetTemporaryGDIMatrix inUnits(image, scale, origin);
        // The copy takes the whole rectangle, so all of it is drawn, even where the request has
        // gaps. One unit more on every side covers edge pixels that the rounding may have added.
        const CBRVRegion region(GrowRect(area, 1));
        image.SetClipRegion(region);
        DrawInto(image, region);
    }
    request.port.CopyFromPort(image, pixels, area);
}

void CView::DrawInto(CSystemPort& port, const CBRVRegion& region)
{
    // FocusPort and the clip methods work on m_port, so it must point to the image while the view
    // draws into it. The destructor puts the former port back, also when drawing throws.
    struct PortUse {
        CSystemPort*& port;
        CSystemPort* former;
        ~PortUse() { port = former; }
    } const use{m_port, std::exchange(m_port, &port)};
    if (const auto tracker = CTracker::Of(*this))
        tracker->DrawContent({port, region});
    else
        DrawContent({port, region});
}

void CView::DrawContent(const CViewRegion& request)
{
    // The parts come before the tracker's Draw; DrawInParts asks the tracker itself, once for the
    // content and once for the frame.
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
        // A state for each part, so that the clip of the frame does not stay for the content.
        const CPortState state(request.port);
        request.port.SetClipRegion(region);
        const CViewRegion part{request.port, region};
        if (isContent)
            tracker ? tracker->DrawContentArea(part) : DrawContentArea(part);
        else
            tracker ? tracker->DrawFrameArea(part) : DrawFrameArea(part);
    };
    // The layout may reach beyond the bounds when the view scrolls. Along one axis, with bounds
    // 0..100, layout 0..60 and a request of 40..80, the content is 40..60 and the frame 60..80;
    // they never overlap and together fill the request.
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
    // The qualified call paints the plain background and does not run a derived class's Draw for
    // the part.
    CView::Draw(request);
}

void CView::DrawFrameArea(const CViewRegion& request)
{
    CView::Draw(request);
}

// ---- paint ----

CBrush CView::GetBackgroundBrush(CPointD* origin) const
{
    // The index is this view's own enabled state, and an enclosing view uses its own in turn: a
    // disabled view without a brush for that state gets the enabled brush of an enabled parent.
    if (const auto& own = m_brushes[Has(kEnabledSelf)])
        return *own;
    if (const CView* enclosing = GetEnclosingView())
        return enclosing->GetBackgroundBrush(origin);
    // The origin may be null, and is written here alone, when no view up the chain had a brush.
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
    // The view owns a copy, which replaces the former one for that state. The other state keeps
    // its brush.
    m_brushes[enabled] = std::make_unique<CBrush>(brush);
    InvalidateBounds();
}

void CView::SetForegroundPen(const CPen& pen, bool enabled)
{
    m_pens[enabled] = std::make_unique<CPen>(pen);
    InvalidateBounds();
}

bool CView::HasBackgroundBrush(bool enabled) const
{
    // Asks for the same state all the way up, while GetBackgroundBrush goes by the state of the
    // view it has reached.
    const CView* enclosing = GetEnclosingView();
    return m_brushes[enabled] || (enclosing && enclosing->HasBackgroundBrush(enabled));
}

bool CView::HasForegroundPen(bool enabled) const
{
    const CView* enclosing = GetEnclosingView();
    return m_pens[enabled] || (enclosing && enclosing->HasForegroundPen(enabled));
}

}  // namespace Velmar
