#include "filters/common/fixed_point.h"
#include "filters/common/samples.h"
#include "filters/common/seeded_random.h"
#include "filters/radial_blur/globals.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include <emmintrin.h>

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

// A place between four pixels, or on the upper left one of them: 16.16 columns and rows.
struct SamplePlace {
    int32_t x;
    int32_t y;
};

// The picture that the places lie in, and how far its next pixels are: nowhere, where it has a single row or
// column.
struct SampledPicture {
    template <typename Sample>
    const Sample* PixelAt(const SamplePlace& place) const
    {
        return reinterpret_cast<const Sample*>(pixels.data + int64_t{place.y >> 16} * pixels.rowBytes +
                                               int64_t{place.x >> 16} * pixels.columnBytes);
    }

    PixelBlock pixels;
    int32_t right;  // in samples
    int32_t down;   // in bytes
};

struct SampleCount {
    int32_t number;
    double reciprocal;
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
    // The half keeps the quotient off whole numbers, so that it is cut like one of integers.
    static Sample Average(int32_t sum, const SampleCount& count)
    {
        const double average = (sum + count.number / 2 + 0.5) * count.reciprocal;
        return static_cast<Sample>(std::min<int32_t>(static_cast<int32_t>(average), kFullScale<Sample>));
    }
};

template <>
struct Blending<float> {
    using Sum = float;

    static float Between(float a, float b, int32_t share)
    {
        const double between = a + (b - a) * (share * 1.52587890625e-5);
        // A plain conversion gets lost where the compiler turns two such steps into vector code.
        return _mm_cvtss_f32(_mm_cvtsd_ss(_mm_setzero_ps(), _mm_set_sd(between)));
    }
    static float Average(float sum, const SampleCount& count)
    {
        return sum * static_cast<float>(count.reciprocal);
    }
};

inline __m128i Select(__m128i mask, __m128i a, __m128i b)
{
    return _mm_or_si128(_mm_and_si128(mask, a), _mm_andnot_si128(mask, b));
}

inline __m128i Clamp(__m128i value, __m128i lowest, __m128i highest)
{
    value = Select(_mm_cmplt_epi32(value, lowest), lowest, value);
    return Select(_mm_cmpgt_epi32(value, highest), highest, value);
}

// The places along the path of a pixel, whose vector to the centre is (dx, dy). They are found two by two, so
// there may be one more than the sampling has.
void FindPlaces(const RadialBlurField& field, const PathSampling& sampling, int32_t phase, float dx, float dy,
                SamplePlace* places)
{
    const __m128i centre = _mm_setr_epi32(field.centreX, field.centreY, field.centreX, field.centreY);
    const __m128i limit = _mm_setr_epi32(field.limitX, field.limitY, field.limitX, field.limitY);
    const __m128i nearest = _mm_sub_epi32(centre, limit);
    const __m128 vector = _mm_setr_ps(dx, dy, -dy, dx);
    uint32_t position = static_cast<uint32_t>(phase) << 16;
    const auto nextProducts = [&] {
        const PathStep& step = field.path[(position + 0x8000) >> 16];
        position = (position + sampling.step) & (kPathLength - 1);
        const __m128 factors = _mm_castpd_ps(_mm_load_sd(reinterpret_cast<const double*>(&step)));
        return _mm_mul_ps(_mm_unpacklo_ps(factors, factors), vector);
    };
    for (int32_t i = 0; i < sampling.count; i += 2) {
        const __m128 first = nextProducts();
        const __m128 second = nextProducts();
        const __m128 moved = _mm_add_ps(_mm_movelh_ps(first, second), _mm_movehl_ps(second, first));
        // What is too large for an integer becomes the smallest one.
        const __m128i distance = _mm_cvttps_epi32(_mm_min_ps(moved, _mm_set1_ps(2147483520)));
        _mm_storeu_si128(reinterpret_cast<__m128i*>(places + i),
                         _mm_sub_epi32(centre, Clamp(distance, nearest, centre)));
    }
}

template <typename Sample, int32_t kPlanes>
void AveragePlanes(const SampledPicture& picture, const SamplePlace* places, const SampleCount& count,
                   int32_t firstPlane, Sample* destination)
{
    using Blend = Blending<Sample>;
    typename Blend::Sum sums[kPlanes] = {};
    for (int32_t i = 0; i < count.number; ++i) {
        const Sample* upper = picture.PixelAt<Sample>(places[i]) + firstPlane;
        const auto* lower =
            reinterpret_cast<const Sample*>(reinterpret_cast<const char*>(upper) + picture.down);
        const int32_t across = places[i].x & 0xFFFF;
        const int32_t down = places[i].y & 0xFFFF;
        for (int32_t plane = 0; plane < kPlanes; ++plane) {
            const auto top = Blend::Between(upper[plane], upper[plane + picture.right], across);
            const auto bottom = Blend::Between(lower[plane], lower[plane + picture.right], across);
            sums[plane] += Blend::Between(top, bottom, down);
        }
    }
    for (int32_t plane = 0; plane < kPlanes; ++plane)
        destination[firstPlane + plane] = Blend::Average(sums[plane], count);
}

// Eight blends at once. Of the share only the low 16 bits count.
inline __m128i BlendBytes(__m128i a, __m128i b, int32_t share)
{
    const __m128i shares = _mm_set1_epi16(static_cast<int16_t>(share));
    const __m128i difference = _mm_sub_epi16(b, a);
    // The product takes shares from a half on for negative ones, that is 1 too small.
    const __m128i missing = _mm_and_si128(difference, _mm_srai_epi16(shares, 15));
    const __m128i rounding = _mm_srli_epi16(_mm_mullo_epi16(difference, shares), 15);
    const __m128i product = _mm_add_epi16(_mm_mulhi_epi16(difference, shares), missing);
    return _mm_add_epi16(a, _mm_add_epi16(product, rounding));
}

// The same four bytes of two rows, as numbers.
inline __m128i LoadBytePairs(const uint8_t* upper, int32_t down, int32_t skipped)
{
    int32_t bytes[2];
    std::memcpy(&bytes[0], upper, sizeof(int32_t));
    std::memcpy(&bytes[1], upper + down, sizeof(int32_t));
    const __m128i rows = _mm_unpacklo_epi32(_mm_cvtsi32_si128(bytes[0]), _mm_cvtsi32_si128(bytes[1]));
    return _mm_unpacklo_epi8(_mm_srli_epi32(rows, 8 * skipped), _mm_setzero_si128());
}

// The same for four of a pixel's bytes, or for all three. The picture has more than one column.
template <int32_t kPlanes>
void AverageBytes(const SampledPicture& picture, const SamplePlace* places, const SampleCount& count,
                  int32_t firstPlane, uint8_t* destination)
{
    // Of three bytes the right ones are read from a byte before them, for they may end the picture.
    constexpr int32_t before = 4 - kPlanes;
    __m128i sums = _mm_setzero_si128();  // up to 255 * 255
    for (int32_t i = 0; i < count.number; ++i) {
        const uint8_t* pixel = picture.PixelAt<uint8_t>(places[i]) + firstPlane;
        const __m128i left = LoadBytePairs(pixel, picture.down, 0);
        const __m128i right = LoadBytePairs(pixel + picture.right - before, picture.down, before);
        const __m128i rows = BlendBytes(left, right, places[i].x);
        sums = _mm_add_epi16(sums, BlendBytes(rows, _mm_unpackhi_epi64(rows, rows), places[i].y));
    }
    uint16_t planeSums[8];
    _mm_storeu_si128(reinterpret_cast<__m128i*>(planeSums), sums);
    for (int32_t plane = 0; plane < kPlanes; ++plane)
        destination[firstPlane + plane] = Blending<uint8_t>::Average(planeSums[plane], count);
}

template <int32_t kPlanes, typename Sample>
void AverageSomePlanes(const SampledPicture& picture, const SamplePlace* places, const SampleCount& count,
                       int32_t firstPlane, Sample* destination)
{
    if constexpr (std::is_same_v<Sample, uint8_t> && kPlanes >= 3) {
        if (picture.right)
            return AverageBytes<kPlanes>(picture, places, count, firstPlane, destination);
    }
    AveragePlanes<Sample, kPlanes>(picture, places, count, firstPlane, destination);
}

template <typename Sample>
void AveragePixel(const SampledPicture& picture, const SamplePlace* places, const SampleCount& count,
                  int32_t planes, Sample* destination)
{
    switch (planes) {
    case 1:
        return AverageSomePlanes<1>(picture, places, count, 0, destination);
    case 2:
        return AverageSomePlanes<2>(picture, places, count, 0, destination);
    case 3:
        return AverageSomePlanes<3>(picture, places, count, 0, destination);
    default:  // by fours, of which the last may overlap
        for (int32_t plane = 0; plane < planes; plane += 4)
            AverageSomePlanes<4>(picture, places, count, std::min(plane, planes - 4), destination);
    }
}

// Every piece of a row has random numbers of its own, whoever works on it, and the same ones in every run.
SeededRandom RandomOfPiece(int32_t row, int32_t column)
{
    uint32_t seed = (static_cast<uint32_t>(row) << 16 | static_cast<uint32_t>(column)) + 1;
    seed = (seed ^ seed >> 16) * 0x9E3779B1;
    seed = (seed ^ seed >> 15) * 0x85EBCA77;
    return SeededRandom(seed ^ seed >> 13);
}

// Where the paths' samples lie differs from pixel to pixel, so that the steps between them make noise in
// place of rings.
template <typename Sample>
void BlurPiece(const RadialBlurField& field, const RadialBlurBand& band, int32_t bandRow, int32_t firstColumn,
               int32_t endColumn)
{
    const SampledPicture picture = {band.source, field.width > 1 ? band.planes : 0,
                                    field.height > 1 ? band.source.rowBytes : 0};
    const uint8_t* mask = band.mask ? band.mask + int64_t{bandRow} * band.maskRowBytes : nullptr;
    const int32_t row = band.top + bandRow;
    SeededRandom random = RandomOfPiece(row, firstColumn);
    const int32_t dy = field.centreY - row * kFixedOne;
    const double quarterY = (field.centreY >> 14) - 4 * row;
    const auto farthest = static_cast<int32_t>(field.samplings.Count()) - 2;
    SamplePlace places[kRadialBlurMostSamples + 1];
    for (int32_t column = firstColumn; column < endColumn; ++column) {
        const int32_t chance = random.Next();
        if (mask && !mask[column])
            continue;
        const int32_t phase = chance & (kRadialBlurSteps - 1);
        const int32_t jitter = chance >> 10 & 15;
        const double quarterX = (field.centreX >> 14) - 4 * column;
        const auto distance = static_cast<int32_t>(std::sqrt(quarterX * quarterX + quarterY * quarterY));
        const PathSampling& sampling = field.samplings[std::min(distance + jitter, farthest)];
        const int32_t dx = field.centreX - column * kFixedOne;
        FindPlaces(field, sampling, phase, static_cast<float>(dx), static_cast<float>(dy), places);
        AveragePixel(picture, places, {sampling.count, 1.0 / sampling.count}, band.planes,
                     band.destination.Row<Sample>(bandRow) + int64_t{column} * band.planes);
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

void RadialBlurWorker(const RadialBlurField& field, const RadialBlurBand& band, int32_t firstBlock,
                      int32_t endBlock)
{
    WithSampleType(band.depth, [&](auto sample) {
        for (int32_t block = firstBlock; block < endBlock; ++block) {
            const int32_t firstColumn = block * kRadialBlurBlockColumns;
            const int32_t endColumn = std::min(firstColumn + kRadialBlurBlockColumns, field.width);
            for (int32_t row = 0; row < band.rows; ++row)
                BlurPiece<decltype(sample)>(field, band, row, firstColumn, endColumn);
        }
    });
}

}  // namespace Project
