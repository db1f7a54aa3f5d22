#include "drawing/theme/draw_tools.h"
#include "windows/pane/pane.h"
#include "windows/window/window.h"

namespace Velmar {

namespace {

// The visible children of a native window, each with its client area in the parent's client coordinates.
template <class Operation>
void ForEachVisibleChild(HWND parent, Operation operation)
{
    for (HWND child = GetWindow(parent, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (!IsWindowVisible(child))
            continue;
        CRectI area = {};
        GetClientRect(child, &area);
        MapWindowPoints(child, parent, reinterpret_cast<POINT*>(&area), 2);
        operation(child, area);
    }
}

}  // namespace

// The system knows what has to be drawn; views add to it. All of it is drawn in one pass.
LRESULT CWindow::OnPaint()
{
    CBRVRegion region;
    region.FromUpdateRegion(m_window, false);
    m_pendingRegion.UnionWith(region);

    const struct Painting {
        HWND window;
        PAINTSTRUCT paint;
        explicit Painting(HWND handle)
            : window(handle)
        {
            BeginPaint(window, &paint);
        }
        ~Painting() { EndPaint(window, &paint); }
    } painting(m_window);
    DrawNow(m_pendingRegion);
    return 0;
}

CBRVRegion CWindow::GetPendingUpdateRegion() const
{
    CBRVRegion pending = CContext::GetPendingUpdateRegion();
    if (!IsVisible() || !m_window)
        return pending;
    CBRVRegion region;
    if (region.FromUpdateRegion(m_window, false) > NULLREGION)
        pending.UnionWith(region);
    ForEachVisibleChild(m_window, [&](HWND child, const CRectI& area) {
        CBRVRegion covered;
        if (covered.FromUpdateRegion(child, false) <= NULLREGION)
            return;
        covered.Offset(area.left / m_scaleFactor, area.top / m_scaleFactor);
        pending.UnionWith(covered);
    });
    return pending;
}

void CWindow::InvalidateUpdateRegion(const CBRVRegion& region)
{
    CContext::InvalidateUpdateRegion(region);
    if (!IsVisible() || !m_window)
        return;
    const CGdiRegion pixels = region.ToHRGN(m_scaleFactor);
    InvalidateRgn(m_window, pixels.get(), FALSE);
    ForEachVisibleChild(m_window, [&](HWND child, const CRectI& area) {
        const CGdiRegion part(CreateRectRgnIndirect(&area));
        if (CombineRgn(part.get(), part.get(), pixels.get(), RGN_AND) <= NULLREGION)
            return;
        OffsetRgn(part.get(), -area.left, -area.top);
        InvalidateRgn(child, part.get(), FALSE);
    });
}

void CWindow::ValidateUpdateRegion(const CBRVRegion& region)
{
    CContext::ValidateUpdateRegion(region);
    if (!IsVisible() || !m_window)
        return;
    CBRVRegion drawn = region;
    for (const auto* pane : m_childWindowViews) {
        if (pane->IsVisible())
            drawn.UnionWith(CBRVRegion(pane->LocalToPort(pane->GetBounds())));
    }
    // Not the native controls in it: they may have something of their own to paint.
    RedrawWindow(m_window, nullptr, drawn.ToHRGN(m_scaleFactor).get(), RDW_VALIDATE | RDW_NOCHILDREN);
}

CBrush CWindow::GetBackgroundBrush(CPointD* origin) const
{
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_Window);
}

void CWindow::AddChildWindowView(CPane& pane)
{
    RemoveChildWindowView(pane);
    m_childWindowViews.push_back(&pane);
}

void CWindow::RemoveChildWindowView(CPane& pane)
{
    std::erase(m_childWindowViews, &pane);
}

}  // namespace Velmar
