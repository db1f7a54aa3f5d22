/*
 * Lets GDI+ draw smoothed shapes into a bitmap in memory that stands in for a rectangle of the
 * port. The constructor fixes that rectangle in pixels, gives the bitmap its first content and
 * only then scales the drawing; the destructor copies the pixels back to the same place. If the
 * bitmap or its context can't be made, m_graphics stays empty, and each later step, the copy
 * included, does nothing.
 */
#include "drawing/skin/skin_buffer.h"

#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/temporary_matrix.h"
#include "foundation/error/service.h"

namespace Velmar {

namespace {

// Runs while a run of the module needs it; the host may use GDI+ on its own.
class CGdiPlus {
public:
    CGdiPlus()
    {
        const Gdiplus::GdiplusStartupInput input;
        GdiplusStartup(&m_token, &input, nullptr);
    }
    ~CGdiPlus() { Gdiplus::GdiplusShutdown(m_token); }

private:
    ULONG_PTR m_token = 0;
};

CRectI GetPixels(const CSystemPort& port, const CRectD& widget)
{
    const CPointD origin = port.GetOrigin();
    const CRectD rect{widget.left - origin.x, widget.top - origin.y, widget.right - origin.x,
                      widget.bottom - origin.y};
    return ToIntRect(ScaleRoundRect(rect, port.GetScaleFactor()));
}

Gdiplus::Color MakeColor(uint32_t colour, uint8_t alpha = 255)
{
    // The alpha is or-ed into the top byte, so the colour must leave that byte zero.
    return Gdiplus::Color(alpha << 24 | colour);
}

}  // namespace

// The bitmap's size comes from m_pixels, which therefore has to be initialised before it.
CSkinBuffer::CSkinBuffer(CSystemPort& port, const CRectD& widget, std::optional<uint32_t> background)
    : m_port(port)
    , m_pixels(GetPixels(port, widget))
    , m_bitmap(CreateCompatibleBitmap(port.GetDC(), GetWidth(), GetHeight()))
    , m_dc(CreateCompatibleDC(port.GetDC()))
{
    if (!m_bitmap || !m_dc)
        return;
    // The context is declared after the bitmap and so is destroyed first; a bitmap can't be
    // deleted while a context has it selected.
    SelectObject(m_dc.get(), m_bitmap.get());
    if (!background) {
        const stSetTemporaryGDIMatrix pixels(m_port);
        BitBlt(m_dc.get(), 0, 0, GetWidth(), GetHeight(), m_port.GetDC(), m_pixels.left, m_pixels.top,
               SRCCOPY);
    }

    // GDI+ must be running before the first Graphics object is made.
    CServiceT<CGdiPlus>::Instance();
    m_graphics.emplace(m_dc.get());
    m_graphics->SetPageUnit(Gdiplus::UnitPixel);
    m_graphics->SetSmoothingMode(Gdiplus::SmoothingModeHighQuality);
    m_graphics->SetCompositingQuality(Gdiplus::CompositingQualityGammaCorrected);
    // First, as a scaled area would be rounded to whole units.
    if (background)
        m_graphics->Clear(MakeColor(*background));
    // This enlarges pen widths too: a line of one unit is two pixels wide at a factor of 2.
    m_graphics->ScaleTransform(port.GetScaleFactor(), port.GetScaleFactor());
}

CSkinBuffer::~CSkinBuffer()
{
    if (!m_graphics)
        return;
    m_graphics.reset();  // finishes what it has begun
    const stSetTemporaryGDIMatrix pixels(m_port);
    BitBlt(m_port.GetDC(), m_pixels.left, m_pixels.top, GetWidth(), GetHeight(), m_dc.get(), 0, 0, SRCCOPY);
}

void CSkinBuffer::Fill(const Gdiplus::GraphicsPath& shape, uint32_t colour, uint8_t alpha)
{
    if (!m_graphics)
        return;
    const Gdiplus::SolidBrush brush(MakeColor(colour, alpha));
    m_graphics->FillPath(&brush, &shape);
}

void CSkinBuffer::Stroke(const Gdiplus::GraphicsPath& shape, uint32_t colour)
{
    if (!m_graphics)
        return;
    Gdiplus::Pen pen(MakeColor(colour));
    pen.SetLineCap(Gdiplus::LineCapRound, Gdiplus::LineCapRound, Gdiplus::DashCapRound);
    pen.SetLineJoin(Gdiplus::LineJoinRound);
    m_graphics->DrawPath(&pen, &shape);
}

void CSkinBuffer::StrokeSharp(const Gdiplus::GraphicsPath& shape, uint32_t colour, float width, uint8_t alpha)
{
    if (!m_graphics)
        return;
    // Keeps the pen's default flat ends and mitred corners, so lines stop exactly at their end
    // points.
    const Gdiplus::Pen pen(MakeColor(colour, alpha), width);
    m_graphics->DrawPath(&pen, &shape);
}

}  // namespace Velmar
