#pragma once
// The host's classic memory calls, emulated over the system's global memory: handles (a pointer to the master
// pointer to the data), plain pointers and the last memory error. All memory starts as zeros and stays where
// it is until it is resized. For the thread that the host calls on; nothing here throws.

#include "host/records.h"

Handle NewHandle(int32_t size);  // null when out of memory
Handle NewHandleAlias(int32_t size);
ResultCode DisposeHandle(Handle handle);
int32_t GetHandleSize(Handle handle);
void SetHandleSize(Handle handle,
                   int32_t size);  // the outcome is in GetMemError; a failure keeps the old block
Handle HandToHand(Handle handle);  // a copy

// kNoError, kOutOfMemory, kNullHandle, or kFreedHandle for resizing a null handle.
ResultCode GetMemError();

void* NewPtrClear(int32_t size);  // null when out of memory
void* NewPtrClearAlias(int32_t size);
void DisposePtr(void* pointer);

int32_t TickCount();  // of 16 milliseconds
int32_t RandomNumber();
