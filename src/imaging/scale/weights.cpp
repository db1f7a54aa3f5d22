#include "imaging/scale/weights.h"

namespace Velmar {

std::vector<PixScaleWeight> BuildAreaWeights(int32_t count, int32_t sourceCount, int32_t sourceStart)
{
    std::vector<PixScaleWeight> weights(count);
    int32_t index = sourceStart;
    double previousPosition = 0;
    double rest = 0;       // of the source sample where the one before ends,
    float sharedPart = 0;  // which is this one's, too
    for (int32_t i = 0; i < count; ++i) {
        PixScaleWeight& weight = weights[i];
        weight.firstIndex = sharedPart > 0 ? index - 1 : index;
        weight.firstWeight = sharedPart > 0 ? sharedPart : 1;

        const double position = static_cast<double>(i + 1) * sourceCount / count;
        double span = position - previousPosition - rest;
        previousPosition = position;
        for (; span > 1; span -= 1)
            ++index;
        const auto lastPart = static_cast<float>(span);
        weight.lastIndex = lastPart > 0 ? index : index - 1;
        weight.lastWeight = lastPart > 0 ? lastPart : 1;

        ++index;
        rest = 1 - span;
        sharedPart = static_cast<float>(1.0 - lastPart);
    }
    return weights;
}

std::vector<PixScaleWeight> BuildLinearWeights(int32_t count, int32_t sourceCount, int32_t sourceStart)
{
    std::vector<PixScaleWeight> weights(count);
    for (int32_t i = 0; i < count; ++i) {
        const double position = static_cast<double>(i) * (sourceCount - 1) / (count - 1);
        const auto whole = static_cast<int32_t>(position);
        const auto part = static_cast<float>(position - whole);
        const int32_t index = sourceStart + whole;
        if (part <= 0)
            weights[i] = {1, 0, index, index};
        else if (part >= 1)
            weights[i] = {1, 0, index + 1, index + 1};
        else
            weights[i] = {static_cast<float>(1.0 - part), part, index, index + 1};
    }
    return weights;
}

ScaleAxis::ScaleAxis(int32_t start, int32_t end, int32_t sourceStart, int32_t sourceEnd)
    : m_start(start)
    , m_sourceStart(sourceStart)
{
    const int32_t count = end - start;
    const int32_t sourceCount = sourceEnd - sourceStart;
    if (count < sourceCount) {
        m_mode = kArea;
        m_factor = static_cast<float>(static_cast<double>(count) / sourceCount);
        m_weights = BuildAreaWeights(count, sourceCount, sourceStart);
    } else if (count > sourceCount) {
        m_mode = kLinear;
        m_weights = BuildLinearWeights(count, sourceCount, sourceStart);
    }
}

int32_t ScaleAxis::GetFirstSource(int32_t position) const
{
    const int32_t index = position - m_start;
    return m_mode == kCopy ? m_sourceStart + index : m_weights[index].firstIndex;
}

int32_t ScaleAxis::GetLastSource(int32_t position) const
{
    const int32_t index = position - m_start;
    return m_mode == kCopy ? m_sourceStart + index : m_weights[index].lastIndex;
}

}  // namespace Velmar
