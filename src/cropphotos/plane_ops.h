#pragma once
// Operations on whole planes, tile by tile. A failed read or write, or the user's cancel, ends an operation
// at once; what has been written so far keeps its new content.

#include "cropphotos/progress.h"
#include "cropphotos/tiles.h"

#include <span>

namespace CropPhotos {

// Copies what is greater than the threshold; the rest becomes 0.
DetectorCode ThresholdToZero(const TiledImage& source, uint8_t threshold, An8BitImage& destination,
                             GenProgress* progress);

DetectorCode FillImagePlane(const TiledImage& image, int32_t plane, uint8_t value, GenProgress* progress);

// The box around all pixels that aren't 0; all zeros when there are none.
DetectorCode NonzeroBounds(const TiledImage& image, CropRect& bounds, GenProgress* progress);

DetectorCode HasPixelBelow255(const TiledImage& image, bool& found, GenProgress* progress);

// The destination gets the source's planes, one for each plane buffer, multiplied by the mask, and the mask
// itself as one plane more.
DetectorCode MaskImagePlanes(const An8BitImage& source, std::span<const CropBuffer> planeBuffers,
                             const TiledImage& mask, An8BitImage& destination, GenProgress* progress);

void MultiplyPlanesByMask(std::span<uint8_t* const> planes, const uint8_t* mask, int32_t rows,
                          int32_t columns, int32_t planeStride, int32_t maskStride);

}  // namespace CropPhotos
