/*
 * Wraps window and device context calls so that callers can stay in interface units: lengths are
 * multiplied by a scale on the way in and divided by it on the way out. Calls on a window take the
 * scale from GetWindowScaleFactor, unless the caller passes one. Calls on a device context read it
 * from the world transform, where GetDC and CreateCompatibleDC have put it. So a context carries
 * its scale along, and bitmaps made for it need no window.
 */
#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/scale_factor.h"
#include "drawing/scale/temporary_matrix.h"
#include "foundation/start/activation_context.h"
#include "foundation/start/library_entry.h"

namespace Velmar {

namespace {

struct PixelFrame {
    int x;
    int y;
    int width;
    int height;
};

// Width and height are scaled on their own, not taken from the scaled edges, so that a window
// keeps its size wherever it stands. At 1.5, left 1 and right 4 give x 1 and width 4; the
// truncated edges 1 and 6 would give 5.
PixelFrame ToPixels(const CRectD& rect, double scale)
{
    return {TruncateToInt32(rect.left * scale), TruncateToInt32(rect.top * scale),
            TruncateToInt32((rect.right - rect.left) * scale),
            TruncateToInt32((rect.bottom - rect.top) * scale)};
}

}  // namespace

HWND VelmarSDKWrapper::CreateWindowEx(DWORD extendedStyle, const wchar_t* className, const wchar_t* title,
                                      DWORD style, const CRectD& frame, HWND parent, HMENU menuOrId,
                                      void* parameter) const
{
    // The window doesn't exist yet, so its parent decides the scale. With per-monitor awareness a
    // null parent means 1.
    const PixelFrame pixels = ToPixels(frame, GetWindowScaleFactor(parent));
    const CActivationContext context;
    return ::CreateWindowExW(extendedStyle, className, title, style, pixels.x, pixels.y, pixels.width,
                             pixels.height, parent, menuOrId, GetModuleInstance(), parameter);
}

bool VelmarSDKWrapper::MoveWindow(HWND window, const CRectD& frame, bool repaint, double scale) const
{
    // Without a positive scale, the monitor that the window is on before the move counts, not the
    // one it moves to.
    const PixelFrame pixels = ToPixels(frame, scale > 0 ? scale : GetWindowScaleFactor(window));
    return ::MoveWindow(window, pixels.x, pixels.y, pixels.width, pixels.height, repaint);
}

bool VelmarSDKWrapper::SetWindowPos(HWND window, HWND insertAfter, const CRectD& frame, UINT flags) const
{
    const PixelFrame pixels = ToPixels(frame, GetWindowScaleFactor(window));
    return ::SetWindowPos(window, insertAfter, pixels.x, pixels.y, pixels.width, pixels.height, flags);
}

CRectD VelmarSDKWrapper::FromPixels(HWND window, RECT rect, double scale) const
{
    if (scale <= 0) {
        scale = GetWindowScaleFactor(window);
        // Halves of a unit would leave the last pixel of an enlarged window to nobody.
        if (scale > 1.01) {
            // Makes odd edges even: at scale 2, a right edge of 101 pixels becomes 102 and gives
            // 51 units instead of 50.5. A scale passed by the caller skips this, so its result may
            // have fractions.
            rect.right += rect.right & 1;
            rect.bottom += rect.bottom & 1;
        }
    }
    return {rect.left / scale, rect.top / scale, rect.right / scale, rect.bottom / scale};
}

CRectD VelmarSDKWrapper::GetWindowRect(HWND window, double scale) const
{
    RECT rect;
    return ::GetWindowRect(window, &rect) ? FromPixels(window, rect, scale) : CRectD{};
}

CRectD VelmarSDKWrapper::GetClientRect(HWND window, double scale) const
{
    RECT rect;
    return ::GetClientRect(window, &rect) ? FromPixels(window, rect, scale) : CRectD{};
}

bool VelmarSDKWrapper::InvalidateRect(HWND window, const CRectD* rect, bool erase) const
{
    // Null stays null, which tells the system to repaint the whole client area.
    if (!rect)
        return ::InvalidateRect(window, nullptr, erase);
    const double scale = GetWindowScaleFactor(window);
    const CRectI pixels =
        ToIntRect(CRectD{rect->left * scale, rect->top * scale, rect->right * scale, rect->bottom * scale});
    return ::InvalidateRect(window, &pixels, erase);
}

CPointD VelmarSDKWrapper::ClientToScreen(HWND window, const CPointD& point) const
{
    const double scale = GetWindowScaleFactor(window);
    // The system converts whole pixels, so the fraction of a pixel is lost before the call. The
    // result is divided by the window's scale, even where the screen point lies on another
    // monitor.
    CPointI pixel = IntPointFromPoint({point.x * scale, point.y * scale});
    ::ClientToScreen(window, &pixel);
    return {pixel.x / scale, pixel.y / scale};
}

CPointD VelmarSDKWrapper::ScreenToClient(HWND window, const CPointD& point) const
{
    const double scale = GetWindowScaleFactor(window);
    CPointI pixel = IntPointFromPoint({point.x * scale, point.y * scale});
    ::ScreenToClient(window, &pixel);
    return {pixel.x / scale, pixel.y / scale};
}

CPointD VelmarSDKWrapper::GetCursorPos() const
{
    POINT mouse{};
    ::GetCursorPos(&mouse);
    // No window is involved, so the monitor under the mouse gives the scale. If the position can't
    // be read, the point stays at 0, 0.
    const double scale = GetPointScaleFactor(mouse);
    return {mouse.x / scale, mouse.y / scale};
}

void VelmarSDKWrapper::SendScrollMessage(HWND scrollBar, bool horizontal, uint16_t code,
                                         uint16_t position) const
{
    // The receiver gets pixels: position 100 at a factor of 1.5 is sent as 150.
    const int32_t pixels = TruncateToInt32(position * GetWindowScaleFactor(scrollBar));
    ::SendMessageW(GetParent(scrollBar), horizontal ? WM_HSCROLL : WM_VSCROLL, MAKEWPARAM(code, pixels),
                   reinterpret_cast<LPARAM>(scrollBar));
}

HDC VelmarSDKWrapper::GetDC(HWND window) const
{
    const HDC dc = ::GetDC(window);
    // A null window stands for the whole screen, whose context keeps pixels as its units.
    if (dc && window)
        SetWorldScale(dc, GetWindowScaleFactor(window));
    return dc;
}

HDC VelmarSDKWrapper::CreateCompatibleDC(HDC dc)
{
    const HDC compatible = ::CreateCompatibleDC(dc);
    // A new memory context starts unscaled, so it takes over the scale of the given one. For a
    // null context that can't be read and becomes 1.
    if (compatible)
        SetWorldScale(compatible, GetDCScaleFactor(dc));
    return compatible;
}

HBITMAP VelmarSDKWrapper::CreateCompatibleBitmap(HDC dc, double width, double height)
{
    const double scale = GetDCScaleFactor(dc);
    // Bitmaps are measured in pixels whatever the transform says, hence the scaling by hand.
    return ::CreateCompatibleBitmap(dc, TruncateToInt32(width * scale), TruncateToInt32(height * scale));
}

bool VelmarSDKWrapper::SetWorldScale(HDC dc, double scale)
{
    const auto factor = static_cast<float>(scale);
    const XFORM matrix{factor, 0, 0, factor, 0, 0};
    // Must come first: SetWorldTransform fails outside the advanced mode. The new matrix replaces
    // the old one whole, its offsets included.
    SetGraphicsMode(dc, GM_ADVANCED);
    return SetWorldTransform(dc, &matrix);
}

bool VelmarSDKWrapper::StretchBltScaled(HDC dc, const CRectD& rect, HDC source, const RECT& sourceRect,
                                        DWORD rasterOperation)
{
    const stSetTemporaryGDIMatrix sourceInPixels(source);
    const stSetTemporaryGDIMatrix inPixels(dc);
    // With both contexts in pixels, the former scale has to be applied by hand. Edges are rounded
    // rather than sizes, so images that share an edge meet without a gap: at 1.5, an edge at 3
    // lands on 5 for both neighbours.
    const CRectI pixels = ToIntRect(ScaleRoundRect(rect, inPixels.GetFormerScale()));
    return StretchBlt(dc, pixels.left, pixels.top, pixels.right - pixels.left, pixels.bottom - pixels.top,
                      source, sourceRect.left, sourceRect.top, sourceRect.right - sourceRect.left,
                      sourceRect.bottom - sourceRect.top, rasterOperation);
}

}  // namespace Velmar
