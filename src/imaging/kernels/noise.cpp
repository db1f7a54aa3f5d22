/*
 * Disturbs or fills buffers with pseudo-random numbers drawn from a seed that the caller holds.
 * Every draw advances the seed, so the order of planes and pixels is part of the result: the same
 * input, seed and size repeat it, and a following call carries on the sequence.
 */
#include "imaging/kernels/noise.h"

#include "imaging/kernels/arithmetic.h"

namespace Velmar {

namespace {

uint32_t Step(uint32_t& seed)
{
    // Unsigned arithmetic wraps modulo 2^32. The low bits of such a generator repeat soon, so the
    // callers use higher ones.
    return seed = seed * 1103515245 + 12345;
}

int32_t Draw(uint32_t& seed)
{
    return Step(seed) >> 16 & 0x7FFF;
}

// function(x, y) from the last pixel to the first: the order decides which pixel gets which number.
template <class Function>
void ForEachPlaceBackward(const CPixelBuffer& buffer, Function function)
{
    for (int32_t y = buffer.height - 1; y >= 0; --y) {
        for (int32_t x = buffer.width - 1; x >= 0; --x)
            function(x, y);
    }
}

}  // namespace

void PixAddNoise(const CPixelBuffer& destination, const CPixelBuffer& source, uint32_t amount, uint32_t& seed)
{
    constexpr int kDraws = 12;  // whose sum is nearly normally distributed
    // Twelve draws from 0 to 32767 average 12 * 16383.5.
    constexpr int32_t kMean = 196602;
    for (int32_t plane = destination.GetPlaneCount() - 1; plane >= 0; --plane) {
        ForEachPlaceBackward(destination, [&](int32_t x, int32_t y) {
            int64_t sum = -kMean;
            for (int i = 0; i < kDraws; ++i)
                sum += Draw(seed);
            // The sum's standard deviation is about 32768, so the amount is roughly that of the
            // noise in levels: a sum of 32767 with amount 10 adds 10.
            const auto change = static_cast<int32_t>(sum * amount / 32767);
            destination.GetRow(plane, y)[x] = ClampToByte(source.GetRow(plane, y)[x] + change);
        });
    }
}

void PixDissolve(const CPixelBuffer& destination, const CPixelBuffer& source, const uint8_t* colour,
                 int32_t threshold, uint32_t& seed)
{
    ForEachPlaceBackward(destination, [&](int32_t x, int32_t y) {
        // One draw decides for all planes, so a pixel is never mixed. Threshold 0 takes no colour,
        // 8192 a quarter of the pixels on average, 32768 all.
        const bool takesColour = Draw(seed) < threshold;
        for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane)
            destination.GetRow(plane, y)[x] = takesColour ? colour[plane] : source.GetRow(plane, y)[x];
    });
}

void PixDissolveTwoColours(const CPixelBuffer& buffer, const uint8_t* first, const uint8_t* second,
                           int32_t threshold, uint32_t& seed)
{
    ForEachPlaceBackward(buffer, [&](int32_t x, int32_t y) {
        const uint8_t* colour = Draw(seed) < threshold ? second : first;
        for (int32_t plane = 0; plane < buffer.GetPlaneCount(); ++plane)
            buffer.GetRow(plane, y)[x] = colour[plane];
    });
}

void PixRandomFill(const CPixelBuffer& buffer, uint32_t& seed)
{
    for (int32_t plane = buffer.GetPlaneCount() - 1; plane >= 0; --plane) {
        ForEachPlaceBackward(buffer, [&](int32_t x, int32_t y) {
            // The shift leaves nine bits, of which the cast keeps the lower eight.
            buffer.GetRow(plane, y)[x] = static_cast<uint8_t>(Step(seed) >> 23);
        });
    }
}

}  // namespace Velmar
