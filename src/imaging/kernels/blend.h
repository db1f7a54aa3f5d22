#pragma once
// Kernels that combine 8-bit samples under an alpha or a mask. A display pixel is 32 bits whose bytes are
// blue, green, red and alpha. Sizes and planes come from the destination, which may also be one of the
// sources.

#include "imaging/pixmap/pixmap.h"

#include <cstdint>

namespace Velmar {

// a * b / 255, rounded to the nearest whole number.
constexpr uint8_t BlendProduct(uint8_t a, uint8_t b)
{
    const auto product = static_cast<uint16_t>(a * b + 128);
    return static_cast<uint8_t>(static_cast<uint16_t>(product + (product >> 8)) >> 8);
}

// The destination gets planes of grey, or red, green and blue, and then alpha, from a display image and its
// alpha plane. Blend multiplies by alpha, Merge doesn't. Grey is stored as 255 - source.
void PixBlendRows(const CPixelBuffer& destination, const CPixelBuffer& grey, const CPixelBuffer& alpha);
void PixMergeRows(const CPixelBuffer& destination, const CPixelBuffer& grey, const CPixelBuffer& alpha);
void PixBlendRowsAlpha(const CPixelBuffer& destination, const CPixelBuffer& pixels,
                       const CPixelBuffer& alpha);
void PixMergeRowsMasked(const CPixelBuffer& destination, const CPixelBuffer& pixels,
                        const CPixelBuffer& alpha);
void PixBlendRow(const CPixelBuffer& buffer);  // a grey plane by the alpha plane behind it

// Gives display pixels an alpha and multiplies them by it. The alpha's rectangle covers that of the pixels.
void PixApplyAlphaPlane(const CBasicPixmap& alpha, CBasicPixmap& pixels, const CRectI& alphaRect,
                        const CRectI& pixelRect);

void PixApplyTableRow(const CPixelBuffer& buffer, uint8_t factor);  // every sample by factor / 255
void PixApplyTable(const CPixelBuffer& buffer, const uint8_t (&table)[256]);
void PixMapThroughTable(const CPixelBuffer& destination, const CPixelBuffer& source,
                        const uint8_t (&table)[256]);
void PixAverage8(const CPixelBuffer& destination, const CPixelBuffer& source);  // of both, rounded down

// These mix two images or colours, of any number of planes, under a mask of one plane: the mask's 0 gives the
// first, its 255 the second. A colour has a byte for each plane.
void PixMix(const CPixelBuffer& destination, const CPixelBuffer& first, const CPixelBuffer& second,
            const CPixelBuffer& mask);
void PixMixColour(const CPixelBuffer& destination, const uint8_t* first, const CPixelBuffer& second,
                  const CPixelBuffer& mask, bool invertMask);
void PixMixColours(const CPixelBuffer& destination, const uint8_t* first, const uint8_t* second,
                   const CPixelBuffer& mask);

}  // namespace Velmar
