// Where a window goes by itself: by its saved state, to the middle, onto the screen, over all of it.

#include "windows/desktop/desktop.h"
#include "windows/desktop/screen_frame.h"
#include "windows/window/window.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

// Moves a span back from the far end of the room, and then from the near one.
double KeepInside(double start, double length, double roomStart, double roomEnd)
{
    return std::max(roomStart, std::min(start, roomEnd - length));
}

}  // namespace

// In pixels: the screen without its bars, or the room that a frame leaves its documents.
CRectD CWindow::GetLimitRect() const
{
    if (IsInMDIClient()) {
        CRectI room = {};
        GetClientRect(m_owner, &room);
        MapWindowPoints(m_owner, nullptr, reinterpret_cast<POINT*>(&room), 2);
        return ToDoubleRect(room);
    }
    auto& desktop = *CDesktop::Instance();
    desktop.RefreshMonitors();
    return desktop.GetMonitorForRect(GetWindowPixels()).GetWorkArea();
}

CRectD CWindow::GetAvailableRect(int32_t monitorCode) const
{
    if (IsInMDIClient())
        return FrameFromPixels(GetLimitRect(), m_scaleFactor);
    auto& desktop = *CDesktop::Instance();
    desktop.RefreshMonitors();
    return FrameFromPixels(desktop.GetMonitorForWindow(monitorCode, *this).GetWorkArea(), m_scaleFactor);
}

// The corner of the whole window, in pixels.
void CWindow::MoveWindowTo(const CPointD& corner)
{
    const CRectD insets = GetFrameInsets();
    MoveTo({corner.x - insets.left * m_scaleFactor, corner.y - insets.top * m_scaleFactor});
}

void CWindow::CenterOver(bool overOwner)
{
    const auto* owner = overOwner ? GetOwnerWindow() : nullptr;
    const CRectD target =
        owner ? owner->GetWindowPixels() : CDesktop::Instance()->GetPrimaryMonitor().GetWorkArea();
    const CRectD window = GetWindowPixels();
    const double left = target.left + (RectWidth(target) - RectWidth(window)) / 2;
    const double top = target.top + (RectHeight(target) - RectHeight(window)) / 2;
    // The title bar stays within reach.
    const double highest = CDesktop::Instance()->GetMonitorForRect(target).GetWorkArea().top;
    MoveWindowTo({left, top < highest ? highest + 3 : top});
}

void CWindow::PlaceAtFraction(double fx, double fy)
{
    const CRectD target =
        IsInMDIClient() ? GetLimitRect() : CDesktop::Instance()->GetPrimaryMonitor().GetWorkArea();
    const CRectD window = GetWindowPixels();
    MoveWindowTo({target.left + (RectWidth(target) - RectWidth(window)) * fx,
                  target.top + (RectHeight(target) - RectHeight(window)) * fy});
}

void CWindow::PlaceForMonitor(bool fitSize)
{
    if (!m_window || GetMode() != Mode::None)
        return;
    if (fitSize) {
        const CRectD frame = GetWantedFrame();
        const CPointD size = FitToScreen(RectSize(frame));
        if (size != RectSize(frame))
            SetContentFrame(RectAt(TopLeft(frame), size.x, size.y));
    }
    const CRectD limit = GetLimitRect();
    const CRectD window = GetWindowPixels();
    MoveWindowTo({KeepInside(window.left, RectWidth(window), limit.left, limit.right),
                  KeepInside(window.top, RectHeight(window), limit.top, limit.bottom)});
}

// Contents that, with the frame, are no larger than the screen, unless they can't be smaller.
CPointD CWindow::FitToScreen(const CPointD& contents)
{
    const CRectD limit = GetLimitRect();
    const CRectD insets = GetFrameInsets();
    const CPointD smallest = GetMinimumSize();
    const double width = RectWidth(limit) / m_scaleFactor - RectWidth(insets);
    const double height = RectHeight(limit) / m_scaleFactor - RectHeight(insets);
    return {std::min(contents.x, std::max(width, smallest.x)),
            std::min(contents.y, std::max(height, smallest.y))};
}

// ---- the saved state -----------------------------------------------------------------------------------

CRectD CWindow::GetOpeningFrame()
{
    const int32_t state = m_windowState.GetState();
    if (state == kWinState_FullScreen)
        return m_windowState.GetRect();
    // The user can't size every window, and what its contents need may have changed since it was saved.
    const bool hasFixedSize = Can(kWin_CanMove) && !Can(kWin_CanSize) && !IsPopup();
    const CRectD& last = m_windowState.GetLastRect();
    if (state != kWinState_Default && !hasFixedSize)
        return last;
    const CRectD computed = m_windowState.ComputeFrame(GetAvailableRect(m_windowState.GetMonitor()),
                                                       GetFrameInsets(), m_scaleFactor);
    return state == kWinState_Default ? computed
                                      : RectAt(TopLeft(last), RectWidth(computed), RectHeight(computed));
}

void CWindow::ApplyWindowState()
{
    SetContentFrame(GetOpeningFrame());
}

void CWindow::SaveWindowState()
{
    WINDOWPLACEMENT placement = {};
    placement.length = sizeof(placement);
    if (!m_window || !GetWindowPlacement(m_window, &placement))
        return;
    UpdateFrameInsets();
    if (m_isFullScreen)
        m_windowState.Set(kWinState_FullScreen, GetContentScreenRect(), m_frameBeforeFullScreen);
    else if (IsZoomed(m_window))
        m_windowState.Set(kWinState_Maximized, GetNormalContentRect(placement.rcNormalPosition));
    else if (IsIconic(m_window))
        m_windowState.Set(kWinState_Minimized, GetNormalContentRect(placement.rcNormalPosition));
    else if (IsWindowVisible(m_window))
        m_windowState.Set(kWinState_Normal, GetWantedFrame());
}

// The system counts that position from the corner of the monitor's work area.
CRectD CWindow::GetNormalContentRect(const RECT& normalPosition) const
{
    const CMonitor& monitor = CDesktop::Instance()->GetMonitorForRect(ToDoubleRect(normalPosition));
    const CPointD bars = {monitor.GetWorkArea().left - monitor.GetBounds().left,
                          monitor.GetWorkArea().top - monitor.GetBounds().top};
    const CRectD outer = FrameFromPixels(MoveRect(ToDoubleRect(normalPosition), bars), m_scaleFactor);
    return GetContentsOfFrame(outer);
}

void CWindow::Maximize()
{
    LeaveFullScreen();
    ShowWindow(m_window, SW_MAXIMIZE);
}

void CWindow::Minimize()
{
    LeaveFullScreen();
    ShowWindow(m_window, SW_SHOWMINIMIZED);
}

void CWindow::Restore()
{
    LeaveFullScreen();
    ShowWindow(m_window, SW_SHOWNORMAL);
}

// ---- full screen ---------------------------------------------------------------------------------------

void CWindow::EnterFullScreen()
{
    if (m_isFullScreen || !m_window || IsInMDIClient())
        return;
    SetTopmost(true);
    m_frameBeforeFullScreen = GetContentScreenRect();
    auto& desktop = *CDesktop::Instance();
    desktop.RefreshMonitors();
    const CRectD place = FrameToPixels(m_frameBeforeFullScreen, m_scaleFactor);
    const CRectD screen = desktop.GetMonitorForRectAtScale(place, m_scaleFactor).GetBounds();
    desktop.EnterFullScreen();
    SetContentFrame(FrameFromPixels(screen, m_scaleFactor));
    m_isFullScreen = true;
}

void CWindow::LeaveFullScreen()
{
    if (!std::exchange(m_isFullScreen, false))
        return;
    SetTopmost(false);
    SetContentFrame(m_frameBeforeFullScreen);
    CDesktop::Instance()->LeaveFullScreen();
}

}  // namespace Velmar
