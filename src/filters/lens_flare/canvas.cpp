#include "filters/lens_flare/canvas.h"

#include "filters/common/samples.h"
#include "filters/lens_flare/light.h"
#include "foundation/base/vector_kernel.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace Project {

namespace {

template <typename Sample>
using Light = std::conditional_t<std::is_floating_point_v<Sample>, Sample, int32_t>;

constexpr int32_t kSamplesAtATime = 768;

// The light of each colour of a profile where samples are floats.
std::array<float, 256> MakeLights()
{
    std::array<float, 256> lights = {};
    for (int32_t colour = 0; colour < 256; ++colour)
        lights[colour] = std::pow(static_cast<float>(colour / 255.0), 1.8f);
    return lights;
}

template <typename Sample>
void AddColours(Sample* samples, const uint8_t* colours, int32_t count)
{
    if constexpr (std::is_floating_point_v<Sample>) {
        static const std::array<float, 256> lights = MakeLights();
        for (int32_t i = 0; i < count; ++i)
            samples[i] = AddLight(samples[i], lights[colours[i]]);
    } else {
        RunVectorKernel([=]() VECTOR_KERNEL {
            for (int32_t i = 0; i < count; ++i)
                samples[i] =
                    AddLight(samples[i], sizeof(Sample) == 1 ? colours[i] : (colours[i] * 257 + 1) >> 1);
        });
    }
}

// The same as ApproxHypot(across - 4 * i, down) for each pixel i, in vectors.
void FindDistances(const int32_t* surpluses, int32_t across, int32_t down, int32_t* distances, int32_t count)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
        for (int32_t i = 0; i < count; ++i) {
            const int32_t larger = std::max(std::abs(across - 4 * i), down);
            const int32_t smaller = std::min(std::abs(across - 4 * i), down) * 256;
            const auto quotient =
                static_cast<int32_t>(static_cast<float>(smaller) / static_cast<float>(std::max(larger, 1)));
            // Floats may miss it by one.
            const int32_t rest = smaller - quotient * larger;
            const int32_t index = quotient + (rest >= larger) - (rest < 0);
            distances[i] = larger + (surpluses[index] * larger >> 14);
        }
    });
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

// Pulls a profile's colours outwards by a random amount at each pixel.
class Rays {
public:
    Rays(int32_t pictureWidth, float reach)
        : m_mask(static_cast<int32_t>(std::bit_floor(static_cast<uint32_t>(pictureWidth / 12 + 1)) - 1))
        , m_scale(1 / reach)
    {
    }

    void Pull(RandomSequence& random, int32_t* distances, int32_t count) const
    {
        int16_t numbers[kSamplesAtATime];
        random.Next(numbers, count);
        RunVectorKernel([=, drawn = &numbers[0], mask = m_mask, scale = m_scale]() VECTOR_KERNEL {
            for (int32_t i = 0; i < count; ++i)
                distances[i] +=
                    static_cast<int32_t>(static_cast<float>((drawn[i] & mask) * distances[i]) * scale);
        });
    }

private:
    int32_t m_mask;
    float m_scale;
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
    std::transform(std::begin(m_lengths), std::end(m_lengths), m_surpluses,
                   [](int32_t length) { return length - 16384; });
}

void FlareCanvas::PlaceProfile(const FlareProfile& profile, FlarePoint centre, float radius,
                               bool hasRays) const
{
    const float reach = radius + 2;
    const Reached columns(centre.x, reach, m_scene.width);
    const Reached rows(centre.y, reach, m_scene.height);
    if (columns.count <= 0 || rows.count <= 0)
        return;
    const Rays rays(m_scene.width, reach);
    WithSampleType(m_scene.depth, [&](auto sampleType) {
        using Sample = decltype(sampleType);
        const int32_t pixelSamples = m_scene.pixels.columnBytes / static_cast<int32_t>(sizeof(Sample));
        const int32_t pixelsAtATime = kSamplesAtATime / pixelSamples;
        m_pool.ForRows(rows.count, [&](int32_t firstRow, int32_t endRow) {
            int32_t distances[kSamplesAtATime];
            uint8_t colours[kSamplesAtATime + 1] = {};  // planes other than the colours stay 0
            for (int32_t row = firstRow; row < endRow; ++row) {
                Sample* samples =
                    m_scene.pixels.Row<Sample>(rows.first + row) + int64_t{columns.first} * pixelSamples;
                const int32_t down = std::abs(rows.centreInQuarters - 4 * row);
                // The numbers of all pixels are one sequence, whoever paints the row.
                RandomSequence random;
                random.Skip(int64_t{row} * columns.count);
                for (int32_t column = 0; column < columns.count; column += pixelsAtATime) {
                    const int32_t count = std::min(pixelsAtATime, columns.count - column);
                    FindDistances(m_surpluses, columns.centreInQuarters - 4 * column, down, distances, count);
                    if (hasRays)
                        rays.Pull(random, distances, count);
                    for (int32_t i = 0; i < count; ++i)
                        std::memcpy(colours + i * pixelSamples, &profile.At(distances[i]), 4);
                    AddColours(samples, colours, count * pixelSamples);
                    samples += count * pixelSamples;
                }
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
