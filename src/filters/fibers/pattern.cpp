#include "filters/fibers/pattern.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <type_traits>

namespace Project {

namespace {

using Table = std::array<int32_t, 256>;

// In 256ths. Together they turn two even numbers into a normally distributed one.
constexpr Table kCosines = [] {
    Table table = {};
    for (int32_t i = 0; i < 256; ++i)
        table[i] = static_cast<int32_t>(256 * std::cos(2 * std::numbers::pi * i / 256));
    return table;
}();
constexpr Table kRadii = [] {
    Table table = {};
    for (int32_t i = 0; i < 256; ++i)
        table[i] = static_cast<int32_t>(256 * std::sqrt(-2 * std::log((i + 1) / 256.0)) + 0.5);
    return table;
}();
static_assert(kCosines[0] == 256 && kCosines[32] == 181 && kCosines[64] == 0 && kCosines[96] == -181);
static_assert(kRadii[0] == 853 && kRadii[1] == 797 && kRadii[127] == 301 && kRadii[254] == 23);

uint8_t PinGrey(int32_t value)
{
    return static_cast<uint8_t>(std::clamp(value, 0, 255));
}

template <typename Sample>
Sample GreyAtDepth(int32_t grey)
{
    if constexpr (std::is_floating_point_v<Sample>)
        return static_cast<Sample>(grey / 255.0);
    else if constexpr (sizeof(Sample) == 1)
        return static_cast<Sample>(grey);
    else
        return static_cast<Sample>((grey * 32768 + 127) / 255);
}

template <typename Sample>
Sample Mix(int32_t background, int32_t foreground, int32_t grey)
{
    const auto back = GreyAtDepth<Sample>(background);
    const auto front = GreyAtDepth<Sample>(foreground);
    const auto share = GreyAtDepth<Sample>(grey);
    if constexpr (std::is_floating_point_v<Sample>)
        return (front - back) * share + back;
    const auto difference = static_cast<int32_t>(front) - static_cast<int32_t>(back);
    const int32_t down = difference < 0 ? 1 : 0;
    const int32_t product = static_cast<int32_t>(share) * difference;
    if constexpr (sizeof(Sample) == 1) {
        const int32_t rounded = product + 128 - down;
        return static_cast<Sample>(back + ((rounded + (rounded >> 8)) >> 8));
    }
    return static_cast<Sample>(back + ((product + 16384 - down) >> 15));
}

}  // namespace

FibersRandom::FibersRandom(uint32_t seed)
{
    m_words[1] = seed;
    for (uint32_t i = 1; i < kEnd; ++i)
        m_words[i + 1] = m_words[i] * 1103515245 + 12345;
    uint32_t front = 4;
    uint32_t back = 1;
    for (int32_t mixed = 0; mixed < 310; ++mixed) {
        m_words[front] += m_words[back];
        front = front == kEnd ? 1 : front + 1;
        back = back == kEnd ? 1 : back + 1;
    }
}

inline int32_t FibersRandom::Uniform()
{
    return ((Next() & 0xFFFF) * 255 - 8343297) >> 15;
}

inline int32_t FibersRandom::Gaussian(int32_t variance)
{
    const int32_t number = Next();
    return (kCosines[number >> 8 & 255] * kRadii[number & 255] * variance + 24576) >> 16;
}

ResultCode FibersPattern::Start(int32_t columns, int32_t variance, int32_t strength, uint32_t seed)
{
    if (const ResultCode error = m_greys.Allocate(int64_t{columns} + 1))
        return error;
    m_random = FibersRandom(seed);
    m_variance = variance;
    m_strength = strength;
    m_rowsDone = 0;
    const int32_t start = std::abs(m_random.Uniform());
    uint8_t grey = PinGrey(m_random.Gaussian(variance) + start);
    for (uint8_t& column : m_greys)
        column = grey = PinGrey(grey + m_random.Gaussian(variance));
    return kNoError;
}

const uint8_t* FibersPattern::NextRow()
{
    // The mean of three values, of which the middle one counts more. A division would take several times as
    // long as all the rest: (total * inverse) >> 23 is the same for up to 2^23 / divisor.
    const int32_t weight = 2 * m_strength;
    const int32_t divisor = weight + 2;
    const uint32_t inverse = (1u << 23) / divisor + 1;

    FibersRandom random = m_random;  // stays in registers
    uint8_t* const greys = m_greys.Data();
    const int64_t end = m_greys.Count() - 1;
    greys[end] = PinGrey(greys[end - 1] + random.Gaussian(m_variance));
    uint8_t left = PinGrey(greys[0] + random.Gaussian(m_variance));
    for (int64_t column = 0; column < end; ++column) {
        const uint32_t total = greys[column + 1] + weight * greys[column] + left + divisor / 2;
        const auto mean = static_cast<int32_t>(total * inverse >> 23);
        greys[column] = left = PinGrey(mean + random.Gaussian(m_variance));
    }
    m_random = random;
    ++m_rowsDone;
    return greys;
}

template <typename Sample>
FibersPainter<Sample>::FibersPainter(const FibersColours& colours)
{
    for (int32_t grey = 0; grey < 256; ++grey) {
        for (int32_t plane = 0; plane < kColourPlanes; ++plane)
            m_samples[plane][grey] = Mix<Sample>(colours.background[plane], colours.foreground[plane], grey);
        m_samples[kColourPlanes][grey] = GreyAtDepth<Sample>(grey);
    }
}

template <typename Sample>
void FibersPainter<Sample>::PaintRow(const uint8_t* greys, int32_t count, int32_t planes,
                                     Sample* samples) const
{
    for (int32_t column = 0; column < count; ++column) {
        for (int32_t plane = 0; plane < planes; ++plane)
            *samples++ = m_samples[std::min(plane, kColourPlanes)][greys[column]];
    }
}

template class FibersPainter<uint8_t>;
template class FibersPainter<uint16_t>;
template class FibersPainter<float>;

}  // namespace Project
