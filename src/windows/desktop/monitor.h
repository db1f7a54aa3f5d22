#pragma once

#include "foundation/math/geometry.h"
#include "foundation/text/string.h"

namespace Velmar {

// A display as it was when the desktop looked at it last.
class CMonitor {
public:
    // Without a handle, or when the system doesn't know it: the whole screen, as the main monitor.
    explicit CMonitor(HMONITOR monitor = nullptr);

    // In pixels.
    const CRectD& GetBounds() const { return m_bounds; }
    const CRectD& GetWorkArea() const { return m_workArea; }  // without the system's bars

    const CString& GetDeviceName() const { return m_deviceName; }  // as the system's functions take it
    bool IsPrimary() const { return m_isPrimary; }
    int GetColourDepth() const { return m_colourDepth; }     // bits to a pixel
    double GetScaleFactor() const { return m_scaleFactor; }  // pixels to a unit of the interface

private:
    CRectD m_bounds;
    CRectD m_workArea;
    CString m_deviceName = "DISPLAY";
    bool m_isPrimary = true;
    int m_colourDepth;
    double m_scaleFactor = 1;
};

}  // namespace Velmar
