#include "standin/host/module_memory.h"

#include "foundation/base/platform.h"

#include "standin/host/host.h"

#include <atomic>
#include <cstring>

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

template <typename Function>
void* AddressOf(Function* function)
{
    return reinterpret_cast<void*>(function);
}

void* ReplacementFor(const char* name)
{
    const struct {
        const char* name;
        void* replacement;
    } routines[] = {{"GlobalAlloc", AddressOf(AllocateGlobal)},
                    {"GlobalReAlloc", AddressOf(ReallocateGlobal)},
                    {"GlobalFree", AddressOf(FreeGlobal)}};
    for (const auto& routine : routines) {
        if (std::strcmp(routine.name, name) == 0)
            return routine.replacement;
    }
    return nullptr;
}

void Replace(ULONGLONG& import, void* routine)
{
    DWORD protection = 0;
    VirtualProtect(&import, sizeof(import), PAGE_READWRITE, &protection);
    import = reinterpret_cast<ULONGLONG>(routine);
    VirtualProtect(&import, sizeof(import), protection, &protection);
}

}  // namespace

void WatchMemoryOf(void* library)
{
    auto* base = static_cast<char*>(library);
    const auto* image =
        reinterpret_cast<const IMAGE_NT_HEADERS*>(base + reinterpret_cast<IMAGE_DOS_HEADER*>(base)->e_lfanew);
    const auto& directory = image->OptionalHeader.DataDirectory[IMAGE_DIRECTORY_ENTRY_IMPORT];
    const auto* imports = reinterpret_cast<const IMAGE_IMPORT_DESCRIPTOR*>(base + directory.VirtualAddress);
    for (; imports->Name; ++imports) {
        const auto* names = reinterpret_cast<const IMAGE_THUNK_DATA*>(base + imports->OriginalFirstThunk);
        auto* addresses = reinterpret_cast<IMAGE_THUNK_DATA*>(base + imports->FirstThunk);
        for (; names->u1.AddressOfData; ++names, ++addresses) {
            if (IMAGE_SNAP_BY_ORDINAL(names->u1.Ordinal))
                continue;
            const auto* name = reinterpret_cast<const IMAGE_IMPORT_BY_NAME*>(base + names->u1.AddressOfData);
            if (void* replacement = ReplacementFor(reinterpret_cast<const char*>(name->Name)))
                Replace(addresses->u1.Function, replacement);
        }
    }
}

int32_t BlocksOfModule()
{
    return blocks;
}

}  // namespace StandIn
