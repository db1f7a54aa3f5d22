#pragma once

#include <cstdint>

namespace Velmar {

// Whether the thread that asked first draws each monitor at that monitor's own scale.
bool IsPerMonitorAwareV2();

// Lets the calling thread do so from now on, and tells whether that worked. Later calls get the first answer.
bool TrySetThreadPerMonitorAwareV2();

// 8 where it does, else 2: the factor by which the filters enlarge their tiles on high-resolution systems.
int32_t GetDpiAwarenessFlag();

}  // namespace Velmar
