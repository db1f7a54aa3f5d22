#include "imaging/scale/resample.h"

#include "foundation/base/vector_kernel.h"
#include "foundation/memory/memory.h"
#include "imaging/scale/byte_lines.h"

#include <type_traits>

namespace Velmar {

namespace {

template <class Sample>
constexpr bool kIsByte = std::is_same_v<Sample, uint8_t>;

template <class Sample>
VECTOR_KERNEL inline Sample Store(double value)
{
    if constexpr (std::is_integral_v<Sample>)
        return static_cast<Sample>(static_cast<int32_t>(value + 0.5));
    else
        return static_cast<Sample>(value);
}

template <class Sample>
void Transpose(PixelPlane<Sample> to, PixelPlane<Sample> from, int32_t width, int32_t height)
{
    if constexpr (kIsByte<Sample>)
        return TransposeBytes(to, from, width, height);
    for (int32_t y = 0; y < height; ++y) {
        const Sample* row = from.GetRow(y);
        for (int32_t x = 0; x < width; ++x)
            to.GetRow(x)[y] = row[x];
    }
}

// In both, products are of type Value, which matters only where samples are floating-point numbers.
template <class Value, class Sample>
void BlendLines(Sample* to, const Sample* first, const Sample* last, const PixScaleWeight& weight,
                int32_t length)
{
    if constexpr (kIsByte<Sample>) {
        if (BlendBytes(to, first, last, weight, length))
            return;
    }
    const Value firstWeight = weight.firstWeight;
    const Value lastWeight = weight.lastWeight;
    RunVectorKernel([=]() VECTOR_KERNEL {
#pragma GCC ivdep
        for (int32_t i = 0; i < length; ++i)
            to[i] = Store<Sample>(firstWeight * first[i] + lastWeight * last[i]);
    });
}

template <class Value, class Sample>
void SumLines(Sample* to, PixelPlane<Sample> lines, const PixScaleWeight& weight, double factor,
              int32_t length, double* sums)
{
    if constexpr (kIsByte<Sample>) {
        if (SumBytes(to, lines, weight, factor, length))
            return;
    }
    const Value firstWeight = weight.firstWeight;
    const Value lastWeight = weight.lastWeight;
    const int32_t lastLine = weight.lastIndex - weight.firstIndex;
    RunVectorKernel([=]() VECTOR_KERNEL {
        const Sample* first = lines.GetRow(0);
#pragma GCC ivdep
        for (int32_t i = 0; i < length; ++i)
            sums[i] = firstWeight * first[i];
        for (int32_t line = 1; line < lastLine; ++line) {
            const Sample* samples = lines.GetRow(line);
#pragma GCC ivdep
            for (int32_t i = 0; i < length; ++i)
                sums[i] += samples[i];
        }
        if (lastLine > 0) {
            const Sample* last = lines.GetRow(lastLine);
#pragma GCC ivdep
            for (int32_t i = 0; i < length; ++i)
                sums[i] += lastWeight * last[i];
        }
#pragma GCC ivdep
        for (int32_t i = 0; i < length; ++i)
            to[i] = Store<Sample>(sums[i] * factor);
    });
}

// Bytes at half the width need no detour.
template <class Sample>
bool HalveRows(PixelPlane<Sample> to, PixelPlane<Sample> from, const ScaleAxis& columns, int32_t width,
               int32_t height)
{
    if (!kIsByte<Sample> || columns.GetFactor() != 0.5)
        return false;
    RunVectorKernel([=]() VECTOR_KERNEL {
        for (int32_t y = 0; y < height; ++y) {
            const Sample* row = from.GetRow(y);
            Sample* half = to.GetRow(y);
#pragma GCC ivdep
            for (int32_t x = 0; x < width; ++x)
                half[x] = static_cast<Sample>((row[2 * x] + row[2 * x + 1] + 1) / 2);
        }
    });
    return true;
}

// Makes the lines from the position on. The source's begin with the first one that they need.
template <class Value, class Sample>
void ScaleLines(PixelPlane<Sample> to, PixelPlane<Sample> from, const ScaleAxis& axis, int32_t position,
                int32_t count, int32_t length, double* sums)
{
    const int32_t start = axis.GetFirstSource(position);
    for (int32_t i = 0; i < count; ++i) {
        Sample* line = to.GetRow(i);
        const int32_t first = axis.GetFirstSource(position + i) - start;
        const PixScaleWeight* weight = axis.GetWeights(position + i);
        if (axis.GetMode() == ScaleAxis::kArea)
            SumLines<Value>(line, from.GetPart(0, first), *weight, axis.GetFactor(), length, sums);
        else if (axis.GetMode() == ScaleAxis::kLinear && weight->firstIndex < weight->lastIndex)
            BlendLines<Value>(line, from.GetRow(first), from.GetRow(first + 1), *weight, length);
        else
            MoveBytes(from.GetRow(first), line, length * sizeof(Sample));
    }
}

}  // namespace

template <class Sample>
void ResampleBuffer(const CPixelBuffer& destination, const CPixelBuffer& source, const ScaleAxis& columns,
                    const ScaleAxis& rows, ResampleSpace& space)
{
    const int32_t width = destination.width;
    const int32_t height = source.height;
    const bool changesWidth = columns.GetMode() != ScaleAxis::kCopy;
    const size_t sumSize = std::max(width, height) * sizeof(double);
    const size_t lineSize = changesWidth ? height * sizeof(Sample) : 0;
    auto* sums = reinterpret_cast<double*>(space.Get(sumSize + (2 * width + source.width) * lineSize));
    uint8_t* start = reinterpret_cast<uint8_t*>(sums) + sumSize;
    const PixelPlane<Sample> sourceColumns{start, static_cast<int32_t>(lineSize)};
    const PixelPlane<Sample> scaledColumns = sourceColumns.GetPart(0, source.width);
    const PixelPlane<Sample> scaledRows{scaledColumns.GetPart(0, width).start,
                                        static_cast<int32_t>(width * sizeof(Sample))};
    for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
        PixelPlane<Sample> from = source.GetPlane<Sample>(plane);
        if (changesWidth && !HalveRows(scaledRows, from, columns, width, height)) {
            // The columns are laid down as lines to get their number: whole lines are the quicker work.
            using Value = std::conditional_t<std::is_integral_v<Sample>, double, float>;
            Transpose(sourceColumns, from, source.width, height);
            ScaleLines<Value>(scaledColumns, sourceColumns, columns, destination.left, width, height, sums);
            Transpose(scaledRows, scaledColumns, height, width);
        }
        if (changesWidth)
            from = scaledRows;
        ScaleLines<double>(destination.GetPlane<Sample>(plane), from, rows, destination.top,
                           destination.height, width, sums);
    }
}

template void ResampleBuffer<uint8_t>(const CPixelBuffer&, const CPixelBuffer&, const ScaleAxis&,
                                      const ScaleAxis&, ResampleSpace&);
template void ResampleBuffer<uint16_t>(const CPixelBuffer&, const CPixelBuffer&, const ScaleAxis&,
                                       const ScaleAxis&, ResampleSpace&);
template void ResampleBuffer<float>(const CPixelBuffer&, const CPixelBuffer&, const ScaleAxis&,
                                    const ScaleAxis&, ResampleSpace&);

}  // namespace Velmar
