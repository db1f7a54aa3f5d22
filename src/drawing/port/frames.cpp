/*
 * Paints frames in three ways: as eight separate pieces, as four overlapping edges, or as a band
 * of whole device pixels. The first two only work out rectangles and leave rounding and painting
 * to DrawRect. The band fills the device context itself, so it decides how wide an edge is at a
 * fractional scale and has to store the brush in the port on its own.
 */
#include "drawing/port/device_drawing.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/theme/draw_tools.h"

#include <algorithm>

namespace Velmar {

void CSystemPort::DrawFramePieces(const CRectD& rect, const CRectD& edges, const FramePieces& brushes)
{
    const CRectD inner{rect.left + edges.left, rect.top + edges.top, rect.right - edges.right,
                       rect.bottom - edges.bottom};
    // Neighbouring pieces share a coordinate and so round it to the same pixel, which leaves
    // neither gap nor overlap.
    DrawRect({rect.left, inner.top, inner.left, inner.bottom}, brushes.edges.left);
    DrawRect({rect.left, rect.top, inner.left, inner.top}, brushes.topLeft);
    DrawRect({inner.left, rect.top, inner.right, inner.top}, brushes.edges.top);
    DrawRect({inner.right, rect.top, rect.right, inner.top}, brushes.topRight);
    DrawRect({inner.right, inner.top, rect.right, inner.bottom}, brushes.edges.right);
    DrawRect({inner.right, inner.bottom, rect.right, rect.bottom}, brushes.bottomRight);
    DrawRect({inner.left, inner.bottom, inner.right, rect.bottom}, brushes.edges.bottom);
    DrawRect({rect.left, inner.bottom, inner.left, rect.bottom}, brushes.bottomLeft);
}

void CSystemPort::DrawFrameEdges(const CRectD& rect, const CRectD& edges, const FrameEdges& brushes,
                                 bool topLeftCovers)
{
    // The strips run through the corners, where the last one painted wins: left over top here,
    // right over bottom below.
    const auto drawTopLeft = [&] {
        DrawRect({rect.left, rect.top, rect.right, rect.top + edges.top}, brushes.top);
        DrawRect({rect.left, rect.top, rect.left + edges.left, rect.bottom}, brushes.left);
    };
    // The pair painted later owns the top right and bottom left corners.
    if (!topLeftCovers)
        drawTopLeft();
    DrawRect({rect.left, rect.bottom - edges.bottom, rect.right, rect.bottom}, brushes.bottom);
    DrawRect({rect.right - edges.right, rect.top, rect.right, rect.bottom}, brushes.right);
    if (topLeftCovers)
        drawTopLeft();
}

void CSystemPort::DrawFrameBand(const CRectD& rect, const CRectD& edges, const CBrush& brush, bool solid)
{
    CDeviceDrawing device(*this);
    const auto fillBand = [&](const RECT& outer, const RECT& inner, const CBrush& paint) {
        device.FillRect({outer.left, outer.top, outer.right, inner.top}, paint);
        device.FillRect({outer.left, outer.top, inner.left, outer.bottom}, paint);
        device.FillRect({outer.left, inner.bottom, outer.right, outer.bottom}, paint);
        device.FillRect({inner.right, outer.top, outer.right, outer.bottom}, paint);
    };
    const auto getWidth = [&](double edge) {
        // Rounds up only from three quarters of a pixel: an edge of 1 gives 1 pixel at scale 1.6,
        // but 2 at 1.75.
        return TruncateToInt32(std::floor(edge * device.GetScale() + 0.25));
    };

    const RECT outer = device.RoundRect(rect);
    const RECT band{outer.left + getWidth(edges.left), outer.top + getWidth(edges.top),
                    outer.right - getWidth(edges.right), outer.bottom - getWidth(edges.bottom)};
    const RECT content = device.RoundRect(
        {rect.left + edges.left, rect.top + edges.top, rect.right - edges.right, rect.bottom - edges.bottom});
    // Keeps the inside from reaching into the band. With an edge of 1 at scale 1.6, counted from
    // 0, the band ends at 1 and the content begins at 2; the pixel between them gets the window
    // brush, or the frame's own when solid.
    const RECT inner{std::max(content.left, band.left), std::max(content.top, band.top),
                     std::min(content.right, band.right), std::min(content.bottom, band.bottom)};
    if (solid) {
        fillBand(outer, inner, brush);
    } else {
        fillBand(band, inner, CDrawTools::Get().GetBrush(kBrush_Window));
        fillBand(outer, band, brush);
    }
    m_brush = brush;
}

}  // namespace Velmar
