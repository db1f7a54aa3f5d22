#include "windows/view/context.h"

#include "foundation/run/critical_section.h"
#include "windows/pane/pane.h"

namespace Velmar {
namespace {

// All drawing of the process takes turns.
CCriticalSection s_drawingLock;

}  // namespace

CContext::CContext(CMessenger* supervisor, const ViewPlacement& placement)
    : CView(supervisor, nullptr, placement)
{
    SetContext(this);
}

CContext::~CContext()
{
    // The native window is gone, so nothing may ask any more what shows of the views.
    MarkSubviewsHidden();
    DeleteSubviews();
}

CBRVRegion CContext::GetBoundsRegion() const
{
    CBRVRegion region = CWindowPort::GetVisibleRegion();
    region.Offset(-GetOriginInPort());
    region.Intersect(CBRVRegion(GetBounds()));
    return region;
}

CRectD CContext::GetParentLayoutRect() const
{
    return GetContentBounds();
}

void CContext::DrawBoundsNow()
{
    CView::DrawBoundsNow();
    m_pendingRegion.Clear();
}

void CContext::Refresh(bool now)
{
    if (now)
        DrawBoundsNow();
    else
        Invalidate();
}

CBRVRegion CContext::GetPendingUpdateRegion() const
{
    return IsVisible() ? m_pendingRegion : CBRVRegion{};
}

void CContext::InvalidateUpdateRegion(const CBRVRegion& region)
{
    if (IsVisible())
        m_pendingRegion.UnionWith(region);
    else
        m_pendingRegion.Clear();
}

void CContext::ValidateUpdateRegion(const CBRVRegion& region)
{
    if (IsVisible())
        m_pendingRegion.Subtract(region);
    else
        m_pendingRegion.Clear();
}

void CContext::DrawRegion(const CBRVRegion& region, bool validateOnly)
{
    const CCriticalSectionLock lock(s_drawingLock);
    if (!IsVisible()) {
        m_pendingRegion.Clear();
        return;
    }
    CBRVRegion pending = GetPendingUpdateRegion();
    CBRVRegion due = pending;
    if (!due.Intersect(region))
        return;
    try {
        ValidateUpdateRegion(due);
        if (validateOnly)
            return;
        const CPortState state(*this);
        due.Offset(-GetOriginInPort());
        FocusPort();
        SetClipRegion(due);
        DrawTree({*this, due});
    } catch (...) {
        // The next pass draws it. Without one being asked for: a view that always fails would never leave the
        // user alone.
        m_pendingRegion = std::move(pending);
        throw;
    }
}

void CContext::SetCapture()
{
    ::SetCapture(GetHWND());
}

void CContext::ReleaseCapture()
{
    ::ReleaseCapture();
}

void CContext::ResetView()
{
    m_pendingRegion.Clear();
    CView::ResetView();
}

}  // namespace Velmar
