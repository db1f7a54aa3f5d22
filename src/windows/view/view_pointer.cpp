// Which view the pointer is over, what a click there means, and who is told.

#include "drawing/cursor/cursor.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/thread_variable.h"
#include "foundation/run/time.h"
#include "windows/pane/pane.h"
#include "windows/tips/tip.h"
#include "windows/track/tracker.h"
#include "windows/view/context_state.h"
#include "windows/view/view.h"
#include "windows/window/window.h"

namespace Velmar {
namespace {

constexpr double kClickDistance = 3;
// What a view that counts clicks by their releases allows beyond the system's time.
constexpr double kReleaseDelay = 0.2;

// The last click, as far as it may go on.
struct ClickRecord {
    const CView* view = nullptr;
    CObjID button;
    double time = 0;
    CPointD position;
    uint32_t count = 0;

    bool Names(const CView& other, const CMouseEvent& event) const
    {
        return view == &other && button == event.button;
    }
    bool IsNear(const CPointD& point) const
    {
        return Abs(position.x - point.x) < kClickDistance && Abs(position.y - point.y) < kClickDistance;
    }
};

CThreadVariable<ClickRecord> s_click;
CThreadVariable<CView*> s_mouseOverView;
CThreadVariable<CView*> s_dropTargetView;

CPointD FloorPoint(const CPointD& point)
{
    return {Floor(point.x), Floor(point.y)};
}

bool IsInPane(const CPane& pane, const CPointD& point)
{
    return pane.GetPaneRegion().ContainsPoint(FloorPoint(point));
}

CEventRecord Moved(CEventRecord event, const CPointD& delta)
{
    event.position = event.position + delta;
    return event;
}

CMouseEvent Moved(CMouseEvent event, const CPointD& delta)
{
    event.position = event.position + delta;
    return event;
}

}  // namespace

void CView::LetGoOfPointer()
{
    if (s_mouseOverView == this)
        s_mouseOverView = nullptr;
    if (s_dropTargetView == this)
        s_dropTargetView = nullptr;
    if (s_click->view == this)
        *s_click = {};
}

CView* CView::GetDropTargetView()
{
    return s_dropTargetView;
}

void CView::SetDropTargetView(CView* view)
{
    s_dropTargetView = view;
}

// A view that goes takes itself out of the place for the one that is under the drag, or under the pointer.
bool CView::DragOverView(CView* view, CDrop& drop)
{
    CView* const previous = std::exchange(*s_dropTargetView, view);
    if (previous != view) {
        if (previous)
            previous->DragLeave(drop);
        if (view && s_dropTargetView == view)
            view->DragEnter(drop);
    }
    if (!view || s_dropTargetView != view)
        return false;
    view->DragOver(drop);
    return true;
}

// ---- finding the view ----

CView* CView::FindViewAt(const CPointD& point)
{
    for (CPane* pane : m_subviews) {
        const CPointD inside = pane->ParentToLocal(point);
        if (pane->IsVisible() && IsInPane(*pane, inside))
            return pane->FindViewAt(inside);
    }
    return this;
}

CView* CView::FindViewAtScreenPoint(const CPointD& point)
{
    CWindow* window = CWindow::FromPoint(point);
    RECT client;
    if (!window || !GetClientRect(window->GetHWND(), &client))
        return nullptr;
    MapWindowPoints(window->GetHWND(), nullptr, reinterpret_cast<POINT*>(&client), 2);
    if (!PtInRect(&client, IntPointFromPoint(FloorPoint(point))))
        return nullptr;
    return window->FindViewAt(window->PortToViewPoint(point));
}

// ---- moving ----

void CView::DispatchMouseMoved(const CEventRecord& event)
{
    for (CPane* pane : m_subviews) {
        const CEventRecord inside = Moved(event, -pane->GetOriginInParent());
        if (pane->AcceptsMouseEvents() && pane->IsVisible() && pane->IsEnabled() &&
            IsInPane(*pane, inside.position))
            return pane->PointerMoved(inside);
    }
    SetMouseOverView(this, event);
    if (s_mouseOverView == this)
        MouseHover(event);
}

void CView::MouseHover(const CEventRecord& event)
{
    UpdateCursor(event);
    // A disabled view hears nothing of the pointer, but its tip may say why it is disabled.
    CView* tipped = FindViewAt(event.position);
    if (tipped->IsEnabled() || !tipped->AcceptsMouseEvents())
        tipped = this;
    tipped->ShowTip(Moved(event, GetOriginInPort() - tipped->GetOriginInPort()));
    const CMessengerWatch self(*this);
    tipped->UpdateHelpText();
    if (self.IsThere())
        MouseMoved(event);
}

void CView::UpdateCursor(const CEventRecord&)
{
    const auto tracker = CTracker::Current();
    if (!tracker || !tracker->HasBegun())
        CIconCursor::Get(kPointer_Arrow).Set();
}

CView* CView::GetMouseOverView()
{
    return s_mouseOverView;
}

void CView::SetMouseOverView(CView* view, const CEventRecord& event)
{
    if (s_mouseOverView == view)
        return;
    if (CView* const previous = std::exchange(*s_mouseOverView, view)) {
        CTip::HideActive();
        CTip::ClearHelpText();
        previous->MouseExit();
    }
    if (view && s_mouseOverView == view)
        view->MouseEnter(event);
}

void CView::ClearMouseOverView()
{
    SetMouseOverView(nullptr, {});
}

void CView::ForgetMouseOverView(const CView& view)
{
    if (s_mouseOverView == &view)
        ClearMouseOverView();
}

// ---- clicking ----

// While a subview handles the event, the port has the subview's origin and is clipped to what shows of it.
void CView::RouteButton(const CMouseEvent& event, void (CPane::*toSubview)(const CMouseEvent&),
                        void (CView::*here)(const CMouseEvent&))
{
    if (m_subviews.empty())
        return (this->*here)(event);
    const CContextState state(*m_context);
    CBRVRegion rest = state.GetClipRegion();
    for (CPane* pane : m_subviews) {
        if (!pane->IsVisible())
            continue;
        const CPointD origin = pane->GetOriginInParent();
        CBRVRegion region = pane->GetPaneRegion();
        region.Offset(origin);
        if (pane->AcceptsMouseEvents() && region.ContainsPoint(FloorPoint(event.position))) {
            region.Intersect(rest);
            region.Offset(-origin);
            m_port->ApplyState(state.GetOrigin() - origin, region);
            return (pane->*toSubview)(Moved(event, -origin));
        }
        rest.Subtract(region);
    }
    m_port->SetClipRegion(rest);
    (this->*here)(event);
}

void CView::RouteMouseDown(const CMouseEvent& event)
{
    RouteButton(event, &CPane::MouseDown, &CView::DispatchMouseDown);
}

void CView::RouteMouseUp(const CMouseEvent& event)
{
    RouteButton(event, &CPane::MouseUp, &CView::DispatchMouseUp);
}

namespace {

template <class Handler>
struct ByButton {
    Handler primary, context, tertiary, backward, forward;

    // Null for what is no button.
    Handler Get(CObjID button) const
    {
        if (button == kMouseButton_Primary)
            return primary;
        if (button == kMouseButton_Context)
            return context;
        if (button == kMouseButton_Tertiary)
            return tertiary;
        if (button == kMouseButton_Backward)
            return backward;
        if (button == kMouseButton_Forward)
            return forward;
        return nullptr;
    }
};

}  // namespace

// False when the present target refuses to give way: then the click is lost.
bool CView::TakeTargetForClick()
{
    const bool suppressesSurrenders = HasOption(kView_SupressSurrenders);
    if (!HasOption(kView_NoFocusOnClick) && IsTargetable())
        return IsTarget() || BecomeTarget(suppressesSurrenders);
    return suppressesSurrenders || CanCurrentTargetResign(0);
}

bool CView::HandleMultiClick(const CMouseEvent& event, uint32_t count)
{
    constexpr ByButton<bool (CView::*)(const CMouseEvent&, uint32_t)> kHandlers = {
        &CView::PrimaryMultiClick, &CView::ContextMultiClick, &CView::TertiaryMultiClick,
        &CView::BackwardMultiClick, &CView::ForwardMultiClick};
    const auto handler = kHandlers.Get(event.button);
    return handler && (this->*handler)(event, count);
}

void CView::DispatchMouseDown(const CMouseEvent& event)
{
    if (!TakeTargetForClick())
        return;
    const bool countsReleases = HasOption(kView_MultiOnMouseUp);
    const bool goesOn = s_click->Names(*this, event) && s_click->IsNear(event.position) &&
                        GetDoubleClickSeconds() >= event.time - s_click->time;
    if (!goesOn)
        BeginClickSequence(event);
    else if (!countsReleases)
        *s_click = {this, event.button, event.time, event.position, s_click->count + 1};
    if (!countsReleases && s_click->count > 1 && HandleMultiClick(event, s_click->count))
        return;

    constexpr ByButton<void (CView::*)(const CMouseEvent&)> kHandlers = {
        &CView::PrimaryMouseDown, &CView::ContextMouseDown, &CView::TertiaryMouseDown,
        &CView::BackwardMouseDown, &CView::ForwardMouseDown};
    if (const auto handler = kHandlers.Get(event.button))
        (this->*handler)(event);
}

void CView::DispatchMouseUp(const CMouseEvent& event)
{
    const bool countsReleases = HasOption(kView_MultiOnMouseUp);
    const double interval = GetDoubleClickSeconds() + (countsReleases ? kReleaseDelay : 0);
    if (!s_click->Names(*this, event) || interval < event.time - s_click->time) {
        ResetClickCount();
    } else if (countsReleases) {
        // The press has made it 1 already.
        if (++s_click->count > 2) {
            s_click->time = event.time;
            if (HandleMultiClick(event, s_click->count - 1))
                return;
        }
    }

    constexpr ByButton<void (CView::*)(const CMouseEvent&)> kHandlers = {
        &CView::PrimaryMouseUp, &CView::ContextMouseUp, &CView::TertiaryMouseUp, &CView::BackwardMouseUp,
        &CView::ForwardMouseUp};
    if (const auto handler = kHandlers.Get(event.button))
        (this->*handler)(event);
}

void CView::ResetClickCount()
{
    *s_click = {};
}

void CView::BeginClickSequence(const CMouseEvent& event)
{
    *s_click = {this, event.button, event.time, event.position, 1};
}

// ---- the wheel ----

bool CView::HandleWheel(const CEventRecord& event, int32_t axis, int32_t amount)
{
    return AcceptsMouseEvents() && WheelHook(event, axis, amount);
}

bool CView::CanHandleWheel(const CEventRecord& event)
{
    return AcceptsMouseEvents() && WheelQuery(event);
}

}  // namespace Velmar
