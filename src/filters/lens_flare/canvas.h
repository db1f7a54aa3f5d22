#pragma once

#include "filters/lens_flare/globals.h"
#include "filters/lens_flare/profile.h"
#include "host/callbacks/numbers.h"

namespace Project {

struct FlarePoint {
    float x;
    float y;
};

enum class StreakPeak : uint8_t { Start, Middle };  // where a streak is brightest

struct FlareStreak {
    FlarePoint from;
    FlarePoint to;
    std::array<float, 3> light;  // red, green and blue, up to 1
    StreakPeak peak = StreakPeak::Start;
};

// Draws the parts of a flare onto a picture, in its pixels. What lies outside is cut off.
class FlareCanvas {
public:
    FlareCanvas(const LensFlareScene& scene, const WorkerPool& pool);

    // A beam of two pixels' width. It never touches the picture's first row and column.
    void DrawStreak(const FlareStreak& streak) const;

    // A part of the flare around its centre. Rays pull its colours outwards by a random amount at each pixel.
    void PlaceProfile(const FlareProfile& profile, FlarePoint centre, float radius, bool hasRays) const;

private:
    template <typename Sample>
    void DrawStreakIn(const FlareStreak& streak) const;

    const LensFlareScene& m_scene;
    const WorkerPool& m_pool;
    uint16_t m_lengths[kHypotEntries];
    int32_t m_surpluses[kHypotEntries];  // of the lengths over 1
};

}  // namespace Project
