#pragma once
// Calls back each time its interval has passed. A timer whose owner has a native window is driven by the
// system and also fires while others pump the messages; any other one fires from the framework's own loops.

#include "foundation/base/platform.h"
#include "foundation/run/link.h"

#include <functional>

namespace Velmar {

class CMessenger;

class CTimer : public CLink<CTimer> {
public:
    // Gets the time now and the seconds since the timer fired last. It may stop or delete any timer.
    using Callback = std::function<void(CTimer& timer, double now, double elapsed)>;

    // A new timer is stopped. The owner, a window, may be null and must outlive the timer.
    explicit CTimer(double interval = 1.0, Callback callback = {}, CMessenger* owner = nullptr);
    virtual ~CTimer();

    void Start();
    void Stop();
    void SetRunning(bool running);
    void Restart();
    bool IsRunning() const { return IsLinked(); }

    double GetInterval() const { return m_interval; }
    void SetInterval(double seconds);
    void SetCallback(Callback callback) { m_callback = std::move(callback); }
    void ClearCallback() { m_callback = {}; }
    void SetOwner(CMessenger* owner) { m_owner = owner; }
    // The system's number for it; 0 when it is stopped.
    UINT_PTR GetTimerId() const { return m_timerId; }

    // Fires the timer when it runs: if its interval has passed, or in any case.
    void FireIfDue(double now);
    void FireAt(double now);
    void FireNow();

    // Fires all due timers that no window drives, and reports their exceptions. Does nothing inside a
    // callback that it runs.
    static void FireDue(double now);

    // Shortens the wait to what is left until a running timer is due. A negative wait has no end yet.
    static void TimeUntilDue(double now, double& wait);
    void TimeUntilThisIsDue(double now, double& wait) const;

protected:
    virtual void Fire(double now, double elapsed);
    virtual void Started() {}
    virtual void Stopped() {}

private:
    static void CALLBACK TimerProcedure(HWND window, UINT message, UINT_PTR id, DWORD time);

    void StartSystemTimer();
    void KillSystemTimer();

    double m_interval;
    double m_lastTime;
    Callback m_callback;
    CMessenger* m_owner;
    bool m_isFiring = false;  // from the system
    HWND m_window = nullptr;  // the one that drives the timer
    UINT_PTR m_timerId = 0;
};

}  // namespace Velmar
