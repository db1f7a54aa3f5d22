#include "foundation/run/time.h"

namespace Velmar {

double GetTimeSeconds()
{
    return MillisecondsToSeconds(GetTickCount64());
}
double TicksToClockSeconds(DWORD ticks)
{
    return MillisecondsToSeconds(WidenTickCount(ticks, GetTickCount64()));
}

}  // namespace Velmar
