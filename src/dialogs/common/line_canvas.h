#pragma once
// A white area on which smooth black lines are drawn, for the figures of dialogs. Lines darken what is there,
// so their crossings stand out.

#include "foundation/math/geometry.h"
#include "imaging/pixmap/pixmap.h"

namespace Velmar {
class CSystemPort;
}

namespace Project {

class LineCanvas {
public:
    // Of that size in units. The scale says how many pixels make one.
    LineCanvas(const Velmar::CPointD& size, double scale);

    void MoveTo(double x, double y) { m_position = ToPixel(x, y); }
    // From where the last line ended.
    void LineTo(double x, double y);

    const Velmar::CMemoryPixmap& GetPixmap() const { return m_pixels; }
    void Draw(Velmar::CSystemPort& port, const Velmar::CPointD& corner) const;

private:
    Velmar::CPointI ToPixel(double x, double y) const;
    void Darken(int32_t x, int32_t y, double amount);

    double m_scale;
    Velmar::CMemoryPixmap m_pixels;
    Velmar::CPointI m_position = {};
};

}  // namespace Project
