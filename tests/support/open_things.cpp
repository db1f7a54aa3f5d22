/*
 * Takes stock of what is open at this moment. CountOpenThings runs four counters that share no
 * state and ask anew at each call, so that a result from before some code can be compared with one
 * from after it. CountWindowClasses stands apart and asks about one module.
 */
#include "tests/support/open_things.h"

extern "C" const char* NTAPI RtlGetCurrentPeb();

namespace {

// The system gives out the lowest free number, and each question takes a while: a long gap is the end.
uint32_t CountHandles()
{
    // Numbers go up by 4, so 255 misses in a row end the search: after a last handle of 40, it
    // stops at 1064.
    constexpr uintptr_t kGap = 4 * 256;
    uint32_t count = 0;
    DWORD flags;
    for (uintptr_t handle = 4, last = 0; handle < last + kGap; handle += 4) {
        if (GetHandleInformation(reinterpret_cast<HANDLE>(handle), &flags)) {
            ++count;
            last = handle;
        }
    }
    return count;
}

// Wine has no answer to GetGuiResources, but the same table as the system.
uint32_t CountGdiObjects()
{
    struct Entry {
        uint64_t object;
        uint32_t owner;
        uint16_t unique;
        uint8_t type;
        uint8_t flags;
        uint64_t userPointer;
    };
    constexpr size_t kTableInProcessBlock = 0xF8;
    constexpr int kEntries = 0x4000;
    const auto* entries = *reinterpret_cast<const Entry* const*>(RtlGetCurrentPeb() + kTableInProcessBlock);
    uint32_t count = 0;
    for (int i = 0; entries && i < kEntries; ++i)
        count += entries[i].type != 0;
    return count;
}

uint32_t CountWindows()
{
    uint32_t count = 0;
    const auto add = [](HWND, LPARAM counter) -> BOOL {
        ++*reinterpret_cast<uint32_t*>(counter);
        return true;
    };
    EnumThreadWindows(GetCurrentThreadId(), add, reinterpret_cast<LPARAM>(&count));
    return count;
}

uint32_t CountHeapBlocks()
{
    uint32_t count = 0;
    PROCESS_HEAP_ENTRY entry = {};
    // Keeps other threads from changing the heap between two steps of the walk.
    HeapLock(GetProcessHeap());
    while (HeapWalk(GetProcessHeap(), &entry))
        count += (entry.wFlags & PROCESS_HEAP_ENTRY_BUSY) != 0;
    HeapUnlock(GetProcessHeap());
    return count;
}

}  // namespace

OpenThings CountOpenThings()
{
    return {CountHandles(), CountGdiObjects(), CountWindows(), CountHeapBlocks()};
}

uint32_t CountWindowClasses(HINSTANCE module)
{
    uint32_t count = 0;
    // Registered names have atoms from 0xC000 to 0xFFFF; after the last, the WORD wraps to 0 and
    // ends the loop.
    for (WORD atom = 0xC000; atom != 0; ++atom) {
        WNDCLASSEXW info;
        info.cbSize = sizeof(info);
        const wchar_t* name = MAKEINTRESOURCEW(atom);
        // What is found without a module too is the system's own, and isn't counted.
        count += GetClassInfoExW(module, name, &info) && !GetClassInfoExW(nullptr, name, &info);
    }
    return count;
}
