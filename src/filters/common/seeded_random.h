#pragma once

#include <cstdint>
#include <ctime>

namespace Project {

// The pseudo-random numbers behind the seeds that recorded actions hold: the same seed must give the same
// picture for ever, so neither the sequence nor the order in which a filter draws from it may change.
class SeededRandom {
public:
    SeededRandom() = default;
    explicit SeededRandom(uint32_t seed)
        : m_state(seed)
    {
    }

    // 0 .. 32767
    int32_t Next()
    {
        m_state = m_state * 214013 + 2531011;
        return static_cast<int32_t>(m_state >> 16 & 0x7FFF);
    }

    // As if so many numbers had been drawn.
    void Skip(uint64_t count)
    {
        uint32_t factor = 214013;
        uint32_t summand = 2531011;
        for (; count; count >>= 1) {
            if (count & 1)
                m_state = m_state * factor + summand;
            summand *= factor + 1;
            factor *= factor;
        }
    }

private:
    uint32_t m_state = 1;
};

// For a run that isn't recorded yet.
inline uint32_t SeedFromClock()
{
    return static_cast<uint32_t>(std::time(nullptr));
}

}  // namespace Project
