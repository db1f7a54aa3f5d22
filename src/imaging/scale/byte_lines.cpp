#include "imaging/scale/byte_lines.h"

#include "foundation/base/vector_kernel.h"

#include <algorithm>
#include <bit>
#include <emmintrin.h>

namespace Velmar {

namespace {

constexpr int32_t kBlock = 16;
constexpr int32_t kChunk = 1024;  // of a line: so many sums stay at hand

// Shuffled four times like a pack of cards, the rows of a block are its columns.
void TransposeBlock(PixelPlane<uint8_t> to, PixelPlane<uint8_t> from)
{
    __m128i rows[kBlock];
    for (int i = 0; i < kBlock; ++i)
        rows[i] = _mm_loadu_si128(reinterpret_cast<const __m128i*>(from.GetRow(i)));
    for (int round = 0; round < 4; ++round) {
        __m128i shuffled[kBlock];
        for (int i = 0; i < kBlock / 2; ++i) {
            shuffled[2 * i] = _mm_unpacklo_epi8(rows[i], rows[i + kBlock / 2]);
            shuffled[2 * i + 1] = _mm_unpackhi_epi8(rows[i], rows[i + kBlock / 2]);
        }
        std::copy(shuffled, shuffled + kBlock, rows);
    }
    for (int i = 0; i < kBlock; ++i)
        _mm_storeu_si128(reinterpret_cast<__m128i*>(to.GetRow(i)), rows[i]);
}

// Weighted sums of two bytes are taken as the first one and a share of the step to the other, in so many
// parts.
constexpr int32_t kPartBits = 23;
constexpr int32_t kOne = 1 << kPartBits;
// By how much they may be off: half a part for each unit of the step, and what the weights lack to 1.
constexpr int32_t kDoubt = 192;
constexpr int32_t kLongLine = 1024;

// Whether a sum lies so near to where it is rounded the other way.
VECTOR_KERNEL inline int32_t IsDoubtful(int32_t sum)
{
    return ((sum + kDoubt) & (kOne - 1)) < 2 * kDoubt ? 1 : 0;
}

// Looks at the samples that there are: for short lines.
bool TryBlend(uint8_t* to, const uint8_t* first, const uint8_t* last, int32_t share, int32_t length)
{
    int32_t isDoubtful = 0;
    RunVectorKernel([=, &isDoubtful]() VECTOR_KERNEL {
        int32_t doubts = 0;
#pragma GCC ivdep
        for (int32_t i = 0; i < length; ++i) {
            const int32_t sum = first[i] * kOne + (last[i] - first[i]) * share + kOne / 2;
            doubts |= IsDoubtful(sum);
            to[i] = static_cast<uint8_t>(sum >> kPartBits);
        }
        isDoubtful = doubts;
    });
    return !isDoubtful;
}

// Looks at all steps that there can be.
bool IsCertain(int32_t share)
{
    int32_t isDoubtful = 0;
    RunVectorKernel([=, &isDoubtful]() VECTOR_KERNEL {
        int32_t doubts = 0;
        for (int32_t step = -255; step <= 255; ++step)
            doubts |= IsDoubtful(step * share + kOne / 2);
        isDoubtful = doubts;
    });
    return !isDoubtful;
}

void AverageBytes(uint8_t* to, const uint8_t* first, const uint8_t* last, int32_t length)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
#pragma GCC ivdep
        for (int32_t i = 0; i < length; ++i)
            to[i] = static_cast<uint8_t>((first[i] + last[i] + 1) >> 1);
    });
}

}  // namespace

void TransposeBytes(PixelPlane<uint8_t> to, PixelPlane<uint8_t> from, int32_t width, int32_t height)
{
    for (int32_t y = 0; y < height; y += kBlock) {
        for (int32_t x = 0; x < width; x += kBlock) {
            if (x + kBlock <= width && y + kBlock <= height) {
                TransposeBlock(to.GetPart(y, x), from.GetPart(x, y));
                continue;
            }
            for (int32_t row = y; row < std::min(y + kBlock, height); ++row) {
                for (int32_t column = x; column < std::min(x + kBlock, width); ++column)
                    to.GetRow(column)[row] = from.GetRow(row)[column];
            }
        }
    }
}

bool BlendBytes(uint8_t* to, const uint8_t* first, const uint8_t* last, const PixScaleWeight& weight,
                int32_t length)
{
    const double exactShare = static_cast<double>(weight.lastWeight) * kOne;
    const auto share = static_cast<int32_t>(exactShare + 0.5);
    const bool isExact =
        share == exactShare && weight.firstWeight + static_cast<double>(weight.lastWeight) == 1;
    if (!isExact && length < kLongLine)
        return TryBlend(to, first, last, share, length);
    if (!isExact && !IsCertain(share))
        return false;
    RunVectorKernel([=]() VECTOR_KERNEL {
#pragma GCC ivdep
        for (int32_t i = 0; i < length; ++i)
            to[i] = static_cast<uint8_t>((first[i] * kOne + (last[i] - first[i]) * share + kOne / 2) >>
                                         kPartBits);
    });
    return true;
}

bool SumBytes(uint8_t* to, PixelPlane<uint8_t> lines, const PixScaleWeight& weight, double factor,
              int32_t length)
{
    const int32_t lastLine = weight.lastIndex - weight.firstIndex;
    // All sums but the last are exact while a double holds them down to the last bit of the first weight,
    // which has 24; only then their order doesn't matter.
    if (lastLine > 255 || weight.firstWeight * 0x1p29 < 255.0 * (lastLine + 1))
        return false;
    const bool isWhole = weight.firstWeight == 1 && weight.lastWeight == 1;
    if (isWhole && lastLine == 1 && factor == 0.5) {
        AverageBytes(to, lines.GetRow(0), lines.GetRow(1), length);
        return true;
    }
    const int32_t begin = isWhole ? 0 : 1;
    const int32_t end = isWhole ? lastLine + 1 : lastLine;
    const int32_t shift = std::countr_zero(static_cast<uint32_t>(end - begin));
    const bool isShift = isWhole && factor * (1 << shift) == 1;
    const double firstWeight = isWhole ? 0 : weight.firstWeight;
    const double lastWeight = isWhole || lastLine == 0 ? 0 : weight.lastWeight;
    RunVectorKernel([=]() VECTOR_KERNEL {
        for (int32_t start = 0; start < length; start += kChunk) {
            const int32_t count = std::min(length - start, kChunk);
            uint16_t sums[kChunk];
            std::fill_n(sums, count, 0);
            for (int32_t line = begin; line < end; ++line) {
                const uint8_t* bytes = lines.GetRow(line) + start;
                for (int32_t i = 0; i < count; ++i)
                    sums[i] += bytes[i];
            }
            uint8_t* result = to + start;
            if (isShift) {
                const int32_t half = (1 << shift) / 2;
                for (int32_t i = 0; i < count; ++i)
                    result[i] = static_cast<uint8_t>((sums[i] + half) >> shift);
                continue;
            }
            const uint8_t* first = lines.GetRow(0) + start;
            const uint8_t* last = lines.GetRow(lastLine) + start;
#pragma GCC ivdep
            for (int32_t i = 0; i < count; ++i) {
                const double sum = firstWeight * first[i] + sums[i] + lastWeight * last[i];
                result[i] = static_cast<uint8_t>(static_cast<int32_t>(sum * factor + 0.5));
            }
        }
    });
    return true;
}

}  // namespace Velmar
