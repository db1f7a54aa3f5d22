#include "cropphotos/gradient.h"

#include "cropphotos/convolution.h"

#include <cmath>

namespace CropPhotos {

namespace {

// Sums over the planes for every pixel of a row: the squares of the derivatives and their product.
class StructureTensorRow {
public:
    explicit StructureTensorRow(int32_t columns)
        : m_columns(columns)
        , m_values(4 * static_cast<size_t>(columns))
    {
    }

    double* XX() { return m_values.data(); }
    double* YY() { return XX() + m_columns; }
    double* XY() { return YY() + m_columns; }
    // The largest eigenvalue: the square of the strongest change.
    double* Largest() { return XY() + m_columns; }

    void Compute(std::span<const DerivativeBuffers> planes, int32_t row)
    {
        AddPlane<true>(planes[0].x.Words(row), planes[0].y.Words(row));
        for (const DerivativeBuffers& plane : planes.subspan(1))
            AddPlane<false>(plane.x.Words(row), plane.y.Words(row));
        ComputeLargest();
    }

private:
    template <bool isFirst>
    void AddPlane(const int32_t* xDerivatives, const int32_t* yDerivatives)
    {
        RunVectorKernel([=, columns = m_columns, xx = XX(), yy = YY(), xy = XY()]() VECTOR_KERNEL {
            for (int32_t x = 0; x < columns; ++x) {
                const double gx = xDerivatives[x];
                const double gy = yDerivatives[x];
                xx[x] = (isFirst ? 0.0 : xx[x]) + gx * gx;
                yy[x] = (isFirst ? 0.0 : yy[x]) + gy * gy;
                xy[x] = (isFirst ? 0.0 : xy[x]) + gx * gy;
            }
        });
    }

    void ComputeLargest()
    {
        RunVectorKernel(
            [columns = m_columns, xx = XX(), yy = YY(), xy = XY(), largest = Largest()]() VECTOR_KERNEL {
                for (int32_t x = 0; x < columns; ++x) {
                    const double difference = xx[x] - yy[x];
                    const double root = std::sqrt(difference * difference + 4 * (xy[x] * xy[x]));
                    largest[x] = (xx[x] + yy[x] + root) / 2;
                }
            });
    }

    int32_t m_columns;
    std::vector<double> m_values;
};

uint8_t Direction(double xx, double xy, double largest)
{
    double u = xx - largest;
    double v = -xy;
    if (u < 0) {
        u = -u;
        v = xy;
    }
    return static_cast<uint8_t>(std::atan2(u, v) * kDegreesPerRadian + 0.5);
}

// The Gaussian along one axis, its derivative along the other. The columns come first, over the band beside
// the core as well, so that the rows find their neighbours.
void DeriveCore(const TileEntry& tile, const IntegerDerivativeKernels& kernels,
                const GradientBuffers& buffers, const DerivativeBuffers& out)
{
    const int32_t radius = tile.overlap;
    const int32_t columns = tile.width - 2 * radius;
    int32_t* smoothed = buffers.sums.Words(0);
    int32_t* derived = buffers.sums.Words(1);
    for (int32_t y = 0; y < tile.height - 2 * radius; ++y) {
        const uint8_t* pixels = buffers.pixels.Bytes(y + radius);
        SumColumnsSymmetric(pixels, buffers.pixels.width, tile.width, kernels.gaussian, smoothed);
        SumColumnsAntisymmetric(pixels, buffers.pixels.width, tile.width, kernels.derivative, derived);
        SumRowAntisymmetric(smoothed + radius, columns, kernels.derivative, out.x.Words(y));
        SumRowSymmetric(derived + radius, columns, kernels.gaussian, out.y.Words(y));
    }
}

// The buffer holds nothing but the core.
DetectorCode WriteCore(An8BitImage& image, const TileEntry& tile, const CropBuffer& buffer)
{
    const CropRect core = tile.Core();
    return image.SetPixels(0, {0, 0, core.Height(), core.Width()}, core.left, core.top, buffer.Bytes(),
                           buffer.width, buffer.height);
}

}  // namespace

void GradientMagnitudeKernel(std::span<const DerivativeBuffers> planes, int32_t rows, int32_t columns,
                             double scale, const CropBuffer& magnitude, const CropBuffer& direction)
{
    const double factor = scale * scale / planes.size();
    StructureTensorRow tensors(columns);
    for (int32_t y = 0; y < rows; ++y) {
        tensors.Compute(planes, y);
        const double* largest = tensors.Largest();
        StoreBytes(
            columns, [=](int32_t x) { return std::sqrt(largest[x] * factor); }, magnitude.Bytes(y));
        for (int32_t x = 0; direction.data && x < columns; ++x)
            direction.Bytes(y)[x] = Direction(tensors.XX()[x], tensors.XY()[x], tensors.Largest()[x]);
    }
}

DetectorCode GradientStage(const An8BitImage& source, const CropRect& area, int32_t radius, TileSize tile,
                           const GradientBuffers& buffers, An8BitImage& magnitudeImage,
                           An8BitImage* directionImage, GenProgress* progress)
{
    const IntegerDerivativeKernels kernels = IntegerGaussianDerivativeKernels(radius);
    const double scale = kernels.gaussian.inverseScale * kernels.derivative.inverseScale;
    for (const TileEntry entry : TileIterator(area.GrownBy(radius), tile.GrownBy(radius), radius, radius)) {
        for (size_t plane = 0; plane < buffers.derivatives.size(); ++plane) {
            if (const auto error = ReadTile(source, static_cast<int32_t>(plane), entry, buffers.pixels))
                return error;
            if (IsCancelled(progress))
                return kCancelled;
            DeriveCore(entry, kernels, buffers, buffers.derivatives[plane]);
            Advance(progress, 2 * entry.CoreArea());
        }
        if (IsCancelled(progress))
            return kCancelled;
        const CropRect core = entry.CoreRect();
        GradientMagnitudeKernel(buffers.derivatives, core.Height(), core.Width(), scale, buffers.magnitude,
                                directionImage ? buffers.direction : CropBuffer{});
        if (const auto error = WriteCore(magnitudeImage, entry, buffers.magnitude))
            return error;
        if (directionImage) {
            if (const auto error = WriteCore(*directionImage, entry, buffers.direction))
                return error;
        }
        Advance(progress, entry.CoreArea());
    }
    return kNoError;
}

}  // namespace CropPhotos
