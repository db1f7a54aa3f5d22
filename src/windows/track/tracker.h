#pragma once
// Follows the pointer from the press of a button over a view until its release. Meanwhile it has the capture,
// scrolls the view when the pointer leaves it, and turns the window's messages into calls of its hooks.
//
// A view starts one in a mouse-down handler: CTracker::Start(std::make_shared<CSliderTracker>(*this, event)).
// All trackers of the framework are coalesced: starting returns at once, and from then on every window offers
// its messages to the current tracker first. The plain one runs a loop of its own until the track ends.

#include "foundation/run/timer.h"
#include "windows/view/context.h"

#include <memory>

namespace Velmar {

enum TrackerOption : uint32_t {
    kTrack_NoOptions = 0,
    kTrack_ScrollX = 1,  // scrolls by itself where the view can
    kTrack_ScrollY = 2,
    kTrack_Keys = 4,
    kTrack_ButtonDowns = 8,
    kTrack_Idle = 16,
    kTrack_KeepInside = 32,  // positions stay in the view's layout rectangle
};

class CTracker {
public:
    // Positions of events are in the view's coordinates.
    CTracker(CView& view, const CMouseEvent& startEvent, uint32_t options, const CPointD& scrollStep = {});
    // Without a view: positions are the window's.
    CTracker(CContext& context, const CMouseEvent& startEvent, uint32_t options);
    virtual ~CTracker();
    CTracker(const CTracker&) = delete;
    CTracker& operator=(const CTracker&) = delete;

    // Makes it the current tracker and begins.
    static void Start(std::shared_ptr<CTracker> tracker);
    // Hold on to it while it works: it may end in the meantime.
    static std::shared_ptr<CTracker> Current();

    CView* GetView() const { return m_view; }
    bool Tracks(const CView& view) const { return m_view == &view; }
    const CMouseEvent& GetStartEvent() const { return m_startEvent; }
    const CEventRecord& GetCurrentEvent() const { return m_currentEvent; }
    const CEventRecord& GetPreviousEvent() const { return m_previousEvent; }

    bool IsRunning() const { return m_isRunning; }
    bool HasBegun() const { return m_endIsDue; }  // only then it sees window messages
    void Stop() { m_isRunning = false; }
    virtual void Cancel();

    // Answers whether it changed anything.
    bool Step(const CEventRecord& event);
    // True when the window is not to handle the message itself.
    virtual bool HandleWindowMessage(CWindow&, const MSG&) { return false; }

    // How the view is drawn while it is tracked.
    virtual void DrawPane(const CViewRegion& request);
    virtual void DrawFrame(const CViewRegion& request);
    virtual void DrawTree(const CViewRegion& request);
    virtual void DrawContent(const CViewRegion& request);
    virtual void Draw(const CViewRegion& request);

protected:
    virtual void Run();
    void Begin();
    void End(bool cancelled);
    // The view's origin and clip region as the track keeps them.
    void ApplyDrawingState();

    // ---- hooks; one that answers false ends the track ----

    virtual void OnPrepare() {}
    virtual bool OnBegin() { return true; }
    virtual bool OnStep(bool /*moved*/, bool /*modifiersChanged*/) { return true; }
    virtual bool OnKey(CKeyboardMessage&) { return true; }
    virtual bool OnButtonDown(const CMouseEvent&) { return true; }
    virtual bool OnIdle(double /*time*/) { return true; }
    virtual void OnEnd(bool /*cancelled*/) {}
    virtual void OnFinish() {}

    virtual bool ShouldAutoScroll(const CPointD& point) const;
    virtual void WillAutoScroll(int32_t /*dx*/, int32_t /*dy*/) {}
    virtual void DidAutoScroll(int32_t /*dx*/, int32_t /*dy*/) {}
    virtual void PointsShifted(int32_t /*dx*/, int32_t /*dy*/) {}  // the stored positions moved by so much

    uint32_t m_options;

private:
    CView* m_view = nullptr;
    CContext* m_context;
    CPointD m_scrollStep;
    CPointD m_origin;
    CBRVRegion m_clipRegion;
    CBRVRegion m_scrollRegion;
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

    void Cancel() override;
    bool HandleWindowMessage(CWindow& window, const MSG& message) override;

protected:
    void Run() override;

private:
    void Tick(double now);

    CTimer m_timer{0.03};  // idle calls, and the end of a track that was stopped
};

}  // namespace Velmar
