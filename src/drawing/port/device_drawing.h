#pragma once
// How a port draws in device pixels: for as long as one of these exists, the device context has no scale.
// It selects tools as they are needed and leaves none of them selected.
//
// Lines, ellipses and texts drop the fraction of a pixel, with the origin still in force. Rectangles, which
// have to meet without gaps, round what is measured from the origin.

#include "drawing/port/system_port.h"
#include "drawing/scale/temporary_matrix.h"

#include <optional>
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
    RECT RoundRect(const CRectD& rect) const;
    CGdiRegion RoundRegion(const CBRVRegion& region) const;

    void SelectBrush(const CBrush& brush);
    void SelectPen(const CPen& pen);  // with its paint as the brush, unless the pen is thin
    // For the system's shapes, which have an edge and an inside. A brush alone paints the edge, too.
    void SelectTools(const CBrush* brush, const CPen* pen);

    void FillRect(const RECT& rect, const CBrush& brush);
    void StrokeLines(std::span<const POINT> points, const CPen& pen);

    // Patterns start at the device's corner, so that equal ones meet wherever they are drawn from.
    void AlignPatterns();

private:
    void Select(HBRUSH brush, HPEN pen);
    HBRUSH GetFillBrush(const CBrush& brush);

    HDC m_dc;
    stSetTemporaryGDIMatrix m_matrix;
    float m_scale;
    CPointD m_origin;
    POINT m_windowOrigin{};
    std::optional<POINT> m_patternOrigin;
    bool m_hasTools = false;
};

}  // namespace Velmar
