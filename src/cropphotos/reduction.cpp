#include "cropphotos/reduction.h"

#include "cropphotos/convolution.h"

#include <algorithm>

namespace CropPhotos {

namespace {

// The pixels that a tile of the reduced image stands for, and those around them that take part in its means.
CropRect SourceOfTile(const TileEntry& tile, const CropRect& area, int32_t factor)
{
    const CropRect covered = {area.top + factor * tile.top, area.left + factor * tile.left,
                              area.top + factor * (tile.top + tile.height - 1) + 1,
                              area.left + factor * (tile.left + tile.width - 1) + 1};
    return covered.GrownBy(factor);
}

// Sums of the widest kernels would leave 32 bits: they give up some of the bits that no byte shows.
int32_t SpareBits(int32_t factor)
{
    return factor > 28 ? 6 : 0;
}

void DropBits(int32_t* sums, int32_t count, int32_t bits)
{
    for (int32_t i = 0; bits && i < count; ++i)
        sums[i] >>= bits;
}

void SumsToBytes(const CropBuffer& sums, const TileEntry& tile, double factor, const CropBuffer& pixels)
{
    for (int32_t y = 0; y < tile.height; ++y) {
        const int32_t* in = sums.Words(y);
        uint8_t* out = pixels.Bytes(y);
        for (int32_t x = 0; x < tile.width; ++x)
            out[x] = static_cast<uint8_t>(std::min(255.0, in[x] * factor) + 0.5);
    }
}

}  // namespace

CropPoint GridTransform::Apply(const CropPoint& point) const
{
    return {scaleX * point.x + offsetX, scaleY * point.y + offsetY};
}

ReducedGrid ReducedGridTransforms(const CropRect& area, int32_t factor)
{
    const double k = factor;
    return {(area.Width() - 1) / factor + 1,
            (area.Height() - 1) / factor + 1,
            {1 / k, 1 / k, -area.left / k, -area.top / k},
            {k, k, static_cast<double>(area.left), static_cast<double>(area.top)}};
}

void DecimateRowsInt(const int32_t* source, int32_t rows, int32_t columns, int32_t sourceStride,
                     const IntegerKernel& kernel, int32_t step, int32_t* out, int32_t outStride)
{
    const int32_t radius = kernel.Radius();
    const int16_t* taps = kernel.Centre();
    for (int32_t y = 0; y < rows; ++y) {
        const int32_t* in = source + static_cast<ptrdiff_t>(y) * sourceStride;
        int32_t* kept = out + static_cast<ptrdiff_t>(y) * outStride;
        for (int32_t x = 0; x < columns; x += step) {
            int32_t sum = 0;
            for (int32_t t = -radius; t <= radius; ++t)
                sum += in[x + t] * taps[t];
            *kept++ = sum;
        }
    }
}

DetectorCode ReduceImageStage(const An8BitImage& source, const CropRect& area, int32_t factor, TileSize tile,
                              const CropBuffer& pixels, const CropBuffer& columnSums, const CropBuffer& sums,
                              An8BitImage& destination, GenProgress* progress)
{
    const TileSize reducedTile = {(tile.width - 3 + factor) / factor, (tile.height - 3 + factor) / factor};
    if (reducedTile.width < 1 || reducedTile.height < 1)
        return kFailed;

    const IntegerKernel kernel = IntegerGaussianKernel(factor);
    const int32_t spareBits = SpareBits(factor);
    const double scale = kernel.inverseScale * kernel.inverseScale * (1 << spareBits);
    const ReducedGrid grid = ReducedGridTransforms(area, factor);
    for (const TileEntry entry : TileIterator({0, 0, grid.height, grid.width}, reducedTile)) {
        const CropRect read = SourceOfTile(entry, area, factor);
        for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
            if (const auto error =
                    source.GetPixels(plane, read.MovedBy(-read.left, -read.top), read.left, read.top,
                                     pixels.Bytes(), pixels.width, pixels.height, kPad_Replicate))
                return error;
            if (IsCancelled(progress))
                return kCancelled;
            for (int32_t y = 0; y < entry.height; ++y) {
                SumColumnsSymmetric(pixels.Bytes(factor * (y + 1)), pixels.width, read.Width(), kernel,
                                    columnSums.Words(y));
                DropBits(columnSums.Words(y), read.Width(), spareBits);
            }
            DecimateRowsInt(columnSums.Words() + factor, entry.height, read.Width() - 2 * factor,
                            columnSums.width, kernel, factor, sums.Words(), sums.width);
            if (IsCancelled(progress))
                return kCancelled;
            SumsToBytes(sums, entry, scale, pixels);
            if (const auto error = WriteTile(destination, plane, entry, pixels))
                return error;
            Advance(progress, entry.CoreArea());
        }
    }
    return kNoError;
}

}  // namespace CropPhotos
