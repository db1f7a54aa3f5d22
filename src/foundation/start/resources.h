#pragma once
// A module's resources, found by their order. The resource reader of the imaging layer defines these.

#include "foundation/base/platform.h"
#include "foundation/memory/block.h"

#include <cstdint>

namespace Velmar {

struct CResourceRef {
    HMODULE module;
};

uint32_t CountResourcesOfType(const CResourceRef& resources, const char* type);

// Copies the resource that the system names at this index. False, and an empty block, when there is none.
bool LoadResourceByIndex(const CResourceRef& resources, CBlock& data, const char* type, uint32_t index);

}  // namespace Velmar
