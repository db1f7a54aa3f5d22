#include "foundation/start/resources.h"

namespace Velmar {

namespace {

bool CopyResource(HMODULE module, HRSRC resource, CBlock& data)
{
    const DWORD size = resource ? SizeofResource(module, resource) : 0;
    const HGLOBAL handle = resource ? LoadResource(module, resource) : nullptr;
    const void* bytes = handle ? LockResource(handle) : nullptr;
    data.AssignBytes(bytes, 0, bytes ? size : 0);
    return bytes;
}

struct IndexSearch {
    uint32_t index;
    CBlock& data;
    bool isFound = false;
};

}  // namespace

uint32_t CountResourcesOfType(const CResourceRef& resources, const char* type)
{
    uint32_t count = 0;
    const auto countName = [](HMODULE, const char*, char*, LONG_PTR counted) -> BOOL {
        ++*reinterpret_cast<uint32_t*>(counted);
        return TRUE;
    };
    EnumResourceNamesA(resources.module, type, countName, reinterpret_cast<LONG_PTR>(&count));
    return count;
}

bool LoadResourceByIndex(const CResourceRef& resources, CBlock& data, const char* type, uint32_t index)
{
    IndexSearch search{index, data};
    const auto loadAtIndex = [](HMODULE module, const char* type, char* name, LONG_PTR parameter) -> BOOL {
        auto& search = *reinterpret_cast<IndexSearch*>(parameter);
        if (search.index-- != 0)
            return TRUE;
        search.isFound = CopyResource(module, FindResourceA(module, name, type), search.data);
        return FALSE;
    };
    EnumResourceNamesA(resources.module, type, loadAtIndex, reinterpret_cast<LONG_PTR>(&search));
    if (!search.isFound)
        data.Free();
    return search.isFound;
}

}  // namespace Velmar
