#pragma once
// The screens: which monitor a place belongs to and at which scale it draws; and what windows do to all of
// them, which is to cover one whole. Rectangles and points are in pixels unless a comment says otherwise.
// Interface thread only.

#include "drawing/region/region.h"
#include "foundation/error/service.h"
#include "windows/desktop/monitor.h"

#include <vector>

namespace Velmar {

class CWindow;

class CDesktop {
public:
    static CDesktop* Instance(bool create = true) { return CServiceT<CDesktop>::Instance(create); }

    CDesktop();

    // ---- monitors; there is always at least one, and the main one comes first ----

    void RefreshMonitors();
    const std::vector<CMonitor>& GetMonitors() const { return m_monitors; }
    const CMonitor& GetPrimaryMonitor() const { return m_monitors.front(); }

    // A region shows what the rectangle around all monitors hides: corners that none of them covers.
    CBRVRegion GetMonitorsBoundsRegion() const;
    CRectD GetMonitorsBounds() const { return GetMonitorsBoundsRegion().GetBounds(); }
    CBRVRegion GetWorkAreasRegion() const;
    size_t CountMonitorsTouching(const CRectD& rect) const;

    // The monitor that the largest part of the rectangle lies on; the main one in doubt.
    const CMonitor& GetMonitorForRect(const CRectD& rect) const;
    const CMonitor& GetMonitorForRectAtScale(const CRectD& rect, double scale) const;  // among those
    const CMonitor& GetDeepestMonitorForRect(const CRectD& rect) const;  // the most colours it is shown in
    // Of a rectangle with its corner in pixels and its size in interface units.
    const CMonitor& GetMonitorForScaledRect(const CRectD& rect) const;
    const CMonitor& GetMonitorAtPoint(const CPointD& point) const;
    // What a window's saved state calls its monitor: the one that it stands on, else the main one.
    static constexpr int32_t kMonitor_OfWindow = 9;
    const CMonitor& GetMonitorForWindow(int32_t code, const CWindow& window) const;

    // The scale for such a rectangle. A default above 0 wins in doubt.
    double ChooseScaleFactor(const CRectD& rect, double defaultScale) const;
    double GetScaleFactorAtPoint(const CPointD& point) const
    {
        return GetMonitorAtPoint(point).GetScaleFactor();
    }

    // ---- the whole screen for a window, while the application is in front ----

    void EnterFullScreen();
    void LeaveFullScreen();
    void SetApplicationActive(bool active);

    // The window that something is dragged over; it hears of the pointer from the drag.
    CWindow* GetDragWindow() const { return m_dragWindow; }
    void SetDragWindow(CWindow* window) { m_dragWindow = window; }

private:
    CBRVRegion UniteMonitors(auto getArea) const;
    const CMonitor& FindGreatest(auto measure) const;
    void SetFullScreenMode(bool on);
    static void ActivateDocumentWindow();

    std::vector<CMonitor> m_monitors;
    CWindow* m_dragWindow = nullptr;
    uint32_t m_fullScreenWindows = 0;
    bool m_isApplicationActive;
    bool m_isFullScreenMode = false;
};

}  // namespace Velmar
