#pragma once
// Path blocks: paths as the system's calls take them, in UTF-16 with backslashes. The paths of folders that
// the framework makes end with a backslash. Nothing here looks at the disk.

#include "foundation/text/string.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Velmar {

// A localisation key gives its text, and slashes become backslashes.
std::wstring ToPathBlock(CString path);

void EnsureTrailingBackslash(std::wstring& path);  // an empty path stays empty
void StripTrailingBackslash(std::wstring& path);
void ToBackslashes(std::wstring& path);

// Whether the path is the folder's or goes on from there, in any case of letters.
bool IsInFolder(std::wstring path, std::wstring folder);

// One after the other, the parts are the whole path, which they point into.
struct PathBlockParts {
    std::wstring_view root;     // "C:\", "\\server\share\", or empty
    std::wstring_view folders;  // up to and with the last backslash
    std::wstring_view name;
    std::wstring_view extension;  // with its period; a period that begins the name begins no extension
};
PathBlockParts SplitPathBlock(std::wstring_view path);

// The folder that holds what the path names. A root has none.
std::optional<std::wstring> GetParentPathBlock(std::wstring_view path);
// Goes up to so many levels up and answers how many there were.
uint32_t GetAncestorPathBlock(std::wstring_view path, uint32_t levels, std::wstring& ancestor);

// A name's last period begins its extension, unless it begins the name.
struct FileNameParts {
    CString base;
    CString extension;  // without the period
};
FileNameParts SplitFileName(const CString& name);

}  // namespace Velmar
