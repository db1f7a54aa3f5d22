#pragma once
// How the samples along one axis of a scaled image come from those of its source.

#include <cstdint>
#include <vector>

namespace Velmar {

// One scaled sample: the source samples between the two, counted whole, and these with their weights. They
// may be the same one.
struct PixScaleWeight {
    float firstWeight;
    float lastWeight;
    int32_t firstIndex;
    int32_t lastIndex;

    friend bool operator==(const PixScaleWeight&, const PixScaleWeight&) = default;
};

// For fewer samples than the source has: what each covers of it. The sum of its weights is sourceCount /
// count.
std::vector<PixScaleWeight> BuildAreaWeights(int32_t count, int32_t sourceCount, int32_t sourceStart);

// For more: the place between the two nearest ones. The first and the last lie on the source's.
std::vector<PixScaleWeight> BuildLinearWeights(int32_t count, int32_t sourceCount, int32_t sourceStart);

class ScaleAxis {
public:
    enum Mode { kCopy, kArea, kLinear };

    ScaleAxis() = default;
    ScaleAxis(int32_t start, int32_t end, int32_t sourceStart, int32_t sourceEnd);

    Mode GetMode() const { return m_mode; }
    double GetFactor() const { return m_factor; }  // makes a mean of an area's sum

    // The weights from a scaled sample on; null in copy mode.
    const PixScaleWeight* GetWeights(int32_t position) const
    {
        return m_mode == kCopy ? nullptr : m_weights.data() + (position - m_start);
    }
    int32_t GetFirstSource(int32_t position) const;
    int32_t GetLastSource(int32_t position) const;

private:
    Mode m_mode = kCopy;
    int32_t m_start = 0;
    int32_t m_sourceStart = 0;
    float m_factor = 1;
    std::vector<PixScaleWeight> m_weights;
};

}  // namespace Velmar
