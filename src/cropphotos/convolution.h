#pragma once
// The inner loops of the detector's filters: sums of pixels times the taps of a kernel, in whole numbers.
// Each pair of taps at the same distance from the centre costs one multiplication, and the loops run along
// the rows.

#include "cropphotos/gaussian.h"
#include "foundation/base/vector_kernel.h"

#include <algorithm>

namespace CropPhotos {

// A row of sums down the columns of an image; the source points to the centre row.
void SumColumnsSymmetric(const uint8_t* source, int32_t stride, int32_t columns, const IntegerKernel& kernel,
                         int32_t* out);
void SumColumnsAntisymmetric(const uint8_t* source, int32_t stride, int32_t columns,
                             const IntegerKernel& kernel, int32_t* out);

// Sums along a row, which has as many values more on both sides as the kernel has on each.
void SumRowSymmetric(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t* out);
void SumRowAntisymmetric(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t* out);

// A row of bytes: the values are positive; they are rounded, and larger ones than 255 become 255.
template <typename ValueAt>
void StoreBytes(int32_t columns, ValueAt valueAt, uint8_t* out)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
        // Neither loop is quick when the values change from eight bytes to one at once.
        constexpr int32_t kChunk = 64;
        int32_t rounded[kChunk];
        for (int32_t start = 0; start < columns; start += kChunk) {
            const int32_t count = std::min(kChunk, columns - start);
            for (int32_t i = 0; i < count; ++i)
                rounded[i] = static_cast<int32_t>(valueAt(start + i) + 0.5);
            for (int32_t i = 0; i < count; ++i)
                out[start + i] = static_cast<uint8_t>(rounded[i] < 255 ? rounded[i] : 255);
        }
    });
}

}  // namespace CropPhotos
