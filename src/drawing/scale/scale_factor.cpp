/*
 * Works out how many device pixels an interface unit takes, in one of two ways fixed at
 * construction. With per-monitor awareness the monitor's effective DPI is read anew at each
 * question and m_factor plays no part. Otherwise m_factor answers, except that
 * GetScreenScaleFactor still tries the mouse's monitor first. Windows and points are turned into a
 * monitor, whose raw scale then passes through UIScaleFromActual.
 */
#include "drawing/scale/scale_factor.h"

#include "drawing/scale/dpi_awareness.h"
#include "foundation/base/system_function.h"

#include <algorithm>
#include <shellscalingapi.h>
#include <stdexcept>
#include <utility>

namespace Velmar {

namespace {

constexpr double kLargestFactor = 8;

double ReadSystemScale()
{
    const HDC screen = GetDC(nullptr);
    if (!screen)
        return 1;
    const int across = GetDeviceCaps(screen, LOGPIXELSX);
    const int down = GetDeviceCaps(screen, LOGPIXELSY);
    ReleaseDC(nullptr, screen);
    // Unequal densities across and down count as unscaled; 144 both ways gives 1.5.
    return across == down ? across / 96.0 : 1;
}

// 0 when the system doesn't tell.
float ReadMonitorScale(HMONITOR monitor)
{
    static const auto getDpi =
        FindSystemFunction<decltype(&GetDpiForMonitor)>(L"shcore.dll", "GetDpiForMonitor");
    UINT across = 0;
    UINT down = 0;
    const bool isRead = getDpi && SUCCEEDED(getDpi(monitor, MDT_EFFECTIVE_DPI, &across, &down));
    return isRead ? across / 96.0f : 0;
}

}  // namespace

VelmarSDKWrapper& VelmarSDKWrapper::Get(DpiMode mode)
{
    static VelmarSDKWrapper wrapper(mode, IsPerMonitorAwareV2());
    return wrapper;
}

VelmarSDKWrapper::VelmarSDKWrapper(DpiMode mode, bool isPerMonitor)
    : m_isPerMonitor(isPerMonitor)
{
    // Unscaled keeps the initial 1. UIScaleFromActual reads m_isPerMonitor, which is already set
    // here.
    if (mode == DpiMode::Double)
        m_factor = 2;
    else if (mode == DpiMode::System)
        m_factor = UIScaleFromActual(ReadSystemScale());
}

double VelmarSDKWrapper::UIScaleFromActual(double factor) const
{
    if (m_isPerMonitor)
        return std::min(factor, kLargestFactor);
    // Without per-monitor awareness there are just two sizes: 1.25 becomes 1, while 1.5, 1.75 and
    // 3 become 2. The 0.001 lets a value a hair under 1.5 count as 1.5.
    return factor + 0.001 >= 1.5 ? 2 : 1;
}

double VelmarSDKWrapper::GetWindowScaleFactor(HWND window) const
{
    if (!m_isPerMonitor)
        return m_factor;
    RECT frame;
    // A null window, such as the absent parent of a top-level window, fails here and gives 1.
    if (!GetWindowRect(window, &frame))
        return 1;
    return GetMonitorScaleFactor(MonitorFromRect(&frame, MONITOR_DEFAULTTOPRIMARY));
}

double VelmarSDKWrapper::GetMonitorScaleFactor(HMONITOR monitor) const
{
    return m_isPerMonitor ? UIScaleFromActual(GetMonitorActualScaleFactor(monitor)) : m_factor;
}

double VelmarSDKWrapper::GetMonitorActualScaleFactor(HMONITOR monitor) const
{
    if (!m_isPerMonitor)
        return m_factor;
    const float factor = ReadMonitorScale(monitor);
    return factor > 0 ? factor : 1;
}

double VelmarSDKWrapper::GetPointScaleFactor(const POINT& screenPoint) const
{
    return GetMonitorScaleFactor(MonitorFromPoint(screenPoint, MONITOR_DEFAULTTOPRIMARY));
}

double VelmarSDKWrapper::GetScreenScaleFactor() const
{
    POINT mouse{};
    GetCursorPos(&mouse);
    if (m_isPerMonitor)
        return GetPointScaleFactor(mouse);
    // A factor set by SetUIScaleFactor comes through here only if the system gives no DPI for the
    // monitor.
    const float factor = ReadMonitorScale(MonitorFromPoint(mouse, MONITOR_DEFAULTTOPRIMARY));
    return factor > 0 ? UIScaleFromActual(factor) : m_factor;
}

double VelmarSDKWrapper::GetDCScaleFactor(HDC dc)
{
    XFORM matrix;
    return GetWorldTransform(dc, &matrix) ? matrix.eM11 : 1;
}

bool VelmarSDKWrapper::AdjustWindowRectExForDpi(RECT& rect, DWORD style, bool hasMenu, DWORD extendedStyle,
                                                UINT dpi) const
{
    static const auto adjust =
        FindSystemFunction<decltype(&::AdjustWindowRectExForDpi)>(L"user32.dll", "AdjustWindowRectExForDpi");
    return m_isPerMonitor && adjust ? adjust(&rect, style, hasMenu, extendedStyle, dpi)
                                    : AdjustWindowRectEx(&rect, style, hasMenu, extendedStyle);
}

double VelmarSDKWrapper::SetUIScaleFactor(double factor)
{
    if (m_isPerMonitor)
        throw std::logic_error("SetUIScaleFactor not implemented");
    return std::exchange(m_factor, factor);
}

UINT DpiFromScaleFactor(double factor)
{
    // The conversion drops the fraction, so the 0.001 saves a factor that is slightly low:
    // 1.2499999 gives 120.09 and thus 120, not 119.
    return static_cast<UINT>((factor + 0.001) * USER_DEFAULT_SCREEN_DPI);
}

bool IsTallestMonitorAtLeast(int32_t height)
{
    LONG tallest = 0;
    // Captures nothing, so that it converts to the plain function pointer the system wants; the
    // running maximum travels through the LPARAM instead.
    const auto measure = [](HMONITOR, HDC, LPRECT rect, LPARAM result) -> BOOL {
        auto& height = *reinterpret_cast<LONG*>(result);
        height = std::max(height, rect->bottom - rect->top);
        return TRUE;
    };
    EnumDisplayMonitors(nullptr, nullptr, measure, reinterpret_cast<LPARAM>(&tallest));
    return tallest >= height;
}

}  // namespace Velmar
