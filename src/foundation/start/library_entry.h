#pragma once
// The handles of the module and its surroundings.

#include "foundation/base/platform.h"

namespace Velmar {

HINSTANCE GetModuleInstance();  // the module itself, where its resources are
HANDLE GetProcessHeapCached();

}  // namespace Velmar
