#include "filters/lens_flare/canvas.h"

#include "filters/common/samples.h"
#include "filters/lens_flare/light.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace Project {

namespace {

template <typename Sample>
using Light = std::conditional_t<std::is_floating_point_v<Sample>, Sample, int32_t>;

// What each colour of a profile adds to a sample.
template <typename Sample>
std::array<Light<Sample>, 256> MakeLights()
{
    std::array<Light<Sample>, 256> lights = {};
    for (int32_t colour = 0; colour < 256; ++colour) {
        if constexpr (std::is_floating_point_v<Sample>)
            lights[colour] = std::pow(static_cast<float>(colour / 255.0), 1.8f);
        else if constexpr (sizeof(Sample) == 1)
            lights[colour] = colour;
        else
            lights[colour] = (colour * 257 + 1) >> 1;
    }
    return lights;
}

// The part of a row or column that lies within reach of a centre.
struct Reached {
    Reached(float centre, float reach, int32_t size)
    {
        const float low = std::max(centre - reach, 0.0f);
        const float high = std::min(centre + reach, static_cast<float>(size) + 0.9f);
        first = static_cast<int32_t>(low);
        count = std::min(static_cast<int32_t>(high - low), size - first);
        centreInQuarters = static_cast<int32_t>((centre - low) * 4);
    }

    int32_t first;
    int32_t count;
    int32_t centreInQuarters;  // from the first on
};

struct Rays {
    // So many of a row's numbers come before the next row's.
    int32_t numbersPerRow;
    int32_t mask;
    float scale;
};

Rays MakeRays(int32_t pictureWidth, int32_t columns, float reach)
{
    const auto longest = static_cast<uint32_t>(pictureWidth / 12);
    return {columns, static_cast<int32_t>(std::bit_floor(longest + 1) - 1), 1 / reach};
}

class RowOfRays {
public:
    RowOfRays(const Rays& rays, int32_t row)
        : m_rays(rays)
    {
        m_random.Skip(int64_t{row} * rays.numbersPerRow);
    }

    int32_t operator()(int32_t distance)
    {
        const int32_t pull = (m_random.Next() & m_rays.mask) * distance;
        return distance + static_cast<int32_t>(static_cast<float>(pull) * m_rays.scale);
    }

private:
    const Rays& m_rays;
    RandomSequence m_random;
};

FlarePoint Turned(FlarePoint point)
{
    return {point.y, point.x};
}

}  // namespace

FlareCanvas::FlareCanvas(const LensFlareScene& scene, const WorkerPool& pool)
    : m_scene(scene)
    , m_pool(pool)
{
    LoadHypotTable(m_lengths);
}

void FlareCanvas::PlaceProfile(const FlareProfile& profile, FlarePoint centre, float radius,
                               bool hasRays) const
{
    const float reach = radius + 2;
    const Reached columns(centre.x, reach, m_scene.width);
    const Reached rows(centre.y, reach, m_scene.height);
    if (columns.count <= 0 || rows.count <= 0)
        return;
    const Rays rays = MakeRays(m_scene.width, columns.count, reach);
    WithSampleType(m_scene.depth, [&](auto sampleType) {
        using Sample = decltype(sampleType);
        static const std::array<Light<Sample>, 256> lights = MakeLights<Sample>();
        const int64_t pixelSamples = m_scene.pixels.columnBytes / static_cast<int32_t>(sizeof(Sample));
        const auto lightRow = [&](int32_t row, auto&& pull) {
            Sample* pixel = m_scene.pixels.Row<Sample>(rows.first + row) + columns.first * pixelSamples;
            const int32_t down = rows.centreInQuarters - 4 * row;
            for (int32_t column = 0; column < columns.count; ++column, pixel += pixelSamples) {
                const int32_t across = columns.centreInQuarters - 4 * column;
                const FlareProfile::Colour& colour = profile.At(pull(ApproxHypot(m_lengths, across, down)));
                for (int32_t channel = 0; channel < 3; ++channel)
                    pixel[channel] = AddLight(pixel[channel], lights[colour[channel]]);
            }
        };
        m_pool.ForRows(rows.count, [&](int32_t firstRow, int32_t endRow) {
            for (int32_t row = firstRow; row < endRow; ++row) {
                if (hasRays)
                    lightRow(row, RowOfRays(rays, row));
                else
                    lightRow(row, [](int32_t distance) { return distance; });
            }
        });
    });
}

void FlareCanvas::DrawStreak(const FlareStreak& streak) const
{
    WithSampleType(m_scene.depth, [&](auto sample) { DrawStreakIn<decltype(sample)>(streak); });
}

// Walks along the streak's longer extent, one pixel at a time; two or three pixels lie across it.
template <typename Sample>
void FlareCanvas::DrawStreakIn(const FlareStreak& streak) const
{
    constexpr bool isFloat = std::is_floating_point_v<Sample>;
    constexpr float halfWidth = 0.9f;

    const float width = std::abs(streak.to.x - streak.from.x);
    const float height = std::abs(streak.to.y - streak.from.y);
    auto length =
        static_cast<float>(ApproxHypot(m_lengths, static_cast<int32_t>(height), static_cast<int32_t>(width)));
    if (length <= 0)
        length = 0.1f;
    FlarePoint peak = streak.from;
    if (streak.peak == StreakPeak::Middle) {
        length /= 2;
        peak = {(streak.from.x + streak.to.x) / 2, (streak.from.y + streak.to.y) / 2};
    }

    FlarePoint from = streak.from;
    FlarePoint to = streak.to;
    int32_t alongLimit = m_scene.width;
    int32_t acrossLimit = m_scene.height;
    int64_t alongBytes = m_scene.pixels.columnBytes;
    int64_t acrossBytes = m_scene.pixels.rowBytes;
    if (height > width) {
        from = Turned(from);
        to = Turned(to);
        peak = Turned(peak);
        std::swap(alongLimit, acrossLimit);
        std::swap(alongBytes, acrossBytes);
    }
    if (from.x > to.x)
        std::swap(from, to);
    const float slope = (to.y - from.y) / (to.x - from.x);
    const auto peakAlong = static_cast<int32_t>(peak.x);
    const auto peakAcross = static_cast<int32_t>(peak.y);

    std::array<float, 3> light = streak.light;
    if constexpr (isFloat) {
        for (float& channel : light)
            channel = std::pow(channel, 1.3f);
    }

    const auto lightPixel = [&](int32_t along, int32_t across, float coverage, float fallOff) {
        if (across <= 0 || across >= acrossLimit)
            return;
        auto* pixel =
            reinterpret_cast<Sample*>(m_scene.pixels.data + along * alongBytes + across * acrossBytes);
        for (int32_t channel = 0; channel < 3; ++channel) {
            const float share = isFloat ? coverage * fallOff * light[channel]
                                        : coverage * kFullScale<Sample> * (fallOff * light[channel]);
            pixel[channel] = AddLight(pixel[channel], static_cast<Light<Sample>>(share));
        }
    };

    float centre = from.y;
    for (int32_t along = static_cast<int32_t>(from.x) + 1; static_cast<float>(along) <= to.x; ++along) {
        centre += slope;
        if (along <= 0 || along >= alongLimit)
            continue;
        const int32_t distance =
            ApproxHypot(m_lengths, peakAlong - along, peakAcross - static_cast<int32_t>(centre));
        const float fallOff = std::max(length - static_cast<float>(distance), 0.0f) / length;
        const float low = centre - halfWidth;
        const float high = centre + halfWidth;
        const auto first = static_cast<int32_t>(low);
        const auto last = static_cast<int32_t>(high);
        lightPixel(along, first, static_cast<float>(first + 1) - low, fallOff);
        for (int32_t across = first + 1; across < last; ++across)
            lightPixel(along, across, 1, isFloat ? fallOff : 1);
        lightPixel(along, last, high - static_cast<float>(last), fallOff);
    }
}

}  // namespace Project
