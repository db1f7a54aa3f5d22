#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace Project {

// The depths in a file have any range. In the document the nearest is black, the farthest white.
class DepthRange {
public:
    void Add(float depth)
    {
        if (!std::isfinite(depth))
            return;
        m_minimum = std::min(m_minimum, depth);
        m_maximum = std::max(m_maximum, depth);
        if (m_maximum > m_minimum)
            m_scale = 255 / (double{m_maximum} - m_minimum);
    }

    bool IsEmpty() const { return m_scale == 0; }

    uint8_t LevelOf(float depth) const
    {
        if (depth > m_maximum)
            return 255;
        const double level = (depth - m_minimum) * m_scale + 0.5;
        return level >= 0 ? static_cast<uint8_t>(std::min(level, 255.0)) : 0;  // 0 for what is no number
    }

private:
    float m_minimum = std::numeric_limits<float>::infinity();
    float m_maximum = -std::numeric_limits<float>::infinity();
    double m_scale = 0;
};

}  // namespace Project
