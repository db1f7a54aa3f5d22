#include "formats/iff/planes.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <emmintrin.h>

namespace Project {

namespace {

// Eight pixels go together in one number, the leftmost in its lowest byte. Here each bit of a plane's byte
// lies in its pixel.
constexpr auto kSpreadBits = [] {
    std::array<uint64_t, 256> spread = {};
    for (uint64_t bits = 0; bits < 256; ++bits) {
        for (int32_t pixel = 0; pixel < 8; ++pixel)
            spread[bits] |= (bits >> (7 - pixel) & 1) << 8 * pixel;
    }
    return spread;
}();

uint64_t LoadPixels(const uint8_t* from, int32_t step, int32_t count)
{
    uint64_t pixels = 0;
    if (step == 1 && count == 8) {
        std::memcpy(&pixels, from, 8);
        return pixels;
    }
    for (int32_t pixel = 0; pixel < count; ++pixel)
        pixels |= uint64_t{from[pixel * step]} << 8 * pixel;
    return pixels;
}

void StorePixels(uint64_t pixels, uint8_t* to, int32_t step, int32_t count)
{
    if (step == 1 && count == 8) {
        std::memcpy(to, &pixels, 8);
        return;
    }
    for (int32_t pixel = 0; pixel < count; ++pixel)
        to[pixel * step] = static_cast<uint8_t>(pixels >> 8 * pixel);
}

}  // namespace

void AIFFPlanesToPixels(const uint8_t* planes, int64_t planeRowBytes, int32_t planeCount,
                        const AIFFPixelBytes& pixels)
{
    uint8_t* to = pixels.first;
    for (int32_t column = 0; column < pixels.width; column += 8, ++planes, to += 8 * pixels.step) {
        uint64_t eight = 0;
        for (int32_t plane = 0; plane < planeCount; ++plane)
            eight |= kSpreadBits[planes[plane * planeRowBytes]] << plane;
        StorePixels(eight, to, pixels.step, std::min(8, pixels.width - column));
    }
}

void AIFFPixelsToPlanes(const AIFFPixelBytes& pixels, uint8_t* planes, int64_t planeRowBytes,
                        int32_t planeCount)
{
    const uint8_t* from = pixels.first;
    for (int32_t column = 0; column < pixels.width; column += 8, ++planes, from += 8 * pixels.step) {
        const uint64_t eight = LoadPixels(from, pixels.step, std::min(8, pixels.width - column));
        // The highest bits of all bytes come out at once, the last byte's first.
        const __m128i reversed = _mm_cvtsi64_si128(static_cast<int64_t>(__builtin_bswap64(eight)));
        for (int32_t plane = 0; plane < planeCount; ++plane)
            planes[plane * planeRowBytes] =
                static_cast<uint8_t>(_mm_movemask_epi8(_mm_slli_epi64(reversed, 7 - plane)));
    }
}

void AIFFExpandHoldAndModify(const uint8_t* values, int32_t width, const AIFFColorTable& colors,
                             uint8_t* pixels)
{
    uint8_t red = colors.red[0];
    uint8_t green = colors.green[0];
    uint8_t blue = colors.blue[0];
    for (int32_t column = 0; column < width; ++column, pixels += 3) {
        const int32_t data = values[column] & 15;
        const auto level = static_cast<uint8_t>(data * 17);
        switch (values[column] >> 4) {
        case 0:
            red = colors.red[data];
            green = colors.green[data];
            blue = colors.blue[data];
            break;
        case 1:
            blue = level;
            break;
        case 2:
            red = level;
            break;
        default:
            green = level;
            break;
        }
        pixels[0] = red;
        pixels[1] = green;
        pixels[2] = blue;
    }
}

}  // namespace Project
