#pragma once

#include "foundation/error/service.h"
#include "foundation/run/process.h"
#include "imaging/heap/virtual_heap.h"

namespace Project {

// One call of the host's, while it is answered. The host may call again from the message loop of a dialog.
// What the dialog needs outlives such an inner call: the framework's services, and its application object's
// place and keys.
class HostCall {
public:
    HostCall() { ++s_depth; }
    ~HostCall()
    {
        --s_depth;
        if (m_outer)
            m_outer->MakeCurrent();
    }
    HostCall(const HostCall&) = delete;
    HostCall& operator=(const HostCall&) = delete;

    // The framework's services die with the object of a run.
    static void EndRun()
    {
        if (s_depth > 1)
            return;
        Velmar::CService::ShutDown();
        Velmar::SetMemoryAllocator(nullptr);
    }

private:
    static inline int32_t s_depth = 0;

    Velmar::CProcess* m_outer = s_depth ? Velmar::CProcess::Current() : nullptr;
};

}  // namespace Project
