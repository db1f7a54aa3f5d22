#pragma once
// A display as it was when the desktop looked at it last.

#include "foundation/math/geometry.h"

namespace Velmar {

class CMonitor {
public:
    // Without a handle, or when the system doesn't know it: the whole screen, as the main monitor.
    explicit CMonitor(HMONITOR monitor = nullptr);

    // In pixels.
    CRectD GetBounds() const { return m_bounds; }
    CRectD GetWorkArea() const { return m_workArea; }
    // The same corner, with the size in units of the monitor's own scale.
    CRectD GetScaledBounds() const;

    bool IsPrimary() const { return m_isPrimary; }
    int32_t GetColourDepth() const { return m_bitsPerPixel; }
    double GetScaleFactor() const { return m_scaleFactor; }  // pixels to a unit of the interface

private:
    void ReadDevice(HDC dc);

    CRectD m_bounds;
    CRectD m_workArea;
    int32_t m_bitsPerPixel = 1;
    bool m_isPrimary = true;
    double m_actualScaleFactor = 1;
    double m_scaleFactor = 1;
};

}  // namespace Velmar
