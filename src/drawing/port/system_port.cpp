/*
 * Keeps a port's origin, clip region and font in step with its device context. The origin is
 * stored in device pixels and handed out in units; the clip is stored in local units and converted
 * to pixels from the port's corner when it is set. That conversion uses the origin, so a new
 * origin has to be set before its clip. PrepareDC gives drawing code a context in a known, neutral
 * state.
 */
#include "drawing/port/system_port.h"

#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/scale_factor.h"
#include "foundation/error/exception.h"

namespace Velmar {

float CSystemPort::GetScaleFactor() const
{
    return static_cast<float>(VelmarSDKWrapper::GetDCScaleFactor(GetDC()));
}

CPointD CSystemPort::GetOrigin() const
{
    const double scale = GetScaleFactor();
    return {m_deviceOrigin.x / scale, m_deviceOrigin.y / scale};
}

void CSystemPort::SetOrigin(const CPointD& origin)
{
    const double scale = GetScaleFactor();
    m_deviceOrigin = {origin.x * scale, origin.y * scale};
    const CPointI corner = IntPointFromPoint(m_deviceOrigin);
    SetWindowOrgEx(GetDC(), corner.x, corner.y, nullptr);
    ResetPatternOrigin();
}

CBRVRegion CSystemPort::GetClipRegion() const
{
    return m_isClipped ? m_clipRegion : CBRVRegion(GetBounds());
}

void CSystemPort::SetClipRegion(const CBRVRegion& region)
{
    const float scale = GetScaleFactor();
    CBRVRegion deviceRegion = region;
    // The system's clip region ignores the window origin. With an origin of 20 units at scale 1.5,
    // a left edge of 50 becomes 30 units and then 45 pixels.
    deviceRegion.Offset(-m_deviceOrigin.x / scale, -m_deviceOrigin.y / scale);
    const CGdiRegion deviceClip = deviceRegion.ToHRGN(scale);
    m_clipRegion = region;
    m_isClipped = true;
    SelectClipRgn(GetDC(), deviceClip.get());
}

void CSystemPort::ApplyState(const CPointD& origin, const CBRVRegion& clip)
{
    SetOrigin(origin);
    SetClipRegion(clip);
}

CSystemPort::State CSystemPort::SaveState() const
{
    State state{GetOrigin(), GetClipRegion(), m_isClipped, CGdiRegion(CreateRectRgn(0, 0, 0, 0))};
    OSThrowNull(state.deviceClip.get());
    // Only 1 means that a clip was set. Otherwise null is kept, with which RestoreState removes
    // the clip.
    if (GetClipRgn(GetDC(), state.deviceClip.get()) != 1)
        state.deviceClip = nullptr;
    return state;
}

void CSystemPort::RestoreState(State state) noexcept
{
    SetOrigin(state.origin);
    m_clipRegion = std::move(state.clip);
    m_isClipped = state.isClipped;
    // Put back as it was read, in device pixels, without a new conversion from m_clipRegion.
    SelectClipRgn(GetDC(), state.deviceClip.get());
}

void CSystemPort::SetPatternOrigin(const CPointD& point)
{
    // A point at 12.2 pixels with the origin at 3.4 gives 12 - 3 = 9, and 8 once the origin is at
    // 4.4.
    const double scale = GetScaleFactor();
    // Each rounded by itself, so that the pattern moves by whole pixels with what is scrolled by them.
    SetBrushOrgEx(
        GetDC(), TruncateToInt32(TruncateToPixel(point.x * scale) - TruncateToPixel(m_deviceOrigin.x)),
        TruncateToInt32(TruncateToPixel(point.y * scale) - TruncateToPixel(m_deviceOrigin.y)), nullptr);
}

void CSystemPort::ResetDrawingState()
{
    SetOrigin({});
    ClipToBounds();
    PrepareDC();
}

HDC CSystemPort::PrepareDC()
{
    const HDC dc = GetDC();
    ResetPatternOrigin();
    // Stock objects need no deleting, and once they are selected, the brush and pen used before
    // are free to be deleted.
    SelectObject(dc, GetStockObject(NULL_BRUSH));
    SelectObject(dc, GetStockObject(NULL_PEN));
    if (const HGDIOBJ font = GetStockObject(SYSTEM_FONT); font != GetCurrentObject(dc, OBJ_FONT))
        SelectObject(dc, font);
    // Copies from a monochrome bitmap take their two colours from these settings.
    SetTextColor(dc, RgbToPaletteColorRef(kColour_Black));
    SetBkColor(dc, RgbToPaletteColorRef(kColour_White));
    SetROP2(dc, R2_COPYPEN);
    SetBkMode(dc, OPAQUE);
    return dc;
}

void CSystemPort::SelectFont(const CFont& font, float scale)
{
    font.ApplyToPort(*this, scale);
    m_font = font;
}

void CSystemPort::DrawGraphic(const CGraphic& graphic)
{
    graphic.Draw(*this);
}

}  // namespace Velmar
