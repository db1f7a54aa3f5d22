// Where the application object keeps its blobs: in files and in the registry.

#include "foundation/error/exception.h"
#include "foundation/files/entries.h"
#include "foundation/files/file_container.h"
#include "foundation/files/path_block.h"
#include "foundation/run/process.h"

#include <memory>

namespace Velmar {

namespace {

struct KeyCloser {
    using pointer = HKEY;
    void operator()(HKEY key) const { RegCloseKey(key); }
};
using RegistryKey = std::unique_ptr<HKEY, KeyCloser>;

void ReadRegistryValue(const std::wstring& path, const std::wstring& name, CMemoryContainer& blob)
{
    HKEY opened = nullptr;
    OSThrow(RegOpenKeyExW(HKEY_CURRENT_USER, path.c_str(), 0, KEY_QUERY_VALUE, &opened));
    const RegistryKey key(opened);
    DWORD size = 0;
    OSThrow(RegQueryValueExW(key.get(), name.c_str(), nullptr, nullptr, nullptr, &size));
    blob.SetSize(size);
    if (size)
        OSThrow(RegQueryValueExW(key.get(), name.c_str(), nullptr, nullptr, blob.GetData(), &size));
}

void WriteRegistryValue(const std::wstring& path, const std::wstring& name, const CMemoryContainer& blob)
{
    HKEY created = nullptr;
    OSThrow(RegCreateKeyExW(HKEY_CURRENT_USER, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE,
                            KEY_SET_VALUE, nullptr, &created, nullptr));
    const RegistryKey key(created);
    OSThrowFalse(blob.GetSize() != 0, ERROR_NO_DATA);
    OSThrow(RegSetValueExW(key.get(), name.c_str(), 0, REG_BINARY, blob.GetData(),
                           static_cast<DWORD>(blob.GetSize())));
}

void ReadFileInto(const CFile& file, CMemoryContainer& blob)
{
    CFileContainer source(file, kOpen_ReadShared);
    blob.CopyFrom(source);
    blob.SetReadPosition(0);
}

void WriteFileFrom(const CFile& file, const CMemoryContainer& blob)
{
    CFilePort port(file, kOpen_ReadWrite);
    port.SetSize(blob.GetSize());
    port.WriteAt(blob.GetData(), blob.GetSize(), 0);
}

}  // namespace

CDirectory CProcess::GetPreferencesFolder() const
{
    return CDirectory(kFolder_AppData);
}

bool CProcess::ReadPreferences(const CString& registryPath, const CString& valueName, const CString& fileName,
                               CMemoryContainer& blob, PreferencePlace place)
{
    try {
        blob.SetSize(0);
        if (place == kPreferences_Registry)
            ReadRegistryValue(ToPathBlock(registryPath), ToPathBlock(valueName), blob);
        else
            ReadFileInto(CFile(GetPreferencesFolder(), fileName, false), blob);
        return blob.GetSize() != 0;
    } catch (...) {
        blob.SetSize(0);
        return false;
    }
}

bool CProcess::WritePreferences(const CString& registryPath, const CString& valueName,
                                const CString& fileName, const CMemoryContainer& blob, PreferencePlace place)
{
    try {
        if (place == kPreferences_Registry)
            WriteRegistryValue(ToPathBlock(registryPath), ToPathBlock(valueName), blob);
        else
            WriteFileFrom(CFile(GetPreferencesFolder(), fileName, true), blob);
        return true;
    } catch (...) {
        return false;
    }
}

}  // namespace Velmar
