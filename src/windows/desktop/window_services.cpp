/*
 * Connects the process's message handling to windows, views, tips and popups. Pointer events and
 * gestures go to the window under the pointer if it is visible and active, while keys and the menu
 * bar go by the messenger's current target.
 */
#include "foundation/run/window_services.h"

#include "foundation/run/gesture.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "windows/desktop/desktop.h"
#include "windows/popup/popup.h"
#include "windows/tips/tip.h"
#include "windows/track/tracker.h"
#include "windows/window/window.h"

namespace Velmar {

// While a button is down the tracker hears of the pointer, and while something is dragged the drop target. A
// track that has ended may still be at work, when the button has opened a dialog.
void TrackHover(const CEventRecord& record)
{
    // IsRunning is asked as well because a tracker can still be current after its track has ended;
    // hovering must work again then.
    if (const auto tracker = CTracker::Current(); tracker && tracker->IsRunning())
        return;
    auto* window = CWindow::FromPoint(record.position);
    // Leaving for a window that can't react also ends the hover, or the last view would stay
    // marked.
    if (!window || !window->IsVisible() || !window->IsActive())
        return CView::ClearMouseOverView();
    if (window == CDesktop::Instance()->GetDragWindow())
        return;
    CEventRecord event = record;
    // The position goes from screen to port to local coordinates, which the bounds region is
    // tested in. The caller's record stays unchanged.
    event.position = window->PortToLocal(window->ScreenToPortPoint(record.position));
    if (window->GetBoundsRegion().ContainsPoint(event.position))
        window->DispatchMouseMoved(event);
    else
        CView::ClearMouseOverView();
}

template <class Gesture>
static void Forward(const Gesture& gesture, void (CWindow::*handle)(const Gesture&))
{
    auto* window = CWindow::FromPoint(gesture.GetRecord().position);
    // A gesture over an inactive or hidden window is dropped, not passed to another one.
    if (window && window->IsVisible() && window->IsActive())
        (window->*handle)(gesture);
}

void CProcess::ForwardGesture(const CMagnifyGesture& gesture)
{
    Forward(gesture, &CWindow::HandleMagnify);
}

void CProcess::ForwardGesture(const CRotateGesture& gesture)
{
    Forward(gesture, &CWindow::HandleRotate);
}

void CProcess::ForwardGesture(const CSwipeGesture& gesture)
{
    Forward(gesture, &CWindow::HandleSwipe);
}

void ClearMouseOver()
{
    CView::ClearMouseOverView();
}

bool OfferToTipsAndPopups(const MSG& message)
{
    // Tips only listen; the popup's answer alone decides whether the message is used up.
    CTip::RelayEvent(message);
    return CPopup::OfferMessage(message);
}

static CWindow* GetTargetWindow()
{
    auto* target = CMessenger::GetCurrentTarget();
    // The target may belong to something other than a window, which gives null as no target does.
    return target ? dynamic_cast<CWindow*>(target->GetExecutableFromMessenger()) : nullptr;
}

CProcessMenuBar* GetActiveMenuBar()
{
    const auto* window = GetTargetWindow();
    return window ? dynamic_cast<CProcessMenuBar*>(window->GetWindowMenuBar()) : nullptr;
}

bool OfferKeyToWindows(CKeyboardMessage& message)
{
    // Enter never reaches the floating windows here: it presses the target window's button, and
    // without one the key counts as not taken.
    if (!message.IsEnter())
        return CWindow::OfferKeyToFloatingWindows(message);
    const auto* window = GetTargetWindow();
    auto* button = window ? window->GetEnterButton() : nullptr;
    return button && button->Press();
}

void SetApplicationActive(bool active)
{
    // Doesn't create the desktop just for this. One made later reads the state from the process in
    // its constructor.
    if (auto* desktop = CDesktop::Instance(false))
        desktop->SetApplicationActive(active);
}

}  // namespace Velmar
