#include "foundation/run/process.h"

#include <algorithm>

#include "foundation/error/reporter.h"
#include "foundation/ident/window_names.h"
#include "foundation/run/idler.h"
#include "foundation/run/timer.h"

namespace Velmar {

CProcess* CProcess::s_current;

CProcess::CProcess()
    : CExecutable(nullptr, {}, true, true, false, false)
{
    s_current = this;
    SetTargetState(true);
    m_idleTimer.Start();
}

CProcess::~CProcess()
{
    s_current = nullptr;
}

CProcessEvent* CProcess::PostEvent(std::unique_ptr<CProcessEvent> event)
{
    if (!event)
        return nullptr;
    const CCriticalSectionLock lock(m_eventLock);
    const auto place = std::find_if(m_events.begin(), m_events.end(), [&](const auto& waiting) {
        return waiting->GetPriority() >= event->GetPriority();
    });
    return m_events.insert(place, std::move(event))->get();
}

CProcessEvent* CProcess::PeekEvent()
{
    const CCriticalSectionLock lock(m_eventLock);
    return m_events.empty() ? nullptr : m_events.back().get();
}

void CProcess::RunNextEvent()
{
    std::unique_ptr<CProcessEvent> event;
    {
        const CCriticalSectionLock lock(m_eventLock);
        if (m_events.empty())
            return;
        event = std::move(m_events.back());
        m_events.pop_back();
    }
    event->Process();
}

void CProcess::CancelEvents(const CMessenger& messenger)
{
    std::vector<std::unique_ptr<CProcessEvent>> dropped;  // destroyed when the lock is free again
    const CCriticalSectionLock lock(m_eventLock);
    for (auto& event : m_events) {
        event->Forget(messenger);
        if (!event->IsValid())
            dropped.push_back(std::move(event));
    }
    std::erase(m_events, nullptr);
}

const wchar_t* CProcess::GetWindowClassName(uint32_t windowKind) const
{
    return GetDefaultWindowClassName(windowKind);
}

FourCharCode CProcess::GetWindowKindCode(uint32_t viewKind) const
{
    return GetDefaultWindowKindCode(viewKind);
}

bool CProcess::RunEventStep(uint32_t flags)
{
    bool handled = true;
    ReportExceptions([&] { handled = RunStep(flags); });
    return handled;
}

bool CProcess::RunStep(uint32_t flags)
{
    MSG waiting = {};
    const bool messageWaits = PeekMessageW(&waiting, nullptr, 0, 0, PM_NOREMOVE);
    if (const auto* event = PeekEvent()) {
        const int priority = event->GetPriority();
        if (priority > 0 || !messageWaits ||
            (priority == 0 && event->GetTime() <= MessageTimeSeconds(waiting))) {
            RunNextEvent();
            return true;
        }
    }

    const bool worksIdly = !(flags & kStep_NoIdleWork);
    const bool waits = !(flags & kStep_DontWait) && !(worksIdly && CIdler::HasTasks());
    MSG message = {};
    const int got =
        waits ? GetMessageW(&message, nullptr, 0, 0) : PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);
    if (got >= 0 && message.message == WM_QUIT) {
        StopForQuit(message);
        return true;
    }
    if (got > 0) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
        if (message.message != WM_TIMER && message.message != WM_PAINT)
            return true;
    }
    if (worksIdly)
        CIdler::RunNext();
    CTimer::FireDue(GetTimeSeconds());
    return false;
}

// The quit message is meant for the host's own loop: ours ends and hands it on.
void CProcess::StopForQuit(const MSG& quit)
{
    auto* running = CExecutable::GetCurrent();
    (running ? running : this)->StopWithParents(true);
    PostQuitMessage(static_cast<int>(quit.wParam));
}

}  // namespace Velmar
