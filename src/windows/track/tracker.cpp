/*
 * Follows the pointer from a press to the release. Start makes a tracker the current one and calls
 * Run; Begin prepares the track and takes the capture, Step turns each event into track
 * coordinates, scrolls and calls OnStep, and End runs the closing hooks that are due. CTracker
 * loops inside Run, while CCoalescedTracker returns from it and lives on window messages and a
 * timer. Hooks may cancel the track, start another or remove the view, so the code looks again at
 * its state after them. s_all lists each living tracker, so ForgetView reaches those no longer
 * current.
 */
#include "windows/track/tracker.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/idler.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "foundation/run/thread_variable.h"
#include "windows/pane/pane.h"
#include "windows/view/context_state.h"
#include "windows/window/window.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

bool SamePixel(const CPointD& a, const CPointD& b)
{
    return IntPointFromPoint(a) == IntPointFromPoint(b);
}

// Right and bottom lie outside the rectangle: in 0 to 100, 150 becomes 99. The lower edge is
// applied last, so an empty rectangle gives its left and top.
CPointD ClampPointToRect(const CPointD& point, const CRectD& rect)
{
    return {std::max(rect.left, std::min(point.x, rect.right - 1)),
            std::max(rect.top, std::min(point.y, rect.bottom - 1))};
}

bool IsHeld(CObjID button, WPARAM buttons)
{
    return (button == kMouseButton_Primary && buttons & MK_LBUTTON) ||
           (button == kMouseButton_Context && buttons & MK_RBUTTON) ||
           (button == kMouseButton_Tertiary && buttons & MK_MBUTTON);
}

// Where a mouse message happened, on the screen.
CEventRecord PointerOf(const CWindow& window, const MSG& message)
{
    POINT point{GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)};
    // A wheel message already has screen coordinates; the others have client coordinates.
    if (message.message != WM_MOUSEWHEEL)
        ClientToScreen(window.GetHWND(), &point);
    return {PointFromIntPoint(point), GetModifierState(true), GetTimeSeconds()};
}

// How far to scroll for a pointer that has left the visible part, from low to high, along an axis.
double DistanceBeyond(double x, double low, double high, double step)
{
    // The step is the least distance: with 0 to 100 and step 16, -5 gives -16, -40 gives -40, 100
    // gives 16 and 130 gives 31.
    if (x < low)
        return -std::max(low - x, step);
    return x >= high ? std::max(x - high + 1, step) : 0;
}

CThreadVariable<std::shared_ptr<CTracker>> s_current;
CThreadVariable<std::vector<CTracker*>> s_all;  // a hook of one may start another

}  // namespace

CTracker::CTracker(CView& view, const CMouseEvent& startEvent, uint32_t options, const CPointD& scrollStep)
    : m_view(&view)
    , m_context(view.GetContext())
    , m_options(options)
    , m_scrollStep(scrollStep)
    , m_startEvent(startEvent)
{
    s_all->push_back(this);
}

CTracker::CTracker(CContext& context, const CMouseEvent& startEvent, uint32_t options)
    : m_context(&context)
    , m_options(options)
    , m_startEvent(startEvent)
{
    s_all->push_back(this);
}

CTracker::~CTracker()
{
    std::erase(*s_all, this);
}

// ---- the current tracker -------------------------------------------------------------------------------

void CTracker::Start(std::shared_ptr<CTracker> tracker)
{
    // The copy keeps the former tracker alive while Cancel clears s_current.
    if (const auto previous = *s_current; previous && previous->HasBegun())
        previous->Cancel();
    // Set before Run, because Begin gives up a track that isn't the current one. The parameter
    // keeps the tracker alive should a hook replace it.
    s_current = tracker;
    tracker->Run();
}

std::shared_ptr<CTracker> CTracker::Current()
{
    return s_current;
}

std::shared_ptr<CTracker> CTracker::Of(const CView& view)
{
    return *s_current && (*s_current)->m_view == &view ? *s_current : nullptr;
}

void CTracker::ForgetView(const CView& view)
{
    const auto current = *s_current;
    for (auto* tracker : *s_all) {
        if (tracker->m_view != &view && tracker->m_context != &view)
            continue;
        // With nothing due, End calls no more hooks for a view that is going away.
        tracker->m_endIsDue = tracker->m_finishIsDue = false;
        tracker->m_view = nullptr;
        tracker->m_context = nullptr;
    }
    if (current && !current->m_context)
        current->Cancel();
}

// ---- from the press to the release ---------------------------------------------------------------------

void CTracker::Run()
{
    try {
        if (Begin()) {
            while (m_isRunning) {
                m_context->PrepareDC();
                CProcess::Current()->RunTrackingStep(*this);
            }
        }
        m_currentEvent.time = GetTimeSeconds();
        End(false);
    } catch (...) {
        // If a hook in End itself has thrown, its flag is already cleared, so this call runs just
        // the hooks still due.
        End(true);
        throw;
    }
}

bool CTracker::Begin()
{
    if (!m_context)
        return false;
    const CContextState state(*m_context);
    m_isRunning = true;
    if (m_view) {
        m_origin = state.GetOrigin();
        m_clipRegion = state.GetClipRegion();
        // The clip region may leave out the places of subviews, but they scroll along with the
        // rest.
        m_scrollRegion = m_view->CountSubviews() > 0 ? m_view->GetBoundsRegion() : m_clipRegion;
        if (HasOption(kTrack_KeepInside))
            m_startEvent.position = ClampPointToRect(m_startEvent.position, m_view->GetLayoutRect());
    }
    m_currentEvent = m_previousEvent = m_startEvent;
    ApplyDrawingState();
    // A hook may cancel the track, start another one or take the view away.
    const auto isCurrent = [this] { return s_current->get() == this; };
    OnPrepare();
    if (!isCurrent())
        return false;
    // From here on OnFinish is owed for OnPrepare, even if OnBegin refuses; OnEnd is owed only
    // once OnBegin has agreed.
    m_finishIsDue = true;
    ApplyDrawingState();
    if (!OnBegin() || !isCurrent())
        return false;
    m_endIsDue = true;
    m_hasCapture = true;
    m_context->SetCapture();
    m_context->PrepareDC();
    m_currentEvent.time = GetTimeSeconds();
    return true;
}

// May be called at any stage and again from a hook: each closing hook runs only while its flag is
// set, and the flag is cleared before the call. The guard resets s_current only if no hook has put
// another tracker there.
void CTracker::End(bool cancelled)
{
    // Views ask for the current tracker until the last hook has run, however that ends.
    struct CurrentTracker {
        const std::shared_ptr<CTracker> tracker = s_current;
        const CTracker* const self;
        ~CurrentTracker()
        {
            if (s_current->get() == self)
                s_current = nullptr;
        }
    } const current{.self = this};

    m_isRunning = false;
    ReleaseCapture();
    if (std::exchange(m_endIsDue, false)) {
        ApplyDrawingState();
        OnEnd(cancelled);
    }
    if (std::exchange(m_finishIsDue, false)) {
        ApplyDrawingState();
        OnFinish();
    }
}

void CTracker::Finish()
{
    Stop();
    ClearEvents();
    End(false);
}

void CTracker::Cancel()
{
    End(true);
}

void CTracker::ReleaseCapture()
{
    if (std::exchange(m_hasCapture, false))
        ::ReleaseCapture();  // also when the context is being destroyed
}

// ---- events --------------------------------------------------------------------------------------------

bool CTracker::Step(const CEventRecord& event)
{
    if (!m_context)
        return false;
    m_currentEvent = event;
    m_currentEvent.position = ScreenToTrack(event.position);
    const bool scrolled = m_view && AutoScroll();
    if (!HasBegun())  // who heard of the scrolling has ended the track
        return true;
    // Comes after AutoScroll, which needs to see how far outside the pointer is.
    if (m_view && HasOption(kTrack_KeepInside))
        m_currentEvent.position = ClampPointToRect(m_currentEvent.position, m_view->GetLayoutRect());

    // Scrolling counts as a movement, since the content has moved under a resting pointer.
    const bool moved = scrolled || !SamePixel(m_previousEvent.position, m_currentEvent.position);
    const bool modifiersChanged = m_previousEvent.modifiers != m_currentEvent.modifiers;
    if (!moved && !modifiersChanged)
        return false;
    ApplyDrawingState();
    if (!OnStep(moved, modifiersChanged))
        Stop();
    // Updated after OnStep, so that the hook can compare both events. A step that is skipped
    // leaves it alone, so small movements add up.
    m_previousEvent = m_currentEvent;
    return true;
}

// A hook that answers false only stops the track, here as in ButtonDown and Idle. End follows from
// Run's loop or from the next Tick.
void CTracker::Key(CKeyboardMessage& message)
{
    ApplyDrawingState();
    if (!OnKey(message))
        Stop();
}

void CTracker::ButtonDown(const CMouseEvent& event)
{
    ApplyDrawingState();
    if (!OnButtonDown(event))
        Stop();
}

void CTracker::Idle(double time)
{
    ApplyDrawingState();
    if (!OnIdle(time))
        Stop();
}

bool CTracker::WantsKeys() const
{
    return HasOption(kTrack_Keys) && (!m_view || m_view->IsTarget());
}

CRectD CTracker::GetBand() const
{
    const CPointD& from = m_startEvent.position;
    const CPointD& to = m_currentEvent.position;
    // One is added because right and bottom lie outside: from (10, 10) to (4, 20) the band is 4,
    // 10, 11, 21, and it is never empty.
    return {std::min(from.x, to.x), std::min(from.y, to.y), std::max(from.x, to.x) + 1,
            std::max(from.y, to.y) + 1};
}

// Needs a context, which Step checks for. With a view, the track's own origin has to be applied
// before the conversion.
CPointD CTracker::ScreenToTrack(const CPointD& point)
{
    if (!m_view)
        return m_context->PortToLocal(m_context->ScreenToPortPoint(point));
    const CPortState state(*m_context);
    ApplyDrawingState();
    return m_context->ScreenToLocalPoint(point);
}

void CTracker::ApplyDrawingState()
{
    if (m_view && m_context)
        m_context->ApplyState(m_origin, m_clipRegion);
}

// ---- scrolling a view that the pointer has left --------------------------------------------------------

bool CTracker::ShouldAutoScroll(const CPointD& point) const
{
    return m_view->IsOutsideBounds(point);
}

bool CTracker::WouldAutoScroll(const CPointD& point) const
{
    return GetScrollDistance(point) != CPointD();
}

CPointD CTracker::GetScrollDistance(const CPointD& point) const
{
    if (!m_view || !(m_options & (kTrack_ScrollX | kTrack_ScrollY)) ||
        !ShouldAutoScroll({Floor(point.x), Floor(point.y)}))
        return {};
    const CRectD& bounds = m_view->GetBounds();
    CPointD distance;
    if (HasOption(kTrack_ScrollX) && m_view->IsXScrollable())
        distance.x = DistanceBeyond(point.x, bounds.left, bounds.right, m_scrollStep.x);
    if (HasOption(kTrack_ScrollY) && m_view->IsYScrollable())
        distance.y = DistanceBeyond(point.y, bounds.top, bounds.bottom, m_scrollStep.y);
    if (distance == CPointD())
        return {};
    // What counts is how far the view can still go: at 90 of 100, a distance of 16 shrinks to 10,
    // and at the end to 0, which stops the scrolling.
    const CPointD position = m_view->GetScrollPosition();
    const CPointD reached = m_view->ClampScrollPosition(position + distance);
    return {reached.x - position.x, reached.y - position.y};
}

// Answers whether the view has scrolled.
bool CTracker::AutoScroll()
{
    const CPointD distance = GetScrollDistance(m_currentEvent.position);
    if (distance == CPointD())
        return false;

    const CPointI whole = IntPointFromPoint(distance);
    const CContextState state(*m_context);
    ApplyDrawingState();
    WillAutoScroll(whole.x, whole.y);
    m_context->ApplyState(m_origin, m_scrollRegion);
    m_view->ScrollBy(distance.x, distance.y, true, true);
    // Scrolling may end the track, and then the view may be gone too.
    if (!HasBegun())
        return true;
    if (m_view->HasOption(kView_BigCoordinates)) {
        // The bounds stay and the content moves under them.
        const CPointD back{-distance.x, -distance.y};
        // Scrolling by 16 takes a start at 50 to 34, so it stays on the same content.
        m_startEvent.position = m_startEvent.position + back;
        m_previousEvent.position = m_previousEvent.position + back;
        PointsShifted(-whole.x, -whole.y);
    } else {
        // Here the positions stay as they are, and the origin moves with the content instead.
        m_origin = m_origin + distance;
        m_scrollRegion.Offset(distance);
    }
    // Subviews may have moved, so their places are cut out of the scroll region afresh.
    m_clipRegion = m_scrollRegion;
    m_view->SubtractSubviews(m_clipRegion);
    ApplyDrawingState();
    DidAutoScroll(whole.x, whole.y);
    return true;
}

// ---- drawing -------------------------------------------------------------------------------------------

void CTracker::DrawPane(const CViewRegion& request)
{
    if (auto* pane = dynamic_cast<CPane*>(m_view))
        pane->DrawPaneContent(request);
}

void CTracker::DrawFrame(const CViewRegion& request)
{
    if (auto* pane = dynamic_cast<CPane*>(m_view))
        pane->DrawBorder(request);
}

void CTracker::DrawSubviews(const CViewRegion& request)
{
    // This method and those below need a view, unlike the two above, where a null view draws
    // nothing.
    m_view->DrawSubviews(request);
}

void CTracker::DrawContent(const CViewRegion& request)
{
    m_view->DrawContent(request);
}

void CTracker::Draw(const CViewRegion& request)
{
    m_view->Draw(request);
}

void CTracker::DrawContentArea(const CViewRegion& request)
{
    m_view->DrawContentArea(request);
}

void CTracker::DrawFrameArea(const CViewRegion& request)
{
    m_view->DrawFrameArea(request);
}

// ---- following the windows' messages -------------------------------------------------------------------

void CCoalescedTracker::Run()
{
    try {
        m_timer.SetOwner(GetContext());
        // Captures nothing and looks up the current tracker, so a late tick can't reach one that
        // is gone, and the shared pointer holds the tracker during Tick.
        m_timer.SetCallback([](CTimer&, double now, double) {
            if (const auto tracker = std::dynamic_pointer_cast<CCoalescedTracker>(Current()))
                tracker->Tick(now);
        });
        // When Begin refuses, End still has to run OnFinish if it is due and clear s_current.
        if (Begin())
            m_timer.Start();
        else
            End(false);
    } catch (...) {
        End(true);
        throw;
    }
}

void CCoalescedTracker::End(bool cancelled)
{
    // Stopped first, so that no tick comes in while the closing hooks run.
    m_timer.Stop();
    CTracker::End(cancelled);
}

// While the button is down the system may keep our loop from running, so its idle work is done here.
void CCoalescedTracker::Tick(double now)
{
    if (!HasBegun())
        return;
    try {
        if (m_timerSteps && WantsIdle() && IsRunning())
            Idle(now);
        // Also without steps: another program may have got the button's release.
        if (!IsRunning())
            End(false);
    } catch (...) {
        End(true);
        throw;
    }
    if (!m_timerSteps)
        return;
    if (auto* process = CProcess::Current())
        process->RunNextEvent();
    CIdler::RunNext();
    CTimer::FireDue(now);
}

bool CCoalescedTracker::HandleWindowMessage(CWindow& window, const MSG& message)
{
    if (!HasBegun())
        return false;
    try {
        return Handle(window, message);
    } catch (...) {
        End(true);
        throw;
    }
}

bool CCoalescedTracker::Handle(CWindow& window, const MSG& message)
{
    switch (message.message) {
    case WM_MOUSEMOVE:
        // A movement without the button means that its release went elsewhere, so the track
        // finishes.
        if (IsHeld(GetButton(), message.wParam))
            FeedTrack(*this, PointerOf(window, message));
        else
            Finish();
        return true;
    case WM_MOUSEWHEEL:
        // Fed as a step but not taken, so that the window can still act on it.
        FeedTrack(*this, PointerOf(window, message));
        return false;
    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_CHAR:
    case WM_DEADCHAR:
    case WM_SYSKEYDOWN:
    case WM_SYSKEYUP:
    case WM_SYSCHAR:
    case WM_SYSDEADCHAR:
        return HandleKey(window, message);
    case WM_SHOWWINDOW:
        // Only a window that ShowWindow hides ends the track; a nonzero lParam names another
        // cause, such as the owner being minimised.
        if (message.wParam != 0 || message.lParam != 0)
            return false;
        [[fallthrough]];
    case WM_CANCELMODE:
        // No button release need follow, so the pen's pending press is ended here.
        window.GetPenInput().Reset();
        Cancel();
        return false;
    default:
        return HandleButton(window, message);
    }
}

bool CCoalescedTracker::HandleButton(CWindow& window, const MSG& message)
{
    const CMouseEvent button(message);
    if (button.kind == kMessage_MouseUp && button.button == GetButton()) {
        Finish();
        return true;
    }
    if (button.kind != kMessage_MouseDown || !HasOption(kTrack_ButtonDowns) || !IsRunning())
        return false;
    CEventRecord event = PointerOf(window, message);
    event.position = ScreenToTrack(event.position);
    ButtonDown({event, button.button, button.kind});
    return true;
}

bool CCoalescedTracker::HandleKey(CWindow& window, const MSG& message)
{
    if (!IsRunning())
        return false;
    const bool isUp = message.message == WM_KEYUP || message.message == WM_SYSKEYUP;
    // The repeat bit is the key's previous state, which is set in every release too, so releases
    // are left out.
    const bool isRepeating = !isUp && HIWORD(message.lParam) & KF_REPEAT;
    CKeyboardMessage key(message.message, message.wParam, message.lParam, isRepeating);
    // Checked before WantsKeys, so Escape cancels even when the track takes no keys or its view
    // isn't the target.
    if (HasOption(kTrack_EscapeCancels) && key.IsEscape()) {
        Cancel();
        return true;
    }
    if (!WantsKeys())
        return false;
    if (message.message == WM_SYSKEYDOWN)
        window.ShowAcceleratorCues(true);
    Key(key);
    return true;
}

}  // namespace Velmar
