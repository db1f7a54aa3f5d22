#pragma once
// By how much the framework's lengths are enlarged on the screen, and the system's window calls in interface
// units. Where the process knows each monitor's own scale, that holds; elsewhere one factor serves all
// windows.
//
// Units become pixels without their fraction, pixels become units with theirs.

#include "foundation/base/platform.h"
#include "foundation/math/geometry.h"

namespace Velmar {

// How a process that isn't aware of each monitor's own scale draws.
enum class DpiMode { Unscaled, System, Double };

class VelmarSDKWrapper {
public:
    // The one who asks first decides about the mode.
    static VelmarSDKWrapper& Get(DpiMode mode = DpiMode::Unscaled);

    VelmarSDKWrapper(DpiMode mode, bool isPerMonitor);

    DpiMode GetDpiMode() const { return m_mode; }

    // ---- factors ----

    double GetWindowScaleFactor(HWND window) const;  // by the monitor that shows most of it
    double GetMonitorScaleFactor(HMONITOR monitor) const;
    double GetMonitorActualScaleFactor(HMONITOR monitor) const;  // as the system has it
    double GetPointScaleFactor(const POINT& screenPoint) const;
    double GetScreenScaleFactor() const;            // where the mouse is
    static double GetDCScaleFactor(HDC dc);         // 1 when it can't be read
    double UIScaleFromActual(double factor) const;  // what the interface makes of a monitor's scale

    // ---- the system's calls with lengths in interface units. A scale of 0 stands for the window's own ----

    // A window's frame in units of the window that it is to lie in.
    HWND CreateWindowEx(DWORD extendedStyle, const wchar_t* className, const wchar_t* title, DWORD style,
                        const CRectD& frame, HWND parent, HMENU menuOrId, void* parameter) const;
    bool MoveWindow(HWND window, const CRectD& frame, bool repaint, double scale = 0) const;
    bool SetWindowPos(HWND window, HWND insertAfter, const CRectD& frame, UINT flags) const;
    // Zeros when the window doesn't answer.
    CRectD GetWindowRect(HWND window, double scale = 0) const;
    CRectD GetClientRect(HWND window, double scale = 0) const;
    bool InvalidateRect(HWND window, const CRectD* rect, bool erase) const;  // null is all of it
    CPointD ClientToScreen(HWND window, const CPointD& point) const;
    CPointD ScreenToClient(HWND window, const CPointD& point) const;
    CPointD GetCursorPos() const;  // in units of the monitor that it is on
    // For a scroll bar that is a window: what its parent hears when it is used.
    void SendScrollMessage(HWND scrollBar, bool horizontal, uint16_t code, uint16_t position) const;

    // Device contexts that draw in interface units.
    HDC GetDC(HWND window) const;  // null gives the screen, in pixels
    static HDC CreateCompatibleDC(HDC dc);
    static HBITMAP CreateCompatibleBitmap(HDC dc, double width, double height);
    static bool SetWorldScale(HDC dc, double scale);
    // The source is in pixels.
    static bool StretchBltScaled(HDC dc, const CRectD& rect, HDC source, const RECT& sourceRect,
                                 DWORD rasterOperation);

private:
    CRectD FromPixels(HWND window, RECT rect, double scale) const;

    DpiMode m_mode;
    bool m_isPerMonitor;
    double m_factor = 1;  // of all windows, unless each monitor has its own
};

bool IsTallestMonitorOver1080();

}  // namespace Velmar
