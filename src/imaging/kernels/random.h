#pragma once

#include <cstdint>

namespace Velmar {

// What the next pseudo-random pixels come from.
extern uint32_t PixRandomSeed;

}  // namespace Velmar
