#pragma once

#include "host/memory/work_buffer.h"

#include <cstdint>

namespace Project {

// The noise of recorded seeds: neither its numbers nor the order in which they are drawn may ever change.
class FibersRandom {
public:
    FibersRandom() = default;
    explicit FibersRandom(uint32_t seed);

    int32_t Uniform();                   // -255 .. 255
    int32_t Gaussian(int32_t variance);  // mostly within the variance

private:
    static constexpr uint32_t kEnd = 31;

    int32_t Next()
    {
        m_words[m_front] += m_words[m_back];
        const int32_t number = static_cast<int32_t>(m_words[m_front]) >> 1;
        m_front = m_front + 1 == kEnd ? 1 : m_front + 1;
        m_back = m_back + 1 == kEnd ? 1 : m_back + 1;
        return number;
    }

    uint32_t m_front = 3;
    uint32_t m_back = 0;
    uint32_t m_words[kEnd + 1] = {};  // the first one stays 0
};

// Grey values, row by row from the top. Each row grows out of the one above.
class FibersPattern {
public:
    // Begins with the row above the first.
    ResultCode Start(int32_t columns, int32_t variance, int32_t strength, uint32_t seed);
    void Restart() { m_greys = {}; }
    bool HasStarted() const { return static_cast<bool>(m_greys); }

    const uint8_t* NextRow();
    int32_t RowsDone() const { return m_rowsDone; }

private:
    FibersRandom m_random;
    WorkBuffer<uint8_t> m_greys;  // one more than there are columns
    int32_t m_variance = 0;
    int32_t m_strength = 0;
    int32_t m_rowsDone = 0;
};

// Fills a row's pixels: black stands for the background colour, white for the foreground colour. Planes
// beyond the fourth show the grey values themselves.
struct FibersColours {
    uint8_t background[4];
    uint8_t foreground[4];
};

template <typename Sample>
class FibersPainter {
public:
    FibersPainter(const FibersColours& colours);

    void PaintRow(const uint8_t* greys, int32_t count, int32_t planes, Sample* samples) const;

private:
    static constexpr int32_t kColourPlanes = 4;

    Sample m_samples[kColourPlanes + 1][256];
};

}  // namespace Project
