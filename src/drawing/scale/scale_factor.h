#pragma once
// By how much the framework's lengths are enlarged on the screen: the device pixels to an interface unit.
// Where the process knows each monitor's own scale, that holds; elsewhere one factor serves all windows.

#include "foundation/base/platform.h"

#include <cstdint>

namespace Velmar {

// How a process that isn't aware of each monitor's own scale draws.
enum class DpiMode { Unscaled, System, Double };

class VelmarSDKWrapper {
public:
    // The one who asks first decides about the mode.
    static VelmarSDKWrapper& Get(DpiMode mode = DpiMode::Unscaled);

    VelmarSDKWrapper(DpiMode mode, bool isPerMonitor);

    double GetWindowScaleFactor(HWND window) const;  // by the monitor that shows most of it
    double GetMonitorScaleFactor(HMONITOR monitor) const;
    double GetMonitorActualScaleFactor(HMONITOR monitor) const;  // as the system has it
    double GetPointScaleFactor(const POINT& screenPoint) const;
    double GetScreenScaleFactor() const;            // where the mouse is
    static double GetDCScaleFactor(HDC dc);         // 1 when it can't be read
    double UIScaleFromActual(double factor) const;  // what the interface makes of a monitor's scale

    // Makes a client area into the window around it, in pixels, as its frame is at that many dots per inch.
    bool AdjustWindowRectExForDpi(RECT& rect, DWORD style, bool hasMenu, DWORD extendedStyle, UINT dpi) const;

    // From now on for all windows; gives the former one. Throws std::logic_error where each monitor has its
    // own.
    double SetUIScaleFactor(double factor);

private:
    bool m_isPerMonitor;
    double m_factor = 1;  // of all windows, unless each monitor has its own
};

// While it exists, all windows have this factor.
class stSetTemporaryScaleFactor {
public:
    explicit stSetTemporaryScaleFactor(double factor, VelmarSDKWrapper& wrapper = VelmarSDKWrapper::Get())
        : m_wrapper(wrapper)
        , m_formerFactor(wrapper.SetUIScaleFactor(factor))
    {
    }
    ~stSetTemporaryScaleFactor() { m_wrapper.SetUIScaleFactor(m_formerFactor); }
    stSetTemporaryScaleFactor(const stSetTemporaryScaleFactor&) = delete;
    stSetTemporaryScaleFactor& operator=(const stSetTemporaryScaleFactor&) = delete;

private:
    VelmarSDKWrapper& m_wrapper;
    double m_formerFactor;
};

UINT DpiFromScaleFactor(double factor);

bool IsTallestMonitorAtLeast(int32_t height);
inline bool IsTallestMonitorOver1080()
{
    return IsTallestMonitorAtLeast(1081);
}

}  // namespace Velmar
