#include "standin/host/module_memory.h"

#include "foundation/base/platform.h"

#include "standin/host/host.h"
#include "standin/host/imports.h"

#include <atomic>

namespace StandIn {

namespace {

std::atomic<int32_t> blocks = 0;

HGLOBAL WINAPI AllocateGlobal(UINT flags, SIZE_T size)
{
    const HGLOBAL block = TheHost().calls.Enter("allocation") ? nullptr : GlobalAlloc(flags, size);
    if (block)
        ++blocks;
    return block;
}

HGLOBAL WINAPI ReallocateGlobal(HGLOBAL block, SIZE_T size, UINT flags)
{
    return TheHost().calls.Enter("allocation") ? nullptr : GlobalReAlloc(block, size, flags);
}

HGLOBAL WINAPI FreeGlobal(HGLOBAL block)
{
    if (block)
        --blocks;
    return GlobalFree(block);
}

}  // namespace

void WatchMemoryOf(void* library)
{
    const Import routines[] = {{"GlobalAlloc", AddressOf(AllocateGlobal)},
                               {"GlobalReAlloc", AddressOf(ReallocateGlobal)},
                               {"GlobalFree", AddressOf(FreeGlobal)}};
    ReplaceImports(library, routines);
}

int32_t BlocksOfModule()
{
    return blocks;
}

}  // namespace StandIn
