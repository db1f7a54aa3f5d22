#include "foundation/start/library_entry.h"

// The linker's name for the place where the module begins, which is what the system calls its instance.
extern "C" IMAGE_DOS_HEADER __ImageBase;

namespace Velmar {

namespace {

// Hosts may unload the library after each use, but the compiler's run-time library never gives back the
// thread-local slot that it takes at each loading, and there are some thousand. So the first loading lasts.
[[maybe_unused]] const bool staysLoaded = [] {
    HMODULE module = nullptr;
    return GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_PIN | GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
                              reinterpret_cast<const wchar_t*>(&__ImageBase), &module) != FALSE;
}();

}  // namespace

HINSTANCE GetModuleInstance()
{
    return reinterpret_cast<HINSTANCE>(&__ImageBase);
}

HANDLE GetProcessHeapCached()
{
    static const HANDLE heap = GetProcessHeap();
    return heap;
}

}  // namespace Velmar
