#include "drawing/scale/dpi_awareness.h"

#include "foundation/base/platform.h"

namespace Velmar {

bool IsPerMonitorAwareV2()
{
    static const bool answer = AreDpiAwarenessContextsEqual(GetThreadDpiAwarenessContext(),
                                                            DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2);
    return answer;
}

int32_t GetDpiAwarenessFlag()
{
    return IsPerMonitorAwareV2() ? 8 : 2;
}

}  // namespace Velmar
