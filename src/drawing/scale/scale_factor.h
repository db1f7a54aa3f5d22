#pragma once
// By how much the framework's lengths are enlarged on the screen: the device pixels to an interface unit.
// Where the process knows each monitor's own scale, that holds; elsewhere one factor serves all windows.

#include "foundation/base/platform.h"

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

private:
    bool m_isPerMonitor;
    double m_factor = 1;  // of all windows, unless each monitor has its own
};

bool IsTallestMonitorOver1080();

}  // namespace Velmar
