// Moving and sizing. The system keeps whole pixels, the views follow it.

#include "drawing/scale/dpi_awareness.h"
#include "drawing/scale/pixel_rounding.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "windows/desktop/desktop.h"
#include "windows/desktop/screen_frame.h"
#include "windows/window/window.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

constexpr double kTolerance = 5e-5;

CRectD ScaleAll(const CRectD& edges, double scale)
{
    return {edges.left * scale, edges.top * scale, edges.right * scale, edges.bottom * scale};
}

// Contents need all the pixels that they touch: with one less their last line is cut off.
double CoverPixels(double pixels)
{
    constexpr double kCalculationError = 0.01;
    return std::ceil(pixels - kCalculationError);
}

// Of a window, along one side.
double GetOuterPixels(double contents, double insets, double scale)
{
    return CoverPixels(contents * scale) + RoundToPixel(insets * scale);
}

CRectD GetClientPixels(HWND window)
{
    CRectI rect = {};
    GetClientRect(window, &rect);
    MapWindowPoints(window, nullptr, reinterpret_cast<POINT*>(&rect), 2);
    return ToDoubleRect(rect);
}

}  // namespace

// A child's place counts from its parent's client area.
HWND CWindow::GetFrameParent() const
{
    return GetWindowLongW(m_window, GWL_STYLE) & WS_CHILD ? m_owner : nullptr;
}

bool CWindow::IsInMDIClient() const
{
    return GetWindowLongW(m_window, GWL_EXSTYLE) & WS_EX_MDICHILD;
}

CRectD CWindow::GetWindowPixels() const
{
    CRectI rect = {};
    GetWindowRect(m_window, &rect);
    return ToDoubleRect(rect);
}

CRectD CWindow::GetWindowScreenRect() const
{
    return FrameFromPixels(GetWindowPixels(), m_scaleFactor);
}

CRectD CWindow::GetContentScreenRect() const
{
    return FrameFromPixels(GetClientPixels(m_window), m_scaleFactor);
}

void CWindow::UpdateFrameInsets()
{
    if (!m_window || IsIconic(m_window))
        return;
    m_frameInsets = ScaleAll(GetWindowPixels() - GetClientPixels(m_window), 1 / m_scaleFactor);
}

CRectD CWindow::GetFrameInsets()
{
    UpdateFrameInsets();
    return m_frameInsets;
}

// The contents as they were asked for. Whole pixels make them a bit larger, on each screen by another bit.
CRectD CWindow::GetWantedFrame() const
{
    const CRectD frame = GetContentScreenRect();
    const CPointD pixels = {CoverPixels(m_wantedSize.x * m_scaleFactor),
                            CoverPixels(m_wantedSize.y * m_scaleFactor)};
    const CPointD size = pixels == RectSize(GetClientPixels(m_window)) ? m_wantedSize : RectSize(frame);
    return RectAt(TopLeft(frame), size.x, size.y);
}

// ---- changes by the program ----------------------------------------------------------------------------

void CWindow::MoveNativeWindow(const CRectD& contentFrame)
{
    m_wantedSize = RectSize(contentFrame);
    const CRectD content = RectAt(TopLeft(contentFrame), CoverPixels(RectWidth(contentFrame) * m_scaleFactor),
                                  CoverPixels(RectHeight(contentFrame) * m_scaleFactor));
    const CMessengerWatch self(*this);  // it reports each move
    const auto move = [&] {
        const CRectD insets = m_frameInsets;
        CRectI outer = ToIntRect(ScaleRoundRect(content + ScaleAll(insets, m_scaleFactor), 1));
        MapWindowPoints(nullptr, GetFrameParent(), reinterpret_cast<POINT*>(&outer), 2);
        MoveWindow(m_window, outer.left, outer.top, outer.right - outer.left, outer.bottom - outer.top,
                   IsWindowVisible(m_window));
        if (!self.IsThere())
            return true;
        UpdateFrameInsets();
        return insets == m_frameInsets;
    };
    UpdateFrameInsets();
    // A menu bar may need another number of lines at the new width.
    if (!move())
        move();
    if (self.IsThere())
        SyncFrameFromNative();
}

void CWindow::UpdateFrameStyle()
{
    const CRectD contents = GetContentScreenRect();
    SetWindowPos(m_window, nullptr, 0, 0, 0, 0,
                 SWP_FRAMECHANGED | SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
    if (GetMode() == Mode::None)
        MoveNativeWindow(contents);
}

// What the title bar and the borders leave of a window's frame.
CRectD CWindow::GetContentsOfFrame(const CRectD& frame) const
{
    const CRectD& insets = m_frameInsets;
    const CPointD corner = {frame.left - insets.left * m_scaleFactor, frame.top - insets.top * m_scaleFactor};
    return RectAt(corner, RectWidth(frame) - RectWidth(insets), RectHeight(frame) - RectHeight(insets));
}

void CWindow::SetContentFrame(const CRectD& screenRect)
{
    LeaveFullScreen();
    if (m_window)
        MoveNativeWindow(screenRect);
}

void CWindow::SetWindowFrame(const CRectD& screenRect)
{
    UpdateFrameInsets();
    SetContentFrame(GetContentsOfFrame(screenRect));
}

void CWindow::MoveTo(const CPointD& screenPoint)
{
    LeaveFullScreen();
    const CRectD frame = GetWantedFrame();
    SetContentFrame(RectAt(screenPoint, RectWidth(frame), RectHeight(frame)));
}

void CWindow::SetSize(double width, double height)
{
    if (!m_window || width <= 0 || height <= 0)
        return;
    LeaveFullScreen();
    SetContentFrame(RectAt(TopLeft(GetContentScreenRect()), width, height));
}

void CWindow::ResizeBy(double width, double height)
{
    const CPointD size = GetBoundsSize();
    if (width != 0 || height != 0)
        SetSize(size.x + width, size.y + height);
}

void CWindow::InflateContentFrame(const CRectD& edges)
{
    if (!m_window || edges == CRectD())
        return;
    LeaveFullScreen();
    const CRectD frame = GetContentScreenRect();
    const CPointD corner = {frame.left + edges.left * m_scaleFactor, frame.top + edges.top * m_scaleFactor};
    SetContentFrame(
        RectAt(corner, RectWidth(frame) + RectWidth(edges), RectHeight(frame) + RectHeight(edges)));
}

void CWindow::ClampToMinMax()
{
    if (GetMode() != Mode::None)
        return;
    const CPointD size = GetBoundsSize();
    const CPointD smallest = GetMinimumSize();
    const CPointD largest = GetMaximumSize();
    ResizeBy(std::min(largest.x, std::max(smallest.x, size.x)) - size.x,
             std::min(largest.y, std::max(smallest.y, size.y)) - size.y);
}

// ---- what the system tells about the window's place ----------------------------------------------------

void CWindow::SyncFrameFromNative()
{
    if (!m_window)
        return;
    CRectI client = {};
    GetClientRect(m_window, &client);
    if (client.right > 0 && client.bottom > 0)
        SetFrameSize({client.right / static_cast<double>(m_scaleFactor),
                      client.bottom / static_cast<double>(m_scaleFactor)});
}

void CWindow::SetFrameSize(const CPointD& size)
{
    const CPointD old = GetBoundsSize();
    if (IsWithinTolerance(size.x, old.x, kTolerance) && IsWithinTolerance(size.y, old.y, kTolerance))
        return;
    FrameChanged({0, 0, size.x - old.x, size.y - old.y});
    Invalidate();
    if (m_redrawsOnResize)
        RedrawWithFrame(RDW_NOCHILDREN);
}

void CWindow::RedrawWithFrame(UINT children)
{
    if (!IsVisible() || !m_window)
        return;
    Invalidate();
    RedrawWindow(m_window, nullptr, nullptr, RDW_INVALIDATE | RDW_UPDATENOW | RDW_FRAME | children);
    GdiFlush();
}

LRESULT CWindow::OnWindowPosChanged(const MSG& message)
{
    UpdateFrameInsets();
    SyncFrameFromNative();
    return DefaultProc(message);
}

LRESULT CWindow::OnMove(const MSG& message)
{
    const LRESULT result = DefaultProc(message);
    SyncFrameFromNative();
    ReportStep(m_isMoving, &CWindow::SetMoving, kMessage_WindowMove);
    return result;
}

LRESULT CWindow::OnSize(const MSG& message)
{
    // The room of a frame for documents is a pane's, not the system's to size.
    const LRESULT result = m_type == kWin_MDIFrame ? 0 : DefaultProc(message);
    SyncFrameFromNative();
    switch (message.wParam) {
    case SIZE_RESTORED:
        SetMode(Mode::None);
        break;
    case SIZE_MINIMIZED:
        SetMode(Mode::Minimized);
        break;
    case SIZE_MAXIMIZED:
        SetMode(Mode::Maximized);
        break;
    }
    ReportStep(m_isResizing, &CWindow::SetResizing, kMessage_WindowResize);
    return result;
}

LRESULT CWindow::OnEnterSizeMove(const MSG& message)
{
    const LRESULT result = DefaultProc(message);
    m_isSizeMoveLoop = true;
    return result;
}

LRESULT CWindow::OnExitSizeMove(const MSG& message)
{
    const LRESULT result = DefaultProc(message);
    EndSizeMoveLoop();
    return result;
}

// Answers whether the window is still there: whoever hears that it has moved may close it.
bool CWindow::EndSizeMoveLoop()
{
    const CMessengerWatch self(*this);
    m_isSizeMoveLoop = false;
    SetResizing(false);
    if (self.IsThere())
        SetMoving(false);
    return self.IsThere();
}

// ---- reports to the supervisors ------------------------------------------------------------------------

void CWindow::SendReport(CObjID what, uint32_t kind)
{
    CValueMessage message(this, what, kind);
    DispatchValueMessage(message);
}

// A change outside of a drag is one that begins and ends at once.
void CWindow::ReportStep(bool isDragging, void (CWindow::*setDragging)(bool), CObjID what)
{
    if (!IsVisible())
        return;
    const CMessengerWatch self(*this);
    if (!isDragging)
        (this->*setDragging)(true);
    if (self.IsThere())
        SendReport(what, kValue_TrackLive);
    if (self.IsThere() && !isDragging && !m_isSizeMoveLoop)
        (this->*setDragging)(false);
}

void CWindow::SetDragging(bool& isDragging, bool drags, CObjID what)
{
    if (std::exchange(isDragging, drags) == drags)
        return;
    const CMessengerWatch self(*this);
    SendReport(what, drags ? kValue_TrackBegin : kValue_TrackEnd);
    if (!drags && self.IsThere())
        SendReport(what, kValue_Committed);
}

void CWindow::SetResizing(bool resizing)
{
    SetDragging(m_isResizing, resizing, kMessage_WindowResize);
}

void CWindow::SetMoving(bool moving)
{
    SetDragging(m_isMoving, moving, kMessage_WindowMove);
}

// ---- limits --------------------------------------------------------------------------------------------

LRESULT CWindow::OnGetMinMaxInfo(const MSG& message)
{
    const LRESULT result = DefaultProc(message);
    // On its way to another scale it keeps its proportions; how wide the borders will be isn't known yet.
    if (!m_handlesDpiChange)
        return result;
    auto& info = *reinterpret_cast<MINMAXINFO*>(message.lParam);
    const CPointD smallest = GetMinimumSize();
    const CPointD largest = GetMaximumSize();
    const auto limit = [this](LONG& maximized, LONG& minimumTrack, LONG& maximumTrack, double minimum,
                              double maximum, double insets) {
        const double largestPixels = GetOuterPixels(maximum, insets, m_scaleFactor);
        maximumTrack = static_cast<LONG>(std::min(32767.0, largestPixels));
        maximized = std::min(maximized, maximumTrack);
        minimumTrack = static_cast<LONG>(std::max(1.0, GetOuterPixels(minimum, insets, m_scaleFactor)));
    };
    limit(info.ptMaxSize.x, info.ptMinTrackSize.x, info.ptMaxTrackSize.x, smallest.x, largest.x,
          RectWidth(m_frameInsets));
    limit(info.ptMaxSize.y, info.ptMinTrackSize.y, info.ptMaxTrackSize.y, smallest.y, largest.y,
          RectHeight(m_frameInsets));
    return result;
}

// On an enlarged screen sizes stay even, so that a unit never ends in the middle of a pixel; but none
// goes below the smallest.
LRESULT CWindow::OnSizing(const MSG& message)
{
    if (m_scaleFactor > 1) {
        auto& rect = *reinterpret_cast<RECT*>(message.lParam);
        const auto makeEven = [this](LONG length, double minimum, double insets) {
            const LONG even = length / 2 * 2;
            return even < GetOuterPixels(minimum, insets, m_scaleFactor) ? length : even;
        };
        const CPointD smallest = GetMinimumSize();
        const LONG width = makeEven(rect.right - rect.left, smallest.x, RectWidth(m_frameInsets));
        const LONG height = makeEven(rect.bottom - rect.top, smallest.y, RectHeight(m_frameInsets));
        switch (message.wParam) {
        case WMSZ_RIGHT:
        case WMSZ_BOTTOM:
        case WMSZ_BOTTOMRIGHT:
            rect.right = rect.left + width;
            rect.bottom = rect.top + height;
            break;
        case WMSZ_LEFT:
        case WMSZ_TOP:
        case WMSZ_TOPLEFT:
            rect.left = rect.right - width;
            rect.top = rect.bottom - height;
            break;
        }
    }
    return DefaultProc(message);
}

// ---- another scale: the window was moved to another monitor, or the user changed the monitor's ----------

void CWindow::ApplyScaleFactor()
{
    const XFORM transform = {m_scaleFactor, 0, 0, m_scaleFactor, 0, 0};
    SetGraphicsMode(m_dc, GM_ADVANCED);
    SetWorldTransform(m_dc, &transform);
}

LRESULT CWindow::OnDpiChanged(const MSG& message)
{
    if (!m_handlesDpiChange || !IsPerMonitorAwareV2())
        return 0;
    const float newScale = LOWORD(message.wParam) / 96.0f;
    const float oldScale = m_scaleFactor;
    CRectI client = {};
    if (IsWithinTolerance(newScale, oldScale, kTolerance) || !GetClientRect(m_window, &client))
        return 0;
    const CRectD wanted = GetWantedFrame();
    m_scaleFactor = newScale;
    ApplyScaleFactor();

    const CMessengerWatch self(*this);
    const struct Guard {
        const CMessengerWatch& self;
        bool& flag;
        ~Guard()
        {
            if (self.IsThere())
                flag = true;
        }
    } guard{self, m_handlesDpiChange};
    m_handlesDpiChange = false;
    const RECT& suggested = *reinterpret_cast<const RECT*>(message.lParam);
    SetWindowPos(m_window, nullptr, suggested.left, suggested.top, suggested.right - suggested.left,
                 suggested.bottom - suggested.top, SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    if (!self.IsThere())
        return 0;
    ScaleChanged(oldScale, newScale);
    UpdateFrameInsets();
    SyncFrameFromNative();
    if (GetMode() == Mode::None) {
        CPointD size = RectSize(wanted);
        if (Can(kWin_CanSize))
            size = FitToScreen(size);
        MoveNativeWindow(RectAt(TopLeft(GetContentScreenRect()), size.x, size.y));
    }
    // The system has moved the pictures of native controls, too.
    if (self.IsThere())
        Invalidate();
    return 0;
}

}  // namespace Velmar
