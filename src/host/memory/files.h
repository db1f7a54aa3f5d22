#pragma once
// The host's classic file calls, emulated over a file handle of the system.

#include "host/records.h"

using NativeFile = void*;

enum FilePositionMode : int16_t {
    kPosition_FromStart,
    kPosition_FromCurrent,
    kPosition_FromEnd,  // always towards the start, whatever the offset's sign
};

// The count becomes the bytes that were moved.
ResultCode FileRead(NativeFile file, int32_t& count, void* buffer);
ResultCode FileWrite(NativeFile file, int32_t& count, const void* buffer);
ResultCode FileGetPosition(NativeFile file, int32_t& position);
ResultCode FileSetPosition(NativeFile file, FilePositionMode mode, int32_t offset);
