#pragma once
// Sums and means of 8-bit samples, plane by plane of the destination, which may also be one of the sources.

#include "imaging/kernels/samples.h"

#include <algorithm>
#include <cstdint>

namespace Velmar {

constexpr uint8_t ClampToByte(int32_t value)
{
    return static_cast<uint8_t>(std::clamp(value, 0, 255));
}

// Adds what the table has for the samples of the index image.
inline void PixAddTable(const CPixelBuffer& destination, const CPixelBuffer& source,
                        const CPixelBuffer& index, const int32_t (&table)[256])
{
    ForEachSample(
        destination, [&](uint8_t& to, uint8_t from, uint8_t i) { to = ClampToByte(from + table[i]); }, source,
        index);
}

// Clamp stops at the ends of the range, Wrap begins again at the other one.
inline void PixAddWrap(const CPixelBuffer& destination, const CPixelBuffer& a, const CPixelBuffer& b)
{
    ForEachSample(
        destination, [](uint8_t& to, uint8_t x, uint8_t y) { to = x + y; }, a, b);
}

inline void PixAddClamp(const CPixelBuffer& destination, const CPixelBuffer& a, const CPixelBuffer& b)
{
    ForEachSample(
        destination, [](uint8_t& to, uint8_t x, uint8_t y) { to = std::min(x + y, 255); }, a, b);
}

inline void PixSubtract8(const CPixelBuffer& destination, const CPixelBuffer& a, const CPixelBuffer& b)
{
    ForEachSample(
        destination, [](uint8_t& to, uint8_t x, uint8_t y) { to = x - y; }, a, b);
}

inline void PixSubtractClamp8(const CPixelBuffer& destination, const CPixelBuffer& a, const CPixelBuffer& b)
{
    ForEachSample(
        destination, [](uint8_t& to, uint8_t x, uint8_t y) { to = std::max(x - y, 0); }, a, b);
}

// The mean of all planes of the source, which are two to four, into one. Halves and two thirds are rounded
// up.
inline void PixAveragePlanes(const CPixelBuffer& destination, const CPixelBuffer& source)
{
    const int32_t planes = source.GetPlaneCount();
    for (int32_t y = 0; y < destination.height; ++y) {
        for (int32_t x = 0; x < destination.width; ++x) {
            int32_t sum = (planes + 1) / 2;
            for (int32_t plane = 0; plane < planes; ++plane)
                sum += source.GetRow(plane, y)[x];
            destination.GetRow(0, y)[x] = static_cast<uint8_t>(sum / planes);
        }
    }
}

}  // namespace Velmar
