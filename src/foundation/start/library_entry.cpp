#include "foundation/start/library_entry.h"

// The linker's name for the place where the module begins, which is what the system calls its instance.
extern "C" IMAGE_DOS_HEADER __ImageBase;

namespace Velmar {

HINSTANCE GetModuleInstance()
{
    return reinterpret_cast<HINSTANCE>(&__ImageBase);
}

HMODULE GetModuleHandleCached()
{
    static const HMODULE program = GetModuleHandleW(nullptr);
    return program;
}

HANDLE GetProcessHeapCached()
{
    static const HANDLE heap = GetProcessHeap();
    return heap;
}

}  // namespace Velmar
