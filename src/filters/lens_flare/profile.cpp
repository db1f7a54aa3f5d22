#include "filters/lens_flare/profile.h"

#include "filters/lens_flare/light.h"

#include <algorithm>

namespace Project {

namespace {

constexpr int32_t kRim = 8;  // the discs' soft edge, in quarter pixels

// How much of 256 a disc shows of its colour.
int32_t DiscShare(int32_t distance, int32_t count)
{
    return std::max(255 - 32 * std::clamp(distance - count + kRim, 0, kRim), 0);
}

// The same for what fades evenly over a width.
int32_t FadingShare(int32_t depth, int32_t width)
{
    const float step = 256 / static_cast<float>(width);
    return std::clamp(static_cast<int32_t>(255 - static_cast<float>(depth) * step), 0, 255);
}

}  // namespace

ResultCode FlareProfile::Allocate(int64_t length)
{
    if (const ResultCode error = m_colours.Allocate(length + 1))
        return error;
    m_length = static_cast<int32_t>(length);
    m_used = 0;
    return kNoError;
}

void FlareProfile::Clear()
{
    std::fill_n(m_colours.begin(), m_used, Colour());
    m_used = 0;
}

template <typename Shade>
void FlareProfile::Paint(int32_t count, const FlareTint& tint, const Shade& shade)
{
    for (int32_t distance = 0; distance < count; ++distance) {
        Colour& colour = m_colours[distance];
        for (size_t channel = 0; channel < tint.values.size(); ++channel) {
            const auto light =
                static_cast<int32_t>(std::clamp<int64_t>(shade(distance, tint.values[channel]), 0, 255));
            colour[channel] = AddLight(colour[channel], light);
        }
    }
    m_used = std::max(m_used, count);
}

void FlareProfile::Add(const FlareLayer& layer)
{
    const int32_t count = std::min(static_cast<int32_t>(4 * layer.size), m_length);
    const int32_t width = std::max(layer.width, 4);
    switch (layer.shape) {
    case FlareShape::None:
        break;
    case FlareShape::Glow: {
        const int64_t reach = std::max(count, 4);
        Paint(static_cast<int32_t>(reach), layer.tint, [=](int32_t distance, int32_t tint) {
            const int64_t inner = reach - distance - 1;
            return inner * inner / reach * tint / reach;
        });
        break;
    }
    case FlareShape::HollowDisc: {
        const int64_t hollow = std::max(std::min(static_cast<int32_t>(4 * layer.size - kRim), m_length), 4);
        const int32_t reach = std::max(count, static_cast<int32_t>(hollow));
        Paint(reach, layer.tint, [=](int32_t distance, int32_t tint) {
            if (distance >= hollow)
                return int64_t{tint} * DiscShare(distance, count) / 256;
            const int64_t outer = distance + 1;
            return std::max<int64_t>(tint * std::min(outer * outer / hollow, hollow) / hollow, 1);
        });
        break;
    }
    case FlareShape::Ring:
        Paint(count, layer.tint, [=](int32_t distance, int32_t tint) {
            const int32_t depth = std::min(std::abs(width - count + distance), width);
            return tint * FadingShare(depth, width) / 256;
        });
        break;
    case FlareShape::SoftDisc:
        Paint(count, layer.tint, [=](int32_t distance, int32_t tint) {
            return tint * FadingShare(std::max(width - count + distance, 0), width) / 256;
        });
        break;
    case FlareShape::Disc:
        Paint(count, layer.tint,
              [=](int32_t distance, int32_t tint) { return tint * DiscShare(distance, count) / 256; });
        break;
    }
}

}  // namespace Project
