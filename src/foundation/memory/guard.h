#pragma once
// The checked build's memory: every block ends against an unreadable page, so that a write too far stops the
// program on the spot. Blocks are aligned to 16 bytes, so up to 15 may lie before the page; what is written
// there shows when the block is freed. The run-time library's heap, and with it operator new, needs nothing
// for that. A file that takes memory from the system's heaps for its own use includes this header after
// platform.h; memory that is handed to the system must come from the system itself.

#include <cstddef>

#ifdef LUMENO_CHECKED

namespace Velmar {

void* GuardedHeapAlloc(void* heap, unsigned long flags, size_t size);
void* GuardedHeapReAlloc(void* heap, unsigned long flags, void* block, size_t size);
int GuardedHeapFree(void* heap, unsigned long flags, void* block);
size_t GuardedHeapSize(void* heap, unsigned long flags, const void* block);

// Global memory never moves here, so a block's handle is its address.
void* GuardedGlobalAlloc(unsigned flags, size_t size);
void* GuardedGlobalReAlloc(void* block, size_t size, unsigned flags);
void* GuardedGlobalFree(void* block);
size_t GuardedGlobalSize(void* block);
inline void* GuardedGlobalHandle(const void* address)
{
    return const_cast<void*>(address);
}
inline void* GuardedGlobalLock(void* block)
{
    return block;
}
inline int GuardedGlobalUnlock(void*)
{
    return 0;
}

}  // namespace Velmar

#define HeapAlloc Velmar::GuardedHeapAlloc
#define HeapReAlloc Velmar::GuardedHeapReAlloc
#define HeapFree Velmar::GuardedHeapFree
#define HeapSize Velmar::GuardedHeapSize
#define GlobalAlloc Velmar::GuardedGlobalAlloc
#define GlobalReAlloc Velmar::GuardedGlobalReAlloc
#define GlobalFree Velmar::GuardedGlobalFree
#define GlobalSize Velmar::GuardedGlobalSize
#define GlobalHandle Velmar::GuardedGlobalHandle
#define GlobalLock Velmar::GuardedGlobalLock
#define GlobalUnlock Velmar::GuardedGlobalUnlock

#endif
