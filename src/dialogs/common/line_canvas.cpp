#include "dialogs/common/line_canvas.h"

#include "drawing/port/system_port.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace Project {

using namespace Velmar;

namespace {

constexpr uint8_t kWhite = 255;

// Both ends are moved onto the canvas. False when the line lies on one side of it.
bool ClampEnds(LONG& from, LONG& to, int32_t size)
{
    const LONG oldFrom = std::exchange(from, std::clamp<LONG>(from, 0, size - 1));
    const LONG oldTo = std::exchange(to, std::clamp<LONG>(to, 0, size - 1));
    return from != to || oldFrom == from || oldTo == to;
}

}  // namespace

LineCanvas::LineCanvas(const CPointD& size, double scale)
    : m_scale(scale)
    , m_pixels(8, TruncateToInt32(size.x * scale), TruncateToInt32(size.y * scale), 1)
{
    std::memset(m_pixels.GetBaseAddress(), kWhite, m_pixels.GetPlaneBytes());
}

CPointI LineCanvas::ToPixel(double x, double y) const
{
    return {TruncateToInt32(x * m_scale), TruncateToInt32(y * m_scale)};
}

void LineCanvas::Darken(int32_t x, int32_t y, double amount)
{
    if (x < 0 || y < 0 || x >= m_pixels.GetWidth() || y >= m_pixels.GetHeight())
        return;
    uint8_t& sample = m_pixels.GetBaseAddress()[y * m_pixels.GetRowBytes() + x];
    sample = static_cast<uint8_t>(sample - sample * amount);
}

// Goes along the longer side. On the other one, three pixels in a row cover the width of the line.
void LineCanvas::LineTo(double x, double y)
{
    CPointI from = m_position;
    CPointI to = ToPixel(x, y);
    if (!ClampEnds(from.x, to.x, m_pixels.GetWidth()) || !ClampEnds(from.y, to.y, m_pixels.GetHeight()))
        return;
    m_position = to;
    Darken(from.x, from.y, 1);
    Darken(to.x, to.y, 1);

    const bool isSteep = Abs(to.y - from.y) > Abs(to.x - from.x);
    if (isSteep) {
        std::swap(from.x, from.y);
        std::swap(to.x, to.y);
    }
    const double dx = to.x - from.x;
    const double dy = to.y - from.y;
    const double length = std::hypot(dx, dy);
    const double gradient = dx != 0 ? Abs(dy / dx) : 0;
    double error = 0;
    for (CPointI point = from; point.x != to.x;) {
        point.x += dx > 0 ? 1 : -1;
        error += gradient;
        if (error >= 1) {
            error -= 1;
            point.y += dy > 0 ? 1 : -1;
        }
        for (int32_t side = -1; side <= 1; ++side) {
            const double distance = (dx * (point.y + side - from.y) - dy * (point.x - from.x)) / length;
            const double amount = 1 - Abs(distance);
            if (amount > 0)
                isSteep ? Darken(point.y + side, point.x, amount) : Darken(point.x, point.y + side, amount);
        }
    }
}

void LineCanvas::Draw(CSystemPort& port, const CPointD& corner) const
{
    port.DrawPixmap(
        m_pixels, AnchoredRect(corner, m_pixels.GetWidth() / m_scale, m_pixels.GetHeight() / m_scale, 0, 0));
}

}  // namespace Project
