/*
 * Takes a snapshot of one display from the system, with the main screen's values where the system
 * can't answer for the handle.
 */
#include "windows/desktop/monitor.h"

#include "drawing/port/gdi_object.h"
#include "drawing/scale/scale_factor.h"

namespace Velmar {

namespace {

CRectD GetScreenRect()
{
    return {0, 0, static_cast<double>(GetSystemMetrics(SM_CXSCREEN)),
            static_cast<double>(GetSystemMetrics(SM_CYSCREEN))};
}

CRectD GetSystemWorkArea()
{
    CRectI area = {};
    // If the system doesn't answer, the bars are ignored and the whole main screen counts.
    return SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0) ? ToDoubleRect(area) : GetScreenRect();
}

// Without a device's name: of the main one.
int ReadColourDepth(const wchar_t* device)
{
    // An information context is enough to ask for capabilities; nothing can be drawn through it.
    const CGdiDeviceContext dc(CreateICW(L"DISPLAY", device, nullptr, nullptr));
    return dc ? GetDeviceCaps(dc.get(), BITSPIXEL) : 1;
}

}  // namespace

CMonitor::CMonitor(HMONITOR monitor)
{
    MONITORINFOEXW info = {};
    // The size tells the system that this is the extended structure, with room for the device
    // name.
    info.cbSize = sizeof(info);
    if (!monitor || !GetMonitorInfoW(monitor, &info)) {
        // Name, primary flag and scale keep their defaults here. The depth has none, so both paths
        // must set it.
        m_colourDepth = ReadColourDepth(nullptr);
        m_bounds = GetScreenRect();
        m_workArea = GetSystemWorkArea();
        return;
    }
    m_bounds = ToDoubleRect(info.rcMonitor);
    m_workArea = ToDoubleRect(info.rcWork);
    m_colourDepth = ReadColourDepth(info.szDevice);
    if (*info.szDevice)
        m_deviceName = info.szDevice;
    m_isPrimary = info.dwFlags & MONITORINFOF_PRIMARY;
    m_scaleFactor = VelmarSDKWrapper::Get().GetMonitorScaleFactor(monitor);
}

}  // namespace Velmar
