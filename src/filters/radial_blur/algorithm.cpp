#include "filters/common/fixed_point.h"
#include "filters/common/samples.h"
#include "filters/common/seeded_random.h"
#include "filters/radial_blur/globals.h"

#include <algorithm>
#include <cmath>

namespace Project {

namespace {

constexpr int32_t kFewestSamples = 4;
constexpr uint32_t kPathLength = kRadialBlurSteps << 16;
constexpr uint32_t kSampledLength = (kRadialBlurSteps - 1) << 16;

int32_t MostSamples(uint16_t quality)
{
    switch (quality) {
    case kRadialBlur_Draft:
        return kFewestSamples;
    case kRadialBlur_Best:
        return kRadialBlurMostSamples;
    default:
        return 16;
    }
}

// An arc of as many degrees as the amount says, its middle at the pixel.
void BuildArcs(RadialBlurField& field, int32_t amount, int32_t mostSamples)
{
    const float angle = static_cast<float>(amount) * 0.017453292f * 0.0009765625f;
    for (int32_t i = 0; i <= kRadialBlurSteps; ++i) {
        const double turned = static_cast<float>(i - kRadialBlurSteps / 2) * angle;
        field.path[i] = {static_cast<float>(std::cos(turned)), static_cast<float>(std::sin(turned))};
    }
    for (int32_t distance = 0; distance < field.samplings.Count(); ++distance) {
        const int32_t count = std::clamp(distance * amount >> 8, kFewestSamples, mostSamples);
        field.samplings[distance] = {count, kSampledLength / (count - 1)};  // from end to end
    }
}

// A piece of the ray through the pixel.
void BuildRays(RadialBlurField& field, int32_t amount, int32_t mostSamples, bool isBest)
{
    for (int32_t i = 0; i <= kRadialBlurSteps; ++i) {
        const double factor = (i - kRadialBlurSteps / 2) * (amount / 200.0) * 0.0009765625 + 1.0;
        field.path[i] = {static_cast<float>(factor), 0};
    }
    const float nearest = field.path[0].along;
    const float farthest = field.path[kRadialBlurSteps].along;
    for (int32_t distance = 0; distance < field.samplings.Count(); ++distance) {
        const auto radius = static_cast<float>(distance);
        const int32_t length = std::abs(static_cast<int32_t>(radius * nearest - radius * farthest));
        const int32_t count = std::clamp(length >> (isBest ? 2 : 3), kFewestSamples, mostSamples);
        field.samplings[distance] = {count, kSampledLength / count};
    }
}

// A place between four pixels, or on the first of them.
struct SamplePlace {
    const char* pixel;  // the upper left one
    int32_t right;      // how far the place is from it, in 65536ths of the way to the next
    int32_t down;
};

// From a pixel to the next ones. 0 where the picture has a single row or column.
struct PixelSteps {
    int32_t right;
    int32_t down;
};

// How samples are blended and averaged.
template <typename Sample>
struct Blending {
    using Sum = int32_t;
    using Product = std::conditional_t<sizeof(Sample) == 1, int32_t, int64_t>;

    static int32_t Between(int32_t a, int32_t b, int32_t share)
    {
        return a + static_cast<int32_t>((Product{b - a} * share + 0x8000) >> 16);
    }
    static Sample Average(int32_t sum, int32_t count)
    {
        return static_cast<Sample>(std::min<int32_t>((sum + count / 2) / count, kFullScale<Sample>));
    }
};

template <>
struct Blending<float> {
    using Sum = float;

    static float Between(float a, float b, int32_t share)
    {
        return static_cast<float>(a + (b - a) * (share * 1.52587890625e-5));
    }
    static float Average(float sum, int32_t count) { return sum * static_cast<float>(1.0 / count); }
};

inline int32_t PositionOf(int32_t centre, float distance, int32_t limit)
{
    return static_cast<int32_t>(std::clamp<int64_t>(centre - static_cast<int64_t>(distance), 0, limit));
}

// The places along the path of a pixel, whose vector to the centre is (dx, dy).
void FindPlaces(const RadialBlurField& field, const RadialBlurBand& band, const PathSampling& sampling,
                int32_t phase, float dx, float dy, SamplePlace* places)
{
    uint32_t position = static_cast<uint32_t>(phase) << 16;
    for (int32_t i = 0; i < sampling.count; ++i) {
        const auto [along, across] = field.path[(position + 0x8000) >> 16];
        position = (position + sampling.step) & (kPathLength - 1);
        const int32_t x = PositionOf(field.centreX, along * dx - across * dy, field.limitX);
        const int32_t y = PositionOf(field.centreY, along * dy + across * dx, field.limitY);
        places[i] = {band.source.data + int64_t{y >> 16} * band.source.rowBytes +
                         int64_t{x >> 16} * band.source.columnBytes,
                     x & 0xFFFF, y & 0xFFFF};
    }
}

template <typename Sample, int32_t kPlanes>
void AveragePlanes(const SamplePlace* places, int32_t count, const PixelSteps& steps, int32_t firstPlane,
                   Sample* destination)
{
    using Blend = Blending<Sample>;
    typename Blend::Sum sums[kPlanes] = {};
    for (int32_t i = 0; i < count; ++i) {
        const auto& [pixel, right, down] = places[i];
        const Sample* upper = reinterpret_cast<const Sample*>(pixel) + firstPlane;
        const Sample* lower = reinterpret_cast<const Sample*>(pixel + steps.down) + firstPlane;
        for (int32_t plane = 0; plane < kPlanes; ++plane) {
            const auto top = Blend::Between(upper[plane], upper[plane + steps.right], right);
            const auto bottom = Blend::Between(lower[plane], lower[plane + steps.right], right);
            sums[plane] += Blend::Between(top, bottom, down);
        }
    }
    for (int32_t plane = 0; plane < kPlanes; ++plane)
        destination[firstPlane + plane] = Blend::Average(sums[plane], count);
}

template <typename Sample>
void AveragePixel(const SamplePlace* places, int32_t count, const PixelSteps& steps, int32_t planes,
                  Sample* destination)
{
    int32_t plane = 0;
    for (; plane + 4 <= planes; plane += 4)
        AveragePlanes<Sample, 4>(places, count, steps, plane, destination);
    if (planes - plane == 3)
        AveragePlanes<Sample, 3>(places, count, steps, plane, destination);
    else if (planes - plane == 2)
        AveragePlanes<Sample, 2>(places, count, steps, plane, destination);
    else if (planes - plane == 1)
        AveragePlanes<Sample, 1>(places, count, steps, plane, destination);
}

// Each row has random numbers of its own, whoever works on it, and the same ones in every run.
SeededRandom RandomOfRow(int32_t row)
{
    uint32_t seed = static_cast<uint32_t>(row + 1) * 0x9E3779B1;
    seed = (seed ^ seed >> 15) * 0x85EBCA77;
    return SeededRandom(seed ^ seed >> 13);
}

// Where the paths' samples lie differs from pixel to pixel, so that the steps between them make noise in
// place of rings.
template <typename Sample>
void BlurRow(const RadialBlurField& field, const RadialBlurBand& band, int32_t row)
{
    const PixelSteps steps = {field.width > 1 ? band.planes : 0, field.height > 1 ? band.source.rowBytes : 0};
    const uint8_t* mask = band.mask ? band.mask + int64_t{row} * band.maskRowBytes : nullptr;
    auto* destination = band.destination.Row<Sample>(row);
    SeededRandom random = RandomOfRow(band.top + row);
    const int32_t dy = field.centreY - (band.top + row) * kFixedOne;
    const double quarterY = (field.centreY >> 14) - 4 * (band.top + row);
    const auto farthest = static_cast<int32_t>(field.samplings.Count()) - 2;
    SamplePlace places[kRadialBlurMostSamples];
    for (int32_t column = 0; column < field.width; ++column, destination += band.planes) {
        const int32_t chance = random.Next();
        if (mask && !mask[column])
            continue;
        const int32_t phase = chance & (kRadialBlurSteps - 1);
        const int32_t jitter = chance >> 10 & 15;
        const double quarterX = (field.centreX >> 14) - 4 * column;
        const auto distance = static_cast<int32_t>(std::sqrt(quarterX * quarterX + quarterY * quarterY));
        const PathSampling& sampling = field.samplings[std::min(distance + jitter, farthest)];
        const int32_t dx = field.centreX - column * kFixedOne;
        FindPlaces(field, band, sampling, phase, static_cast<float>(dx), static_cast<float>(dy), places);
        AveragePixel(places, sampling.count, steps, band.planes, destination);
    }
}

// Positions from 0 to the last pixel but one.
int32_t LastPosition(int32_t size)
{
    return std::max(size - 2, 0) * kFixedOne;
}

}  // namespace

ResultCode BuildRadialBlurField(RadialBlurField& field, int32_t width, int32_t height,
                                const RadialBlurParameters& parameters)
{
    field.width = width;
    field.height = height;
    field.limitX = LastPosition(width);
    field.limitY = LastPosition(height);
    field.centreX = FixMul(FixDiv(parameters.centreX, 128), field.limitX);
    field.centreY = FixMul(FixDiv(parameters.centreY, 128), field.limitY);

    const float squares = static_cast<float>(width * width) + static_cast<float>(height * height);
    if (const ResultCode error =
            field.samplings.Allocate(static_cast<int64_t>(std::sqrt(double{squares}) * 4)))
        return error;
    const int32_t mostSamples = MostSamples(parameters.quality);
    if (parameters.method == kRadialBlur_Zoom)
        BuildRays(field, parameters.amount, mostSamples, parameters.quality == kRadialBlur_Best);
    else
        BuildArcs(field, parameters.amount, mostSamples);
    return kNoError;
}

void RadialBlurWorker(const RadialBlurField& field, const RadialBlurBand& band, int32_t firstRow,
                      int32_t endRow)
{
    WithSampleType(band.depth, [&](auto sample) {
        for (int32_t row = firstRow; row < endRow; ++row)
            BlurRow<decltype(sample)>(field, band, row);
    });
}

}  // namespace Project
