/*
 * Maps a mode number of the host to planes, depth and colour space, from which GetBitsPerPixel
 * follows. It is constexpr, so it can be used at compile time. A number that isn't listed gets a
 * usable answer instead of an error.
 */
#pragma once
// What the pixels of an image mode consist of.

#include "host/suites.h"

struct ImageModeInfo {
    using Space = ColorSpaceSuite::Space;

    int32_t colorPlanes = 1;
    int32_t bitsPerChannel = 8;
    Space colorSpace = Space::kRGB;

    // RGB48 gives 3 * 16 = 48, but a bitmap gives 1, so a pixel can be less than a byte.
    constexpr int32_t GetBitsPerPixel() const { return colorPlanes * bitsPerChannel; }
};

// A mode that nobody knows counts as one plane of bytes.
constexpr ImageModeInfo GetImageModeInfo(int32_t mode)
{
    switch (mode) {
    case kMode_Bitmap:
        return {1, 1, ColorSpaceSuite::kGray};
    case kMode_GrayScale:
    case kMode_Multichannel:
    case kMode_Duotone:
        return {1, 8, ColorSpaceSuite::kGray};
    case kMode_IndexedColor:
        // The byte is an index into a table of RGB colours, hence one plane in an RGB space.
        return {1, 8, ColorSpaceSuite::kRGB};
    case kMode_RGBColor:
        return {3, 8, ColorSpaceSuite::kRGB};
    case kMode_CMYKColor:
        return {4, 8, ColorSpaceSuite::kCMYK};
    case kMode_HSLColor:
        return {3, 8, ColorSpaceSuite::kHSL};
    case kMode_HSBColor:
        return {3, 8, ColorSpaceSuite::kHSB};
    case kMode_LabColor:
        return {3, 8, ColorSpaceSuite::kLab};
    case kMode_Gray16:
    case kMode_DeepMultichannel:
    case kMode_Duotone16:
        return {1, 16, ColorSpaceSuite::kGray};
    case kMode_RGB48:
        return {3, 16, ColorSpaceSuite::kRGB};
    case kMode_Lab48:
        return {3, 16, ColorSpaceSuite::kLab};
    case kMode_CMYK64:
        return {4, 16, ColorSpaceSuite::kCMYK};
    case kMode_RGB96:
        return {3, 32, ColorSpaceSuite::kRGB};
    case kMode_Gray32:
        return {1, 32, ColorSpaceSuite::kGray};
    default:
        // The member defaults: one plane, 8 bits, RGB.
        return {};
    }
}
