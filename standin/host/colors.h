#pragma once
// Colours between the models RGB, HSB and HSL. All components run from 0 to 1; a hue of 1 would be 0 again.

#include <algorithm>

namespace StandIn {

struct Color {
    float first;
    float second;
    float third;
};

// The hue is in sixths of the circle.
inline Color HueOf(const Color& rgb)
{
    const float most = std::max({rgb.first, rgb.second, rgb.third});
    const float least = std::min({rgb.first, rgb.second, rgb.third});
    const float range = most - least;
    const float scale = range > 0 ? 1 / range : 0;
    const float hue = most == rgb.first    ? (rgb.second - rgb.third) * scale
                      : most == rgb.second ? 2 + (rgb.third - rgb.first) * scale
                                           : 4 + (rgb.first - rgb.second) * scale;
    return {hue < 0 ? hue + 6 : hue, least, most};
}

inline Color HsbFromRgb(const Color& rgb)
{
    const auto [hue, least, most] = HueOf(rgb);
    return {hue / 6, most > 0 ? (most - least) / most : 0, most};
}

inline Color HslFromRgb(const Color& rgb)
{
    const auto [hue, least, most] = HueOf(rgb);
    const float lightness = (most + least) / 2;
    const float room = std::min(lightness, 1 - lightness) * 2;
    return {hue / 6, room > 0 ? (most - least) / room : 0, lightness};
}

// How far a component lies below the most, in parts of the range. The start is where on the circle, in
// sixths, it begins to fall.
inline float DepthAt(float hue, float start)
{
    const float way = hue * 6 + start;
    const float turned = way >= 6 ? way - 6 : way;
    return std::clamp(std::min(turned, 4 - turned), 0.0f, 1.0f);
}

inline Color RgbFromHue(float hue, float least, float most)
{
    const float range = most - least;
    return {most - range * DepthAt(hue, 5), most - range * DepthAt(hue, 3), most - range * DepthAt(hue, 1)};
}

inline Color RgbFromHsb(const Color& hsb)
{
    return RgbFromHue(hsb.first, hsb.third * (1 - hsb.second), hsb.third);
}

inline Color RgbFromHsl(const Color& hsl)
{
    const float reach = hsl.second * std::min(hsl.third, 1 - hsl.third);
    return RgbFromHue(hsl.first, hsl.third - reach, hsl.third + reach);
}

}  // namespace StandIn
