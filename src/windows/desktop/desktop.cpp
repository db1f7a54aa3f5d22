/*
 * Keeps the list of monitors and answers from it which one a rectangle, point or window belongs to
 * and at which scale. RefreshMonitors replaces the whole list, so references that the lookups
 * returned earlier don't outlive it. The lookups rely on two things it leaves behind: the list is
 * never empty, and a primary monitor stands first. Full screen is a count of windows combined with
 * whether the application is active; each real change of that mode reads the monitors anew.
 */
#include "windows/desktop/desktop.h"

#include "foundation/error/system_list.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/process.h"
#include "windows/desktop/screen_frame.h"
#include "windows/window/window.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

// GetMonitorForWindow passes on a float, in which 1.1 becomes about 1.10000002, so comparing it
// exactly with a monitor's double would fail.
constexpr double kTolerance = 5e-5;

double GetSharedArea(const CRectD& a, const CRectD& b)
{
    const CRectD common = IntersectRects(a, b);
    return RectWidth(common) * RectHeight(common);
}

// All four edges count as inside. A point at x = 1920 thus lies on both neighbours when one ends
// and the other begins there, and the search takes the earlier in the list.
bool Contains(const CRectD& rect, const CPointD& point)
{
    return point.x >= rect.left && point.x <= rect.right && point.y >= rect.top && point.y <= rect.bottom;
}

}  // namespace

CDesktop::CDesktop()
{
    const auto* process = CProcess::Current();
    // Without a process object the application counts as inactive until SetApplicationActive says
    // otherwise.
    m_isApplicationActive = process && process->IsOpen();
    RefreshMonitors();
}

void CDesktop::RefreshMonitors()
{
    // Filled apart from the member, so that an exception on the way leaves the old list whole.
    std::vector<CMonitor> monitors;
    ForEachListed<HMONITOR, HDC, LPRECT>(
        [](auto callback, LPARAM context) { EnumDisplayMonitors(nullptr, nullptr, callback, context); },
        [&](HMONITOR monitor, HDC, LPRECT) {
            monitors.emplace_back(monitor);
            return true;
        });
    if (monitors.empty())
        monitors.emplace_back();
    // Stable, so the others keep the order in which the system lists them.
    std::ranges::stable_partition(monitors, &CMonitor::IsPrimary);
    m_monitors = std::move(monitors);
}

CBRVRegion CDesktop::UniteMonitors(auto getArea) const
{
    CBRVRegion region;
    for (const auto& monitor : m_monitors)
        region.UnionWith(CBRVRegion((monitor.*getArea)()));
    return region;
}

CBRVRegion CDesktop::GetMonitorsBoundsRegion() const
{
    return UniteMonitors(&CMonitor::GetBounds);
}

CBRVRegion CDesktop::GetWorkAreasRegion() const
{
    return UniteMonitors(&CMonitor::GetWorkArea);
}

size_t CDesktop::CountMonitorsTouching(const CRectD& rect) const
{
    return std::ranges::count_if(
        m_monitors, [&](const CMonitor& monitor) { return RectsOverlap(rect, monitor.GetBounds()); });
}

// ---- which monitor -------------------------------------------------------------------------------------

// The first of equals, which is the main one when it is among them.
const CMonitor& CDesktop::FindGreatest(auto measure) const
{
    // Dereferencing needs no check because the list has at least one monitor.
    return *std::ranges::max_element(m_monitors, {}, measure);
}

const CMonitor& CDesktop::GetMonitorForRect(const CRectD& rect) const
{
    return FindGreatest([&](const CMonitor& monitor) { return GetSharedArea(rect, monitor.GetBounds()); });
}

const CMonitor& CDesktop::GetMonitorForRectAtScale(const CRectD& rect, double scale) const
{
    return FindGreatest([&](const CMonitor& monitor) {
        // Monitors at another scale measure 0 however much they share. If none has the scale, all
        // are equal and the first one wins.
        const bool isCandidate = IsWithinTolerance(monitor.GetScaleFactor(), scale, kTolerance);
        return isCandidate ? GetSharedArea(rect, monitor.GetBounds()) : 0;
    });
}

const CMonitor& CDesktop::GetDeepestMonitorForRect(const CRectD& rect) const
{
    return FindGreatest([&](const CMonitor& monitor) {
        return RectsOverlap(rect, monitor.GetBounds()) ? monitor.GetColourDepth() : 0;
    });
}

const CMonitor& CDesktop::GetMonitorForScaledRect(const CRectD& rect) const
{
    return GetMonitorForRect(FrameToPixels(rect, ChooseScaleFactor(rect, 1)));
}

const CMonitor& CDesktop::GetMonitorAtPoint(const CPointD& point) const
{
    const auto found =
        std::ranges::find_if(m_monitors, [&](const auto& each) { return Contains(each.GetBounds(), point); });
    // A point in a gap or beyond all screens falls to the main monitor.
    return found != m_monitors.end() ? *found : GetPrimaryMonitor();
}

const CMonitor& CDesktop::GetMonitorForWindow(int32_t code, const CWindow& window) const
{
    if (code != kMonitor_OfWindow || !window.GetHWND())
        return GetPrimaryMonitor();
    const float scale = window.GetScaleFactor();
    return GetMonitorForRectAtScale(FrameToPixels(window.GetWindowScreenRect(), scale), scale);
}

// A rectangle's size in pixels depends on the scale, and the scale on where its middle lies then. The scale
// that fits itself is the answer; when none or several do, that of the corner.
double CDesktop::ChooseScaleFactor(const CRectD& rect, double defaultScale) const
{
    // Take a monitor from x = 0 to 1920 at scale 1, one to its right at 2, and a frame at x = 1800
    // that is 200 units wide. At 1 its middle is 1900, on the first; at 2 it is 2000, on the
    // second. Both scales fit, so a default of 1 or 2 is returned at once, and otherwise the
    // corner at 1800 gives 1.
    std::vector<double> fitting;
    for (const auto& monitor : m_monitors) {
        const double scale = monitor.GetScaleFactor();
        const CRectD pixels = FrameToPixels(rect, scale);
        const CPointD middle = {(pixels.left + pixels.right) / 2, (pixels.top + pixels.bottom) / 2};
        // A scale already found is passed over, so two monitors that share it don't look like two
        // different answers.
        if (std::ranges::count(fitting, scale) != 0 || GetScaleFactorAtPoint(middle) != scale)
            continue;
        if (scale == defaultScale)
            return scale;
        fitting.push_back(scale);
    }
    if (fitting.size() == 1)
        return fitting.front();
    // The default helps here only when nothing fits. With several that fit, it was not among them,
    // and the corner decides.
    return fitting.empty() && defaultScale > 0 ? defaultScale : GetScaleFactorAtPoint({rect.left, rect.top});
}

// ---- the whole screen for a window ---------------------------------------------------------------------

void CDesktop::EnterFullScreen()
{
    // The window is counted even while the application is inactive; SetApplicationActive then
    // turns the mode on later.
    if (++m_fullScreenWindows == 1 && m_isApplicationActive)
        SetFullScreenMode(true);
}

void CDesktop::LeaveFullScreen()
{
    // A call without a matching EnterFullScreen must not wrap the unsigned count around.
    if (m_fullScreenWindows != 0 && --m_fullScreenWindows == 0)
        SetFullScreenMode(false);
}

void CDesktop::SetApplicationActive(bool active)
{
    if (std::exchange(m_isApplicationActive, active) != active)
        SetFullScreenMode(active && m_fullScreenWindows != 0);
}

void CDesktop::SetFullScreenMode(bool on)
{
    if (std::exchange(m_isFullScreenMode, on) == on)
        return;
    // The mode is already recorded as off here, so a nested request for the same state returns
    // early.
    if (!on)
        ActivateDocumentWindow();
    RefreshMonitors();
}

// The window that popups and floating windows belong to, so that the keys go to it again.
void CDesktop::ActivateDocumentWindow()
{
    auto* active = CWindow::FromNativeWindow(GetActiveWindow());
    auto* window = active;
    // Climbs from owned windows to their owners, and stops at an MDI frame even if that can't take
    // the target. When the chain runs out, the window that was active at the start is chosen.
    while (window && !window->CanTakeTarget() && window->GetType() != kWin_MDIFrame)
        window = window->GetOwnerWindow();
    if (auto* chosen = window ? window : active)
        SetActiveWindow(chosen->GetHWND());
}

}  // namespace Velmar
