#include "drawing/scale/scale_factor.h"

#include "foundation/base/platform.h"

#include <algorithm>

namespace Velmar {

VelmarSDKWrapper& VelmarSDKWrapper::Get(DpiMode mode)
{
    static VelmarSDKWrapper wrapper(mode);
    return wrapper;
}

bool IsTallestMonitorOver1080()
{
    LONG tallest = 0;
    const auto measure = [](HMONITOR, HDC, LPRECT rect, LPARAM result) -> BOOL {
        auto& height = *reinterpret_cast<LONG*>(result);
        height = std::max(height, rect->bottom - rect->top);
        return TRUE;
    };
    EnumDisplayMonitors(nullptr, nullptr, measure, reinterpret_cast<LPARAM>(&tallest));
    return tallest > 1080;
}

} // namespace Velmar
