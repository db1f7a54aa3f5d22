// Paths given as text: entries for them, and the folders that they need. Failures answer false here.

#include "foundation/error/exception.h"
#include "foundation/files/entries.h"
#include "foundation/files/path_block.h"
#include "foundation/files/volume.h"
#include "foundation/text/string_iterator.h"

namespace Velmar {

namespace {

// Puts the entry in its place when that can be made.
template <class Entry, class Maker>
bool SetIfMade(Entry& entry, Maker make)
{
    // The entry is assigned only after make has returned, so it keeps its value when making
    // throws. Exceptions that aren't a CException pass through.
    try {
        entry = make();
        return true;
    } catch (const CException&) {
        return false;
    }
}

// A drive, a share or a server. They are there or not, but they can't be made.
bool IsRoot(std::wstring folder)
{
    // The backslash makes "C:" and "\\server\share" roots without a parent. For "\\server\" the
    // parent is "\\", hence the second test.
    EnsureTrailingBackslash(folder);
    const auto parent = GetParentPathBlock(folder);
    return !parent || *parent == L"\\\\";
}

// Tries the whole path first. If that fails and create is set, it splits off the last name and
// gets the folder through SetDirectoryFromPath, which comes back here. So it climbs until a folder
// can be opened and makes the rest on the way back: with only "C:\a" there, "C:\a\b\c" makes b,
// then c.
template <class Entry, class MakeChild>
bool SetFromText(const CString& path, Entry& entry, bool create, MakeChild makeChild)
{
    if (SetIfMade(entry, [&] { return Entry(path); }))
        return true;
    // Ends the climb, as a root can't be made in a parent.
    if (!create || IsRoot(ToPathBlock(path)))
        return false;
    CDirectory folder;
    CString name;
    return SplitPathAtSeparator(path, folder, name, true) && makeChild(folder, name, entry, true);
}

bool SetToVolume(const CString& path, CDirectory& folder)
{
    const CVolEntry entry = CVolEntry::Find(path);
    const CVolume volume(entry);
    if (entry.IsEmpty() || !volume.IsMounted())
        return false;
    folder = volume.GetRootDirectory();
    return true;
}

}  // namespace

bool MakeChildFile(const CDirectory& parent, const CString& name, CFile& file, bool create)
{
    return SetIfMade(file, [&] { return CFile(parent, name, create); });
}

bool MakeChildDirectory(const CDirectory& parent, const CString& name, CDirectory& folder, bool create)
{
    return SetIfMade(folder, [&] { return CDirectory(parent, name, create); });
}

bool CVolEntry::SetFromPath(const CString& path, CFile& file, bool create)
{
    return SetFromText(path, file, create, MakeChildFile);
}

bool CVolEntry::SetDirectoryFromPath(const CString& path, CDirectory& folder, bool create)
{
    return SetFromText(path, folder, create, MakeChildDirectory);
}

bool SplitPathAtSeparator(const CString& path, CDirectory& folder, CString& name, bool create)
{
    return SplitPathAtSeparator(ToPathBlock(path), '\\', folder, name, create);
}

bool SplitPathAtSeparator(CString path, char32_t separator, CDirectory& folder, CString& name, bool create)
{
    if (path.IsEmpty())
        return false;
    // One closing separator is dropped, so "C:\a\" has the name "a" and not an empty one.
    if (path.GetLastPosition().GetChar() == separator)
        path.Truncate(path.GetLength() - 1);
    CStringIterator end = path.GetEndPosition();
    // No separator is left, as in "C:" from "C:\". The text then has to name a mounted volume,
    // whose root becomes the folder, with an empty name.
    if (!end.FindPrevious(separator)) {
        if (!SetToVolume(path, folder))
            return false;
        name.Empty();
        return true;
    }
    const CString parent = path.Head(end);
    // The parent is empty when the separator found begins the text, as in "\a".
    if (parent.IsEmpty() || !CVolEntry::SetDirectoryFromPath(parent, folder, create))
        return false;
    end.Next();
    name = path.Tail(end);
    return true;
}

}  // namespace Velmar
