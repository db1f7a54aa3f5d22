#include "imaging/kernels/blend.h"

#include "imaging/kernels/copy.h"
#include "imaging/kernels/samples.h"

namespace Velmar {

namespace {

uint8_t Mix(uint8_t first, uint8_t second, uint8_t mask)
{
    return BlendProduct(~mask, first) + BlendProduct(mask, second);
}

}  // namespace

void PixBlendRow(const CPixelBuffer& buffer)
{
    ForEachPixel(
        buffer, [](uint8_t& grey, uint8_t alpha) { grey = BlendProduct(alpha, grey); }, buffer.GetPlane(0),
        buffer.GetPlane(1));
}

void PixBlendRows(const CPixelBuffer& destination, const CPixelBuffer& grey, const CPixelBuffer& alpha)
{
    PixMergeRows(destination, grey, alpha);
    PixBlendRow(destination);
}

void PixMergeRows(const CPixelBuffer& destination, const CPixelBuffer& grey, const CPixelBuffer& alpha)
{
    ForEachPixel(
        destination,
        [](uint8_t& toGrey, uint8_t& toAlpha, uint8_t fromGrey, uint8_t fromAlpha) {
            toGrey = ~fromGrey;
            toAlpha = fromAlpha;
        },
        destination.GetPlane(0), destination.GetPlane(1), grey.GetPlane(0), alpha.GetPlane(0));
}

void PixBlendRowsAlpha(const CPixelBuffer& destination, const CPixelBuffer& pixels, const CPixelBuffer& alpha)
{
    ForEachPixel(
        destination,
        [](uint8_t& red, uint8_t& green, uint8_t& blue, uint8_t& toAlpha, DisplayPixel from,
           uint8_t fromAlpha) {
            red = BlendProduct(fromAlpha, from >> 16);
            green = BlendProduct(fromAlpha, from >> 8);
            blue = BlendProduct(fromAlpha, from);
            toAlpha = fromAlpha;
        },
        destination.GetPlane(0), destination.GetPlane(1), destination.GetPlane(2), destination.GetPlane(3),
        pixels.GetPlane<DisplayPixel>(0), alpha.GetPlane(0));
}

void PixMergeRowsMasked(const CPixelBuffer& destination, const CPixelBuffer& pixels,
                        const CPixelBuffer& alpha)
{
    ForEachPixel(
        destination,
        [](uint8_t& red, uint8_t& green, uint8_t& blue, uint8_t& toAlpha, DisplayPixel from,
           uint8_t fromAlpha) {
            red = from >> 16;
            green = from >> 8;
            blue = from;
            toAlpha = fromAlpha;
        },
        destination.GetPlane(0), destination.GetPlane(1), destination.GetPlane(2), destination.GetPlane(3),
        pixels.GetPlane<DisplayPixel>(0), alpha.GetPlane(0));
}

void PixApplyAlphaPlane(const CBasicPixmap& alpha, CBasicPixmap& pixels, const CRectI& alphaRect,
                        const CRectI& pixelRect)
{
    const CPixelBuffer from = alpha.GetClippedPixelBuffer(alphaRect, {0, 1});
    const CPixelBuffer to = pixels.GetClippedPixelBuffer(pixelRect, {0, 1});
    if (to.planePtrs.empty() || to.pixelBits != 32 || from.pixelBits != 8 || !from.Covers(to))
        return;
    ForEachPixel(
        to,
        [](DisplayPixel& pixel, uint8_t opacity) {
            pixel = MakeDisplayPixel(BlendProduct(opacity, pixel), BlendProduct(opacity, pixel >> 8),
                                     BlendProduct(opacity, pixel >> 16), opacity);
        },
        to.GetPlane<DisplayPixel>(0), from.GetPlane(0));
}

void PixApplyTableRow(const CPixelBuffer& buffer, uint8_t factor)
{
    ForEachSample(buffer, [=](uint8_t& sample) { sample = BlendProduct(factor, sample); });
}

void PixApplyTable(const CPixelBuffer& buffer, const uint8_t (&table)[256])
{
    ForEachSample(buffer, [&](uint8_t& sample) { sample = table[sample]; });
}

void PixMapThroughTable(const CPixelBuffer& destination, const CPixelBuffer& source,
                        const uint8_t (&table)[256])
{
    ForEachSample(
        destination, [&](uint8_t& to, uint8_t from) { to = table[from]; }, source);
}

void PixAverage8(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    ForEachSample(
        destination, [](uint8_t& to, uint8_t from) { to = (to + from) >> 1; }, source);
}

void PixMix(const CPixelBuffer& destination, const CPixelBuffer& first, const CPixelBuffer& second,
            const CPixelBuffer& mask)
{
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i) {
        ForEachPixel(
            destination, [](uint8_t& to, uint8_t p, uint8_t q, uint8_t under) { to = Mix(p, q, under); },
            destination.GetPlane(i), first.GetPlane(i), second.GetPlane(i), mask.GetPlane(0));
    }
}

void PixMixColour(const CPixelBuffer& destination, const uint8_t* first, const CPixelBuffer& second,
                  const CPixelBuffer& mask, bool invertMask)
{
    const uint8_t inversion = invertMask ? 255 : 0;
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i) {
        ForEachPixel(
            destination,
            [=, p = first[i]](uint8_t& to, uint8_t q, uint8_t under) { to = Mix(p, q, under ^ inversion); },
            destination.GetPlane(i), second.GetPlane(i), mask.GetPlane(0));
    }
}

void PixMixColours(const CPixelBuffer& destination, const uint8_t* first, const uint8_t* second,
                   const CPixelBuffer& mask)
{
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i) {
        ForEachPixel(
            destination, [p = first[i], q = second[i]](uint8_t& to, uint8_t under) { to = Mix(p, q, under); },
            destination.GetPlane(i), mask.GetPlane(0));
    }
}

}  // namespace Velmar
