#include "standin/host/imports.h"

#include "foundation/base/platform.h"

#include <algorithm>
#include <string_view>

namespace StandIn {

namespace {

void Replace(ULONGLONG& import, void* routine)
{
    DWORD protection = 0;
    VirtualProtect(&import, sizeof(import), PAGE_READWRITE, &protection);
    import = reinterpret_cast<ULONGLONG>(routine);
    VirtualProtect(&import, sizeof(import), protection, &protection);
}

}  // namespace

void ReplaceImports(void* library, std::span<const Import> replacements)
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
            const auto* import =
                reinterpret_cast<const IMAGE_IMPORT_BY_NAME*>(base + names->u1.AddressOfData);
            const std::string_view name = reinterpret_cast<const char*>(import->Name);
            const auto replacement = std::ranges::find(replacements, name, &Import::name);
            if (replacement != replacements.end())
                Replace(addresses->u1.Function, replacement->routine);
        }
    }
}

}  // namespace StandIn
