#include "drawing/scale/dpi_awareness.h"

#include "foundation/base/system_function.h"

namespace Velmar {

namespace {

bool IsThreadPerMonitorAwareV2()
{
    constexpr auto user = L"user32.dll";
    const auto getContext =
        FindSystemFunction<decltype(&GetThreadDpiAwarenessContext)>(user, "GetThreadDpiAwarenessContext");
    const auto areEqual =
        FindSystemFunction<decltype(&AreDpiAwarenessContextsEqual)>(user, "AreDpiAwarenessContextsEqual");
    return getContext && areEqual && areEqual(getContext(), DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2);
}

}  // namespace

bool IsPerMonitorAwareV2()
{
    static const bool answer = IsThreadPerMonitorAwareV2();
    return answer;
}

int32_t GetDpiAwarenessFlag()
{
    return IsPerMonitorAwareV2() ? 8 : 2;
}

}  // namespace Velmar
