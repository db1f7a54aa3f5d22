#include "windows/popup/popup.h"

#include "foundation/error/reporter.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/thread_variable.h"
#include "windows/desktop/desktop.h"
#include "windows/track/view_tracker.h"

#include <algorithm>

namespace Velmar {

namespace {

// A press of any button, in a window's content or on its frame.
bool IsPress(UINT message)
{
    const bool isOnFrame = message >= WM_NCMOUSEMOVE && message <= WM_NCXBUTTONDBLCLK;
    switch (isOnFrame ? message - WM_NCMOUSEMOVE + WM_MOUSEMOVE : message) {
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
    case WM_MBUTTONDOWN:
    case WM_MBUTTONDBLCLK:
    case WM_XBUTTONDOWN:
    case WM_XBUTTONDBLCLK:
        return true;
    default:
        return false;
    }
}

WindowPlacement AsPopup(WindowPlacement placement)
{
    placement.type = kWin_Popup;
    return placement;
}

CThreadVariable<std::vector<CPopup*>> s_open;  // the newest last
CThreadVariable<CPopup*> s_hiddenWithKeys;     // only to compare

}  // namespace

CPopup::CPopup(CExecutable* supervisor, WindowPlacement placement)
    : CWindow(supervisor, AsPopup(std::move(placement)))
{
}

CPopup::CPopup(CView& owner, uint32_t features, CObjID id)
    : CWindow(owner.GetExecutable(), {.type = kWin_Popup, .features = features, .state = {}, .id = id})
    , m_owner(&owner)
{
    SetSupervisor(&owner);
}

CPopup::~CPopup()
{
    ReportExceptions([this] { Close(); });
}

// ---- opening and closing -------------------------------------------------------------------------------

CPointD CPopup::GetCorner(const CPointD& anchor, double ax, double ay)
{
    auto& desktop = *CDesktop::Instance();
    desktop.RefreshMonitors();
    const CMonitor& monitor = desktop.GetMonitorAtPoint(anchor);
    const CPointD size = GetPopupSize();
    const double height = size.y * monitor.GetScaleFactor();
    CPointD corner = {anchor.x - size.x * monitor.GetScaleFactor() * ax, anchor.y - height * ay};
    if (!m_owner)
        return corner;
    const CRectD& owner = m_owner->GetBounds();
    const double ownerTop = m_owner->ViewToPortPoint(TopLeft(owner)).y;
    const double ownerBottom = m_owner->ViewToPortPoint({owner.left, owner.bottom}).y;
    const double above = ownerTop - (corner.y - ownerBottom) - height;
    const bool isBelow = corner.y >= ownerBottom;
    if (isBelow && corner.y + height > monitor.GetWorkArea().bottom && above >= monitor.GetWorkArea().top)
        corner.y = above;
    return corner;
}

void CPopup::Place(const CPointD& anchor, double ax, double ay)
{
    if (IsEntered())
        return;
    // A frame on the screen has its corner in pixels and its size in units.
    const CPointD corner = GetCorner(anchor, ax, ay);
    SetWindowState({kWinState_Normal, RectFromCorners(corner, corner + GetPopupSize())});
    Enter();
    Invalidate();
}

void CPopup::Open(const CMouseEvent& event)
{
    CView* view = GetTrackingView(event);
    if (!view)
        return;
    if (view->IsTargetable() && !view->IsTarget() && !view->BecomeTarget(false))
        return;
    if (!view->IsEnabled() || !view->IsActive())
        return;
    CMouseEvent start = event;
    start.position = view->PortToViewPoint(event.position);
    view->FocusPort();
    view->ClipToVisible();
    CViewTracker::Start(*view, start, kTrack_NoOptions, kTrack_Opening);
}

void CPopup::Popup(const CPointD& anchor, double ax, double ay, const CMouseEvent& event)
{
    Place(anchor, ax, ay);
    Open(event);
}

void CPopup::OpenAndSelect()
{
    PlaceForMonitor(false);
    CWindow::OpenAndSelect();
}

void CPopup::EnterHook()
{
    const CMessengerWatch self(*this);  // its views may close or delete it while it opens
    CWindow::EnterHook();
    if (self.IsThere() && IsEntered())
        s_open->push_back(this);
}

void CPopup::LeaveHook()
{
    std::erase(*s_open, this);
    const CMessengerWatch self(*this);  // a field in it may report its text
    CWindow::LeaveHook();
    if (!self.IsThere())
        return;
    CCommandMessage closed(this, kMessage_PopupClosed);
    PassCommandUp(closed);
}

// ---- input ---------------------------------------------------------------------------------------------

void CPopup::PrimaryMouseDown(const CMouseEvent& event)
{
    CViewTracker::Start(*this, event, kTrack_NoOptions, kTrack_Click);
}

bool CPopup::IsOpeningClick(const CViewTracker& tracker)
{
    const CPointD distance = tracker.GetCurrentEvent().position - tracker.GetStartEvent().position;
    return tracker.GetTag() == kTrack_Opening && Abs(distance.x) < GetSystemMetrics(SM_CXDRAG) &&
           Abs(distance.y) < GetSystemMetrics(SM_CYDRAG);
}

bool CPopup::HandleKey(CKeyboardMessage& message)
{
    const bool canRespond = IsVisible() && IsActive() && IsEnabled();
    if (!canRespond || !(message.IsEnter() || message.IsEscape()))
        return CWindow::HandleKey(message);
    Stop(true);
    return true;
}

// ---- all that are open ---------------------------------------------------------------------------------

bool CPopup::AnyOpen()
{
    return !s_open->empty();
}

size_t CPopup::CountOpen()
{
    return s_open->size();
}

CPopup* CPopup::GetLast()
{
    return AnyOpen() ? s_open->back() : nullptr;
}

bool CPopup::IsOwnerOfOpenPopup(const CView* view)
{
    return view && std::ranges::any_of(*s_open, [&](const CPopup* popup) { return popup->m_owner == view; });
}

bool CPopup::CloseNewerThan(const CPopup* popup)
{
    bool closed = false;
    while (AnyOpen() && s_open->back() != popup) {
        s_open->back()->Leave();
        closed = true;
    }
    if (closed)
        UpdateAllWindows();
    return closed;
}

bool CPopup::CloseAll()
{
    return CloseNewerThan(nullptr);
}

bool CPopup::CloseFrom(const CPopup& popup)
{
    const auto place = std::ranges::find(*s_open, &popup);
    const bool isFirst = place == s_open->begin() || place == s_open->end();
    return CloseNewerThan(isFirst ? nullptr : *std::prev(place));
}

// Does it to the visible ones, or to the hidden ones, in this order.
static bool ForEachOpen(bool areVisible, std::vector<CPopup*> popups, void (CPopup::*action)())
{
    bool any = false;
    for (auto* popup : popups) {
        const bool isOpen = std::ranges::find(*s_open, popup) != s_open->end();  // one may close others
        if (!isOpen || popup->IsVisible() != areVisible)
            continue;
        (popup->*action)();
        any = true;
    }
    return any;
}

bool CPopup::CloseHidden()
{
    const bool closed = ForEachOpen(false, {s_open->rbegin(), s_open->rend()}, &CPopup::Leave);
    if (closed)
        UpdateAllWindows();
    return closed;
}

bool CPopup::HideAll()
{
    auto* target = GetCurrentTarget();
    auto* withKeys = dynamic_cast<CPopup*>(target ? target->GetExecutableFromMessenger() : nullptr);
    const bool hidden = ForEachOpen(true, {s_open->rbegin(), s_open->rend()}, &CPopup::Hide);
    if (hidden)
        s_hiddenWithKeys = withKeys;
    return hidden;
}

bool CPopup::ShowAll()
{
    // The oldest first, so they lie as they did.
    const bool shown = ForEachOpen(false, *s_open, &CPopup::Show);
    const auto withKeys = std::ranges::find(*s_open, *s_hiddenWithKeys);
    if (shown && withKeys != s_open->end())
        (*withKeys)->DelegateTarget(false);
    return shown;
}

void CPopup::StopAll()
{
    for (auto* popup : *s_open)
        popup->Stop(true);
}

void CPopup::StopOf(const CView& owner)
{
    for (auto* popup : *s_open) {
        if (popup->m_owner == &owner)
            popup->Stop(true);
    }
}

bool CPopup::OfferMessage(const MSG& message)
{
    if (!AnyOpen() || !IsPress(message.message))
        return true;
    if (auto* window = FromNativeAncestor(message.hwnd))
        return HandleClickOutside(window, PointFromIntPoint(message.pt));
    CloseAll();
    return true;
}

bool CPopup::HandleClickOutside(CWindow* window, const CPointD& point)
{
    CPopup* last = GetLast();
    if (!last || window == last)
        return true;
    if (!last->KeepsOpenOnClick(point)) {
        CloseFrom(*last);
        return false;
    }
    // A click on the control that has opened a popup is for the control.
    if (!window || !IsOwnerOfOpenPopup(FindViewAtScreenPoint(point)))
        CloseNewerThan(dynamic_cast<CPopup*>(window));
    return true;
}

}  // namespace Velmar
