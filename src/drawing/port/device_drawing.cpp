/*
 * Draws into a port's device context: it places shapes in pixels, selects brushes and pens, and
 * fills or strokes with them. The constructor reads scale and origins once, and the placing
 * methods share them. Selected handles belong to the brushes and pens, which must therefore live
 * until other tools are selected or the destructor puts stock objects in their place.
 */
#include "drawing/port/device_drawing.h"

#include "drawing/scale/pixel_rounding.h"

namespace Velmar {

// Members are initialised in the order of their declaration, so m_dc must be declared before
// m_matrix, and that before m_scale.
CSystemPort::CDeviceDrawing::CDeviceDrawing(const CSystemPort& port)
    : m_dc(port.GetDC())
    , m_matrix(m_dc)
    , m_scale(m_matrix.GetFormerScale())
    , m_origin(port.m_deviceOrigin)
{
    GetWindowOrgEx(m_dc, &m_windowOrigin);
}

CSystemPort::CDeviceDrawing::~CDeviceDrawing()
{
    // The system doesn't delete a brush or pen properly while a context still holds it, so the
    // context lets go of them here.
    if (m_hasTools)
        Select(static_cast<HBRUSH>(GetStockObject(NULL_BRUSH)), static_cast<HPEN>(GetStockObject(NULL_PEN)));
}

// The port's origin is in pixels, so it comes off after scaling and before rounding; the window's
// origin is added to the whole number. With scale 1.5 and origin 10, x = 21 hands 21.5 to toPixel.
template <class ToPixel>
POINT CSystemPort::CDeviceDrawing::PlacePoint(const CPointD& point, ToPixel toPixel) const
{
    return {TruncateToInt32(toPixel(point.x * m_scale - m_origin.x)) + m_windowOrigin.x,
            TruncateToInt32(toPixel(point.y * m_scale - m_origin.y)) + m_windowOrigin.y};
}

POINT CSystemPort::CDeviceDrawing::TruncatePoint(const CPointD& point) const
{
    return PlacePoint(point, TruncateToPixel);
}

RECT CSystemPort::CDeviceDrawing::TruncateRect(const CRectD& rect) const
{
    // Corners are placed one by one, not as corner and size, so rectangles that share an edge also
    // share it in pixels.
    const POINT topLeft = TruncatePoint({rect.left, rect.top});
    const POINT bottomRight = TruncatePoint({rect.right, rect.bottom});
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

CRectI CSystemPort::CDeviceDrawing::RoundRect(const CRectD& rect) const
{
    const POINT topLeft = PlacePoint({rect.left, rect.top}, RoundToPixel);
    const POINT bottomRight = PlacePoint({rect.right, rect.bottom}, RoundToPixel);
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

CGdiRegion CSystemPort::CDeviceDrawing::RoundRegion(const CBRVRegion& region) const
{
    CBRVRegion portRegion = region;
    // The region is still in units here, so the origin is divided by the scale: 30 pixels at scale
    // 1.5 are 20 units. The window's origin follows in pixels, once the region is scaled.
    portRegion.Offset(-m_origin.x / m_scale, -m_origin.y / m_scale);
    CGdiRegion pixels = portRegion.ToHRGN(m_scale);
    OffsetRgn(pixels.get(), m_windowOrigin.x, m_windowOrigin.y);
    return pixels;
}

void CSystemPort::CDeviceDrawing::Select(HBRUSH brush, HPEN pen)
{
    SelectObject(m_dc, brush);
    SelectObject(m_dc, pen);
}

void CSystemPort::CDeviceDrawing::SelectTools(const CBrush* brush, const CPen* pen)
{
    m_hasTools = true;
    if (brush && pen) {
        Select(brush->GetHandle(), pen->GetHandle(m_scale));
        PaintLook look = brush->GetPaint().GetLook();
        // A context has only one pair of these colours. The brush's hold, unless the pen alone has
        // a one-bit pattern and needs its own. The raster operation is the brush's in either case.
        if (!brush->GetPaint().HasOneBitPattern() && pen->GetPaint().HasOneBitPattern()) {
            const PaintLook colours = pen->GetPaint().GetLook();
            look.textColour = colours.textColour;
            look.backgroundColour = colours.backgroundColour;
        }
        look.ApplyTo(m_dc);
    } else if (brush) {
        Select(brush->GetHandle(), brush->GetEdgePen());
        brush->GetPaint().GetLook().ApplyTo(m_dc);
    } else if (pen) {
        Select(static_cast<HBRUSH>(GetStockObject(NULL_BRUSH)), pen->GetHandle(m_scale));
        pen->GetPaint().GetLook().ApplyTo(m_dc);
    }
}

void CSystemPort::CDeviceDrawing::SelectPen(const CPen& pen)
{
    SelectTools(nullptr, &pen);
    // Wide lines are drawn as filled outlines, so their paint must be selected as a brush too. For
    // thin ones the empty brush stays.
    if (!pen.IsThin())
        SelectObject(m_dc, pen.GetBrush());
}

HBRUSH CSystemPort::CDeviceDrawing::GetFillBrush(const CBrush& brush)
{
    // Most of what is drawn has one colour. It needs no object of its own.
    const Paint& paint = brush.GetPaint();
    if (!paint.IsSolid())
        return brush.GetHandle();
    // This colour belongs to the context, not to the stock brush, so it must be set anew before
    // each use.
    SetDCBrushColor(m_dc, RgbToPaletteColorRef(paint.colour));
    return static_cast<HBRUSH>(GetStockObject(DC_BRUSH));
}

void CSystemPort::CDeviceDrawing::SelectBrush(const CBrush& brush)
{
    m_hasTools = true;
    Select(GetFillBrush(brush), static_cast<HPEN>(GetStockObject(NULL_PEN)));
    brush.GetPaint().GetLook().ApplyTo(m_dc);
}

void CSystemPort::CDeviceDrawing::FillRect(const RECT& rect, const CBrush& brush)
{
    // The system would fill a rectangle that is turned inside out.
    if (rect.left >= rect.right || rect.top >= rect.bottom)
        return;
    const Paint& paint = brush.GetPaint();
    // PaintRgn heeds the context's raster operation, which the system's FillRect ignores.
    if (paint.mode != kTransfer_Copy) {
        SelectBrush(brush);
        const CGdiRegion area(CreateRectRgnIndirect(&rect));
        PaintRgn(m_dc, area.get());
        return;
    }
    // Patterns of one bit need the context's colours. A solid brush already brings its own through
    // DC_BRUSH.
    if (!paint.IsSolid())
        paint.GetLook().ApplyTo(m_dc);
    ::FillRect(m_dc, &rect, GetFillBrush(brush));
}

void CSystemPort::CDeviceDrawing::StrokeLines(std::span<const POINT> points, const CPen& pen)
{
    SelectPen(pen);
    const int count = static_cast<int>(points.size());
    if (pen.IsThin()) {
        Polyline(m_dc, points.data(), count);
        return;
    }
    BeginPath(m_dc);
    Polyline(m_dc, points.data(), count);
    // A line that ends where it began is closed, so that its ends meet in a join instead of two
    // caps. A wide line needs at least one point, since both ends are read.
    if (points.front().x == points.back().x && points.front().y == points.back().y)
        CloseFigure(m_dc);
    EndPath(m_dc);
    // Replaces the path by the outline that the selected pen would cover, so SelectPen must come
    // first. FillPath then fills it with the pen's brush.
    WidenPath(m_dc);
    // Where the line's pieces overlap, they must not cancel each other.
    const int former = SetPolyFillMode(m_dc, WINDING);
    FillPath(m_dc);
    SetPolyFillMode(m_dc, former);
}

}  // namespace Velmar
