#pragma once
// What the widget skin draws on: a bitmap that covers the widget. Shapes are in interface units from the
// widget's upper left corner. At the end the bitmap is copied to the port, at once.

#include "drawing/port/gdi_object.h"
#include "drawing/port/system_port.h"

#include <objidl.h>  // for the next one

#include <gdiplus.h>

#include <optional>

namespace Velmar {

class CSkinBuffer {
public:
    // Without a background colour it begins with what the port shows there.
    CSkinBuffer(CSystemPort& port, const CRectD& widget, std::optional<uint32_t> background = std::nullopt);
    ~CSkinBuffer();
    CSkinBuffer(const CSkinBuffer&) = delete;
    CSkinBuffer& operator=(const CSkinBuffer&) = delete;

    void Fill(const Gdiplus::GraphicsPath& shape, uint32_t colour, uint8_t alpha = 255);
    // A line of one unit with round ends and corners.
    void Stroke(const Gdiplus::GraphicsPath& shape, uint32_t colour);
    void StrokeSharp(const Gdiplus::GraphicsPath& shape, uint32_t colour, float width, uint8_t alpha = 255);

private:
    int GetWidth() const { return m_pixels.right - m_pixels.left; }
    int GetHeight() const { return m_pixels.bottom - m_pixels.top; }

    CSystemPort& m_port;
    CRectI m_pixels;  // from the port's upper left corner
    CGdiBitmap m_bitmap;
    CGdiDeviceContext m_dc;
    std::optional<Gdiplus::Graphics> m_graphics;  // none when there is no memory for the bitmap
};

}  // namespace Velmar
