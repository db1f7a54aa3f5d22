#pragma once
// Functions that not every version of the system has. Importing one would keep the module from being loaded
// where it's missing.

#include "foundation/base/platform.h"

namespace Velmar {

// Null when the system lacks it. Its library stays loaded.
template <class Function>
Function FindSystemFunction(const wchar_t* library, const char* name)
{
    const HMODULE module = LoadLibraryExW(library, nullptr, LOAD_LIBRARY_SEARCH_SYSTEM32);
    return module ? reinterpret_cast<Function>(reinterpret_cast<void*>(GetProcAddress(module, name)))
                  : nullptr;
}

}  // namespace Velmar
