#include "cropphotos/convolution.h"

#include <cstddef>

namespace CropPhotos {

namespace {

// The neighbours at a distance from the centre lie that many steps before and behind it. Bytes are joined in
// 16 bits, where a multiplication is cheapest.
template <typename Joined, bool isAntisymmetric, typename Sample>
void SumNeighbours(const Sample* source, ptrdiff_t step, int32_t columns, const IntegerKernel& kernel,
                   int32_t* out)
{
    const int32_t radius = kernel.Radius();
    const int16_t* taps = kernel.Centre();
    RunVectorKernel([=]() VECTOR_KERNEL {
        const auto join = [](Sample before, Sample behind) {
            return static_cast<Joined>(isAntisymmetric ? before - behind : before + behind);
        };
        for (int32_t x = 0; x < columns; ++x)
            out[x] = isAntisymmetric ? 0 : source[x] * taps[0];
        // Two distances at once: the sums go through memory half as often. The last may be alone.
        for (int32_t t = 1; t <= radius; t += 2) {
            const int32_t next = std::min(t + 1, radius);
            const Sample* before = source - t * step;
            const Sample* behind = source + t * step;
            const Sample* nextBefore = source - next * step;
            const Sample* nextBehind = source + next * step;
            const int16_t tap = taps[-t];
            const int16_t nextTap = next > t ? taps[-next] : int16_t{0};
            for (int32_t x = 0; x < columns; ++x)
                out[x] += join(before[x], behind[x]) * tap + join(nextBefore[x], nextBehind[x]) * nextTap;
        }
    });
}

}  // namespace

void SumColumnsSymmetric(const uint8_t* source, int32_t stride, int32_t columns, const IntegerKernel& kernel,
                         int32_t* out)
{
    SumNeighbours<int16_t, false>(source, stride, columns, kernel, out);
}

void SumColumnsAntisymmetric(const uint8_t* source, int32_t stride, int32_t columns,
                             const IntegerKernel& kernel, int32_t* out)
{
    SumNeighbours<int16_t, true>(source, stride, columns, kernel, out);
}

void SumRowSymmetric(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t* out)
{
    SumNeighbours<int32_t, false>(source, 1, columns, kernel, out);
}

void SumRowAntisymmetric(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t* out)
{
    SumNeighbours<int32_t, true>(source, 1, columns, kernel, out);
}

}  // namespace CropPhotos
