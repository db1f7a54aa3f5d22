#pragma once
// By how much the framework's lengths are enlarged on the screen.

#include "foundation/base/platform.h"

namespace Velmar {

// How a process that isn't aware of each monitor's own scale draws.
enum class DpiMode { Unscaled, System, Double };

class VelmarSDKWrapper {
public:
    // The one who asks first decides about the mode.
    static VelmarSDKWrapper& Get(DpiMode mode = DpiMode::Unscaled);

    DpiMode GetDpiMode() const { return m_mode; }

    // Device pixels to a unit.
    double GetWindowScaleFactor(HWND window) const;
    double GetDCScaleFactor(HDC dc) const;

private:
    explicit VelmarSDKWrapper(DpiMode mode)
        : m_mode(mode)
    {
    }

    DpiMode m_mode;
};

bool IsTallestMonitorOver1080();

}  // namespace Velmar
