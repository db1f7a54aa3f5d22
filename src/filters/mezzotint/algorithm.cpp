#include "filters/common/samples.h"
#include "filters/common/seeded_random.h"
#include "filters/mezzotint/globals.h"

#include <algorithm>
#include <array>

namespace Project {

namespace {

// Dots are made of noise to their right and below.
constexpr int32_t kMarginRows = 8;
constexpr int32_t kMarginColumns = 32;
constexpr int32_t kRowStarts = 0x8000;

constexpr int32_t kPieceLength = 256;

// The noise around a dot, whose own place is the first.
struct Window {
    const uint8_t* rows[3];

    int32_t operator()(int32_t row, int32_t column) const { return rows[row][column]; }
};

template <typename Mix>
void MixRow(const Window& noise, uint8_t* dots, int32_t count, const Mix& mix)
{
    for (int32_t i = 0; i < count; ++i) {
        const Window window = {noise.rows[0] + i, noise.rows[1] + i, noise.rows[2] + i};
        dots[i] = static_cast<uint8_t>(std::clamp(mix(window), 0, 255));
    }
}

int32_t MixFineDots(const Window& w)
{
    return (12 * w(1, 1) + w(0, 1) + w(1, 0) + w(1, 2) + w(2, 1) + 8) >> 4;
}

int32_t MixMediumDots(const Window& w)
{
    return (4 * w(1, 1) + 4 + w(0, 1) + w(1, 0) + w(1, 2) + w(2, 1)) >> 3;
}

int32_t MixGrainyDots(const Window& w)
{
    const int32_t sum = w(0, 0) + w(0, 1) + w(0, 2) + w(1, 0) + w(1, 1) + w(1, 2) + w(2, 0) + w(2, 1);
    return ((sum + 2) >> 2) - 128;
}

int32_t MixShortStrokes(const Window& w)
{
    return w(0, 0) + w(1, 0) - 128;
}

int32_t MixLongStrokes(const Window& w)
{
    return w(0, 0) + w(0, 1) + w(1, 0) + w(1, 1) - 382;
}

int32_t MixLines(const Window& w)
{
    return w(0, 0) + w(0, 1) - 127;
}

// Coarse dots are mixed twice.
int32_t MixCoarseGrain(const Window& w)
{
    return ((w(0, 1) + w(1, 0) + w(1, 1) + w(1, 2) + w(2, 0) + w(2, 2) + 2) >> 2) - 64;
}

int32_t MixCoarseDots(const Window& w)
{
    return ((w(0, 0) + w(0, 2) + w(1, 0) + w(1, 1) + w(1, 2) + w(2, 1) + 2) >> 2) - 64;
}

Window WindowAt(const MezzotintNoise& noise, int32_t row, int32_t column)
{
    return {noise.Row(row) + column, noise.Row(row + 1) + column, noise.Row(row + 2) + column};
}

void MixCoarsePiece(const MezzotintNoise& noise, int32_t row, int32_t column, uint8_t* dots, int32_t count)
{
    uint8_t grain[3][kPieceLength + 2];
    for (int32_t i = 0; i < 3; ++i)
        MixRow(WindowAt(noise, row + i, column), grain[i], count + 2, MixCoarseGrain);
    MixRow({grain[0], grain[1], grain[2]}, dots, count, MixCoarseDots);
}

// The darkest pixel, 0 .. 255, that a dot turns white; 256: none.
constexpr int32_t WhiteFrom(int32_t dot)
{
    const auto isWhite = [dot](int32_t pixel) {
        if (dot < 128)
            return pixel * dot >= 16320;
        if (dot == 128)
            return pixel >= 128;
        return (255 - pixel) * (511 - 2 * dot) < 32386;
    };
    int32_t pixel = 0;
    while (pixel < 256 && !isWhite(pixel))
        ++pixel;
    return pixel;
}

constexpr std::array<uint16_t, 256> kWhiteFrom = [] {
    std::array<uint16_t, 256> table = {};
    for (int32_t dot = 0; dot < 256; ++dot)
        table[dot] = static_cast<uint16_t>(WhiteFrom(dot));
    return table;
}();

int32_t ToByte(uint8_t sample)
{
    return sample;
}

int32_t ToByte(uint16_t sample)
{
    return (sample * 255 + 16384) >> 15;
}

int32_t ToByte(float sample)
{
    return static_cast<int32_t>(std::min(std::max(0.0f, sample * 255), 255.0f));
}

template <typename Sample>
void Apply(const MezzotintPixels& pixels, const uint8_t* dots, int32_t count)
{
    const Sample* in = reinterpret_cast<const Sample*>(pixels.in);
    Sample* out = reinterpret_cast<Sample*>(pixels.out);
    for (int32_t i = 0; i < count; ++i, in += pixels.inPlanes, out += pixels.outPlanes) {
        const int32_t whiteFrom = kWhiteFrom[dots[i]];
        for (int32_t plane = 0; plane < pixels.outPlanes; ++plane)
            out[plane] = ToByte(in[plane]) >= whiteFrom ? kFullScale<Sample> : Sample();
    }
}

}  // namespace

MezzotintShape MezzotintTypeShape(MezzotintType type)
{
    switch (type) {
    case kMezzotint_MediumDots:
        return {0, MezzotintKernel::MediumDots};
    case kMezzotint_GrainyDots:
        return {0, MezzotintKernel::GrainyDots};
    case kMezzotint_CoarseDots:
        return {0, MezzotintKernel::CoarseDots};
    case kMezzotint_ShortLines:
        return {3, MezzotintKernel::Lines};
    case kMezzotint_MediumLines:
        return {4, MezzotintKernel::Lines};
    case kMezzotint_LongLines:
        return {5, MezzotintKernel::Lines};
    case kMezzotint_ShortStrokes:
        return {3, MezzotintKernel::ShortStrokes};
    case kMezzotint_MediumStrokes:
        return {4, MezzotintKernel::LongStrokes};
    case kMezzotint_LongStrokes:
        return {5, MezzotintKernel::LongStrokes};
    default:
        return {0, MezzotintKernel::FineDots};
    }
}

ResultCode MezzotintBorrowNoise(MezzotintNoise& noise, const FilterRecord& record)
{
    const Rect16& area = record.filterRect;
    noise.rows = area.bottom - area.top + kMarginRows;
    noise.stripLength = area.right - area.left + kMarginColumns + kRowStarts;
    noise.smoothing = -1;
    if (const ResultCode error = noise.strip.Allocate(record, noise.stripLength))
        return error;
    return noise.rowStarts.Allocate(record, noise.rows * sizeof(uint16_t));
}

void MezzotintMakeNoise(MezzotintNoise& noise, int32_t smoothing, uint32_t seed)
{
    SeededRandom random(seed);
    uint16_t* rowStarts = reinterpret_cast<uint16_t*>(noise.rowStarts.Data());
    for (int32_t row = 0; row < noise.rows; ++row)
        rowStarts[row] = static_cast<uint16_t>(random.Next() % kRowStarts);
    uint8_t* strip = noise.strip.Bytes();
    for (int32_t i = 0; i < noise.stripLength; ++i)
        strip[i] = static_cast<uint8_t>(random.Next());
    noise.smoothing = smoothing;
    if (smoothing == 0)
        return;
    const int32_t weight = (1 << smoothing) - 1;
    const int32_t half = 1 << (smoothing - 1);
    int32_t last = strip[0];
    for (int32_t i = 0; i < noise.stripLength; ++i)
        last = strip[i] = static_cast<uint8_t>((strip[i] + last * weight + half) >> smoothing);
}

void MezzotintRandomDots(const MezzotintNoise& noise, MezzotintKernel kernel, int32_t row, int32_t column,
                         uint8_t* dots, int32_t count)
{
    const Window window = WindowAt(noise, row, column);
    switch (kernel) {
    case MezzotintKernel::FineDots:
        return MixRow(window, dots, count, MixFineDots);
    case MezzotintKernel::MediumDots:
        return MixRow(window, dots, count, MixMediumDots);
    case MezzotintKernel::GrainyDots:
        return MixRow(window, dots, count, MixGrainyDots);
    case MezzotintKernel::ShortStrokes:
        return MixRow(window, dots, count, MixShortStrokes);
    case MezzotintKernel::LongStrokes:
        return MixRow(window, dots, count, MixLongStrokes);
    case MezzotintKernel::Lines:
        return MixRow(window, dots, count, MixLines);
    case MezzotintKernel::CoarseDots:
        for (int32_t done = 0; done < count; done += kPieceLength)
            MixCoarsePiece(noise, row, column + done, dots + done, std::min(count - done, kPieceLength));
    }
}

void MezzotintApply(const MezzotintPixels& pixels, const uint8_t* dots, int32_t count)
{
    WithSampleType(pixels.depth, [&](auto sample) { Apply<decltype(sample)>(pixels, dots, count); });
}

}  // namespace Project
