/*
 * Converts between a port's coordinates and the screen's, and works out the bounds of windows and
 * borrowed device contexts. A conversion starts from the screen position of the port's corner or
 * of the local point (0, 0), and multiplies by the scale towards the screen or divides by it on
 * the way back. Bounds are the content's size laid at the origin.
 */
#include "drawing/port/screen_port.h"

namespace Velmar {

namespace {

CPointD ToScreen(const CPointD& point, const CPointD& corner, double scale)
{
    return {point.x * scale + corner.x, point.y * scale + corner.y};
}

CPointD FromScreen(const CPointD& point, const CPointD& corner, double scale)
{
    return {(point.x - corner.x) / scale, (point.y - corner.y) / scale};
}

CRectD MoveRectTo(const CRectD& rect, const CPointD& corner)
{
    return {corner.x, corner.y, corner.x + rect.right - rect.left, corner.y + rect.bottom - rect.top};
}

}  // namespace

// ---- screen ports ----

CPointD CScreenPort::GetLocalScreenPosition() const
{
    const CPointD position = GetScreenPosition();
    const CPointD origin = GetOrigin();
    const double scale = GetScaleFactor();
    // With the corner at 300, an origin of 20 and scale 1.5, local 0 lies at 270 and local 20 at
    // 300.
    return {position.x - origin.x * scale, position.y - origin.y * scale};
}

CPointD CScreenPort::PortToScreenPoint(const CPointD& point) const
{
    return ToScreen(point, GetScreenPosition(), GetScaleFactor());
}

CPointD CScreenPort::ScreenToPortPoint(const CPointD& point) const
{
    return FromScreen(point, GetScreenPosition(), GetScaleFactor());
}

CPointD CScreenPort::LocalToScreenPoint(const CPointD& point) const
{
    return ToScreen(point, GetLocalScreenPosition(), GetScaleFactor());
}

CPointD CScreenPort::ScreenToLocalPoint(const CPointD& point) const
{
    return FromScreen(point, GetLocalScreenPosition(), GetScaleFactor());
}

// ---- windows ----

CRectD CWindowPort::GetContentBounds() const
{
    RECT client{};
    GetClientRect(GetHWND(), &client);
    const double scale = GetScaleFactor();
    return {0, 0, client.right / scale, client.bottom / scale};
}

CRectD CWindowPort::GetBounds() const
{
    return MoveRectTo(GetContentBounds(), GetOrigin());
}

CPointD CWindowPort::GetScreenPosition() const
{
    POINT corner{};
    ClientToScreen(GetHWND(), &corner);
    return PointFromIntPoint(corner);
}

CBRVRegion CWindowPort::GetVisibleRegion() const
{
    const CBRVRegion content(GetContentBounds());
    CBRVRegion shape;
    RECT window;
    // Without a shape to read, the whole client area counts as visible.
    if (shape.ReadWindowRegion(GetHWND()) == ERROR || !GetWindowRect(GetHWND(), &window))
        return content;
    // The shape counts from the corner of the window, not of its client area.
    shape.Offset(ScreenToPortPoint({static_cast<double>(window.left), static_cast<double>(window.top)}));
    // The shape may include the frame around the client area.
    shape.Intersect(content);
    return shape;
}

// ---- device contexts of others ----

CWrapperPort::CWrapperPort(HDC dc)
    : m_dc(dc)
    , m_savedState(SaveDC(dc))
{
    RECT visible{};
    POINT corner{};
    GetClipBox(dc, &visible);
    GetWindowOrgEx(dc, &corner);
    // The clip box is in the context's units, the window origin in pixels. With a corner of 30 at
    // scale 1.5 and a right edge of 120, the content is 120 - 20 = 100 wide.
    const double scale = GetScaleFactor();
    m_contentBounds = {0, 0, visible.right - corner.x / scale, visible.bottom - corner.y / scale};
    SetOrigin({corner.x / scale, corner.y / scale});
}

CWrapperPort::~CWrapperPort()
{
    // Undoes the origin, clip and tools at once, because the state was saved before the
    // constructor changed anything.
    RestoreDC(m_dc, m_savedState);
}

CRectD CWrapperPort::GetBounds() const
{
    return MoveRectTo(m_contentBounds, GetOrigin());
}

}  // namespace Velmar
