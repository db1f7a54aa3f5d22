/*
 * Draws small pixel maps through DisplayPixels into a bitmap in memory and reads single pixels
 * back. Canvas owns the device context and the bitmap, and starts out black. Both the drawing
 * position and Canvas::At take the row before the column, unlike GDI.
 */
#include "standin/host/display.h"

#include "foundation/base/platform.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

// A small picture in memory to draw on.
class Canvas {
public:
    Canvas()
    {
        BITMAPINFO info = {};
        info.bmiHeader = {.biSize = sizeof(info.bmiHeader),
                          .biWidth = 8,
                          .biHeight = -8,
                          .biPlanes = 1,
                          .biBitCount = 32,
                          .biCompression = BI_RGB,
                          .biSizeImage = 0,
                          .biXPelsPerMeter = 0,
                          .biYPelsPerMeter = 0,
                          .biClrUsed = 0,
                          .biClrImportant = 0};
        void* bits = nullptr;
        m_bitmap = CreateDIBSection(context, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
        SelectObject(context, m_bitmap);
    }
    ~Canvas()
    {
        // The context goes first, since a bitmap can't be deleted while it is selected into one.
        DeleteDC(context);
        DeleteObject(m_bitmap);
    }

    COLORREF At(int32_t row, int32_t column) const { return GetPixel(context, column, row); }

    const HDC context = CreateCompatibleDC(nullptr);

private:
    HBITMAP m_bitmap;
};

}  // namespace

TEST(StandInDisplay, DrawsAPartOfThePixels)
{
    uint8_t samples[2][3][3] = {{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}},
                                {{11, 12, 13}, {14, 15, 16}, {17, 18, 19}}};
    PixelMap pixels = {};
    pixels.version = 1;
    pixels.bounds = {10, 20, 12, 23};
    pixels.imageMode = kMode_RGBColor;
    pixels.rowBytes = 9;
    pixels.columnBytes = 3;
    pixels.planeBytes = 1;
    pixels.data = reinterpret_cast<char*>(samples);
    const Canvas canvas;
    // Rectangles run top, left, bottom, right. With bounds from 10, 20 this part is row 1, columns
    // 1 and 2 of the samples, so 14, 15, 16 lands at row 5, column 2.
    const Rect32 part = {11, 21, 12, 23};
    ASSERT_EQ(DisplayPixels(&pixels, &part, 5, 2, canvas.context), kNoError);
    EXPECT_EQ(canvas.At(5, 2), RGB(14, 15, 16));
    EXPECT_EQ(canvas.At(5, 3), RGB(17, 18, 19));
    EXPECT_EQ(canvas.At(4, 2), RGB(0, 0, 0));

    // One byte for each of the 2 x 3 pixels: in row 1, column 1 has 0 and isn't drawn in its
    // colour, while column 2 has 255 and is.
    uint8_t opacity[] = {0, 255, 255, 0, 0, 255};
    PixelMask mask = {nullptr, reinterpret_cast<char*>(opacity), 3, 1, 0};
    pixels.masks = &mask;
    ASSERT_EQ(DisplayPixels(&pixels, &part, 5, 2, canvas.context), kNoError);
    EXPECT_NE(canvas.At(5, 2), RGB(14, 15, 16));
    EXPECT_EQ(canvas.At(5, 3), RGB(17, 18, 19));

    // Ends at row 13, one beyond the bounds, and has to be refused.
    const Rect32 beyond = {11, 21, 13, 23};
    EXPECT_NE(DisplayPixels(&pixels, &beyond, 0, 0, canvas.context), kNoError);
}

TEST(StandInDisplay, EveryModeHasItsWhite)
{
    // In CMYK 255 means no ink, in Lab 128 is the neutral middle, and in HSL and HSB the hue of 9
    // mustn't matter without saturation.
    const struct {
        int32_t mode;
        std::vector<uint8_t> white;
    } cases[] = {{kMode_GrayScale, {255}},
                 {kMode_RGBColor, {255, 255, 255}},
                 {kMode_CMYKColor, {255, 255, 255, 255}},
                 {kMode_LabColor, {255, 128, 128}},
                 {kMode_HSLColor, {9, 0, 255}},
                 {kMode_HSBColor, {9, 0, 255}}};
    for (const auto& c : cases) {
        std::vector<uint8_t> samples = c.white;
        PixelMap pixels = {};
        pixels.version = 1;
        pixels.bounds = {0, 0, 1, 1};
        pixels.imageMode = c.mode;
        pixels.planeBytes = 1;
        pixels.data = reinterpret_cast<char*>(samples.data());
        const Canvas canvas;
        DisplayPixels(&pixels, &pixels.bounds, 0, 0, canvas.context);
        // One step below 255 is allowed for rounding.
        EXPECT_GE(GetGValue(canvas.At(0, 0)), 254) << c.mode;
        EXPECT_GE(GetBValue(canvas.At(0, 0)), 254) << c.mode;
    }
}
