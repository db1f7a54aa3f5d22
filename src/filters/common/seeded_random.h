#pragma once

#include <cstdint>

namespace Project {

// The pseudo-random numbers behind the seeds that recorded actions hold: the same seed must give the same
// picture for ever, so neither the sequence nor the order in which a filter draws from it may change.
class SeededRandom {
public:
    explicit SeededRandom(uint32_t seed = 1)
        : m_state(seed)
    {
    }

    // 0 .. 32767
    int32_t Next()
    {
        m_state = m_state * 214013 + 2531011;
        return static_cast<int32_t>(m_state >> 16 & 0x7FFF);
    }

private:
    uint32_t m_state;
};

}  // namespace Project
