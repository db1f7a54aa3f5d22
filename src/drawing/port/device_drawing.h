#pragma once
// How a port draws in device pixels: for as long as one of these exists, the device context has no scale.
// It selects tools as they are needed and leaves none of them selected.
//
// All of it is measured from the port's origin, so that what is scrolled by whole pixels looks the same.
// Lines, ellipses and texts drop the fraction of a pixel. Rectangles and images, which have to meet without
// gaps, round it.

#include "drawing/port/system_port.h"
#include "drawing/scale/temporary_matrix.h"

#include <span>

namespace Velmar {

class CSystemPort::CDeviceDrawing {
public:
    explicit CDeviceDrawing(const CSystemPort& port);
    ~CDeviceDrawing();

    HDC GetDC() const { return m_dc; }
    float GetScale() const { return m_scale; }

    POINT TruncatePoint(const CPointD& point) const;
    RECT TruncateRect(const CRectD& rect) const;
    CRectI RoundRect(const CRectD& rect) const;
    CGdiRegion RoundRegion(const CBRVRegion& region) const;

    void SelectBrush(const CBrush& brush);
    void SelectPen(const CPen& pen);  // with its paint as the brush, unless the pen is thin
    // For the system's shapes, which have an edge and an inside. A brush alone paints the edge, too.
    void SelectTools(const CBrush* brush, const CPen* pen);

    void FillRect(const RECT& rect, const CBrush& brush);
    void StrokeLines(std::span<const POINT> points, const CPen& pen);

private:
    // Gives a distance from the origin as a coordinate of the device context.
    template <class ToPixel>
    POINT PlacePoint(const CPointD& point, ToPixel toPixel) const;
    void Select(HBRUSH brush, HPEN pen);
    HBRUSH GetFillBrush(const CBrush& brush);

    HDC m_dc;
    stSetTemporaryGDIMatrix m_matrix;
    float m_scale;
    CPointD m_origin;
    POINT m_windowOrigin{};
    bool m_hasTools = false;
};

}  // namespace Velmar
