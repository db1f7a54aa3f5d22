#pragma once
// The memory that the module takes from the system for itself: counted, and made to fail like the host's own
// calls, as "allocation".

#include <cstdint>

namespace StandIn {

// From now on the module's calls of the system's global memory pass through here.
void WatchMemoryOf(void* library);

// How many blocks the module holds.
int32_t BlocksOfModule();

}  // namespace StandIn
