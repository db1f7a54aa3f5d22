#include "drawing/scale/dpi_awareness.h"

#include "foundation/base/platform.h"

namespace Velmar {

namespace {

// Looked up by name, as older systems lack the functions.
bool AskSystem()
{
    const HMODULE library = GetModuleHandleW(L"user32.dll");
    const auto getContext = reinterpret_cast<decltype(&GetThreadDpiAwarenessContext)>(
        reinterpret_cast<void*>(GetProcAddress(library, "GetThreadDpiAwarenessContext")));
    const auto areEqual = reinterpret_cast<decltype(&AreDpiAwarenessContextsEqual)>(
        reinterpret_cast<void*>(GetProcAddress(library, "AreDpiAwarenessContextsEqual")));
    return getContext && areEqual && areEqual(getContext(), DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2);
}

}  // namespace

bool IsPerMonitorAwareV2()
{
    static const bool answer = AskSystem();
    return answer;
}

int32_t GetDpiAwarenessFlag()
{
    return IsPerMonitorAwareV2() ? 8 : 2;
}

}  // namespace Velmar
