/*
 * Draws lines, rectangles, ellipses, rounded rectangles and regions with GDI in device pixels. A
 * shape without brush and pen is filled with the background, and left out when that is missing,
 * too. What is drawn goes through a device drawing for its coordinates and tools, and the port
 * remembers the tools, so that LineTo can go on with the last pen.
 */
#include "drawing/port/device_drawing.h"

#include <algorithm>
#include <array>

namespace Velmar {

namespace {

// The system leaves out a line's last pixel. This moves the end one unit further on the axis along which the
// line runs, and keeps its slope.
CPointD ExtendLine(const CPointD& from, const CPointD& to)
{
    const double dx = to.x - from.x;
    const double dy = to.y - from.y;
    // The longer axis is the divisor, so it is not zero as long as the points differ, which
    // DrawLine makes sure of. From (0, 0) to (4, 2) the end becomes (5, 2.5).
    if (Abs(dy) >= Abs(dx)) {
        const double length = dy > 0 ? dy + 1 : dy - 1;
        return {from.x + length * dx / dy, from.y + length};
    }
    const double length = dx > 0 ? dx + 1 : dx - 1;
    return {from.x + length, from.y + length * dy / dx};
}

}  // namespace

void CSystemPort::DrawLine(const CPointD& from, const CPointD& to, const CPen& pen)
{
    m_pen = pen;
    CDeviceDrawing device(*this);
    // A line without length has no direction to extend, so it becomes a dot of the pen's size.
    if (from == to) {
        const RECT pixels = device.RoundRect(AnchoredRect(from, pen.GetWidth(), pen.GetHeight(), 0.5, 0.5));
        pen.GetPaint().GetLook().ApplyTo(device.GetDC());
        ::FillRect(device.GetDC(), &pixels, pen.GetBrush());
        return;
    }
    const CPointD end = pen.IsThin() ? ExtendLine(from, to) : to;
    device.StrokeLines(std::array{device.TruncatePoint(from), device.TruncatePoint(end)}, pen);
}

void CSystemPort::LineTo(const CPointD& point)
{
    // DrawLine assigns its pen to m_pen, which here is the same object.
    DrawLine(m_penPosition, point, m_pen);
    m_penPosition = point;
}

void CSystemPort::RememberTools(const CBrush* brush, const CPen* pen, const CBrush* background)
{
    if (brush)
        m_brush = *brush;
    if (pen)
        m_pen = *pen;
    // The callers have already returned when all three are null, so background can be read here.
    if (!brush && !pen)
        m_backBrush = *background;
}

void CSystemPort::DrawRect(const CRectD& rect, const CBrush* brush, const CPen* pen, const CBrush* background)
{
    const CBrush* fill = brush || pen ? brush : background;
    if (!fill && !pen)
        return;
    CDeviceDrawing device(*this);
    const RECT pixels = device.RoundRect(rect);
    if (fill && pen) {
        device.SelectTools(fill, pen);
        Rectangle(device.GetDC(), pixels.left, pixels.top, pixels.right, pixels.bottom);
    } else if (fill) {
        device.FillRect(pixels, *fill);
    } else {
        // The fifth point repeats the first to close the outline.
        const POINT outline[] = {{pixels.left, pixels.top},
                                 {pixels.right, pixels.top},
                                 {pixels.right, pixels.bottom},
                                 {pixels.left, pixels.bottom},
                                 {pixels.left, pixels.top}};
        device.StrokeLines(outline, *pen);
    }
    RememberTools(brush, pen, background);
}

void CSystemPort::DrawEllipse(const CRectD& rect, const CBrush* brush, const CPen* pen,
                              const CBrush* background)
{
    const CBrush* fill = brush || pen ? brush : background;
    if (!fill && !pen)
        return;
    CDeviceDrawing device(*this);
    const RECT pixels = device.TruncateRect(rect);
    // Without a thin pen the box grows by a pixel to the left and top: 10 to 20 becomes 9 to 20.
    const int inset = pen && pen->IsThin() ? 0 : 1;
    device.SelectTools(fill, pen);
    Ellipse(device.GetDC(), pixels.left - inset, pixels.top - inset, pixels.right, pixels.bottom);
    RememberTools(brush, pen, background);
}

void CSystemPort::DrawRoundRect(const CRectD& rect, const CBrush* brush, const CPen* pen,
                                const CBrush* background, double cornerWidth, double cornerHeight)
{
    const CBrush* fill = brush || pen ? brush : background;
    if (!fill && !pen)
        return;
    CDeviceDrawing device(*this);
    const RECT pixels = device.TruncateRect(rect);
    // A negative corner height means the same as the width: 8 and -1 at scale 1.5 give 12 and 12.
    const double width = std::max(cornerWidth, 0.0) * device.GetScale();
    const double height = cornerHeight >= 0 ? cornerHeight * device.GetScale() : width;
    device.SelectTools(fill, pen);
    RoundRect(device.GetDC(), pixels.left, pixels.top, pixels.right - 1, pixels.bottom - 1,
              TruncateToInt32(width), TruncateToInt32(height));
    RememberTools(brush, pen, background);
}

void CSystemPort::DrawRegion(const CBRVRegion& region, const CBrush* brush, const CPen* pen,
                             const CBrush* background)
{
    const CBrush* fill = brush || pen ? brush : background;
    if (region.IsEmpty() || (!fill && !pen))
        return;
    // DrawRect remembers the tools itself, so nothing is left to do after it.
    if (!pen && region.IsRectangle())
        return DrawRect(region.GetBounds(), brush, nullptr, background);
    CDeviceDrawing device(*this);
    const CGdiRegion pixels = device.RoundRegion(region);
    // The filling goes first, since it would otherwise paint over the frame, which lies inside the
    // region's edge.
    if (fill) {
        device.SelectBrush(*fill);
        PaintRgn(device.GetDC(), pixels.get());
    }
    if (pen) {
        device.SelectPen(*pen);
        const float scale = device.GetScale();
        // Cut to whole pixels: a width of 1 at scale 1.5 stays 1.
        FrameRgn(device.GetDC(), pixels.get(), pen->GetBrush(), static_cast<int>(pen->GetWidth() * scale),
                 static_cast<int>(pen->GetHeight() * scale));
    }
    RememberTools(brush, pen, background);
}

}  // namespace Velmar
