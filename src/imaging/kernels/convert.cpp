#include "imaging/kernels/convert.h"

#include "imaging/kernels/blend.h"
#include "imaging/kernels/copy.h"
#include "imaging/kernels/samples.h"
#include "imaging/walk/pixmap_walker.h"

#include <algorithm>

namespace Velmar {

namespace {

void PixGreyToBGRA(const CPixelBuffer& destination, const CPixelBuffer& source, uint8_t alpha)
{
    ForEachPixel(
        destination, [=](DisplayPixel& to, uint8_t grey) { to = MakeDisplayPixel(grey, grey, grey, alpha); },
        destination.GetPlane<DisplayPixel>(0), source.GetPlane(0));
}

void PixGreyAlphaToBGRA(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    ForEachPixel(
        destination,
        [](DisplayPixel& to, uint8_t grey, uint8_t alpha) { to = MakeDisplayPixel(grey, grey, grey, alpha); },
        destination.GetPlane<DisplayPixel>(0), source.GetPlane(0), source.GetPlane(1));
}

void PixRGBToBGRA(const CPixelBuffer& destination, const CPixelBuffer& source, uint8_t alpha)
{
    ForEachPixel(
        destination,
        [=](DisplayPixel& to, uint8_t red, uint8_t green, uint8_t blue) {
            to = MakeDisplayPixel(blue, green, red, alpha);
        },
        destination.GetPlane<DisplayPixel>(0), source.GetPlane(0), source.GetPlane(1), source.GetPlane(2));
}

void PixRGBAToBGRA(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    ForEachPixel(
        destination,
        [](DisplayPixel& to, uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha) {
            to = MakeDisplayPixel(blue, green, red, alpha);
        },
        destination.GetPlane<DisplayPixel>(0), source.GetPlane(0), source.GetPlane(1), source.GetPlane(2),
        source.GetPlane(3));
}

// function(destination buffer, source buffer)
template <class Function>
void ConvertToDisplay(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                      const CRectI& sourceRect, int32_t sourcePlanes, Function function)
{
    CPixmapWalker walker;
    if (destination.GetDepth() != 32 || source.GetDepth() != 8 ||
        !walker.AddDestination(destination, destinationRect, {0, 1}) ||
        !walker.AddSource(source, sourceRect, {0, sourcePlanes}))
        return;
    walker.Run([&](const CPixmapWalker& pieces) {
        function(pieces.GetBuffer(0), pieces.GetBuffer(1));
        return true;
    });
}

// Calls function(destination buffer, source buffer) for what both images have of the rectangles.
template <class Function>
void ConvertForPort(const CBasicPixmap& source, CBasicPixmap& destination, const CRectI& sourceRect,
                    const CRectI& destinationRect, int32_t sourcePlanes, int32_t depth, Function function)
{
    const CPixelBuffer from = source.GetClippedPixelBuffer(sourceRect);
    const CPixelBuffer to = destination.GetClippedPixelBuffer(destinationRect, {0, 1});
    if (from.GetPlaneCount() >= sourcePlanes && from.pixelBits == 8 && to.pixelBits == depth &&
        from.Covers(to))
        function(to, from);
}

}  // namespace

void PixConvertToBGRA(CPixmap& destination, const CPixmap& source)
{
    PixConvertRectToBGRA(destination, source, destination.GetBounds(), source.GetBounds());
}

void PixConvertRectToBGRA(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                          const CRectI& sourceRect)
{
    const int32_t planes = std::min(source.GetPlaneCount(), 4);
    ConvertToDisplay(destination, source, destinationRect, sourceRect, planes,
                     [=](const CPixelBuffer& to, const CPixelBuffer& from) {
                         switch (planes) {
                         case 1:
                             return PixGreyToBGRA(to, from, 255);
                         case 2:
                             return PixGreyAlphaToBGRA(to, from);
                         case 3:
                             return PixRGBToBGRA(to, from, 255);
                         default:
                             return PixRGBAToBGRA(to, from);
                         }
                     });
}

void PixConvertToBGR0(CPixmap& destination, const CPixmap& source)
{
    PixConvertRectToBGR0(destination, source, destination.GetBounds(), source.GetBounds());
}

void PixConvertRectToBGR0(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                          const CRectI& sourceRect)
{
    const bool hasColour = source.GetPlaneCount() >= 3;
    ConvertToDisplay(destination, source, destinationRect, sourceRect, hasColour ? 3 : 1,
                     [=](const CPixelBuffer& to, const CPixelBuffer& from) {
                         hasColour ? PixRGBToBGRA(to, from, 0) : PixGreyToBGRA(to, from, 0);
                     });
}

void PixInvertPlane8(const CBasicPixmap& grey, CBasicPixmap& destination, const CRectI& sourceRect,
                     const CRectI& destinationRect)
{
    ConvertForPort(grey, destination, sourceRect, destinationRect, 1, 8, PixInvertCopy8);
}

void PixBlendPlane8(const CBasicPixmap& greyAlpha, CBasicPixmap& destination, const CRectI& sourceRect,
                    const CRectI& destinationRect)
{
    ConvertForPort(greyAlpha, destination, sourceRect, destinationRect, 2, 32,
                   [](const CPixelBuffer& to, const CPixelBuffer& from) {
                       ForEachPixel(
                           to,
                           [](DisplayPixel& pixel, uint8_t grey, uint8_t alpha) {
                               const uint8_t shade = BlendProduct(alpha, grey);
                               pixel = MakeDisplayPixel(shade, shade, shade, alpha);
                           },
                           to.GetPlane<DisplayPixel>(0), from.GetPlane(0), from.GetPlane(1));
                   });
}

void PixPlanesToBGRA(const CBasicPixmap& rgb, CBasicPixmap& destination, const CRectI& sourceRect,
                     const CRectI& destinationRect)
{
    ConvertForPort(rgb, destination, sourceRect, destinationRect, 3, 32,
                   [](const CPixelBuffer& to, const CPixelBuffer& from) {
                       ForEachPixel(
                           to,
                           [](DisplayPixel& pixel, uint8_t red, uint8_t green, uint8_t blue) {
                               pixel = MakeDisplayPixel(blue, green, red, pixel >> 24);
                           },
                           to.GetPlane<DisplayPixel>(0), from.GetPlane(0), from.GetPlane(1),
                           from.GetPlane(2));
                   });
}

void PixBlendPlanesToBGRA(const CBasicPixmap& rgba, CBasicPixmap& destination, const CRectI& sourceRect,
                          const CRectI& destinationRect)
{
    ConvertForPort(rgba, destination, sourceRect, destinationRect, 4, 32,
                   [](const CPixelBuffer& to, const CPixelBuffer& from) {
                       ForEachPixel(
                           to,
                           [](DisplayPixel& pixel, uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha) {
                               pixel = MakeDisplayPixel(BlendProduct(alpha, blue), BlendProduct(alpha, green),
                                                        BlendProduct(alpha, red), alpha);
                           },
                           to.GetPlane<DisplayPixel>(0), from.GetPlane(0), from.GetPlane(1), from.GetPlane(2),
                           from.GetPlane(3));
                   });
}

void PixHSBToRGB(uint8_t& first, uint8_t& second, uint8_t& third)
{
    const uint32_t hue = first;
    const uint32_t saturation = second;
    const uint32_t brightness = third;
    // The way through a sixth of the circle; the lowest, the falling and the rising component there.
    const uint32_t way = hue % 43 * 6;
    const auto low = static_cast<uint8_t>((255 - saturation) * brightness >> 8);
    const auto falling = static_cast<uint8_t>((65535 - way * saturation) * brightness >> 16);
    const auto rising = static_cast<uint8_t>((65535 - (255 - way) * saturation) * brightness >> 16);
    const auto high = static_cast<uint8_t>(brightness);
    const uint8_t colours[6][3] = {
        {high, rising, low},  {falling, high, low}, {low, high, rising},
        {low, falling, high}, {rising, low, high},  {high, low, falling},
    };
    const uint8_t grey[3] = {high, high, high};
    const uint8_t* colour = saturation == 0 ? grey : colours[hue / 43];
    first = colour[0];
    second = colour[1];
    third = colour[2];
}

void PixRGBToHSB(uint8_t& first, uint8_t& second, uint8_t& third)
{
    const int red = first;
    const int green = second;
    const int blue = third;
    const int highest = std::max({red, green, blue});
    const int range = highest - std::min({red, green, blue});
    const int saturation = highest == 0 ? 0 : ((highest >> 1) + range * 255) / highest;
    int hue = 0;
    if (range != 0) {
        if (red == highest)
            hue = (green - blue) * 43 / range;
        else if (green == highest)
            hue = (blue - red) * 43 / range + 85;
        else
            hue = (red - green) * 43 / range + 170;
    }
    first = static_cast<uint8_t>(hue);
    second = static_cast<uint8_t>(saturation);
    third = static_cast<uint8_t>(highest);
}

void PixHSBToRGBBuffer(const CPixelBuffer& buffer)
{
    ForEachPixel(buffer, PixHSBToRGB, buffer.GetPlane(0), buffer.GetPlane(1), buffer.GetPlane(2));
}

void PixRGBToHSBBuffer(const CPixelBuffer& buffer)
{
    ForEachPixel(buffer, PixRGBToHSB, buffer.GetPlane(0), buffer.GetPlane(1), buffer.GetPlane(2));
}

void PixHSBToRGBCopy(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    PixCopyBuffer<uint8_t>(destination, source);
    PixHSBToRGBBuffer(destination);
}

void PixRGBToHSBCopy(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    PixCopyBuffer<uint8_t>(destination, source);
    PixRGBToHSBBuffer(destination);
}

void PixMaxOfPlanes(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    ForEachPixel(
        destination,
        [](uint8_t& to, uint8_t red, uint8_t green, uint8_t blue) {
            to = std::max({red, green, blue});
        },
        destination.GetPlane(0), source.GetPlane(0), source.GetPlane(1), source.GetPlane(2));
}

void PixGreyToPlanes(const CPixelBuffer& destination, const CPixelBuffer& grey)
{
    CPixelBuffer repeated = grey;
    repeated.planePtrs.assign(destination.planePtrs.size(), grey.GetPlane(0).start);
    PixCopyBuffer<uint8_t>(destination, repeated);
}

}  // namespace Velmar
