#pragma once
// Finds lines of strong colour change: the largest rate of change at every pixel, over all planes together,
// and on request its direction.

#include "cropphotos/progress.h"
#include "cropphotos/tiles.h"

#include <span>

namespace CropPhotos {

// The derivatives of one plane, 32 bits a sample.
struct DerivativeBuffers {
    CropBuffer x;
    CropBuffer y;
};

// One buffer of each kind holds a tile with a band of the radius around it.
struct GradientBuffers {
    CropBuffer pixels;                               // 8 bits
    CropBuffer sums;                                 // 32 bits
    std::span<const DerivativeBuffers> derivatives;  // one for each plane that takes part
    CropBuffer magnitude;                            // 8 bits
    CropBuffer direction;                            // 8 bits; without memory unless directions are asked for
};

// Directions are whole degrees from 0 to 180; none are written where their buffer has no memory.
void GradientMagnitudeKernel(std::span<const DerivativeBuffers> planes, int32_t rows, int32_t columns,
                             double scale, const CropBuffer& magnitude, const CropBuffer& direction);

// Writes plane 0 of the magnitude image, and of the direction image where there is one, over the area.
DetectorCode GradientStage(const An8BitImage& source, const CropRect& area, int32_t radius, TileSize tile,
                           const GradientBuffers& buffers, An8BitImage& magnitudeImage,
                           An8BitImage* directionImage, GenProgress* progress);

}  // namespace CropPhotos
