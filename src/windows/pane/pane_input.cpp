// The pointer over a pane, inside it or on its frame; and what goes on to the view around it.

#include "drawing/cursor/cursor.h"
#include "foundation/math/geometry.h"
#include "windows/pane/pane.h"

namespace Velmar {

bool CPane::IsInInterior(const CPointD& point) const
{
    return GetShapeRegion().ContainsPoint({Floor(point.x), Floor(point.y)});
}

CView* CPane::FindViewAt(const CPointD& point)
{
    return IsInInterior(point) ? CView::FindViewAt(point) : this;
}

void CPane::PointerMoved(const CEventRecord& event)
{
    if (IsInInterior(event.position))
        return DispatchMouseMoved(event);
    SetMouseOverView(this, event);
    if (GetMouseOverView() == this)
        SetFrameCursor(event);
}

void CPane::SetFrameCursor(const CEventRecord&)
{
    CIconCursor::Get(kPointer_Arrow).Set();
}

void CPane::MouseDown(const CMouseEvent& event)
{
    CSystemPort& port = *GetPort();
    CBRVRegion clip = port.GetClipRegion();
    const CBRVRegion interior = GetShapeRegion();
    if (IsInInterior(event.position)) {
        clip.Intersect(interior);
        port.SetClipRegion(clip);
        return RouteMouseDown(event);
    }
    clip.Subtract(interior);
    port.SetClipRegion(clip);
    if (IsTargetable() && !IsTarget() && !BecomeTarget(HasOption(kView_SupressSurrenders)))
        return;
    ResetClickCount();
    FrameMouseDown(event);
}

void CPane::MouseUp(const CMouseEvent& event)
{
    CSystemPort& port = *GetPort();
    CBRVRegion clip = port.GetClipRegion();
    const CBRVRegion interior = GetShapeRegion();
    const bool isInside = IsInInterior(event.position);
    isInside ? clip.Intersect(interior) : clip.Subtract(interior);
    port.SetClipRegion(clip);
    isInside ? RouteMouseUp(event) : FrameMouseUp(event);
}

bool CPane::HandleWheel(const CEventRecord& event, int32_t axis, int32_t amount)
{
    if (CView::HandleWheel(event, axis, amount))
        return true;
    CEventRecord outside = event;
    outside.position = LocalToParent(event.position);
    return m_enclosingView && m_enclosingView->HandleWheel(outside, axis, amount);
}

bool CPane::CanHandleWheel(const CEventRecord& event)
{
    if (CView::CanHandleWheel(event))
        return true;
    CEventRecord outside = event;
    outside.position = LocalToParent(event.position);
    return m_enclosingView && m_enclosingView->CanHandleWheel(outside);
}

CView* CPane::GetDropTarget(const CDrop& drop)
{
    return m_enclosingView ? m_enclosingView->GetDropTarget(drop) : nullptr;
}

// Goes on in the view around the pane when nothing follows here.
CView* CPane::FindNextTabStop(const CPane* current, bool forward)
{
    CView* stop = nullptr;
    if (forward)
        stop = FindTabStopAfter(current ? IndexOfSubview(current) + 1 : 0);
    else if (current)
        stop = FindTabStopBefore(IndexOfSubview(current));
    if (!stop && !forward && current && CanTabTo())
        stop = this;
    if (stop)
        return stop;
    return m_enclosingView ? m_enclosingView->FindNextTabStop(this, forward) : nullptr;
}

}  // namespace Velmar
