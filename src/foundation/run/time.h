#pragma once
// Times are doubles in seconds, counted from the start of the system.

#include "foundation/base/platform.h"
#include "foundation/math/geometry.h"

namespace Velmar {

double GetTimeSeconds();

// Window messages carry the low 32 bits of the system's milliseconds, which start again after 49.7 days. This
// gives the full count that is nearest to now.
constexpr uint64_t WidenTickCount(uint32_t ticks, uint64_t now)
{
    return now + static_cast<int32_t>(ticks - static_cast<uint32_t>(now));
}

double TicksToClockSeconds(DWORD ticks);
inline double MessageTimeSeconds(const MSG& message)
{
    return TicksToClockSeconds(message.time);
}

inline double GetDoubleClickSeconds()
{
    return GetDoubleClickTime() / 1000.0;
}
inline double GetCaretBlinkSeconds()
{
    return GetCaretBlinkTime() / 1000.0;
}

// Lengths of time in whole units, rounded; a tick is a sixtieth of a second.
inline int64_t SecondsToMilliseconds64(double seconds)
{
    return static_cast<int64_t>(RoundHalfAwayFromZero(seconds * 1000));
}
inline int32_t SecondsToMilliseconds(double seconds)
{
    return static_cast<int32_t>(SecondsToMilliseconds64(seconds));
}
inline uint32_t SecondsToHundredths(double seconds)
{
    return static_cast<uint32_t>(RoundHalfAwayFromZero(seconds * 100));
}
inline uint32_t SecondsToTenths(double seconds)
{
    return static_cast<uint32_t>(RoundHalfAwayFromZero(seconds * 10));
}
inline uint32_t SecondsToTicks(double seconds)
{
    return static_cast<uint32_t>(RoundHalfAwayFromZero(seconds * 60));
}

constexpr double MillisecondsToSeconds(double count)
{
    return count / 1000;
}
constexpr double HundredthsToSeconds(double count)
{
    return count / 100;
}
constexpr double TenthsToSeconds(double count)
{
    return count / 10;
}
constexpr double TicksToSeconds(double count)
{
    return count / 60;
}

}  // namespace Velmar
