// Strings as file paths. Both separators are known; which one a path uses is seen from the path.
#include "foundation/text/string.h"

#include "foundation/text/string_iterator.h"

namespace Velmar {

namespace {

bool EndsWithSeparator(const CString& path)
{
    return path.GetBytes().ends_with('\\') || path.GetBytes().ends_with('/');
}

}  // namespace

char32_t CString::GetPathSeparator() const
{
    // A single "/" anywhere decides for "/"; a path without separators gets the backslash.
    return GetBytes().find('/') != std::string_view::npos ? '/' : '\\';
}

bool CString::IsNotRootPath() const
{
    const std::string_view path = GetBytes();
    // Judged by length in characters: an empty path or a single character counts as a root, so do
    // two separators, and so does a drive such as "C:\". "C:" alone doesn't.
    switch (GetLength()) {
    case 0:
    case 1:
        return false;
    case 2:
        return path.find_first_not_of("\\/") != path.npos;
    case 3:
        return CStringIterator(*this, 1).GetChar() != ':';
    default:
        return true;
    }
}

CString& CString::RemoveTrailingSeparator()
{
    // A root keeps its separator: "C:\" stays as it is, while "C:\a\" becomes "C:\a".
    return IsNotRootPath() && EndsWithSeparator(*this) ? Truncate(GetLength() - 1) : *this;
}

CString& CString::EnsureTrailingSeparator()
{
    // An empty path stays empty, since a separator alone would make it a root.
    return IsEmpty() || EndsWithSeparator(*this) ? *this : AppendRepeated(GetPathSeparator());
}

CString CString::GetFileName() const
{
    CString path = *this;
    path.RemoveTrailingSeparator();
    CStringIterator separator = path.GetEndPosition();
    // The separator can still be last in a root such as "C:\", which is then returned whole.
    if (!separator.FindPrevious(GetPathSeparator()) || separator.IsAtLast())
        return path;
    separator.Next();
    return path.Tail(separator);
}

CString CString::GetExtension() const
{
    CString name, extension;
    SplitExtension(name, extension, true);
    return extension;
}

void CString::SplitExtension(CString& name, CString& extension, bool lastComponentOnly) const
{
    // A copy, so name or extension may be this very string. Without lastComponentOnly a dot in a
    // directory counts too: "C:\v1.2\file" splits into "C:\v1" and "2\file".
    const CString whole = lastComponentOnly ? GetFileName() : *this;
    CStringIterator dot = whole.GetEndPosition();
    if (!dot.FindPrevious('.')) {
        name = whole;
        extension.Empty();
        return;
    }
    name = whole.Head(dot);
    dot.Next();
    extension = whole.Tail(dot);
}

CString& CString::ToParentPath()
{
    if (!IsNotRootPath())
        return *this;
    RemoveTrailingSeparator();
    CStringIterator separator = GetEndPosition();
    if (!separator.FindPrevious(GetPathSeparator()))
        return *this;
    // The parent keeps a separator at its end: "C:\a\b" gives "C:\a\", and "C:\a" gives the root
    // "C:\".
    const CString parent = Head(separator).EnsureTrailingSeparator();
    const bool isNetworkPath = GetBytes().starts_with("\\\\") || GetBytes().starts_with("//");
    // For "\\server" the parent would be a lone "\", so the path stays unchanged.
    return parent.GetLength() < 3 && isNetworkPath ? *this : Assign(parent);
}

CPathParts CString::SplitPath() const
{
    CPathParts parts;
    std::vector<CString> pieces;
    Split(pieces, '\\');
    if (pieces.empty())
        return parts;

    size_t used = 0;
    // Takes the next piece unless it is empty; an empty one leaves both the part and the position
    // alone.
    const auto take = [&](CString& part) {
        if (used < pieces.size() && pieces[used].IsNotEmpty())
            part = pieces[used++];
    };
    // "\\server\share\f" splits into two empty pieces, then "server", "share" and "f".
    if (pieces.size() >= 2 && pieces[0].IsEmpty() && pieces[1].IsEmpty()) {
        used = 2;
        take(parts.server);
        take(parts.share);
    } else if (pieces[0].GetLength() == 2 && pieces[0].GetBytes().ends_with(':')) {
        parts.drive = pieces[used++].Truncate(1);
    }
    // Stops before the last piece, which is the file name: "C:\dir\a.txt" gives drive "C",
    // directory "dir" and file "a.txt".
    for (; used + 1 < pieces.size(); ++used)
        if (pieces[used].IsNotEmpty())
            parts.directories.push_back(pieces[used]);
    take(parts.fileName);
    return parts;
}

CString CString::JoinPath(const CPathParts& parts)
{
    std::vector<CString> pieces;
    if (parts.share.IsNotEmpty()) {
        // The empty pieces become the leading separators: two with a server, one without. A share
        // takes precedence over a drive.
        pieces.emplace_back();
        if (parts.server.IsNotEmpty())
            pieces.insert(pieces.end(), {CString(), parts.server});
        pieces.push_back(parts.share);
    } else if (parts.drive.IsNotEmpty()) {
        pieces.push_back(parts.drive.Head(CStringIterator(parts.drive, 1)) + ":");
    }
    pieces.insert(pieces.end(), parts.directories.begin(), parts.directories.end());
    // Added even when empty, so that a path of directories alone ends with a separator.
    pieces.push_back(parts.fileName);
    return Join(pieces, '\\');
}

}  // namespace Velmar
