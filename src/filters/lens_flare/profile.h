#pragma once

#include "host/memory/work_buffer.h"

#include <array>
#include <cstdint>

namespace Project {

// Red, green and blue. Values above 255 make a layer's colour reach full light earlier.
struct FlareTint {
    FlareTint() = default;
    FlareTint(float red, float green, float blue)
        : values{static_cast<int16_t>(red), static_cast<int16_t>(green), static_cast<int16_t>(blue)}
    {
    }

    std::array<int16_t, 3> values = {};
};

enum class FlareShape : uint8_t {
    None,
    Glow,        // falls off with the square of the distance
    HollowDisc,  // brightens towards its rim
    Ring,        // fades over its width to both sides
    SoftDisc,    // fades over its width at the rim
    Disc,
};

struct FlareLayer {
    FlareShape shape = FlareShape::None;
    float size = 0;  // radius in pixels
    FlareTint tint;
    int32_t width = 0;  // quarter pixels; of rings and soft discs
};

// The colours of a round part of a flare by the distance from its centre, in quarter pixels.
class FlareProfile {
public:
    using Colour = std::array<uint8_t, 4>;  // the last one is unused

    ResultCode Allocate(int64_t length);

    // Screens the layer onto what is there.
    void Add(const FlareLayer& layer);
    void Clear();

    // The profile is black from here on.
    int32_t Extent() const { return m_used; }
    const Colour& At(int32_t distance) const { return m_colours[distance < m_length ? distance : m_length]; }

private:
    // shade(distance, tint) answers a channel's light.
    template <typename Shade>
    void Paint(int32_t count, const FlareTint& tint, const Shade& shade);

    WorkBuffer<Colour> m_colours;
    int32_t m_length = 0;
    int32_t m_used = 0;  // the rest is black
};

}  // namespace Project
