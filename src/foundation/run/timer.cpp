#include "foundation/run/timer.h"

#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/run/messenger.h"
#include "foundation/run/thread_variable.h"
#include "foundation/run/time.h"

namespace Velmar {

namespace {

CThreadVariable<bool> s_isFiring;

}  // namespace

CTimer::CTimer(double interval, Callback callback, CMessenger* owner)
    : m_interval(interval)
    , m_lastTime(GetTimeSeconds())
    , m_callback(std::move(callback))
    , m_owner(owner)
{
}

CTimer::~CTimer()
{
    KillSystemTimer();
}

void CTimer::Start()
{
    SetRunning(true);
}
void CTimer::Stop()
{
    SetRunning(false);
}

void CTimer::SetRunning(bool running)
{
    if (running == IsRunning())
        return;
    if (running) {
        StartSystemTimer();
        m_lastTime = GetTimeSeconds();
        m_isFiring = false;
        LinkBefore(nullptr);
        Started();
    } else {
        Unlink();
        KillSystemTimer();
        Stopped();
    }
}

void CTimer::Restart()
{
    m_lastTime = GetTimeSeconds();
    if (IsRunning())
        StartSystemTimer();
}

void CTimer::SetInterval(double seconds)
{
    if (seconds == m_interval)
        return;
    m_interval = seconds;
    if (IsRunning())
        Restart();
}

void CTimer::StartSystemTimer()
{
    KillSystemTimer();
    const auto elapse = static_cast<UINT>(SecondsToMilliseconds64(m_interval));
    m_window = m_owner ? m_owner->GetNativeWindow() : nullptr;
    // Without a window the system's timer only wakes the message loop, which then calls FireDue.
    m_timerId = m_window ? SetTimer(m_window, reinterpret_cast<UINT_PTR>(this), elapse, TimerProcedure)
                         : SetTimer(nullptr, 0, elapse, nullptr);
    if (m_timerId == 0)
        OSThrowLast();
}

void CTimer::KillSystemTimer()
{
    if (m_timerId != 0)
        KillTimer(m_window, m_timerId);
    m_timerId = 0;
    m_window = nullptr;
}

void CTimer::TimerProcedure(HWND, UINT, UINT_PTR id, DWORD time)
{
    // A message may still be under way when its timer is gone.
    auto* timer = First();
    while (timer && reinterpret_cast<UINT_PTR>(timer) != id)
        timer = Next(timer);
    // The alert about a failure pumps messages: without the flag the timer would soon raise the next one.
    if (!timer || timer->m_isFiring)
        return;
    timer->m_isFiring = true;
    const CCursor place(timer);
    ReportExceptions([&] { timer->FireAt(TicksToClockSeconds(time)); });
    if (place.Get() == timer)
        timer->m_isFiring = false;
}

void CTimer::Fire(double now, double elapsed)
{
    // The callback may replace itself or delete the timer.
    if (const auto callback = m_callback)
        callback(*this, now, elapsed);
}

void CTimer::FireAt(double now)
{
    if (!IsRunning())
        return;
    const double elapsed = now - m_lastTime;
    m_lastTime = now;
    Fire(now, elapsed);
}

void CTimer::FireNow()
{
    FireAt(GetTimeSeconds());
}

void CTimer::FireIfDue(double now)
{
    if (!m_window && now - m_lastTime >= m_interval)
        FireAt(now);
}

void CTimer::FireDue(double now)
{
    if (s_isFiring)
        return;
    s_isFiring = true;
    for (CCursor next(First()); auto* timer = next.Get();) {
        next.Advance();
        ReportExceptions([&] { timer->FireIfDue(now); });
    }
    s_isFiring = false;
}

void CTimer::TimeUntilThisIsDue(double now, double& wait) const
{
    if (!IsRunning())
        return;
    const double remaining = m_lastTime + m_interval - now;
    if (remaining <= 0)
        wait = 0;
    else if (wait < 0 || wait > remaining)
        wait = remaining;
}

void CTimer::TimeUntilDue(double now, double& wait)
{
    for (const auto* timer = First(); timer; timer = Next(timer))
        timer->TimeUntilThisIsDue(now, wait);
}

}  // namespace Velmar
