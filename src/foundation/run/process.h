#pragma once
// The application object: the root of the run-time tree. It pumps the messages for every modal loop and keeps
// the events that wait for it. One exists at a time.

#include <memory>
#include <vector>

#include "foundation/base/four_char.h"
#include "foundation/run/critical_section.h"
#include "foundation/run/event.h"
#include "foundation/run/executable.h"
#include "foundation/run/timer.h"

namespace Velmar {

class CProcess : public CExecutable {
public:
    CProcess();
    ~CProcess() override;

    static CProcess* Current() { return s_current; }

    enum StepFlag : uint32_t { kStep_DontWait = 1, kStep_NoIdleWork = 2 };

    // Handles one event or message and answers true; without one it does idle work and answers false. No
    // exception leaves the step.
    virtual bool RunEventStep(uint32_t flags);

    // Any thread may post. The answer is the queued event.
    virtual CProcessEvent* PostEvent(std::unique_ptr<CProcessEvent> event);
    virtual CProcessEvent* PeekEvent();
    virtual void RunNextEvent();
    // Makes every waiting event forget the messenger and drops those that are left without work.
    virtual void CancelEvents(const CMessenger& messenger);

    virtual const wchar_t* GetWindowClassName(uint32_t windowKind) const;
    virtual FourCharCode GetWindowKindCode(uint32_t viewKind) const;
    virtual void UpdateMenuBar() {}

private:
    bool RunStep(uint32_t flags);
    void StopForQuit(const MSG& quit);

    static CProcess* s_current;

    CCriticalSection m_eventLock;
    std::vector<std::unique_ptr<CProcessEvent>> m_events;  // the highest priority last
    CTimer m_idleTimer{0.1};                               // wakes a waiting loop
};

}  // namespace Velmar
