#include "filters/common/samples.h"
#include "filters/pointillize/globals.h"

#include <algorithm>

namespace Project {

namespace {

uint8_t SampleOfByte(uint8_t byte, uint8_t)
{
    return byte;
}

uint16_t SampleOfByte(uint8_t byte, uint16_t)
{
    return static_cast<uint16_t>((byte * 32768 + 127) / 255);
}

float SampleOfByte(uint8_t byte, float)
{
    return static_cast<float>(byte / 255.0);
}

// Small changes are the likeliest.
int32_t DrawChange(SeededRandom& random, int32_t mask)
{
    const int32_t more = random.Next() & mask;
    return more - (random.Next() & mask);
}

void Vary(uint8_t& sample, SeededRandom& random)
{
    sample = static_cast<uint8_t>(std::clamp(sample + DrawChange(random, 63), 0, 255));
}

void Vary(uint16_t& sample, SeededRandom& random)
{
    sample = static_cast<uint16_t>(std::clamp(sample + DrawChange(random, 8191), 0, 32768));
}

void Vary(float& sample, SeededRandom& random)
{
    sample += static_cast<float>(DrawChange(random, 8191)) * 3.0517578e-05f;
}

// work(samples) with the colours as samples of their own type.
template <typename Work>
void WithColours(CellPoints& cells, const Work& work)
{
    WithSampleType(cells.depth,
                   [&](auto sample) { work(reinterpret_cast<decltype(sample)*>(cells.colours.Data())); });
}

}  // namespace

void SetCanvasColour(CellPoints& cells, std::span<const uint8_t> colour)
{
    WithColours(cells, [&](auto* samples) {
        auto* canvas = samples + cells.Count() * cells.planes;
        for (size_t plane = 0; plane < colour.size(); ++plane)
            canvas[plane] = SampleOfByte(colour[plane], *canvas);
    });
}

// The last two cells are left as they are.
void VaryDotColours(CellPoints& cells, const Rect32& part, const SeededRandom& random)
{
    constexpr int32_t kNumbersPerSample = 2;
    WithColours(cells, [&](auto* samples) {
        for (int32_t row = part.top; row < part.bottom; ++row) {
            const int64_t first = cells.FirstPoint(row, part.left) * cells.planes;
            const int64_t end = std::min(cells.FirstPoint(row, part.right), cells.Count() - 4) * cells.planes;
            SeededRandom ofRow = random;
            ofRow.Skip(first * kNumbersPerSample);
            for (int64_t i = first; i < end; ++i)
                Vary(samples[i], ofRow);
        }
    });
}

}  // namespace Project
