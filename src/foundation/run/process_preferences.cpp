// Where the application object keeps its blobs: in files and in the registry.

#include "foundation/error/exception.h"
#include "foundation/run/process.h"
#include "foundation/stream/container.h"

#include <memory>
#include <shlobj.h>

namespace Velmar {

namespace {

struct KeyCloser {
    using pointer = HKEY;
    void operator()(HKEY key) const { RegCloseKey(key); }
};
using RegistryKey = std::unique_ptr<HKEY, KeyCloser>;

struct FileCloser {
    using pointer = HANDLE;
    void operator()(HANDLE file) const { CloseHandle(file); }
};
using File = std::unique_ptr<HANDLE, FileCloser>;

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
    OSThrow(RegCreateKeyExW(HKEY_CURRENT_USER, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_SET_VALUE,
                            nullptr, &created, nullptr));
    const RegistryKey key(created);
    OSThrowFalse(blob.GetSize() != 0, ERROR_NO_DATA);
    OSThrow(RegSetValueExW(key.get(), name.c_str(), 0, REG_BINARY, blob.GetData(),
                           static_cast<DWORD>(blob.GetSize())));
}

File OpenFile(const std::wstring& path, DWORD access, DWORD disposition)
{
    const HANDLE file =
        CreateFileW(path.c_str(), access, FILE_SHARE_READ, nullptr, disposition, FILE_ATTRIBUTE_NORMAL, nullptr);
    OSThrowLastFalse(file != INVALID_HANDLE_VALUE);
    return File(file);
}

void ReadFileInto(const std::wstring& path, CMemoryContainer& blob)
{
    const File file = OpenFile(path, GENERIC_READ, OPEN_EXISTING);
    LARGE_INTEGER size;
    OSThrowLastFalse(GetFileSizeEx(file.get(), &size));
    OSThrowFalse(size.HighPart == 0, ERROR_FILE_TOO_LARGE);
    blob.SetSize(size.LowPart);
    DWORD count = 0;
    OSThrowLastFalse(ReadFile(file.get(), blob.GetData(), size.LowPart, &count, nullptr));
    OSThrowFalse(count == size.LowPart, ERROR_HANDLE_EOF);
}

void WriteFileFrom(const std::wstring& path, const CMemoryContainer& blob)
{
    const File file = OpenFile(path, GENERIC_WRITE, CREATE_ALWAYS);
    DWORD count = 0;
    OSThrowLastFalse(
        WriteFile(file.get(), blob.GetData(), static_cast<DWORD>(blob.GetSize()), &count, nullptr));
}

std::wstring Localized(CString text)
{
    return text.Localize().GetWString();
}

}  // namespace

CString CProcess::GetPreferencesFolder() const
{
    wchar_t path[MAX_PATH];
    OSThrow(SHGetFolderPathW(nullptr, CSIDL_APPDATA | CSIDL_FLAG_CREATE, nullptr, SHGFP_TYPE_CURRENT, path));
    return path;
}

bool CProcess::ReadPreferences(const CString& registryPath, const CString& valueName, const CString& fileName,
                               CMemoryContainer& blob, PreferencePlace place)
{
    try {
        blob.SetSize(0);
        if (place == kPreferences_Registry)
            ReadRegistryValue(Localized(registryPath), Localized(valueName), blob);
        else
            ReadFileInto(GetPreferencesFolder().GetWString() + L'\\' + Localized(fileName), blob);
        return blob.GetSize() != 0;
    } catch (...) {
        blob.SetSize(0);
        return false;
    }
}

bool CProcess::WritePreferences(const CString& registryPath, const CString& valueName, const CString& fileName,
                                const CMemoryContainer& blob, PreferencePlace place)
{
    try {
        if (place == kPreferences_Registry)
            WriteRegistryValue(Localized(registryPath), Localized(valueName), blob);
        else
            WriteFileFrom(GetPreferencesFolder().GetWString() + L'\\' + Localized(fileName), blob);
        return true;
    } catch (...) {
        return false;
    }
}

}  // namespace Velmar
