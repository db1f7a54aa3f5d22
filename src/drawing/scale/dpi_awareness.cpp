/*
 * Asks user32.dll for the thread DPI functions by name, so a system that lacks them answers false,
 * and keeps each public function's first result in a static for all later callers.
 */
#include "drawing/scale/dpi_awareness.h"

#include "foundation/base/system_function.h"

namespace Velmar {

namespace {

constexpr auto kUser = L"user32.dll";

bool IsThreadPerMonitorAwareV2()
{
    const auto getContext =
        FindSystemFunction<decltype(&GetThreadDpiAwarenessContext)>(kUser, "GetThreadDpiAwarenessContext");
    const auto areEqual =
        FindSystemFunction<decltype(&AreDpiAwarenessContextsEqual)>(kUser, "AreDpiAwarenessContextsEqual");
    return getContext && areEqual && areEqual(getContext(), DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2);
}

bool SetThreadPerMonitorAwareV2()
{
    const auto setContext =
        FindSystemFunction<decltype(&SetThreadDpiAwarenessContext)>(kUser, "SetThreadDpiAwarenessContext");
    return setContext && setContext(DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2);
}

}  // namespace

bool IsPerMonitorAwareV2()
{
    // Asked before TrySetThreadPerMonitorAwareV2, this freezes the answer for the context the
    // thread had until then; a later switch no longer changes it.
    static const bool answer = IsThreadPerMonitorAwareV2();
    return answer;
}

bool TrySetThreadPerMonitorAwareV2()
{
    static const bool answer = SetThreadPerMonitorAwareV2();
    return answer;
}

int32_t GetDpiAwarenessFlag()
{
    return IsPerMonitorAwareV2() ? 8 : 2;
}

}  // namespace Velmar
