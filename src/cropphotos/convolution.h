#pragma once
// The inner loops of the detector's filters: sums of pixels times the taps of a kernel, in whole numbers.
// Each pair of taps at the same distance from the centre costs one multiplication, and the loops run along
// the rows.

#include "cropphotos/gaussian.h"

namespace CropPhotos {

// A row of sums down the columns of an image; the source points to the centre row.
void SumColumnsSymmetric(const uint8_t* source, int32_t stride, int32_t columns, const IntegerKernel& kernel,
                         int32_t* out);
void SumColumnsAntisymmetric(const uint8_t* source, int32_t stride, int32_t columns,
                             const IntegerKernel& kernel, int32_t* out);

// Sums along a row, which has as many values more on both sides as the kernel has on each.
void SumRowSymmetric(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t* out);
void SumRowAntisymmetric(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t* out);

}  // namespace CropPhotos
