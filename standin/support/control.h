#pragma once
// What the stand-in host asks of its support library beyond what plug-ins call: what is open, and to fail.

#include "host/support_library.h"

extern "C" {

// The gate hears of every call that opens something or moves bytes; true makes the call fail.
using SupportGate = bool (*)(const char* call);
LUMENO_SUPPORT void SupportSetGate(SupportGate gate);

// By this thread.
LUMENO_SUPPORT int32_t SupportOpenPools();
LUMENO_SUPPORT int32_t SupportOpenFiles();
}

// For the library itself.
bool MustFail(const char* call);
