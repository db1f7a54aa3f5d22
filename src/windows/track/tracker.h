#pragma once
// Follows the pointer from the press of a button over a view until its release. Meanwhile it has the capture,
// scrolls the view when the pointer leaves it, and turns the window's messages into calls of its hooks.
//
// A view starts one in a mouse-down handler:
//
//     CTracker::Start(std::make_shared<CSliderTracker>(*this, event));
//
// All trackers of the framework are coalesced: starting returns at once, and from then on every window offers
// its messages to the current tracker first. The plain one runs a loop of its own until the track ends.
//
// An exception in a hook cancels the track and goes on to the caller.

#include "foundation/run/input_state.h"
#include "foundation/run/pointer_track.h"
#include "foundation/run/timer.h"
#include "windows/view/context.h"

#include <memory>

namespace Velmar {

enum TrackerOption : uint32_t {
    kTrack_NoOptions = 0,
    kTrack_ScrollX = 1,  // scrolls by itself where the view can
    kTrack_ScrollY = 2,
    kTrack_Keys = 4,  // a view gets them only while it is the target
    kTrack_ButtonDowns = 8,
    kTrack_Idle = 16,        // every 0.03 seconds
    kTrack_KeepInside = 32,  // positions stay in the view's layout rectangle
    kTrack_EscapeCancels = 64,
};

class CTracker : public CPointerTrack {
public:
    // Positions of events are in the view's coordinates. The step is the least that one scroll moves.
    CTracker(CView& view, const CMouseEvent& startEvent, uint32_t options = kTrack_NoOptions,
             const CPointD& scrollStep = {});
    // Without a view: positions are the window's.
    CTracker(CContext& context, const CMouseEvent& startEvent, uint32_t options = kTrack_NoOptions);
    virtual ~CTracker();
    CTracker(const CTracker&) = delete;
    CTracker& operator=(const CTracker&) = delete;

    // Makes it the current tracker and begins. One that is under way is cancelled.
    static void Start(std::shared_ptr<CTracker> tracker);
    // Hold on to it while it works: it may end in the meantime.
    static std::shared_ptr<CTracker> Current();
    // The current one when it tracks this view, else null.
    static std::shared_ptr<CTracker> Of(const CView& view);
    // The view is being destroyed: a track of it ends without another call of its hooks.
    static void ForgetView(const CView& view);

    CView* GetView() const { return m_view; }
    CContext* GetContext() const { return m_context; }
    const CMouseEvent& GetStartEvent() const { return m_startEvent; }
    const CEventRecord& GetCurrentEvent() const { return m_currentEvent; }
    const CEventRecord& GetPreviousEvent() const { return m_previousEvent; }

    CObjID GetButton() const override { return m_startEvent.button; }
    bool IsRunning() const override { return m_isRunning; }
    bool HasBegun() const { return m_endIsDue; }  // only then it sees window messages
    void Stop() override { m_isRunning = false; }
    void Finish();  // as if the button had been released
    void Cancel();

    // Also while it runs; then it holds from the next event on.
    void SetOption(uint32_t options, bool on) { SetFlagBit(m_options, options, on); }
    void SetScrollStep(const CPointD& step) { m_scrollStep = step; }

    bool Step(const CEventRecord& event) override;
    bool WantsIdle() const override { return HasOption(kTrack_Idle); }
    void Idle(double time) override;
    // True when the window is not to handle the message itself.
    virtual bool HandleWindowMessage(CWindow&, const MSG&) { return false; }

    // How the view is drawn while it is tracked: each stands in for the view's own operation.
    virtual void DrawPane(const CViewRegion& request);
    virtual void DrawFrame(const CViewRegion& request);
    virtual void DrawSubviews(const CViewRegion& request);
    virtual void DrawContent(const CViewRegion& request);
    virtual void Draw(const CViewRegion& request);
    virtual void DrawContentArea(const CViewRegion& request);
    virtual void DrawFrameArea(const CViewRegion& request);

protected:
    virtual void Run();
    // Answers whether the track goes on.
    bool Begin();
    virtual void End(bool cancelled);

    bool HasOption(TrackerOption option) const { return m_options & option; }
    bool WantsKeys() const;
    void Key(CKeyboardMessage& message);
    void ButtonDown(const CMouseEvent& event);

    // The rectangle between the press and the pointer, with the points under both.
    CRectD GetBand() const;
    // From the screen's coordinates to those of the track.
    CPointD ScreenToTrack(const CPointD& point);
    void ReleaseCapture();

    // ---- hooks; one that answers false ends the track ----

    virtual void OnPrepare() {}
    virtual bool OnBegin() { return true; }
    virtual bool OnStep(bool /*moved*/, bool /*modifiersChanged*/) { return true; }
    virtual bool OnKey(CKeyboardMessage&) { return true; }
    virtual bool OnButtonDown(const CMouseEvent&) { return true; }
    virtual bool OnIdle(double /*time*/) { return true; }
    virtual void OnEnd(bool /*cancelled*/) {}
    virtual void OnFinish() {}  // also when OnBegin has refused

    virtual bool ShouldAutoScroll(const CPointD& point) const;
    bool WouldAutoScroll(const CPointD& point) const;  // false where the view can't go on
    virtual void WillAutoScroll(int32_t /*dx*/, int32_t /*dy*/) {}
    virtual void DidAutoScroll(int32_t /*dx*/, int32_t /*dy*/) {}
    virtual void PointsShifted(int32_t /*dx*/, int32_t /*dy*/) {}  // the stored positions moved by so much

private:
    // The view's origin and clip region as the track keeps them.
    void ApplyDrawingState();
    CPointD GetScrollDistance(const CPointD& point) const;
    bool AutoScroll();

    CView* m_view = nullptr;
    CContext* m_context;  // null when the view has none: the track then does nothing
    uint32_t m_options;
    CPointD m_scrollStep;
    CPointD m_origin;
    CBRVRegion m_clipRegion;
    CBRVRegion m_scrollRegion;  // what an automatic scroll moves
    CMouseEvent m_startEvent;
    CEventRecord m_currentEvent;
    CEventRecord m_previousEvent;
    bool m_isRunning = false;
    bool m_finishIsDue = false;
    bool m_endIsDue = false;
    bool m_hasCapture = false;
};

class CCoalescedTracker : public CTracker {
public:
    using CTracker::CTracker;

    // Without the timer's steps the track gets no idle calls, and other work waits as long as the system
    // keeps our loop from running.
    void SetTimerSteps(bool on) { m_timerSteps = on; }
    bool GetTimerSteps() const { return m_timerSteps; }

    bool HandleWindowMessage(CWindow& window, const MSG& message) override;

protected:
    void Run() override;
    void End(bool cancelled) override;

private:
    bool Handle(CWindow& window, const MSG& message);
    bool HandleButton(CWindow& window, const MSG& message);
    bool HandleKey(CWindow& window, const MSG& message);
    void Tick(double now);

    CTimer m_timer{0.03};  // idle calls, and the end of a track that was stopped
    bool m_timerSteps = true;
};

}  // namespace Velmar
