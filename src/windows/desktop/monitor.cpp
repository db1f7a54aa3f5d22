#include "windows/desktop/monitor.h"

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
    return SystemParametersInfoW(SPI_GETWORKAREA, 0, &area, 0) ? ToDoubleRect(area) : GetScreenRect();
}

}  // namespace

CMonitor::CMonitor(HMONITOR monitor)
{
    MONITORINFO info = {};
    info.cbSize = sizeof(info);
    if (!monitor || !GetMonitorInfoW(monitor, &info)) {
        m_bounds = GetScreenRect();
        m_workArea = GetSystemWorkArea();
        return;
    }
    m_bounds = ToDoubleRect(info.rcMonitor);
    m_workArea = ToDoubleRect(info.rcWork);
    m_isPrimary = info.dwFlags & MONITORINFOF_PRIMARY;
    m_scaleFactor = VelmarSDKWrapper::Get().GetMonitorScaleFactor(monitor);
}

}  // namespace Velmar
