#pragma once
// Makes the small copy of a scan that photographs are searched on: every pixel of it is the Gaussian mean of
// the pixels around the one that it stands for.

#include "cropphotos/gaussian.h"
#include "cropphotos/progress.h"
#include "cropphotos/tiles.h"

namespace CropPhotos {

// The work area of an image against the same area reduced: a point (x, y) becomes (scaleX x + offsetX,
// scaleY y + offsetY).
struct GridTransform {
    double scaleX = 1;
    double scaleY = 1;
    double offsetX = 0;
    double offsetY = 0;

    CropPoint Apply(const CropPoint& point) const;
};

struct ReducedGrid {
    int32_t width = 0;
    int32_t height = 0;
    GridTransform toReduced;
    GridTransform toFull;
};

ReducedGrid ReducedGridTransforms(const CropRect& area, int32_t factor);

// Filters a row and keeps the values of columns 0, step, 2 step ... The source needs as many values more on
// both sides of the row as the kernel has on each. All filtered values go through the sums.
void DecimateRowsInt(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t step,
                     int32_t* sums, int32_t* out);

// Reduces all planes of the destination. The tile size is that of the full resolution; each buffer holds such
// a tile with a band of the factor around it: one of bytes for the source, one of 32-bit sums and one of
// bytes for the result.
DetectorCode ReduceImageStage(const An8BitImage& source, const CropRect& area, int32_t factor, TileSize tile,
                              const CropBuffer& pixels, const CropBuffer& sums, const CropBuffer& reduced,
                              An8BitImage& destination, GenProgress* progress);

}  // namespace CropPhotos
