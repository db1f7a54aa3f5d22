#include "imaging/resources/resource_loader.h"

#include "foundation/error/system_list.h"
#include "foundation/start/library_entry.h"
#include "imaging/resources/resource_data_provider.h"

namespace Velmar {

namespace {

// A resource that is there may be empty.
bool CopyResource(HMODULE module, const char* type, const char* name, CBlock& data)
{
    data.Free();
    const HRSRC resource = FindResourceA(module, name, type);
    if (!resource)
        return false;
    const DWORD size = SizeofResource(module, resource);
    if (size == 0)
        return true;
    const HGLOBAL handle = LoadResource(module, resource);
    const void* bytes = handle ? LockResource(handle) : nullptr;
    if (bytes)
        data.AssignBytes(bytes, 0, size);
    return bytes;
}

// Calls the function with the name of every resource of the type, until it answers false.
template <class Function>
void ForEachResource(HMODULE module, const char* type, Function function)
{
    ForEachListed<HMODULE, const char*, char*>(
        [&](auto callback, LPARAM context) { EnumResourceNamesA(module, type, callback, context); },
        [&](HMODULE, const char*, const char* name) { return function(name); });
}

}  // namespace

CResourceRef GetResourceModule()
{
    return {GetModuleInstance()};
}

bool LoadResourceById(const CResourceRef& resources, CBlock& data, const char* type, uint16_t id)
{
    return CResourceDataProvider::Instance().LoadById(data, type, id) ||
           CopyResource(resources.module, type, MAKEINTRESOURCEA(id), data);
}

bool LoadResourceByName(const CResourceRef& resources, CBlock& data, const char* type, const char* name)
{
    return CResourceDataProvider::Instance().LoadByName(data, type, name) ||
           CopyResource(resources.module, type, name, data);
}

uint32_t CountResourcesOfType(const CResourceRef& resources, const char* type)
{
    uint32_t count = 0;
    ForEachResource(resources.module, type, [&](const char*) {
        ++count;
        return true;
    });
    return count;
}

bool LoadResourceByIndex(const CResourceRef& resources, CBlock& data, const char* type, uint32_t index)
{
    bool isFound = false;
    data.Free();
    ForEachResource(resources.module, type, [&](const char* name) {
        if (index-- != 0)
            return true;
        isFound = CopyResource(resources.module, type, name, data);
        return false;
    });
    return isFound;
}

std::vector<std::string> GetResourceTypes(const CResourceRef& resources)
{
    std::vector<std::string> types;
    ForEachListed<HMODULE, char*>(
        [&](auto callback, LPARAM context) { EnumResourceTypesA(resources.module, callback, context); },
        [&](HMODULE, const char* type) {
            types.push_back(IS_INTRESOURCE(type) ? "#" + std::to_string(reinterpret_cast<uintptr_t>(type))
                                                 : type);
            return true;
        });
    return types;
}

}  // namespace Velmar
