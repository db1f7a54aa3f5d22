#pragma once
// The way of every caught exception to the user. Boundaries that no exception may pass (the event step, idle
// tasks, timers, window procedures, the host's entry points) run their work in ReportExceptions.

#include "foundation/error/service.h"

namespace Velmar {

class CException;

class CReporter {
public:
    static CReporter* Instance(bool create = true) { return CServiceT<CReporter>::Instance(create); }

    virtual ~CReporter() = default;

    // Shows an alert; or beeps, or does nothing, as the exception wants it. While an alert is open it only
    // beeps, and where nobody may be asked anything, it leaves the report to the result of the run.
    virtual void Report(const CException& exception);
    virtual void ReportUnknown();

private:
    bool m_isAlertOpen = false;
};

// Inside a catch block: reports what was caught, whatever it is. When even that fails, it beeps.
void ReportCurrentException() noexcept;

// Answers whether the work ended without an exception.
template <class Work>
bool ReportExceptions(Work work) noexcept
{
    try {
        work();
        return true;
    } catch (...) {
        ReportCurrentException();
        return false;
    }
}

}  // namespace Velmar
