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

// The same as ApproxHypot(across - 4 * i, down) for each pixel i, in vectors. A surplus is what the table's
// entry has over 1.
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

// Where a profile falls onto the picture.
struct PlacedProfile {
    const FlareProfile& profile;
    Reached columns;
    Reached rows;
    const Rays* rays;  // null: none
    const int32_t* surpluses;
};

struct ColumnRange {
    int32_t first;
    int32_t end;
};

// Where a row may see light. The row lies so many quarter pixels above or below the centre.
ColumnRange LitColumns(const PlacedProfile& placed, int32_t down)
{
    // Distances are found up to a thousandth too short.
    const float extent = static_cast<float>(placed.profile.Extent()) * 1.002f + 4;
    const float square = extent * extent - static_cast<float>(down) * static_cast<float>(down);
    if (square <= 0)
        return {0, 0};
    const auto half = static_cast<int32_t>(std::sqrt(square)) + 1;
    const Reached& columns = placed.columns;
    return {std::max((columns.centreInQuarters - half) / 4, 0),
            std::min((columns.centreInQuarters + half) / 4 + 1, columns.count)};
}

template <typename Sample>
void LightRow(const PixelBlock& pixels, const PlacedProfile& placed, int32_t row)
{
    const Reached& columns = placed.columns;
    const int32_t pixelSamples = pixels.columnBytes / static_cast<int32_t>(sizeof(Sample));
    const int32_t pixelsAtATime = kSamplesAtATime / pixelSamples;
    int32_t distances[kSamplesAtATime];
    uint8_t colours[kSamplesAtATime + 1] = {};  // planes other than the colours stay 0

    const int32_t down = std::abs(placed.rows.centreInQuarters - 4 * row);
    const ColumnRange lit = LitColumns(placed, down);
    RandomSequence random;
    if (placed.rays)  // the numbers of all pixels are one sequence, whoever paints them
        random.Skip(int64_t{row} * columns.count + lit.first);
    Sample* samples =
        pixels.Row<Sample>(placed.rows.first + row) + int64_t{columns.first + lit.first} * pixelSamples;
    for (int32_t column = lit.first; column < lit.end; column += pixelsAtATime) {
        const int32_t count = std::min(pixelsAtATime, lit.end - column);
        FindDistances(placed.surpluses, columns.centreInQuarters - 4 * column, down, distances, count);
        if (placed.rays)
            placed.rays->Pull(random, distances, count);
        for (int32_t i = 0; i < count; ++i)
            std::memcpy(colours + i * pixelSamples, &placed.profile.At(distances[i]), 4);
        AddColours(samples, colours, count * pixelSamples);
        samples += count * pixelSamples;
    }
}

FlarePoint Turned(FlarePoint point)
{
    return {point.y, point.x};
}

// The picture with the longer extent of a streak as its first axis.
struct StreakGround {
    template <typename Sample>
    Sample* Pixel(int32_t along, int32_t across) const  // null where streaks don't go
    {
        if (across <= 0 || across >= acrossSize)
            return nullptr;
        return reinterpret_cast<Sample*>(data + along * alongBytes + across * acrossBytes);
    }

    char* data;
    int32_t alongSize;
    int32_t acrossSize;
    int64_t alongBytes;
    int64_t acrossBytes;
};

template <typename Sample>
void LightPixel(Sample* pixel, float coverage, float fallOff, const std::array<float, 3>& light)
{
    for (size_t channel = 0; pixel && channel < light.size(); ++channel) {
        const float share = std::is_floating_point_v<Sample>
                                ? coverage * fallOff * light[channel]
                                : coverage * kFullScale<Sample> * (fallOff * light[channel]);
        pixel[channel] = AddLight(pixel[channel], static_cast<Light<Sample>>(share));
    }
}

// Two or three pixels across the streak.
template <typename Sample>
void LightAcross(const StreakGround& ground, int32_t along, float centre, float fallOff,
                 const std::array<float, 3>& light)
{
    constexpr float halfWidth = 0.9f;
    const float low = centre - halfWidth;
    const float high = centre + halfWidth;
    const auto first = static_cast<int32_t>(low);
    const auto last = static_cast<int32_t>(high);
    LightPixel(ground.Pixel<Sample>(along, first), static_cast<float>(first + 1) - low, fallOff, light);
    for (int32_t across = first + 1; across < last; ++across)
        LightPixel(ground.Pixel<Sample>(along, across), 1, std::is_floating_point_v<Sample> ? fallOff : 1,
                   light);
    LightPixel(ground.Pixel<Sample>(along, last), high - static_cast<float>(last), fallOff, light);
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
    const PlacedProfile placed = {profile, columns, rows, hasRays ? &rays : nullptr, m_surpluses};
    WithSampleType(m_scene.depth, [&](auto sample) {
        m_pool.ForRows(rows.count, [&](int32_t firstRow, int32_t endRow) {
            for (int32_t row = firstRow; row < endRow; ++row)
                LightRow<decltype(sample)>(m_scene.pixels, placed, row);
        });
    });
}

void FlareCanvas::DrawStreak(const FlareStreak& streak) const
{
    WithSampleType(m_scene.depth, [&](auto sample) { DrawStreakIn<decltype(sample)>(streak); });
}

// Walks along the streak's longer extent, one pixel at a time.
template <typename Sample>
void FlareCanvas::DrawStreakIn(const FlareStreak& streak) const
{
    FlarePoint from = streak.from;
    FlarePoint to = streak.to;
    const float width = std::abs(to.x - from.x);
    const float height = std::abs(to.y - from.y);
    auto length =
        static_cast<float>(ApproxHypot(m_lengths, static_cast<int32_t>(height), static_cast<int32_t>(width)));
    if (length <= 0)
        length = 0.1f;
    FlarePoint peak = from;
    if (streak.peak == StreakPeak::Middle) {
        length /= 2;
        peak = {(from.x + to.x) / 2, (from.y + to.y) / 2};
    }
    std::array<float, 3> light = streak.light;
    if constexpr (std::is_floating_point_v<Sample>) {
        for (float& channel : light)
            channel = std::pow(channel, 1.3f);
    }

    const PixelBlock& pixels = m_scene.pixels;
    StreakGround ground = {pixels.data, m_scene.width, m_scene.height, pixels.columnBytes, pixels.rowBytes};
    if (height > width) {
        from = Turned(from);
        to = Turned(to);
        peak = Turned(peak);
        std::swap(ground.alongSize, ground.acrossSize);
        std::swap(ground.alongBytes, ground.acrossBytes);
    }
    if (from.x > to.x)
        std::swap(from, to);
    const float slope = (to.y - from.y) / (to.x - from.x);
    const auto peakAlong = static_cast<int32_t>(peak.x);
    const auto peakAcross = static_cast<int32_t>(peak.y);
    float centre = from.y;
    for (int32_t along = static_cast<int32_t>(from.x) + 1; static_cast<float>(along) <= to.x; ++along) {
        centre += slope;
        if (along <= 0 || along >= ground.alongSize)
            continue;
        const auto distance = static_cast<float>(
            ApproxHypot(m_lengths, peakAlong - along, peakAcross - static_cast<int32_t>(centre)));
        LightAcross<Sample>(ground, along, centre, std::max(length - distance, 0.0f) / length, light);
    }
}

}  // namespace Project
