/*
 * Makes a striped pattern of eight rows that moves on by one row when Move finds that enough time
 * has passed.
 */
#include "drawing/paint/moving_stripes.h"

#include "foundation/run/time.h"

namespace Velmar {

namespace {

constexpr double kStepTime = 0.05;  // in seconds
constexpr uint32_t kPhaseCount = 8;

}  // namespace

CMovingStripes::CMovingStripes()
    : m_moveTime(GetTimeSeconds())
{
}

bool CMovingStripes::Move(double now)
{
    // A late call still moves by one step: after 0.2 seconds the phase grows by 1, not by 4.
    if (now - m_moveTime < kStepTime)
        return false;
    m_phase = (m_phase + 1) % kPhaseCount;
    m_moveTime = now;
    return true;
}

PaintPattern CMovingStripes::GetPattern() const
{
    constexpr uint8_t rows[kPhaseCount] = {0x87, 0xC3, 0xE1, 0xF0, 0x78, 0x3C, 0x1E, 0x0F};
    uint64_t pattern = 0;
    // The top row ends in the highest byte: phase 1 begins with 0xC3 and ends with 0x87.
    for (uint32_t row = 0; row < kPhaseCount; ++row)
        pattern = pattern << 8 | rows[(row + m_phase) % kPhaseCount];
    return {static_cast<uint32_t>(pattern >> 32), static_cast<uint32_t>(pattern)};
}

}  // namespace Velmar
