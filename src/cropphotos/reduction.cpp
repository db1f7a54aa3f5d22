#include "cropphotos/reduction.h"

#include "cropphotos/convolution.h"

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

// Makes the rows of a reduced tile from the pixels around them.
class RowReducer {
public:
    RowReducer(int32_t factor, const CropBuffer& sums)
        : m_factor(factor)
        , m_kernel(IntegerGaussianKernel(factor))
        , m_spareBits(factor > 28 ? 6 : 0)
        , m_scale(m_kernel.inverseScale * m_kernel.inverseScale * (1 << m_spareBits))
        , m_sums(sums)
    {
    }

    // The source points to the row that the reduced one stands for.
    void Reduce(const uint8_t* source, int32_t stride, int32_t columns, int32_t reducedColumns,
                uint8_t* out) const
    {
        int32_t* const down = m_sums.Words(0);
        SumColumnsSymmetric(source, stride, columns, m_kernel, down);
        // The sums of the widest kernels would leave 32 bits: they give up bits that no byte shows.
        for (int32_t x = 0; m_spareBits && x < columns; ++x)
            down[x] >>= m_spareBits;
        int32_t* const kept = m_sums.Words(2);
        DecimateRowsInt(down + m_factor, columns - 2 * m_factor, m_kernel, m_factor, m_sums.Words(1), kept);
        StoreBytes(
            reducedColumns, [kept, scale = m_scale](int32_t x) { return kept[x] * scale; }, out);
    }

private:
    int32_t m_factor;
    IntegerKernel m_kernel;
    int32_t m_spareBits;
    double m_scale;
    const CropBuffer& m_sums;
};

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

void DecimateRowsInt(const int32_t* source, int32_t columns, const IntegerKernel& kernel, int32_t step,
                     int32_t* sums, int32_t* out)
{
    // Neighbouring sums are quicker together than every few alone.
    SumRowSymmetric(source, columns, kernel, sums);
    for (int32_t x = 0; x < columns; x += step)
        *out++ = sums[x];
}

DetectorCode ReduceImageStage(const An8BitImage& source, const CropRect& area, int32_t factor, TileSize tile,
                              const CropBuffer& pixels, const CropBuffer& sums, const CropBuffer& reduced,
                              An8BitImage& destination, GenProgress* progress)
{
    const TileSize reducedTile = {(tile.width - 3 + factor) / factor, (tile.height - 3 + factor) / factor};
    if (reducedTile.width < 1 || reducedTile.height < 1)
        return kFailed;

    const RowReducer reducer(factor, sums);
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
            for (int32_t y = 0; y < entry.height; ++y)
                reducer.Reduce(pixels.Bytes(factor * (y + 1)), pixels.width, read.Width(), entry.width,
                               reduced.Bytes(y));
            if (const auto error = WriteTile(destination, plane, entry, reduced))
                return error;
            Advance(progress, entry.CoreArea());
        }
    }
    return kNoError;
}

}  // namespace CropPhotos
