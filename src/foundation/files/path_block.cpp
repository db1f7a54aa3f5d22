/*
 * Takes paths apart by looking only at their text. FindRootEnd says where the root stops,
 * SplitPathBlock cuts the rest behind it, and the parent and ancestor functions work from that
 * split. The searches know only backslashes, so text with slashes has to go through ToPathBlock or
 * ToBackslashes first.
 */
#include "foundation/files/path_block.h"

#include "foundation/base/platform.h"
#include "foundation/text/string_iterator.h"

#include <algorithm>

namespace Velmar {

namespace {

// Answers the root's length: 3 for "C:\a", 2 for "C:a", 15 for "\\server\share\a" and 0 for a
// relative path.
size_t FindRootEnd(std::wstring_view path)
{
    if (path.size() >= 2 && path[1] == L':')
        return path.substr(2).starts_with(L'\\') ? 3 : 2;
    if (!path.starts_with(L"\\\\"))
        return 0;
    const size_t server = path.find(L'\\', 2);
    const size_t share = server == path.npos ? path.npos : path.find(L'\\', server + 1);
    // A share counts as a root only with its closing backslash. "\\server\share" splits into the
    // root "\\", the folder "server\" and the name "share".
    return share == path.npos ? 2 : share + 1;
}

}  // namespace

std::wstring ToPathBlock(CString path)
{
    // A file may be called "$$$ prices", but no name has a slash.
    if (path.GetBytes().starts_with("$$$/"))
        path.Localize();
    std::wstring block = path.GetWString();
    ToBackslashes(block);
    return block;
}

void EnsureTrailingBackslash(std::wstring& path)
{
    if (!path.empty() && !path.ends_with(L'\\'))
        path += L'\\';
}

void StripTrailingBackslash(std::wstring& path)
{
    if (path.ends_with(L'\\'))
        path.pop_back();
}

void ToBackslashes(std::wstring& path)
{
    std::ranges::replace(path, L'/', L'\\');
}

bool IsInFolder(std::wstring path, std::wstring folder)
{
    // With both closed by a backslash, "C:\ab" isn't taken to be in "C:\a", yet a folder is in
    // itself.
    EnsureTrailingBackslash(path);
    EnsureTrailingBackslash(folder);
    const auto length = static_cast<int>(folder.size());
    return path.size() >= folder.size() &&
           CompareStringOrdinal(path.data(), length, folder.data(), length, true) == CSTR_EQUAL;
}

PathBlockParts SplitPathBlock(std::wstring_view path)
{
    const size_t folders = FindRootEnd(path);
    const size_t backslash = path.rfind(L'\\');
    const size_t name = backslash == path.npos ? folders : std::max(folders, backslash + 1);
    const size_t period = path.rfind(L'.');
    const size_t extension = period == path.npos || period <= name ? path.size() : period;
    return {path.substr(0, folders), path.substr(folders, name - folders),
            path.substr(name, extension - name), path.substr(extension)};
}

std::optional<std::wstring> GetParentPathBlock(std::wstring_view path)
{
    auto [root, folders, name, extension] = SplitPathBlock(path);
    if (folders.empty() && name.empty())
        return std::nullopt;
    // The path is a folder itself, so its last part goes: "a\b\" becomes "a\". For "a\" the search
    // finds nothing, and npos + 1 wraps to 0, which leaves no folders.
    if (name.empty())
        folders = folders.substr(0, folders.substr(0, folders.size() - 1).rfind(L'\\') + 1);
    std::wstring parent(path.substr(0, root.size() + folders.size()));
    EnsureTrailingBackslash(parent);
    return parent;
}

uint32_t GetAncestorPathBlock(std::wstring_view path, uint32_t levels, std::wstring& ancestor)
{
    ancestor = path;
    uint32_t steps = 0;
    while (steps < levels) {
        auto parent = GetParentPathBlock(ancestor);
        if (!parent)
            break;
        ancestor = std::move(*parent);
        ++steps;
    }
    // Less than levels when a root ended the climb: "C:\a\b" with 5 levels stops at "C:\" after 2.
    return steps;
}

FileNameParts SplitFileName(const CString& name)
{
    CStringIterator period = name.GetEndPosition();
    if (!period.FindPrevious('.') || period.IsAtStart())
        return {name, {}};
    const CString base = name.Head(period);
    period.Next();
    return {base, name.Tail(period)};
}

}  // namespace Velmar
