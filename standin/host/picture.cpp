#include "standin/host/picture.h"

#include <algorithm>

namespace StandIn {

namespace {

template <typename Sample>
constexpr float kWhite = 1;
template <>
constexpr float kWhite<uint8_t> = 255;
template <>
constexpr float kWhite<uint16_t> = 32768;

template <typename To, typename From>
To ConvertSample(From sample)
{
    const float value = static_cast<float>(sample) * (kWhite<To> / kWhite<From>);
    if constexpr (std::is_same_v<To, float>)
        return value;
    else
        return static_cast<To>(std::clamp(value, 0.0f, kWhite<To>) + 0.5f);
}

template <typename To, typename From>
void ConvertSamples(const Picture& from, Picture& to)
{
    const From* source = from.Row<From>(0);
    const size_t count = from.samples.size() / sizeof(From);
    std::transform(source, source + count, to.Row<To>(0), ConvertSample<To, From>);
}

template <typename From>
void ConvertSamplesFrom(const Picture& from, Picture& to)
{
    if (to.depth == 8)
        ConvertSamples<uint8_t, From>(from, to);
    else if (to.depth == 16)
        ConvertSamples<uint16_t, From>(from, to);
    else
        ConvertSamples<float, From>(from, to);
}

}  // namespace

Picture::Picture(int32_t width, int32_t height, int32_t planes, int32_t depth)
    : width(width)
    , height(height)
    , planes(planes)
    , depth(depth)
    , samples(RowBytes() * height)
{
}

Picture ConvertDepth(const Picture& picture, int32_t depth)
{
    if (picture.depth == depth)
        return picture;
    Picture converted(picture.width, picture.height, picture.planes, depth);
    converted.resolution = picture.resolution;
    if (picture.depth == 8)
        ConvertSamplesFrom<uint8_t>(picture, converted);
    else if (picture.depth == 16)
        ConvertSamplesFrom<uint16_t>(picture, converted);
    else
        ConvertSamplesFrom<float>(picture, converted);
    return converted;
}

Picture ExpandPalette(const Picture& picture)
{
    if (picture.palette.empty())
        return picture;
    const auto isOpaque = [](const PaletteColor& color) { return color.alpha == 255; };
    const bool opaque = std::all_of(picture.palette.begin(), picture.palette.end(), isOpaque);
    Picture colored(picture.width, picture.height, opaque ? 3 : 4);
    colored.resolution = picture.resolution;
    uint8_t* pixel = colored.samples.data();
    for (const uint8_t index : picture.samples) {
        const PaletteColor color = index < picture.palette.size() ? picture.palette[index] : PaletteColor();
        const uint8_t samples[] = {color.red, color.green, color.blue, color.alpha};
        pixel = std::copy_n(samples, colored.planes, pixel);
    }
    return colored;
}

}  // namespace StandIn
