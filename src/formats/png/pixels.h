#pragma once
// Rows of pixels as they stand in a PNG file, and their way to the host's rows and back.

#include "imaging/png/png_rows.h"

#include <algorithm>
#include <cstdint>

namespace Project {

enum PNGColorType : uint8_t {
    kPNG_Gray = 0,
    kPNG_Color = 2,
    kPNG_Indexed = 3,
    kPNG_GrayAlpha = 4,
    kPNG_ColorAlpha = 6,
};

struct PNGPixels {
    uint8_t colorType = kPNG_Gray;
    uint8_t bitDepth = 8;

    int32_t Channels() const;
    bool IsBitmap() const { return colorType == kPNG_Gray && bitDepth == 1; }
    int32_t PixelBits() const { return Channels() * bitDepth; }
    int32_t PixelBytes() const { return std::max(PixelBits() / 8, 1); }
    int64_t RowBytes(int64_t width) const { return (width * PixelBits() + 7) / 8; }
};

struct PNGColor {
    uint8_t red;
    uint8_t green;
    uint8_t blue;
    uint8_t alpha;
};

// Makes a row for the host, where smaller samples than bytes have bytes, but for bitmaps, and large ones the
// machine's order. With colours, indexes become those.
void PNGConvertRow(const PNGPixels& pixels, const PNGColor* colors, const uint8_t* fileRow, char* row,
                   int32_t width);

// The way back, of the pixels that are written.
void PNGStoreRow(const PNGPixels& pixels, const char* row, uint8_t* fileRow, int32_t width);

// Of all passes that have pixels.
int64_t PNGInterlacedRows(int32_t width, int32_t height);

// The pixels of a pass, which lie side by side, to or from their columns in a row of the image. A pixel has
// one bit or whole bytes.
void PNGSpreadPixels(const Velmar::PNGPass& pass, int32_t pixelBits, const char* passRow, char* row,
                     int32_t width);
void PNGGatherPixels(const Velmar::PNGPass& pass, int32_t pixelBits, const char* row, char* passRow,
                     int32_t width);

}  // namespace Project
