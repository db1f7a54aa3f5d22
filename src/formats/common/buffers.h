#pragma once

#include "host/memory/lent_memory.h"

#include <cstdint>
#include <initializer_list>

namespace Project {

// The product of sizes that aren't negative. One that is too large for the type is larger than any buffer.
int64_t SizeOf(std::initializer_list<int64_t> factors);

}  // namespace Project
