#pragma once
// The host's support library, LumenoSupport.dll, which the module imports by name: fixed-point arithmetic,
// the thread pool for pixel work, and file access for the formats.

#include "host/records.h"

#ifndef LUMENO_SUPPORT
#define LUMENO_SUPPORT __declspec(dllimport)
#endif

extern "C" {

// Products and quotients are rounded to the nearest and pinned to the 32-bit range. A division by zero gives
// the largest value with the dividend's sign.
LUMENO_SUPPORT Fixed FixMul(Fixed a, Fixed b);
LUMENO_SUPPORT Fixed FixDiv(Fixed dividend, Fixed divisor);
LUMENO_SUPPORT Fixed FixRatio(int16_t dividend, int16_t divisor);
LUMENO_SUPPORT int32_t FixRound(Fixed value);
LUMENO_SUPPORT double Fix2X(Fixed value);
LUMENO_SUPPORT Fixed X2Fix(double value);
LUMENO_SUPPORT Fixed Frac2Fix(Fraction value);
LUMENO_SUPPORT Fraction FracMul(int32_t a, Fraction b);  // in the scale of the first
LUMENO_SUPPORT Fraction FracDiv(int32_t dividend, int32_t divisor);
LUMENO_SUPPORT Fraction FracSin(Fixed radians);
LUMENO_SUPPORT Fraction FracCos(Fixed radians);

// A pool of workers, each with a parameter block of its own. Worker 0 runs on the calling thread.
using ThreadPool = struct HostThreadPool*;
using ThreadWorker = void (*)(void* block, int32_t index, int32_t count);

LUMENO_SUPPORT ThreadPool PIThreadsInit(int32_t blockSize);
LUMENO_SUPPORT ThreadPool PIThreadsInitWithThreadCount(int32_t blockSize, int32_t count);
LUMENO_SUPPORT int32_t PIThreadsGetNumThreads(ThreadPool pool);
LUMENO_SUPPORT void* PIThreadsGetParamsPtr(ThreadPool pool, int32_t index);
// Calls the worker once for each block and returns when all have returned. With a block and no pool it
// calls the worker once, with that block.
LUMENO_SUPPORT void PIThreadsDoAll(void* block, ThreadPool pool, ThreadWorker worker);
LUMENO_SUPPORT void PIThreadsEndThreads(ThreadPool pool);

// Files of the open document. A short read updates the count and answers kEndOfFile.
using FileRef = struct HostFileReference*;

LUMENO_SUPPORT FileRef FastOpen(FormatRecord* record, int32_t write);  // null on failure
LUMENO_SUPPORT ResultCode FastClose(FileRef file);
LUMENO_SUPPORT ResultCode FastRead(FileRef file, int32_t* count, void* buffer);
LUMENO_SUPPORT ResultCode FastWrite(FileRef file, int32_t count, const void* buffer);
// From the start (0) or from the current position (1).
LUMENO_SUPPORT ResultCode FastSetPosition(FileRef file, int16_t origin, int64_t offset);
LUMENO_SUPPORT int64_t FastGetPosition(FileRef file);
LUMENO_SUPPORT ResultCode FastGetFileSize(FileRef file, int64_t* size);
}
