#include "foundation/memory/memory.h"

#include "foundation/error/exception.h"
#include "foundation/memory/guard.h"
#include "foundation/start/library_entry.h"

#include <cstdlib>
#include <cstring>

namespace Velmar {

namespace {

// Tries once more when the virtual heap could make room. The answer may still be null.
template <class Allocate>
auto AllocateTwice(uint64_t count, Allocate allocate)
{
    auto memory = allocate();
    if (!memory && ReserveFromVirtualHeap(count))
        memory = allocate();
    return memory;
}

}  // namespace

void* AllocateMemory(uint64_t count, bool clear)
{
    void* memory = AllocateTwice(count, [=] { return clear ? std::calloc(1, count) : std::malloc(count); });
    if (count != 0)
        OSThrowNull(memory);
    return memory;
}

void* AllocateMemoryNoClear(uint64_t count)
{
    return AllocateMemory(count, false);
}

void* ReallocateMemory(void* memory, uint64_t count)
{
    if (!memory)
        return AllocateMemoryNoClear(count);
    if (count == 0)
        return std::realloc(memory, 0);
    void* moved = AllocateTwice(count, [=] { return std::realloc(memory, count); });
    OSThrowNull(moved);
    return moved;
}

void FreeMemory(void* memory)
{
    std::free(memory);
}

void* HeapAllocate(uint64_t count, bool clear)
{
    const DWORD flags = clear ? HEAP_ZERO_MEMORY : 0;
    void* memory = AllocateTwice(count, [=] { return HeapAlloc(GetProcessHeapCached(), flags, count); });
    OSThrowNull(memory);
    return memory;
}

void* HeapReallocate(void* memory, uint64_t count)
{
    if (!memory)
        return HeapAllocate(count, false);
    if (HeapBlockSize(memory) == count)
        return memory;
    void* moved = AllocateTwice(count, [=] { return HeapReAlloc(GetProcessHeapCached(), 0, memory, count); });
    OSThrowLastNull(moved);
    return moved;
}

void HeapFreeBlock(void* memory)
{
    if (memory)
        HeapFree(GetProcessHeapCached(), 0, memory);
}

uint64_t HeapBlockSize(const void* memory)
{
    if (!memory)
        return 0;
    const SIZE_T size = HeapSize(GetProcessHeapCached(), 0, memory);
    return size == static_cast<SIZE_T>(-1) ? 0 : size;
}

HGLOBAL GlobalAllocateHandle(uint64_t count)
{
    HGLOBAL handle = AllocateTwice(count, [=] { return GlobalAlloc(GMEM_MOVEABLE, count); });
    OSThrowLastNull(handle);
    return handle;
}

HGLOBAL GlobalReallocateHandle(HGLOBAL handle, uint64_t count)
{
    if (!handle)
        return GlobalAllocateHandle(count);
    if (GlobalSize(handle) == count)
        return handle;
    HGLOBAL resized = AllocateTwice(count, [=] { return GlobalReAlloc(handle, count, 0); });
    OSThrowLastNull(resized);
    return resized;
}

void GlobalFreeHandle(HGLOBAL handle)
{
    if (handle)
        GlobalFree(handle);
}

void* GlobalLockHandle(HGLOBAL handle)
{
    return handle ? GlobalLock(handle) : nullptr;
}

void GlobalUnlockHandle(HGLOBAL handle)
{
    if (handle)
        GlobalUnlock(handle);
}

uint64_t GlobalHandleSize(HGLOBAL handle)
{
    return handle ? GlobalSize(handle) : 0;
}

HGLOBAL GlobalHandleOf(const void* memory)
{
    return memory ? GlobalHandle(memory) : nullptr;
}

void MoveBytes(const void* source, void* destination, uint64_t count)
{
    if (count != 0)
        std::memmove(destination, source, count);
}

uint64_t GetPhysicalMemory()
{
    MEMORYSTATUS status{};
    status.dwLength = sizeof status;
    GlobalMemoryStatus(&status);
    return status.dwTotalPhys;
}

}  // namespace Velmar
