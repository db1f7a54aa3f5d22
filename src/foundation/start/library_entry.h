#pragma once
// What the system tells the module when it is loaded.

#include "foundation/base/platform.h"

namespace Velmar {

HINSTANCE GetModuleInstance();      // the module itself, where its resources are
HMODULE GetModuleHandleCached();    // the host's program
HANDLE GetProcessHeapCached();

}  // namespace Velmar
