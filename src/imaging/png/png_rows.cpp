#include "imaging/png/png_rows.h"

#include <bit>
#include <cstring>
#include <emmintrin.h>

namespace Velmar {

namespace {

// The bytes of a pixel depend on those of the pixel before, so the vectors are as long as a pixel. Its bytes
// go through registers: the processor waits when it loads at once what was stored in parts.
template <size_t kPixelBytes>
__m128i LoadPixel(const uint8_t* from)
{
    constexpr size_t kFirstBytes = std::bit_floor(kPixelBytes);
    uint64_t pixel = 0;
    uint64_t rest = 0;
    std::memcpy(&pixel, from, kFirstBytes);
    std::memcpy(&rest, from + kFirstBytes, kPixelBytes - kFirstBytes);
    if constexpr (kFirstBytes < kPixelBytes)
        pixel |= rest << 8 * kFirstBytes;
    return _mm_cvtsi64_si128(static_cast<int64_t>(pixel));
}

template <size_t kPixelBytes>
void StorePixel(uint8_t* to, __m128i vector)
{
    constexpr size_t kFirstBytes = std::bit_floor(kPixelBytes);
    const auto pixel = static_cast<uint64_t>(_mm_cvtsi128_si64(vector));
    std::memcpy(to, &pixel, kFirstBytes);
    if constexpr (kFirstBytes < kPixelBytes) {
        const uint64_t rest = pixel >> 8 * kFirstBytes;
        std::memcpy(to + kFirstBytes, &rest, kPixelBytes - kFirstBytes);
    }
}

struct PredictLeft {
    __m128i operator()(__m128i left, __m128i, __m128i) const { return left; }
};

struct PredictAverage {
    __m128i operator()(__m128i left, __m128i up, __m128i) const
    {
        // The instruction rounds up.
        const __m128i odd = _mm_and_si128(_mm_xor_si128(left, up), _mm_set1_epi8(1));
        return _mm_sub_epi8(_mm_avg_epu8(left, up), odd);
    }
};

struct PredictPaeth {
    static __m128i Widen(__m128i pixel) { return _mm_unpacklo_epi8(pixel, _mm_setzero_si128()); }
    static __m128i Magnitude(__m128i value)
    {
        return _mm_max_epi16(value, _mm_sub_epi16(_mm_setzero_si128(), value));
    }
    static __m128i Choose(__m128i condition, __m128i yes, __m128i no)
    {
        return _mm_or_si128(_mm_and_si128(condition, yes), _mm_andnot_si128(condition, no));
    }

    __m128i operator()(__m128i left, __m128i up, __m128i upperLeft) const
    {
        const __m128i fromLeft = _mm_sub_epi16(Widen(up), Widen(upperLeft));
        const __m128i fromUp = _mm_sub_epi16(Widen(left), Widen(upperLeft));
        const __m128i toLeft = Magnitude(fromLeft);
        const __m128i toUp = Magnitude(fromUp);
        const __m128i toUpperLeft = Magnitude(_mm_add_epi16(fromLeft, fromUp));
        const __m128i nearest = _mm_min_epi16(toUpperLeft, _mm_min_epi16(toLeft, toUp));
        const __m128i isLeft = _mm_cmpeq_epi16(nearest, toLeft);
        const __m128i isUp = _mm_cmpeq_epi16(nearest, toUp);
        return Choose(_mm_packs_epi16(isLeft, isLeft), left,
                      Choose(_mm_packs_epi16(isUp, isUp), up, upperLeft));
    }
};

template <size_t kPixelBytes, typename Predict>
void Reconstruct(uint8_t* row, const uint8_t* previous, size_t size, const Predict& predict)
{
    __m128i left = _mm_setzero_si128();
    __m128i upperLeft = _mm_setzero_si128();
    for (size_t i = 0; i + kPixelBytes <= size; i += kPixelBytes) {
        const __m128i up = LoadPixel<kPixelBytes>(previous + i);
        left = _mm_add_epi8(LoadPixel<kPixelBytes>(row + i), predict(left, up, upperLeft));
        upperLeft = up;
        StorePixel<kPixelBytes>(row + i, left);
    }
}

template <typename Predict>
void Reconstruct(uint8_t* row, const uint8_t* previous, size_t size, size_t pixelBytes,
                 const Predict& predict)
{
    switch (pixelBytes) {
    case 1:
        return Reconstruct<1>(row, previous, size, predict);
    case 2:
        return Reconstruct<2>(row, previous, size, predict);
    case 3:
        return Reconstruct<3>(row, previous, size, predict);
    case 4:
        return Reconstruct<4>(row, previous, size, predict);
    case 6:
        return Reconstruct<6>(row, previous, size, predict);
    case 8:
        return Reconstruct<8>(row, previous, size, predict);
    }
}

}  // namespace

void ReconstructPNGRow(uint8_t filter, uint8_t* row, const uint8_t* previous, size_t size, size_t pixelBytes)
{
    switch (filter) {
    case kPNGFilter_Sub:
        return Reconstruct(row, previous, size, pixelBytes, PredictLeft());
    case kPNGFilter_Up:
        for (size_t i = 0; i < size; ++i)
            row[i] += previous[i];
        return;
    case kPNGFilter_Average:
        return Reconstruct(row, previous, size, pixelBytes, PredictAverage());
    case kPNGFilter_Paeth:
        return Reconstruct(row, previous, size, pixelBytes, PredictPaeth());
    }
}

}  // namespace Velmar
