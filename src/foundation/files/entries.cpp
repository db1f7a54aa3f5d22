#include "foundation/files/entries.h"

#include "foundation/files/file_error.h"
#include "foundation/files/path_block.h"
#include "foundation/files/volume.h"
#include "foundation/text/string_iterator.h"

namespace Velmar {

namespace {

bool IsFolderAttribute(DWORD attributes)
{
    return attributes & FILE_ATTRIBUTE_DIRECTORY;
}

uint64_t Join(DWORD high, DWORD low)
{
    return uint64_t{high} << 32 | low;
}

uint64_t ToStamp(const FILETIME& time)
{
    return Join(time.dwHighDateTime, time.dwLowDateTime);
}

// The last component, of a folder's path too; nothing for a root.
std::wstring_view FindName(std::wstring_view path)
{
    const auto parts = SplitPathBlock(path);
    if (parts.name.empty() && !parts.folders.empty())
        return FindName(path.substr(0, path.size() - 1));
    return path.substr(parts.root.size() + parts.folders.size());
}

}  // namespace

CVolEntryInfo::CVolEntryInfo(const CVolEntry& entry)
{
    entry.GetInfo(*this);
}

CVolEntry::CVolEntry(const CString& path)
    : m_path(ToPathBlock(path))
{
    OSThrowFalse(CVolEntry::Exists(), ERROR_FILE_NOT_FOUND, m_path);
}

CVolEntry::CVolEntry(const CDirectory& folder, const CString& name)
    : m_path(folder.GetChildPathBlock(name))
{
    OSThrowFalse(CVolEntry::Exists(), ERROR_FILE_NOT_FOUND, m_path);
}

CVolEntry CVolEntry::Find(const CString& path)
{
    CVolEntry entry;
    entry.m_path = ToPathBlock(path);
    return entry.Exists() ? entry : CVolEntry();
}

CVolEntry CVolEntry::Find(const CDirectory& folder, const CString& name)
{
    return Find(folder.GetChildPathBlock(name));
}

bool CVolEntry::Exists() const
{
    return GetFileAttributesW(m_path.c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool CVolEntry::IsFile() const
{
    return !IsFolderAttribute(GetFileAttributesW(m_path.c_str()));  // an invalid one has every bit
}

bool CVolEntry::IsDirectory() const
{
    const DWORD attributes = GetFileAttributesW(m_path.c_str());
    return attributes != INVALID_FILE_ATTRIBUTES && IsFolderAttribute(attributes);
}

bool CVolEntry::IsSameAs(const CVolEntry& other) const
{
    std::wstring path = m_path;
    std::wstring otherPath = other.m_path;
    StripTrailingBackslash(path);
    StripTrailingBackslash(otherPath);
    return path == otherPath;
}

CString CVolEntry::GetName() const
{
    const auto name = FindName(m_path);
    return name.empty() && !m_path.empty() ? CVolume(*this).GetLabel()
                                           : CString::CreateFromWideChars(name.data(), name.size());
}

CString CVolEntry::GetBaseName() const
{
    return SplitFileName(GetName()).base;
}

CString CVolEntry::GetExtension() const
{
    return SplitFileName(GetName()).extension;
}

FourCharCode CVolEntry::GetFileType() const
{
    const CString extension = GetExtension();
    if (extension.GetLength() > sizeof(FourCharCode))
        return 0;
    FourCharCode type = 0;
    int shift = 24;
    for (CStringIterator character(extension); character.NotAtEnd(); character.Next(), shift -= 8) {
        const char32_t codePoint = character.GetChar();
        if (codePoint >= ' ' && codePoint <= '~')
            type |= static_cast<FourCharCode>(codePoint) << shift;
    }
    return type;
}

uint32_t CVolEntry::GetDepth() const
{
    std::wstring root;
    return GetAncestorPathBlock(m_path, UINT32_MAX, root);
}

CDirectory CVolEntry::GetParent() const
{
    return CDirectory(*this, 1);
}

void CVolEntry::GetInfo(CVolEntryInfo& info) const
{
    WIN32_FILE_ATTRIBUTE_DATA data = {};
    const bool isKnown = GetFileAttributesExW(m_path.c_str(), GetFileExInfoStandard, &data);
    info.creationTime = ToStamp(data.ftCreationTime);
    info.modificationTime = ToStamp(data.ftLastWriteTime);
    info.accessTime = ToStamp(data.ftLastAccessTime);
    if (!isKnown)
        return;
    info.size = Join(data.nFileSizeHigh, data.nFileSizeLow);
    info.isDirectory = IsFolderAttribute(data.dwFileAttributes);
    info.isReadOnly = data.dwFileAttributes & FILE_ATTRIBUTE_READONLY;
    info.isHidden = data.dwFileAttributes & FILE_ATTRIBUTE_HIDDEN;
}

void CVolEntry::GetTimes(uint64_t& creation, uint64_t& modification, uint64_t& access) const
{
    const CVolEntryInfo info(*this);
    creation = info.creationTime;
    modification = info.modificationTime;
    access = info.accessTime;
}

CFile CVolEntry::AsFile() const
{
    CFile file;
    if (IsFile())
        file.SetPathBlock(m_path);
    return file;
}

CDirectory CVolEntry::AsDirectory() const
{
    return IsDirectory() ? CDirectory(*this) : CDirectory();
}

void CVolEntry::Delete() const
{
    if (IsDirectory())
        CDirectory(*this).Delete();
    else
        Remove();
}

void CVolEntry::Remove() const
{
    const auto remove = IsDirectory() ? RemoveDirectoryW : DeleteFileW;
    std::wstring path = m_path;
    StripTrailingBackslash(path);  // of a link, the link itself
    OSThrowLastFalse(remove(path.c_str()), path);
}

CVolEntry CVolEntry::CopyTo(const CDirectory& folder, bool overwrite) const
{
    std::wstring path = folder.GetPathBlock();
    EnsureTrailingBackslash(path);
    return CopyToPathBlock(path.append(FindName(m_path)), overwrite);
}

CVolEntry CVolEntry::CopyTo(const CDirectory& folder, const CString& name, bool overwrite) const
{
    return CopyToPathBlock(folder.GetChildPathBlock(name), overwrite);
}

CVolEntry CVolEntry::CopyToPathBlock(const std::wstring& path, bool overwrite) const
{
    CVolEntry copy;
    if (IsDirectory()) {
        // A folder would be copied into its copy without end.
        if (IsInFolder(path, m_path))
            return copy;
        copy.m_path = path;
        if (!copy.IsDirectory() && !CreateDirectoryW(path.c_str(), nullptr)) {
            const DWORD failure = GetLastError();
            OSThrowFalse(copy.IsDirectory(), failure, path);  // somebody else may have made it
        }
        for (const CVolEntry& entry : CDirectory(*this).GetEntries())
            entry.CopyTo(CDirectory(copy), overwrite);
        return copy;
    }
    if (CopyFileW(m_path.c_str(), path.c_str(), !overwrite))
        copy.m_path = path;
    else
        OSThrowLastFalse(!overwrite && GetLastError() == ERROR_FILE_EXISTS, path);
    return copy;
}

CFile::CFile(const CString& path)
{
    SetPathBlock(ToPathBlock(path));
    OSThrowFalse(Exists(), ERROR_FILE_NOT_FOUND, GetPathBlock());
}

CFile::CFile(const CDirectory& folder, const CString& name, bool create)
{
    const std::wstring path = folder.GetChildPathBlock(name);
    SetPathBlock(path);
    DWORD failure = ERROR_FILE_NOT_FOUND;
    if (create && !CVolEntry::Exists()) {
        const HANDLE file = CreateFileW(path.c_str(), GENERIC_READ | GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS,
                                        FILE_ATTRIBUTE_NORMAL | FILE_FLAG_RANDOM_ACCESS, nullptr);
        if (file == INVALID_HANDLE_VALUE)
            failure = GetLastError();
        else
            CloseHandle(file);
    }
    OSThrowFalse(Exists(), failure, path);  // somebody else may have made it
}

uint64_t GetSystemTimeStamp()
{
    FILETIME now;
    GetSystemTimeAsFileTime(&now);
    return ToStamp(now);
}

}  // namespace Velmar
