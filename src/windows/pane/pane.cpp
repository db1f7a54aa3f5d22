#include "windows/pane/pane.h"

#include "drawing/theme/frame_graphic.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "windows/popup/popup.h"
#include "windows/tips/tip.h"

namespace Velmar {

CPane::CPane(CView& enclosingView, const ViewPlacement& placement)
    : CPane(enclosingView, enclosingView.CountSubviews(), placement)
{
}

CPane::CPane(CView& enclosingView, size_t index, const ViewPlacement& placement)
    : CView(&enclosingView, enclosingView.GetContext(), placement)
{
    enclosingView.InsertSubview(index, this);
}

CPane::~CPane()
{
    ReportExceptions([this] { CPane::Dispose(); });
    // Also when those who hear of it have failed.
    SetHotKey(0);
    if (m_enclosingView)
        std::erase(m_enclosingView->m_subviews, this);
}

void CPane::Dispose()
{
    if (GetSupervisor()) {
        CCommandMessage message(this, kMessage_DisposePane);
        PassCommandUp(message);
    }
    DeleteSubviews();
    SetHotKey(0);
    if (m_enclosingView)
        m_enclosingView->RemoveSubview(this);
    m_border = nullptr;
}

void CPane::SetEnclosingView(CView* view)
{
    if (CWindow* window = GetWindow())
        LeaveWindow(*window);
    m_enclosingView = view;
    SetSupervisor(view);
    AdoptParentState(view);
    if (!view)
        return;
    if (CWindow* window = GetWindow())
        EnterWindow(*window);
    FollowParent({});
    if (IsVisible())
        Invalidate();
    UpdateMessengerState();
}

void CPane::EnterWindow(CWindow& window)
{
    if (m_hotKey)
        window.AddHotKeyPane(*this);
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->EnterWindow(window);
}

void CPane::LeaveWindow(CWindow& window)
{
    CTip::ClearHelpTextOf(*this);
    if (m_hotKey)
        window.RemoveHotKeyPane(*this);
    for (size_t i = 0; i < CountSubviews(); ++i)
        GetSubview(i)->LeaveWindow(window);
}

void CPane::SetHotKey(uint32_t key)
{
    CWindow* window = GetWindow();
    if (window && key && !m_hotKey)
        window->AddHotKeyPane(*this);
    if (window && !key && m_hotKey)
        window->RemoveHotKeyPane(*this);
    m_hotKey = key;
}

bool CPane::TakeTarget()
{
    if (!IsVisible() || !IsActive() || !IsEnabled())
        return false;
    return !IsTargetable() || IsTarget() || MakeTarget(HasOption(kView_SupressSurrenders));
}

CPointD CPane::GetOriginInPort() const
{
    return m_enclosingView ? m_enclosingView->GetOriginInPort() + GetOriginInParent() : CPointD{};
}

CRectD CPane::GetParentLayoutRect() const
{
    return m_enclosingView ? m_enclosingView->GetLayoutRect() : CRectD{};
}

// ---- regions ----

CBRVRegion CPane::GetPaneRegion() const
{
    return m_border ? m_border->GetOuterRegion(GetBounds()) : CBRVRegion(GetBounds());
}

CBRVRegion CPane::GetFrameRegion() const
{
    return m_border ? m_border->GetFrameRegion(GetBounds()) : CBRVRegion();
}

CBRVRegion CPane::GetShapeRegion() const
{
    return m_border ? m_border->GetInteriorRegion(GetBounds()) : CBRVRegion(GetBounds());
}

CBRVRegion CPane::GetUncoveredRegion() const
{
    if (!m_enclosingView)
        return {};
    CBRVRegion region = m_enclosingView->GetBoundsRegion();
    m_enclosingView->SubtractSubviews(region, this);
    region.Offset(-GetOriginInParent());
    return region;
}

CBRVRegion CPane::GetVisiblePaneRegion() const
{
    CBRVRegion region = GetUncoveredRegion();
    region.Intersect(GetPaneRegion());
    return region;
}

CBRVRegion CPane::GetVisibleFrameRegion() const
{
    CBRVRegion region = GetUncoveredRegion();
    region.Intersect(GetFrameRegion());
    return region;
}

CBRVRegion CPane::GetBoundsRegion() const
{
    CBRVRegion region = GetUncoveredRegion();
    region.Intersect(GetShapeRegion());
    return region;
}

// ---- the border ----

void CPane::SetBorder(std::unique_ptr<CBorder> border, bool redraw)
{
    if (!border && !m_border)
        return;
    CBRVRegion changed = GetFrameRegion();
    CBRVRegion interior = GetShapeRegion();
    m_border = std::move(border);
    if (m_border)
        m_border->SetPane(this);
    if (!IsVisible())
        return;
    interior.Xor(GetShapeRegion());
    changed.UnionWith(GetFrameRegion());
    changed.UnionWith(interior);
    if (changed.Intersect(GetUncoveredRegion()))
        InvalidateRegionRaw(changed);
    if (redraw)
        DrawNow(GetUncoveredRegion());
}

// What has popped up from the pane goes with it.
void CPane::Hidden()
{
    CPopup::StopOf(*this);
}

void CPane::Disabled()
{
    CPopup::StopOf(*this);
}

void CPane::Activated()
{
    CView::Activated();
    if (HasOption(kView_TargetRing) && IsInTargetChain())
        SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
}

void CPane::Deactivated()
{
    if (HasOption(kView_TargetRing))
        SetBorder(nullptr, false);
    CView::Deactivated();
}

void CPane::TargetChainEntered()
{
    if (HasOption(kView_TargetRing) && IsActive())
        SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
}

void CPane::TargetChainLeft()
{
    if (HasOption(kView_TargetRing))
        SetBorder(nullptr, false);
}

}  // namespace Velmar
