#pragma once
// Conversions between the framework's images (8-bit planes of grey, grey and alpha, red green blue, or red
// green blue and alpha) and the 32-bit pixels that the system draws, and between colour models. They change
// nothing where sizes or depths don't fit.

#include "imaging/pixmap/pixmap.h"

#include <cstdint>

namespace Velmar {

// The alpha of the display pixels is that of the source, and 255 (BGRA) or 0 (BGR0) where it has none; BGR0
// never looks at it. Colours stay as they are.
void PixConvertToBGRA(CPixmap& destination, const CPixmap& source);
void PixConvertRectToBGRA(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                          const CRectI& sourceRect);
void PixConvertToBGR0(CPixmap& destination, const CPixmap& source);
void PixConvertRectToBGR0(CPixmap& destination, const CPixmap& source, const CRectI& destinationRect,
                          const CRectI& sourceRect);

// What a port draws, with the source first. Those that blend multiply the colours by alpha.
void PixInvertPlane8(const CBasicPixmap& grey, CBasicPixmap& destination, const CRectI& sourceRect,
                     const CRectI& destinationRect);
void PixBlendPlane8(const CBasicPixmap& greyAlpha, CBasicPixmap& destination, const CRectI& sourceRect,
                    const CRectI& destinationRect);
void PixPlanesToBGRA(const CBasicPixmap& rgb, CBasicPixmap& destination, const CRectI& sourceRect,
                     const CRectI& destinationRect);  // leaves the alpha as it is
void PixBlendPlanesToBGRA(const CBasicPixmap& rgba, CBasicPixmap& destination, const CRectI& sourceRect,
                          const CRectI& destinationRect);

// Hue, saturation and brightness are 0 to 255 each, in place of red, green and blue. There and back isn't
// exact.
void PixHSBToRGB(uint8_t& first, uint8_t& second, uint8_t& third);
void PixRGBToHSB(uint8_t& first, uint8_t& second, uint8_t& third);
void PixHSBToRGBBuffer(const CPixelBuffer& buffer);
void PixRGBToHSBBuffer(const CPixelBuffer& buffer);
void PixHSBToRGBCopy(const CPixelBuffer& destination, const CPixelBuffer& source);
void PixRGBToHSBCopy(const CPixelBuffer& destination, const CPixelBuffer& source);

void PixMaxOfPlanes(const CPixelBuffer& destination, const CPixelBuffer& source);  // of the first three
void PixGreyToPlanes(const CPixelBuffer& destination, const CPixelBuffer& grey);   // into all there are

}  // namespace Velmar
