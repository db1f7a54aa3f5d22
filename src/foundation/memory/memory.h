#pragma once
// Where the framework's memory comes from. Nothing here answers null for a failure: when the system has no
// memory, the virtual heap is asked once to give some back, and then a CSystemError is thrown. Every kind of
// memory is freed by its own function.

#include "foundation/base/platform.h"

#include <cstdint>

namespace Velmar {

void* AllocateMemory(uint64_t count, bool clear);
void* AllocateMemoryNoClear(uint64_t count);
void* ReallocateMemory(void* memory, uint64_t count);  // null allocates
void FreeMemory(void* memory);

// The same from the process heap, which the system's own calls know.
void* HeapAllocate(uint64_t count, bool clear);
void* HeapReallocate(void* memory, uint64_t count);
void HeapFreeBlock(void* memory);
uint64_t HeapBlockSize(const void* memory);  // 0 for null

// Movable global memory, as the clipboard and drag and drop hand it over.
HGLOBAL GlobalAllocateHandle(uint64_t count);
HGLOBAL GlobalReallocateHandle(HGLOBAL handle, uint64_t count);
void GlobalFreeHandle(HGLOBAL handle);
void* GlobalLockHandle(HGLOBAL handle);
void GlobalUnlockHandle(HGLOBAL handle);
uint64_t GlobalHandleSize(HGLOBAL handle);
HGLOBAL GlobalHandleOf(const void* memory);

// The ranges may overlap. Mind the order of the arguments.
void MoveBytes(const void* source, void* destination, uint64_t count);

uint64_t GetPhysicalMemory();  // of the machine, in bytes

// Makes room for an allocation of so many bytes; false when the thread has no virtual heap to take it from.
// Defined with the virtual heap.
bool ReserveFromVirtualHeap(uint64_t count);

}  // namespace Velmar
