#pragma once
// Approximate vector lengths from a table, and the plug-ins' pseudo-random numbers.

#include <algorithm>
#include <cstdint>

constexpr int32_t kHypotEntries = 257;

// Entry i is 16384 times the length of the vector (1, i / 256).
void LoadHypotTable(uint16_t* table);

// The length of (a, b), about a thousandth too short at most, in their own unit.
inline int32_t ApproxHypot(const uint16_t* table, int32_t a, int32_t b)
{
    const uint32_t lengthA = a < 0 ? 0u - a : a;
    const uint32_t lengthB = b < 0 ? 0u - b : b;
    const uint32_t larger = std::max(lengthA, lengthB);
    const uint32_t smaller = std::min(lengthA, lengthB);
    if (larger == 0)
        return 0;
    // The narrow division is several times quicker than the wide one.
    const uint32_t index =
        larger < 1u << 24 ? smaller * 256 / larger : static_cast<uint32_t>(uint64_t{smaller} * 256 / larger);
    return static_cast<int32_t>(uint64_t{table[index]} * larger >> 14);
}

// A sequence of pseudo-random numbers. A seed outside 1 .. 2^31 - 2 counts as 1.
class RandomSequence {
public:
    explicit RandomSequence(int32_t seed = 1);

    int16_t Next()  // -32767 .. 32766
    {
        m_state = static_cast<int32_t>(int64_t{kFactor} * m_state % kModulus);
        return static_cast<int16_t>((m_state - 1) % 65534 - 32767);
    }

    // Several at once, which is much quicker.
    void Next(int16_t* numbers, int32_t count);

    // As if so many numbers had been drawn, in next to no time.
    void Skip(int64_t count);

private:
    static constexpr int32_t kFactor = 16807;
    static constexpr int32_t kModulus = 0x7FFFFFFF;

    int32_t m_state;
};

// One sequence for the whole module.
void RandomSeed(int32_t seed);
int16_t RandomNext();
