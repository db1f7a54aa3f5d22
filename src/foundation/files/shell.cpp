/*
 * Passes files and folders to the Windows shell and turns the shell's item lists into entries. The
 * functions that start a program all go through Open, which drops the result of the call.
 * PathFromItemIDList first follows a shortcut with FindTarget, then asks for the path.
 */
#include "foundation/files/shell.h"

#include "foundation/files/entries.h"
#include "foundation/files/path_block.h"

#include <memory>
#include <shellapi.h>
#include <wrl/client.h>

namespace Velmar {

using Microsoft::WRL::ComPtr;

namespace {

// The shell allocates the target's list with COM's task allocator, so it has to be freed there and
// not with delete.
struct ItemFreer {
    void operator()(ITEMIDLIST* item) const { CoTaskMemFree(item); }
};
using Item = std::unique_ptr<ITEMIDLIST, ItemFreer>;

void Open(HWND owner, const wchar_t* program, const std::wstring& arguments, int show)
{
    ShellExecuteW(owner, L"open", program, arguments.c_str(), nullptr, show);
}

// Without the quotes, a path with spaces would reach the program as several arguments.
std::wstring Quote(const std::wstring& path)
{
    return L'"' + path + L'"';
}

// Null when the item is no shortcut.
Item FindTarget(PCIDLIST_ABSOLUTE item)
{
    ComPtr<IShellFolder> folder;
    PCUITEMID_CHILD child = nullptr;
    // The child points into the item that was passed in, so it isn't freed here.
    if (FAILED(SHBindToParent(item, IID_PPV_ARGS(&folder), &child)))
        return nullptr;
    ComPtr<IShellLinkW> link;
    void** result = reinterpret_cast<void**>(link.GetAddressOf());
    if (FAILED(folder->GetUIObjectOf(nullptr, 1, &child, IID_IShellLinkW, nullptr, result)))
        return nullptr;
    PIDLIST_ABSOLUTE target = nullptr;
    // A link without an item list answers S_FALSE, which SUCCEEDED would let through.
    return link->GetIDList(&target) == S_OK ? Item(target) : nullptr;
}

}  // namespace

void CVolEntry::Reveal() const
{
    Open(GetDesktopWindow(), L"explorer", L"/n, /e, /select, " + Quote(m_path), SW_SHOWNORMAL);
}

void OpenFolderInExplorer(const CString& path)
{
    Open(nullptr, L"Explorer", Quote(ToPathBlock(path)), SW_SHOW);
}

void OpenDocumentWith(const CVolEntry& document, const CVolEntry& application)
{
    if (document.Exists() && application.Exists())
        Open(nullptr, application.GetPathBlock().c_str(), Quote(document.GetPathBlock()), SW_SHOW);
}

CString MakeFileURL(const CVolEntry& entry)
{
    return entry.Exists() ? "file:///" + entry.GetPath().ReplaceAll(" ", "%20") : CString();
}

bool IsShortcut(const CVolEntry& entry)
{
    return entry.GetExtension().ToLower() == "lnk";
}

bool PathFromItemIDList(PCIDLIST_ABSOLUTE item, CVolEntry& entry)
{
    const Item target = FindTarget(item);
    wchar_t path[MAX_PATH + 1] = {};
    if (!SHGetPathFromIDListW(target ? target.get() : item, path) || path[0] == L'\0')
        return false;
    CVolEntry found;
    found.SetPathBlock(path);
    // What isn't a file is treated as a folder and gets the closing backslash that the framework's
    // folder paths have.
    if (!found.IsFile()) {
        std::wstring folder = path;
        ToBackslashes(folder);
        EnsureTrailingBackslash(folder);
        found.SetPathBlock(folder);
    }
    entry.SetPathBlock(found.GetPathBlock());
    return true;
}

}  // namespace Velmar
