// Folders: what they hold, and where the system and the user have theirs.

#include "foundation/files/entries.h"
#include "foundation/files/file_error.h"
#include "foundation/files/path_block.h"
#include "foundation/run/process.h"

#include <memory>
#include <shlobj.h>

namespace Velmar {

namespace {

// HANDLE is a pointer already; without the alias unique_ptr would hold a pointer to a HANDLE.
struct SearchCloser {
    using pointer = HANDLE;
    void operator()(HANDLE search) const { FindClose(search); }
};
using Search = std::unique_ptr<HANDLE, SearchCloser>;

// The call fills a buffer with so much room. It answers how many units it has written, or, when there are
// more, how much room it needs.
template <class Call>
std::wstring AskForPath(Call call)
{
    std::wstring path(MAX_PATH, L'\0');
    for (;;) {
        // The extra unit is the string's own terminator. With 260 units the room is 261; an answer
        // of 300 enlarges the string and asks again with 301, and the next answer, 299 without the
        // terminator, is the final length.
        const DWORD room = static_cast<DWORD>(path.size()) + 1;
        const DWORD length = call(path.data(), room);
        OSThrowLastZero(length);
        path.resize(length);
        if (length < room)
            return path;
    }
}

std::wstring GetSpecialFolderPath(int csidl)
{
    auto* process = CProcess::Current();
    wchar_t path[MAX_PATH + 1];
    // The last argument makes a folder that doesn't exist yet. The call tells only that it failed,
    // so the code is a fixed one.
    OSThrowFalse(SHGetSpecialFolderPathW(process ? process->GetNativeOwner() : nullptr, path, csidl, true),
                 ERROR_PATH_NOT_FOUND);
    return path;
}

bool IsTemporary(FolderKind kind)
{
    return kind >= kFolder_Temporary && kind <= kFolder_TemporaryLast;
}

bool IsSameOnEveryVolume(FolderKind kind)
{
    return kind == kFolder_System || kind == kFolder_Windows || kind == kFolder_AppData ||
           kind == kFolder_LocalAppData || kind == kFolder_CommonAppData;
}

std::wstring AskForFolder(FolderKind kind)
{
    static constexpr struct {
        FolderKind kind;
        int csidl;
    } kSpecialFolders[] = {
        {kFolder_Desktop, CSIDL_DESKTOPDIRECTORY},
        {kFolder_Documents, CSIDL_PERSONAL},
        {kFolder_AppData, CSIDL_APPDATA},
        {kFolder_ProgramFiles, CSIDL_PROGRAM_FILES},
        {kFolder_CommonFiles, CSIDL_PROGRAM_FILES_COMMON},
        {kFolder_LocalAppData, CSIDL_LOCAL_APPDATA},
        {kFolder_CommonAppData, CSIDL_COMMON_APPDATA},
        {kFolder_ProgramFilesX86, CSIDL_PROGRAM_FILESX86},
        {kFolder_CommonFilesX86, CSIDL_PROGRAM_FILES_COMMONX86},
    };
    for (const auto& folder : kSpecialFolders) {
        if (folder.kind == kind)
            return GetSpecialFolderPath(folder.csidl);
    }
    if (kind == kFolder_System)
        return AskForPath(GetSystemDirectoryW);
    if (kind == kFolder_Windows)
        return AskForPath(GetWindowsDirectoryW);
    if (IsTemporary(kind))
        return AskForPath([](wchar_t* path, DWORD room) { return GetTempPathW(room, path); });
    // Kinds not handled above get the current folder.
    return AskForPath([](wchar_t* path, DWORD room) { return GetCurrentDirectoryW(room, path); });
}

std::wstring GetFolderPath(FolderKind kind)
{
    std::wstring path = AskForFolder(kind);
    ToBackslashes(path);
    EnsureTrailingBackslash(path);
    return path;
}

// Whether the folder is a link to another one. Folders of cloud drives carry the same mark, but their
// contents are their own.
bool IsLink(std::wstring path)
{
    StripTrailingBackslash(path);  // else the other folder answers
    WIN32_FIND_DATAW found;
    const HANDLE search = FindFirstFileW(path.c_str(), &found);
    if (search == INVALID_HANDLE_VALUE)
        return false;
    // What was found describes the link itself, and dwReserved0 holds its tag. A mark without a
    // tag counts as a link, so that Delete leaves the contents alone.
    FindClose(search);
    // Not every system tells the kind of the mark.
    return found.dwFileAttributes & FILE_ATTRIBUTE_REPARSE_POINT &&
           (found.dwReserved0 == 0 || IsReparseTagNameSurrogate(found.dwReserved0));
}

}  // namespace

CDirectory::CDirectory(const CString& path)
{
    std::wstring block = ToPathBlock(path);
    EnsureTrailingBackslash(block);
    SetPathBlock(block);
    OSThrowFalse(Exists(), ERROR_DIRECTORY, block);
}

CDirectory::CDirectory(const CDirectory& parent, const CString& name, bool create)
{
    const std::wstring path = parent.GetChildPathBlock(name);
    SetPathBlock(path);
    DWORD failure = ERROR_DIRECTORY;
    // The failure is kept, not thrown at once, as only a folder that is still missing counts.
    // Denied access then comes out with its own code; where nothing was tried, ERROR_DIRECTORY
    // stays.
    if (create && !CVolEntry::Exists() && !CreateDirectoryW(path.c_str(), nullptr))
        failure = GetLastError();
    OSThrowFalse(Exists(), failure, path);  // somebody else may have made it
    SetPathBlock(path + L'\\');
}

// Takes the path unchecked and adds no backslash, so GetChildPathBlock and GetEntries see to that
// themselves.
CDirectory::CDirectory(const CVolEntry& entry)
    : CVolEntry(entry)
{
}

CDirectory::CDirectory(const CVolEntry& entry, uint32_t levels)
{
    std::wstring path;
    GetAncestorPathBlock(entry.GetPathBlock(), levels, path);
    SetPathBlock(std::move(path));
}

CDirectory::CDirectory(FolderKind kind)
{
    SetPathBlock(GetFolderPath(kind));
}

CDirectory::CDirectory(FolderKind kind, const CVolEntry& volumeRoot)
    : CDirectory(IsTemporary(kind) || IsSameOnEveryVolume(kind) ? kind : kFolder_Current)
{
    if (IsTemporary(kind) && !IsInFolder(GetPathBlock(), volumeRoot.GetPathBlock()))
        SetPathBlock(volumeRoot.GetPathBlock());
}

bool CDirectory::IsRoot() const
{
    const auto parts = SplitPathBlock(GetPathBlock());
    // An empty root is ruled out, as it would be as long as an empty path. With a root of 3 units
    // a path of 3 is a root, one of 8 isn't.
    return !parts.root.empty() && parts.root.size() == GetPathBlock().size();
}

std::wstring CDirectory::GetChildPathBlock(const CString& name) const
{
    std::wstring path = GetPathBlock();
    EnsureTrailingBackslash(path);
    return path + ToPathBlock(name);
}

std::vector<CVolEntry> CDirectory::GetEntries() const
{
    std::vector<CVolEntry> entries;
    if (!Exists())
        return entries;
    std::wstring folder = GetPathBlock();
    EnsureTrailingBackslash(folder);
    const std::wstring pattern = folder + L'*';

    WIN32_FIND_DATAW found;
    const HANDLE first = FindFirstFileW(pattern.c_str(), &found);
    if (first == INVALID_HANDLE_VALUE) {
        // No match means an empty folder, as a drive's root has no dot entries; other codes throw.
        OSThrowLastFalse(GetLastError() == ERROR_FILE_NOT_FOUND, folder);
        return entries;
    }
    // Made after the test, as unique_ptr would take INVALID_HANDLE_VALUE for a search to close.
    const Search search(first);
    do {
        const std::wstring_view name = found.cFileName;
        // With these two in the list, Delete would turn on the folder itself and its parent.
        if (name != L"." && name != L"..")
            entries.emplace_back().SetPathBlock(folder + found.cFileName);
    } while (FindNextFileW(search.get(), &found));
    // The loop ends on a failure, too. Only this code means that the list is complete.
    OSThrowLastFalse(GetLastError() == ERROR_NO_MORE_FILES, folder);
    return entries;
}

void CDirectory::Delete() const
{
    // What a link shows belongs to another folder, so just the link goes. Otherwise the entries go
    // first, since the system removes only empty folders. An exception on the way leaves the rest
    // in place.
    if (!IsLink(GetPathBlock())) {
        for (const CVolEntry& entry : GetEntries())
            entry.Delete();
    }
    Remove();
}

}  // namespace Velmar
