#include "foundation/start/library_entry.h"

namespace Velmar {

namespace {
HINSTANCE moduleInstance;
HMODULE hostModule;
HANDLE processHeap;
}  // namespace

HINSTANCE GetModuleInstance() { return moduleInstance; }
HMODULE GetModuleHandleCached() { return hostModule; }
HANDLE GetProcessHeapCached() { return processHeap; }

}  // namespace Velmar

extern "C" BOOL WINAPI DllMain(HINSTANCE instance, DWORD reason, LPVOID)
{
    if (reason == DLL_PROCESS_ATTACH) {
        Velmar::moduleInstance = instance;
        Velmar::hostModule = GetModuleHandleW(nullptr);
        Velmar::processHeap = GetProcessHeap();
    }
    return TRUE;
}
