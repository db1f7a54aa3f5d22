/*
 * Fills an area of a destination block with pixels sampled from a source block, at positions that
 * a map gives in 65536ths of a pixel. The entry routines choose the sample type, SampleBlock
 * splits the planes into groups of up to four and picks a kernel, SampleArea deals out the rows in
 * strips, and SampleRow asks a Sampler for each pixel. The Sampler hands the kernel the pixels
 * around the position, straight from the source where all loads stay inside, otherwise from a
 * small gathered copy.
 */
#include "standin/host/sampling.h"

#include "standin/host/host.h"
#include "standin/host/strips.h"

#include <array>
#include <cstring>

#include <smmintrin.h>

namespace StandIn {

namespace {

// Four planes are worked on at once, whatever their number; `planes` of them count.
struct Source {
    // The place of row 0, column 0, even if the bounds begin elsewhere: top and left are not taken
    // off, so with top 100 the first row is at data + 100 * rowBytes.
    const char* data;
    int64_t rowBytes;
    int64_t columnBytes;
    int64_t top;
    int64_t left;
    int64_t bottom;
    int64_t right;
    int32_t planes;
};

// The pixels that a kernel mixes, from the upper left on.
struct Taps {
    const char* data;
    int64_t rowBytes;
    int64_t columnBytes;

    const char* At(int32_t row, int32_t column) const { return data + row * rowBytes + column * columnBytes; }
};

// How far a position lies from its pixel towards the next, in 256ths.
struct Fractions {
    int32_t down;
    int32_t across;
};

__m128i LoadBytes(const char* pixel)
{
    int32_t samples;
    std::memcpy(&samples, pixel, sizeof(samples));
    return _mm_cvtsi32_si128(samples);
}

// The planes of two neighbours as numbers in turn: left, right, left, right ...
__m128i LoadPairs(const char* left, const char* right)
{
    return _mm_cvtepu8_epi16(_mm_unpacklo_epi8(LoadBytes(left), LoadBytes(right)));
}

__m128i PairOf(int32_t first, int32_t second)
{
    // Laid out for _mm_madd_epi16, which multiplies the left of each pair by first, the right by
    // second and adds the two. Without the mask, the sign bits of a negative first would overwrite
    // second.
    return _mm_set1_epi32(second << 16 | (first & 0xFFFF));
}

void StoreBytes(__m128i numbers, uint8_t* pixel)
{
    // Both packs saturate, so what a cubic carries past the range is pinned: 300 becomes 255 and
    // -5 becomes 0.
    const int32_t samples = _mm_cvtsi128_si32(_mm_packus_epi16(_mm_packs_epi32(numbers, numbers), numbers));
    std::memcpy(pixel, &samples, sizeof(samples));
}

template <typename Sample>
__m128 LoadFloats(const char* pixel)
{
    if constexpr (std::is_same_v<Sample, float>)
        return _mm_loadu_ps(reinterpret_cast<const float*>(pixel));
    else
        return _mm_cvtepi32_ps(_mm_cvtepu16_epi32(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(pixel))));
}

void StoreFloats(__m128 values, float* pixel)
{
    _mm_storeu_ps(pixel, values);
}

void StoreFloats(__m128 values, uint16_t* pixel)
{
    // 16-bit samples run from 0 to 32768, so a cubic's overshoot is pinned here; floats are stored
    // with theirs.
    const __m128 pinned = _mm_min_ps(_mm_max_ps(values, _mm_setzero_ps()), _mm_set1_ps(32768));
    const __m128i numbers = _mm_cvtps_epi32(pinned);
    // The unsigned pack keeps 32768, which the signed one would turn into 32767.
    _mm_storel_epi64(reinterpret_cast<__m128i*>(pixel), _mm_packus_epi32(numbers, numbers));
}

// A kernel mixes kTaps x kTaps pixels, the first of them kBefore rows and columns before the position's own.

template <typename Sample>
struct Nearest {
    static constexpr int32_t kTaps = 1;
    static constexpr int32_t kBefore = 0;

    static void Mix(const Taps& taps, Fractions, Sample* pixel)
    {
        std::memcpy(pixel, taps.data, 4 * sizeof(Sample));
    }
};

template <typename Sample>
struct Bilinear {
    static constexpr int32_t kTaps = 2;
    static constexpr int32_t kBefore = 0;

    static __m128 MixTwo(__m128 first, __m128 second, int32_t part)
    {
        const __m128 share = _mm_set1_ps(static_cast<float>(part) / 256);
        return _mm_add_ps(first, _mm_mul_ps(_mm_sub_ps(second, first), share));
    }

    static __m128 MixRow(const Taps& taps, int32_t row, int32_t across)
    {
        return MixTwo(LoadFloats<Sample>(taps.At(row, 0)), LoadFloats<Sample>(taps.At(row, 1)), across);
    }

    static void Mix(const Taps& taps, Fractions fractions, Sample* pixel)
    {
        const __m128 upper = MixRow(taps, 0, fractions.across);
        const __m128 lower = MixRow(taps, 1, fractions.across);
        StoreFloats(MixTwo(upper, lower, fractions.down), pixel);
    }
};

template <>
struct Bilinear<uint8_t> {
    static constexpr int32_t kTaps = 2;
    static constexpr int32_t kBefore = 0;

    static __m128i MixColumns(__m128i upper, __m128i lower, int32_t down)
    {
        // Mixes downwards first and leaves left and right in turn for the product that follows.
        // The shares add up to 256, so the largest sum is 255 * 256 = 65280, which still fits 16
        // unsigned bits.
        return _mm_add_epi16(_mm_mullo_epi16(upper, _mm_set1_epi16(static_cast<int16_t>(256 - down))),
                             _mm_mullo_epi16(lower, _mm_set1_epi16(static_cast<int16_t>(down))));
    }

    static void Mix(const Taps& taps, Fractions fractions, uint8_t* pixel)
    {
        const __m128i columns = MixColumns(LoadPairs(taps.At(0, 0), taps.At(0, 1)),
                                           LoadPairs(taps.At(1, 0), taps.At(1, 1)), fractions.down);
        // The columns reach 65280, but the next product takes signed numbers: it gets them less 32768.
        const __m128i signedColumns = _mm_xor_si128(columns, _mm_set1_epi16(INT16_MIN));
        const __m128i mixed = _mm_madd_epi16(signedColumns, PairOf(256 - fractions.across, fractions.across));
        // Gives back the 32768, by now multiplied by 256, and adds half of 65536 for rounding.
        // Four pixels of 255: 65280 - 32768 = 32512, times 256 is 8323072, plus 8421376 is
        // 16744448, and the shift leaves 255.
        const __m128i rounded = _mm_add_epi32(mixed, _mm_set1_epi32(32768 * 256 + 32768));
        StoreBytes(_mm_srli_epi32(rounded, 16), pixel);
    }
};

// What each of four neighbours adds for a position between the second and the third.
struct Weights {
    std::array<float, 4> shares;
    std::array<int16_t, 4> numbers;  // the same in 16384ths
};

// A cubic curve through the pixels whose slope at each is that between its neighbours.
constexpr Weights MakeCubicWeights(double t)
{
    const double shares[] = {(-t * t * t + 2 * t * t - t) / 2, (3 * t * t * t - 5 * t * t + 2) / 2,
                             (-3 * t * t * t + 4 * t * t + t) / 2, (t * t * t - t * t) / 2};
    Weights weights = {};
    int32_t rest = 16384;
    // The second tap comes last and takes what is left, so that the rounded numbers add up to
    // exactly 16384 and an even area keeps its value. At t = 0.5 they are -1024, 9216, 9216 and
    // -1024.
    for (const int32_t tap : {0, 3, 2, 1}) {
        const double scaled = shares[tap] * 16384;
        weights.shares[tap] = static_cast<float>(shares[tap]);
        weights.numbers[tap] = static_cast<int16_t>(tap == 1     ? rest
                                                    : scaled < 0 ? scaled - 0.5
                                                                 : scaled + 0.5);
        rest -= weights.numbers[tap];
    }
    return weights;
}

constexpr auto kCubicWeights = [] {
    std::array<Weights, 256> table = {};
    for (int32_t i = 0; i < 256; ++i)
        table[i] = MakeCubicWeights(i / 256.0);
    return table;
}();

template <typename Sample>
struct Bicubic {
    static constexpr int32_t kTaps = 4;
    static constexpr int32_t kBefore = 1;

    static void Mix(const Taps& taps, Fractions fractions, Sample* pixel)
    {
        const auto& across = kCubicWeights[fractions.across].shares;
        const auto& down = kCubicWeights[fractions.down].shares;
        __m128 sum = _mm_setzero_ps();
        for (int32_t row = 0; row < kTaps; ++row) {
            __m128 mixed = _mm_setzero_ps();
            for (int32_t column = 0; column < kTaps; ++column)
                mixed = _mm_add_ps(
                    mixed, _mm_mul_ps(LoadFloats<Sample>(taps.At(row, column)), _mm_set1_ps(across[column])));
            sum = _mm_add_ps(sum, _mm_mul_ps(mixed, _mm_set1_ps(down[row])));
        }
        StoreFloats(sum, pixel);
    }
};

template <>
struct Bicubic<uint8_t> {
    static constexpr int32_t kTaps = 4;
    static constexpr int32_t kBefore = 1;

    // In 64ths, which leaves room for the sign and for what a cubic goes beyond the samples.
    static __m128i MixRow(const Taps& taps, int32_t row, __m128i firstWeights, __m128i lastWeights)
    {
        const __m128i first = _mm_madd_epi16(LoadPairs(taps.At(row, 0), taps.At(row, 1)), firstWeights);
        const __m128i last = _mm_madd_epi16(LoadPairs(taps.At(row, 2), taps.At(row, 3)), lastWeights);
        // The weights are 16384ths, so four pixels of 255 give 255 * 16384 = 4177920; with 128 for
        // rounding, the shift by 8 leaves 16320, which is 255 * 64.
        return _mm_srai_epi32(_mm_add_epi32(_mm_add_epi32(first, last), _mm_set1_epi32(128)), 8);
    }

    static void Mix(const Taps& taps, Fractions fractions, uint8_t* pixel)
    {
        const auto& across = kCubicWeights[fractions.across].numbers;
        const auto& down = kCubicWeights[fractions.down].numbers;
        const __m128i firstWeights = PairOf(across[0], across[1]);
        const __m128i lastWeights = PairOf(across[2], across[3]);
        // Half of 1 << 20 for rounding, as 64ths times 16384ths make 1048576ths.
        __m128i sum = _mm_set1_epi32(1 << 19);
        for (int32_t row = 0; row < kTaps; row += 2) {
            const __m128i upper = MixRow(taps, row, firstWeights, lastWeights);
            const __m128i lower = MixRow(taps, row + 1, firstWeights, lastWeights);
            // Puts the lower row's numbers into the upper halves of the 32 bits, so that one
            // product weighs two rows. Both fit 16 signed bits: even half as much again as 255
            // would be 24480 in 64ths.
            const __m128i pairs = _mm_blend_epi16(upper, _mm_slli_epi32(lower, 16), 0xAA);
            sum = _mm_add_epi32(sum, _mm_madd_epi16(pairs, PairOf(down[row], down[row + 1])));
        }
        StoreBytes(_mm_srai_epi32(sum, 20), pixel);
    }
};

// Mixes the pixels around a position, `rowStep` 0 for those of its row alone.
template <typename Sample, typename Kernel>
class Sampler {
public:
    // Works out the range of positions whose taps all lie inside. For a bicubic over rows 0 to 9
    // with a row step of 1, it starts at 1 and has 10 - 3 = 7 rows: the last, 7, reads rows 6 to
    // 9.
    Sampler(const Source& source, int32_t rowStep)
        : m_source(source)
        , m_rowStep(rowStep)
        , m_firstRow(source.top + Kernel::kBefore * rowStep)
        , m_firstColumn(source.left + Kernel::kBefore)
        , m_rows(Count(source.bottom - (Kernel::kTaps - 1) * rowStep - source.top))
        , m_columns(Count(source.right - (Kernel::kTaps - 1) - source.left - ColumnsReadBeyond(source)))
    {
    }

    void Get(int64_t v, int64_t h, Sample* pixel) const
    {
        // The shift rounds down for negatives too, so the fraction counts upwards from the pixel:
        // 2.75 is 180224, which gives pixel 2 and fraction 192, while -0.5 gives -1 and 128.
        const int64_t row = v >> 16;
        const int64_t column = h >> 16;
        const Fractions fractions = {static_cast<int32_t>(v >> 8 & 255), static_cast<int32_t>(h >> 8 & 255)};
        // One comparison each: what lies before the first is a huge number.
        const bool isInside = static_cast<uint64_t>(row - m_firstRow) < m_rows &&
                              static_cast<uint64_t>(column - m_firstColumn) < m_columns;
        if (!isInside) {
            // A copy for the call, so that this one's fields can stay in registers.
            Sampler(*this).GetAtEdge(row, column, fractions, pixel);
            return;
        }
        const char* first = m_source.data + (row - Kernel::kBefore * m_rowStep) * m_source.rowBytes +
                            (column - Kernel::kBefore) * m_source.columnBytes;
        // With a row step of 0, all tap rows are the position's own and the fraction down is 0, so
        // the mix downwards gives that row back.
        Kernel::Mix({first, m_source.rowBytes * m_rowStep, m_source.columnBytes}, fractions, pixel);
    }

private:
    // A block too small for the kernel gives 0, not a negative that would turn into a huge
    // unsigned number; each position then goes through GetAtEdge.
    static uint64_t Count(int64_t count) { return count > 0 ? count : 0; }

    // Where there are fewer than four planes, a pixel's load reaches into those that follow.
    static int64_t ColumnsReadBeyond(const Source& source)
    {
        // Three 8-bit planes in 3 bytes read 1 byte beyond, which costs (1 + 2) / 3 = 1 column; a
        // single plane in 1 byte costs 3. Column bytes of 0 or less cost the full width, so that
        // no position is read directly.
        const int64_t beyond = (4 - source.planes) * int64_t{sizeof(Sample)};
        return source.columnBytes > 0 ? (beyond + source.columnBytes - 1) / source.columnBytes
                                      : source.right - source.left;
    }

    // Gathers the pixels with the edge repeated.
    [[gnu::noinline]] void GetAtEdge(int64_t row, int64_t column, Fractions fractions, Sample* pixel) const
    {
        // The kernel loads four planes; those that the source lacks stay 0.
        Sample gathered[Kernel::kTaps][Kernel::kTaps][4] = {};
        for (int64_t v = 0; v < Kernel::kTaps; ++v) {
            const int64_t sourceRow =
                std::clamp(row + (v - Kernel::kBefore) * m_rowStep, m_source.top, m_source.bottom - 1);
            for (int64_t h = 0; h < Kernel::kTaps; ++h) {
                // Each tap is pinned by itself: at column 9 of 0 to 9, a bicubic takes 8, 9, 9 and
                // 9. This needs at least one pixel, which SampleBlock checks.
                const int64_t sourceColumn =
                    std::clamp(column + h - Kernel::kBefore, m_source.left, m_source.right - 1);
                std::memcpy(gathered[v][h],
                            m_source.data + sourceRow * m_source.rowBytes +
                                sourceColumn * m_source.columnBytes,
                            m_source.planes * sizeof(Sample));
            }
        }
        Kernel::Mix({reinterpret_cast<const char*>(gathered), sizeof(gathered[0]), sizeof(gathered[0][0])},
                    fractions, pixel);
    }

    Source m_source;
    int64_t m_rowStep;
    int64_t m_firstRow;
    int64_t m_firstColumn;
    uint64_t m_rows;
    uint64_t m_columns;
};

template <int32_t planes, typename Sample, typename Kernel, bool isPoints, typename Coordinate>
void SampleRow(const Sampler<Sample, Kernel>& rowSampler, int32_t row, const Coordinate* map, char* pixel,
               int64_t columnBytes, int32_t columns)
{
    // Of a copy, the compiler knows that no pixel changes it.
    const Sampler<Sample, Kernel> sampler = rowSampler;
    for (int32_t column = 0; column < columns; ++column, pixel += columnBytes) {
        // Points take two numbers from the map, down and then across; otherwise the map has the
        // column alone and the row is the destination's own.
        const int64_t v = isPoints ? *map++ : int64_t{row} << 16;
        const int64_t h = *map++;
        Sample mixed[4];
        sampler.Get(v, h, mixed);
        // Just the planes that count are written, so what follows them in the destination stays as
        // it is.
        std::memcpy(pixel, mixed, planes * sizeof(Sample));
    }
}

template <typename Sample, typename Kernel, bool isPoints, typename Block, typename Area, typename Coordinate>
void SampleArea(const Source& source, const Block& destination, int32_t firstPlane, const Area& area,
                const Coordinate* map)
{
    // One version per number of planes, so that the size of a pixel's copy is known at compile
    // time.
    constexpr auto sampleRow = std::array{SampleRow<1, Sample, Kernel, isPoints, Coordinate>,
                                          SampleRow<2, Sample, Kernel, isPoints, Coordinate>,
                                          SampleRow<3, Sample, Kernel, isPoints, Coordinate>,
                                          SampleRow<4, Sample, Kernel, isPoints, Coordinate>};
    const Sampler<Sample, Kernel> sampler(source, isPoints);
    constexpr int64_t kEffort = 64;
    const int32_t columns = area.right - area.left;
    const int32_t rows = area.bottom - area.top;
    // A row finds its place in map and destination from its number, so no strip relies on an
    // earlier one. The map covers the area alone, row by row from its upper left corner.
    InStrips(rows, int64_t{rows} * columns * kEffort, [&](int32_t first, int32_t end) {
        for (int32_t row = first; row < end; ++row) {
            char* pixel = destination.data + int64_t{area.top + row} * destination.rowBytes +
                          int64_t{area.left} * destination.columnBytes + firstPlane * sizeof(Sample);
            sampleRow[source.planes - 1](sampler, area.top + row,
                                         map + int64_t{row} * columns * (isPoints ? 2 : 1), pixel,
                                         destination.columnBytes, columns);
        }
    });
}

template <typename Sample, bool isPoints, typename Block, typename Area, typename Coordinate>
ResultCode SampleBlock(const Block& from, const Block& to, int32_t planes, const Area& area,
                       const Coordinate* map, int16_t method)
{
    // Six planes are done as four and then two, the second time with data moved on by four
    // samples, as the samples of a pixel lie side by side.
    for (int32_t plane = 0; plane < planes; plane += 4) {
        const Source source = {
            .data = from.data + plane * sizeof(Sample),
            .rowBytes = from.rowBytes,
            .columnBytes = from.columnBytes,
            .top = from.bounds.top,
            .left = from.bounds.left,
            .bottom = from.bounds.bottom,
            .right = from.bounds.right,
            .planes = std::min(planes - plane, 4),
        };
        if (source.top >= source.bottom || source.left >= source.right)
            return kParameterError;
        if (method == 0)
            SampleArea<Sample, Nearest<Sample>, isPoints>(source, to, plane, area, map);
        else if (method == 1)
            SampleArea<Sample, Bilinear<Sample>, isPoints>(source, to, plane, area, map);
        else if (method == 2)
            SampleArea<Sample, Bicubic<Sample>, isPoints>(source, to, plane, area, map);
        else
            return kParameterError;
    }
    return kNoError;
}

template <bool isPoints, bool allPlanes>
ResultCode Sample8(const SampleBlock8* source, const SampleBlock8* destination, const Rect16* area,
                   const int32_t* map, int16_t method)
{
    if (TheHost().calls.Enter("sample"))
        return kIoError;
    return SampleBlock<uint8_t, isPoints>(*source, *destination, allPlanes ? source->planes : 1, *area, map,
                                          method);
}

template <bool isPoints>
ResultCode SampleDeep(const SampleBlockDeep* source, const SampleBlockDeep* destination, const Rect32* area,
                      const int64_t* map, int16_t method)
{
    if (TheHost().calls.Enter("sample"))
        return kIoError;
    // The source's depth and planes count for both blocks, so the destination must be laid out to
    // match.
    switch (source->depth) {
    case 8:
        return SampleBlock<uint8_t, isPoints>(*source, *destination, source->planes, *area, map, method);
    case 16:
        return SampleBlock<uint16_t, isPoints>(*source, *destination, source->planes, *area, map, method);
    case 32:
        return SampleBlock<float, isPoints>(*source, *destination, source->planes, *area, map, method);
    default:
        return kParameterError;
    }
}

}  // namespace

SamplingProcs* TheSamplingProcs()
{
    static SamplingProcs procs = {
        .version = 1,
        .routineCount = 6,
        .columnsOnePlane = Sample8<false, false>,
        .pointsOnePlane = Sample8<true, false>,
        .columnsAllPlanes = Sample8<false, true>,
        .pointsAllPlanes = Sample8<true, true>,
        .columnsDeep = SampleDeep<false>,
        .pointsDeep = SampleDeep<true>,
    };
    return &procs;
}

}  // namespace StandIn
