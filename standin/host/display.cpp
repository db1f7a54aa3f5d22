/*
 * Turns a plug-in's pixel map into 32-bit screen pixels and puts them on a device context.
 * DisplayPixels checks the request, Render builds the whole image in memory, and a single GDI call
 * then draws it. For each pixel, the samples become numbers from 0 to 1, a conversion chosen once
 * per image makes RGB of them, and the masks give an opacity that blends the colour with a
 * chequered ground. The helpers check no bounds or pointers, so they rely on the tests in
 * DisplayPixels having passed.
 */
#include "standin/host/display.h"

#include "foundation/base/platform.h"

#include "standin/host/colors.h"
#include "standin/host/host.h"
#include "standin/host/modes.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace StandIn {

namespace {

constexpr int32_t kInvertedMask = 4;

// Previews give 8-bit modes for deeper samples; then the steps tell.
int32_t GetSampleBytes(const PixelMap& pixels)
{
    // Only steps of 2 or 4 count as a sample size. With others, such as 1 for interleaved bytes or
    // a whole plane's size for planar data, the mode's depth decides.
    if (pixels.planeBytes == 2 || pixels.planeBytes == 4)
        return pixels.planeBytes;
    return InfoOf(static_cast<ImageMode>(pixels.imageMode)).depth / 8;
}

// As a number from 0 to 1.
float ReadSample(const char* sample, int32_t bytes)
{
    // Copied with memcpy, as the plug-in's steps needn't leave a sample aligned for its type. Full
    // scale is 32768 at 16 bits, so 16384 reads as 0.5.
    uint16_t deep = 0;
    float value = 0;
    switch (bytes) {
    case 2:
        std::memcpy(&deep, sample, sizeof(deep));
        return static_cast<float>(deep) / 32768;
    case 4:
        std::memcpy(&value, sample, sizeof(value));
        return std::clamp(value, 0.0f, 1.0f);
    default:
        return static_cast<float>(static_cast<uint8_t>(*sample)) / 255;
    }
}

// Daylight white at L 1; a and b are neutral in the middle.
Color RgbFromLab(const Color& lab)
{
    // The inverse of the CIE Lab curve: a cube above 6/29 and a straight line below, which meet at
    // that point.
    const auto linear = [](float t) { return t > 6.0f / 29 ? t * t * t : (t - 4.0f / 29) * 108 / 841; };
    // Clamped before the power, as colours outside sRGB give negative values here and pow would
    // return NaN for them.
    const auto gamma = [](float v) {
        const float pinned = std::clamp(v, 0.0f, 1.0f);
        return pinned <= 0.0031308f ? 12.92f * pinned : 1.055f * std::pow(pinned, 1 / 2.4f) - 0.055f;
    };
    // L is stretched to 0 to 100, and a and b to -128 to 127, so a stored byte of 128 is neutral.
    // White has level 116 / 116 = 1, which makes x, y and z 0.9505, 1 and 1.089 and all three
    // components about 1.
    const float level = (lab.first * 100 + 16) / 116;
    const float x = 0.9505f * linear(level + (lab.second * 255 - 128) / 500);
    const float y = linear(level);
    const float z = 1.089f * linear(level - (lab.third * 255 - 128) / 200);
    return {gamma(3.2406f * x - 1.5372f * y - 0.4986f * z), gamma(-0.9689f * x + 1.8758f * y + 0.0415f * z),
            gamma(0.0557f * x - 0.204f * y + 1.057f * z)};
}

using ToRgb = Color (*)(const float* planes);

// The mode is looked at once per image and not for each pixel. A mode without a case here shows
// its first plane as grey.
ToRgb ConversionFrom(int32_t mode)
{
    switch (mode) {
    case kMode_RGBColor:
    case kMode_RGB48:
    case kMode_RGB96:
        return [](const float* planes) -> Color { return {planes[0], planes[1], planes[2]}; };
    case kMode_CMYKColor:
    case kMode_CMYK64:  // inks are stored as the light that they leave
        return [](const float* planes) -> Color {
            return {planes[0] * planes[3], planes[1] * planes[3], planes[2] * planes[3]};
        };
    case kMode_LabColor:
    case kMode_Lab48:
        return [](const float* planes) { return RgbFromLab({planes[0], planes[1], planes[2]}); };
    case kMode_HSLColor:
        return [](const float* planes) { return RgbFromHsl({planes[0], planes[1], planes[2]}); };
    case kMode_HSBColor:
        return [](const float* planes) { return RgbFromHsb({planes[0], planes[1], planes[2]}); };
    default:
        return [](const float* planes) -> Color { return {planes[0], planes[0], planes[0]}; };
    }
}

// Row and column count from the upper left corner of the map's bounds. The masks multiply: two of
// 0.5 leave 0.25, and an inverted one of 0.25 lets 0.75 through. Without masks the pixel is
// opaque.
float OpacityAt(const PixelMap& pixels, int32_t row, int32_t column)
{
    float opacity = 1;
    for (const PixelMask* mask = pixels.masks; mask; mask = mask->next) {
        const char* sample = mask->data + int64_t{row} * mask->rowBytes + int64_t{column} * mask->columnBytes;
        // A selection has a byte for each pixel, also of a deeper picture.
        const float value = ReadSample(sample, mask->columnBytes == 1 ? 1 : GetSampleBytes(pixels));
        opacity *= mask->kind == kInvertedMask ? 1 - value : value;
    }
    return opacity;
}

// Gives 0x00RRGGBB, the layout of a 32-bit DIB. Black at opacity 0.5 over a ground of 1 becomes
// 0.5 * 255 + 0.5 = 128. Arguments must lie from 0 to 1, as the bytes aren't masked before they
// are joined.
uint32_t PaintOver(const Color& color, float opacity, float ground)
{
    const auto byte = [=](float component) {
        return static_cast<uint32_t>((ground + (component - ground) * opacity) * 255 + 0.5f);
    };
    return byte(color.first) << 16 | byte(color.second) << 8 | byte(color.third);
}

// One 32-bit pixel after the other.
std::vector<uint32_t> Render(const PixelMap& pixels, const Rect32& source)
{
    const int32_t sampleBytes = GetSampleBytes(pixels);
    const ToRgb toRgb = ConversionFrom(pixels.imageMode);
    // At least one plane is read, even for a mode that states none. The samples below have room
    // for four.
    const int32_t planes = std::max<int32_t>(InfoOf(static_cast<ImageMode>(pixels.imageMode)).planes, 1);
    std::vector<uint32_t> image;
    image.reserve(static_cast<size_t>(source.bottom - source.top) * (source.right - source.left));
    for (int32_t y = source.top; y < source.bottom; ++y) {
        for (int32_t x = source.left; x < source.right; ++x) {
            // The source has the same coordinates as the bounds: with bounds that start at 100, y
            // 130 is row 30 of the data.
            const int32_t row = y - pixels.bounds.top;
            const int32_t column = x - pixels.bounds.left;
            const char* pixel =
                pixels.data + int64_t{row} * pixels.rowBytes + int64_t{column} * pixels.columnBytes;
            float samples[4] = {};
            for (int32_t plane = 0; plane < planes; ++plane)
                samples[plane] = ReadSample(pixel + int64_t{plane} * pixels.planeBytes, sampleBytes);
            // Squares of 8 pixels, counted in the picture's coordinates, so the pattern stays with
            // the picture when another part of it is drawn.
            const bool isLight = ((y >> 3) + (x >> 3)) % 2 == 0;
            image.push_back(PaintOver(toRgb(samples), OpacityAt(pixels, row, column), isLight ? 1 : 0.8f));
        }
    }
    return image;
}

}  // namespace

ResultCode DisplayPixels(const PixelMap* pixels, const Rect32* source, int32_t row, int32_t column,
                         void* deviceContext)
{
    if (TheHost().calls.Enter("displayPixels"))
        return kIoError;
    const Rect32& bounds = pixels->bounds;
    // Render reads wherever the source points, so this has to hold before it runs. It comes before
    // the test for an empty rectangle, so one that lies outside is still an error.
    const bool isInside = source->top >= bounds.top && source->left >= bounds.left &&
                          source->bottom <= bounds.bottom && source->right <= bounds.right;
    const bool isKnown = pixels->version >= 1 && pixels->imageMode >= kMode_GrayScale &&
                         pixels->imageMode <= kMode_Gray32 && pixels->data;
    if (!isInside || !isKnown)
        return kParameterError;
    const int32_t width = source->right - source->left;
    const int32_t height = source->bottom - source->top;
    // Nothing to draw counts as success. Leaving here also keeps negative sizes away from the
    // reserve in Render.
    if (width <= 0 || height <= 0)
        return kNoError;
    const std::vector<uint32_t> image = Render(*pixels, *source);
    BITMAPINFO info = {};
    info.bmiHeader.biSize = sizeof(info.bmiHeader);
    info.bmiHeader.biWidth = width;
    info.bmiHeader.biHeight = -height;  // the first row is the top one
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    // GDI takes x before y, hence column before row. It returns the number of rows set, and 0
    // means failure.
    const int rows = SetDIBitsToDevice(static_cast<HDC>(deviceContext), column, row, width, height, 0, 0, 0,
                                       height, image.data(), &info, DIB_RGB_COLORS);
    return rows ? kNoError : kIoError;
}

}  // namespace StandIn
