#include "filters/common/fixed_point.h"
#include "filters/wave/globals.h"

#include <algorithm>
#include <cstdlib>

namespace Project {

namespace {

constexpr Fixed kPi = 205884;

// The random numbers are the lowest bits of the draws.
Fixed LowBits(Fraction draw)
{
    return draw & 0xFFFF;
}

struct Limits {
    Fixed minimum;
    Fixed range;

    Fixed At(Fixed share) const { return FixMul(share, range) + minimum; }
};

template <typename HeightAt>
void AddToTable(WorkBuffer<WaveShift>& table, const WorkerPool& pool, Fixed scale, const HeightAt& heightAt)
{
    pool.ForRows(static_cast<int32_t>(table.Count()), [&](int32_t first, int32_t end) {
        for (int32_t position = first; position < end; ++position)
            table[position].distance += FixMul(heightAt(position), scale);
    });
}

// From 0 up to the length, for negative values, too.
int64_t Modulo(int64_t value, int64_t length)
{
    const int64_t rest = value % length;
    return rest < 0 ? rest + length : rest;
}

void WrapTable(WorkBuffer<WaveShift>& table, int32_t length)
{
    for (WaveShift& shift : table)
        shift.wrapped = Modulo(shift.distance, int64_t{length} * kFixedOne);
}

Fixed WrapOnce(int64_t position, int64_t length)
{
    return static_cast<Fixed>(position < length ? position : position - length);
}

Fixed Weighted(const WaveShift& shift, Fixed share)
{
    return PinTo32Bits((shift.distance * share + 0x8000) >> 16);
}

// In the first row or column, a displacement between pixels isn't wrapped.
Fixed WrapWeighted(int32_t position, Fixed displacement, int64_t length)
{
    if (position == 0 && displacement % kFixedOne != 0)
        return displacement;
    return static_cast<Fixed>(Modulo(int64_t{position} * kFixedOne + displacement, length));
}

Fixed Displace(int32_t position, int64_t displacement)
{
    return PinTo32Bits(int64_t{position} * kFixedOne + displacement);
}

template <bool kRepeatsEdges>
void MapRow(const WaveField& field, const MapStrip& strip, int32_t row, MapPoint* point)
{
    const WaveShift* down = field.down.Data();
    const WaveShift across = field.across[row];
    const int64_t height = int64_t{field.height} * kFixedOne;
    const int64_t width = int64_t{field.width} * kFixedOne;
    for (int32_t column = strip.firstColumn; column < strip.endColumn; ++column, ++point) {
        if constexpr (kRepeatsEdges)
            *point = {Displace(row, down[column].distance), Displace(column, across.distance)};
        else
            *point = {WrapOnce(int64_t{row} * kFixedOne + down[column].wrapped, height),
                      WrapOnce(int64_t{column} * kFixedOne + across.wrapped, width)};
    }
}

void MapWeightedRow(const WaveField& field, const MapStrip& strip, int32_t row, MapPoint* point)
{
    const uint8_t* mask = strip.MaskRow(row);
    const int64_t height = int64_t{field.height} * kFixedOne;
    const int64_t width = int64_t{field.width} * kFixedOne;
    for (int32_t column = strip.firstColumn; column < strip.endColumn; ++column, ++point) {
        const Fixed down = Weighted(field.down[column], mask[column] * 256);
        const Fixed across = Weighted(field.across[row], mask[column] * 256);
        if (field.repeatsEdges)
            *point = {Displace(row, down), Displace(column, across)};
        else
            *point = {WrapWeighted(row, down, height), WrapWeighted(column, across, width)};
    }
}

}  // namespace

WaveDraw DrawWave(int32_t& state)
{
    WaveDraw draw;
    for (Fraction& value : draw.values)
        value = state = FracCos(state);
    return draw;
}

ResultCode ClearWaves(WaveField& field, int32_t width, int32_t height, bool repeatsEdges)
{
    field.width = width;
    field.height = height;
    field.repeatsEdges = repeatsEdges;
    if (const ResultCode error = field.down.Allocate(width + 1))
        return error;
    return field.across.Allocate(height + 1);
}

void AddWave(WaveField& field, const WorkerPool& pool, const WaveSettings& settings, int32_t reduction,
             const WaveDraw& draw)
{
    const Limits lengths = {settings.minimumWavelength * kFixedOne,
                            (settings.maximumWavelength - settings.minimumWavelength) * kFixedOne};
    const Limits amplitudes = {settings.minimumAmplitude * kFixedOne,
                               (settings.maximumAmplitude - settings.minimumAmplitude) * kFixedOne};
    const Fixed scaleDown = settings.verticalScale * 512 / reduction;
    const Fixed scaleAcross = settings.horizontalScale * 512 / reduction;
    const auto [phaseDown, lengthDraw, amplitudeDraw, phaseAcross] = draw.values;

    const Fixed length = lengths.At(LowBits(lengthDraw));
    const int32_t period = std::max(std::abs(length >> 16), 1);
    const Fixed amplitude = amplitudes.At(LowBits(lengthDraw) - (LowBits(amplitudeDraw) >> 2));

    const auto addToBoth = [&](const auto& heightAt) {
        AddToTable(field.down, pool, scaleDown, heightAt);
        AddToTable(field.across, pool, scaleAcross, heightAt);
    };
    const auto sineFrom = [amplitude, perPixel = FixDiv(kPi, length) * reduction](Fraction phase) {
        return [=, start = LowBits(phase) * 4](int32_t position) {
            const Fixed angle = PinTo32Bits(int64_t{FixMul(position * kFixedOne, perPixel)} + start);
            return FixMul(Frac2Fix(FracCos(angle)), amplitude);
        };
    };
    switch (settings.type) {
    case kWave_Sine:
        AddToTable(field.down, pool, scaleDown, sineFrom(phaseDown));
        AddToTable(field.across, pool, scaleAcross, sineFrom(phaseAcross));
        break;
    case kWave_Triangle:
        addToBoth([=, half = std::max(period >> 1, 1)](int32_t position) {
            const int32_t height = half - std::abs(position * reduction % period - half) - (half >> 1);
            return FixMul(amplitude, FixDiv(height, half));
        });
        break;
    case kWave_Square:
        addToBoth([=, amplitude = amplitudes.At(LowBits(amplitudeDraw))](int32_t position) {
            return position * reduction % period < period >> 1 ? amplitude : -amplitude;
        });
        break;
    }
}

void WrapWaves(WaveField& field)
{
    WrapTable(field.down, field.height);
    WrapTable(field.across, field.width);
}

void WaveWorker(const WaveField& field, const MapStrip& strip)
{
    const auto mapRow = strip.mask ? MapWeightedRow : field.repeatsEdges ? MapRow<true> : MapRow<false>;
    MapPoint* point = strip.map;
    for (int32_t row = strip.firstRow; row < strip.endRow; ++row, point += strip.Columns())
        mapRow(field, strip, row, point);
}

}  // namespace Project
