#include "standin/host/sampling.h"

#include "standin/host/host.h"

#include <algorithm>

namespace StandIn {

namespace {

template <typename Sample, typename Block>
void SampleBilinear(const Block& source, int64_t v, int64_t h, int32_t planes, Sample* pixel)
{
    const auto& bounds = source.bounds;
    const auto row = [&](int64_t index) {
        return std::clamp<int64_t>(index, bounds.top, bounds.bottom - 1) * source.rowBytes;
    };
    const auto column = [&](int64_t index) {
        return std::clamp<int64_t>(index, bounds.left, bounds.right - 1) * source.columnBytes;
    };
    const int64_t top = v >> 16;
    const int64_t left = h >> 16;
    const int32_t down = v >> 8 & 255;
    const int32_t across = h >> 8 & 255;
    const auto at = [&](int64_t r, int64_t c) {
        return reinterpret_cast<const Sample*>(source.data + row(r) + column(c));
    };
    const Sample* corners[] = {at(top, left), at(top, left + 1), at(top + 1, left), at(top + 1, left + 1)};
    for (int32_t plane = 0; plane < planes; ++plane) {
        if constexpr (std::is_same_v<Sample, float>) {
            const float upper =
                corners[0][plane] + (corners[1][plane] - corners[0][plane]) * (across / 256.0f);
            const float lower =
                corners[2][plane] + (corners[3][plane] - corners[2][plane]) * (across / 256.0f);
            pixel[plane] = upper + (lower - upper) * (down / 256.0f);
        } else {
            const int64_t upper = corners[0][plane] * (256 - across) + corners[1][plane] * across;
            const int64_t lower = corners[2][plane] * (256 - across) + corners[3][plane] * across;
            pixel[plane] = static_cast<Sample>((upper * (256 - down) + lower * down + 32768) >> 16);
        }
    }
}

template <typename Sample, typename Block, typename Area, typename Coordinate>
void SampleArea(const Block& source, const Block& destination, const Area& area, const Coordinate* map,
                bool isPoints, int16_t method, int32_t planes)
{
    const int64_t rounding = method == 0 ? ~int64_t{0xFFFF} : ~int64_t{0};
    for (int32_t row = area.top; row < area.bottom; ++row) {
        char* pixel = destination.data + int64_t{row} * destination.rowBytes;
        for (int32_t column = area.left; column < area.right; ++column) {
            const int64_t v = isPoints ? *map++ : int64_t{row} << 16;
            const int64_t h = *map++;
            SampleBilinear(source, v & rounding, h & rounding, planes, reinterpret_cast<Sample*>(pixel));
            pixel += destination.columnBytes;
        }
    }
}

template <bool isPoints, bool allPlanes>
ResultCode Sample8(const SampleBlock8* source, const SampleBlock8* destination, const Rect16* area,
                   const int32_t* map, int16_t method)
{
    if (TheHost().calls.Enter("sample"))
        return kIoError;
    SampleArea<uint8_t>(*source, *destination, *area, map, isPoints, method, allPlanes ? source->planes : 1);
    return kNoError;
}

template <bool isPoints>
ResultCode SampleDeep(const SampleBlockDeep* source, const SampleBlockDeep* destination, const Rect32* area,
                      const int64_t* map, int16_t method)
{
    if (TheHost().calls.Enter("sample"))
        return kIoError;
    if (source->depth == 8)
        SampleArea<uint8_t>(*source, *destination, *area, map, isPoints, method, source->planes);
    else if (source->depth == 16)
        SampleArea<uint16_t>(*source, *destination, *area, map, isPoints, method, source->planes);
    else if (source->depth == 32)
        SampleArea<float>(*source, *destination, *area, map, isPoints, method, source->planes);
    else
        return kParameterError;
    return kNoError;
}

}  // namespace

SamplingProcs* TheSamplingProcs()
{
    static SamplingProcs procs = {
        .version = 1,
        .routineCount = 6,
        .columnsOnePlane = Sample8<false, false>,
        .pointsOnePlane = Sample8<true, false>,
        .columnsAllPlanes = Sample8<false, true>,
        .pointsAllPlanes = Sample8<true, true>,
        .columnsDeep = SampleDeep<false>,
        .pointsDeep = SampleDeep<true>,
    };
    return &procs;
}

}  // namespace StandIn
