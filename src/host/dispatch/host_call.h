#pragma once

#include "foundation/error/service.h"
#include "foundation/run/process.h"

namespace Project {

// One call of the host's, while it is answered. Each thread of the host's may make calls, and one may call
// again from the message loop of a dialog. What the dialog needs outlives such an inner call: the framework's
// services, and its application object's place and keys.
class HostCall {
public:
    HostCall() = default;
    ~HostCall() { Velmar::CProcess::ReturnTo(m_outer); }
    HostCall(const HostCall&) = delete;
    HostCall& operator=(const HostCall&) = delete;

    // The framework's services die with the object of a run.
    static void EndRun()
    {
        if (!Velmar::CProcess::Current())
            Velmar::CService::ShutDown();
    }

private:
    Velmar::CProcess* m_outer = Velmar::CProcess::Current();
};

}  // namespace Project
