#pragma once
// Pixels as the host's documents hold them: rows of interleaved planes without padding.

#include <cstddef>
#include <cstdint>
#include <vector>

namespace StandIn {

struct PaletteColor {
    uint8_t red = 0;
    uint8_t green = 0;
    uint8_t blue = 0;
    uint8_t alpha = 255;

    bool operator==(const PaletteColor&) const = default;
};

struct Picture {
    Picture() = default;
    Picture(int32_t width, int32_t height, int32_t planes, int32_t depth = 8);

    size_t PixelBytes() const { return static_cast<size_t>(planes) * depth / 8; }
    size_t RowBytes() const { return PixelBytes() * width; }

    template <typename Sample = uint8_t>
    Sample* Row(int32_t row)
    {
        return reinterpret_cast<Sample*>(samples.data() + RowBytes() * row);
    }
    template <typename Sample = uint8_t>
    const Sample* Row(int32_t row) const
    {
        return reinterpret_cast<const Sample*>(samples.data() + RowBytes() * row);
    }

    bool operator==(const Picture&) const = default;

    int32_t width = 0;
    int32_t height = 0;
    int32_t planes = 0;
    int32_t depth = 8;  // bits a sample: 8, 16 (0 to 32768) or 32 (floats, 0 to 1)
    std::vector<uint8_t> samples;
    std::vector<PaletteColor> palette;  // empty unless the only plane holds indexes
    double resolution = 0;              // pixels per inch; 0: nobody says
};

Picture ConvertDepth(const Picture& picture, int32_t depth);

// The colours in place of the indexes; a picture without a palette as it is.
Picture ExpandPalette(const Picture& picture);

}  // namespace StandIn
