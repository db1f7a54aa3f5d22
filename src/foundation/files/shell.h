#pragma once
// What the system's shell does with files and folders. Only the questions answer; whether a program that was
// started does its work, nobody knows.

#include "foundation/base/platform.h"
#include "foundation/text/string.h"

#include <shlobj.h>

namespace Velmar {

class CVolEntry;

void OpenFolderInExplorer(const CString& path);
void OpenDocumentWith(const CVolEntry& document, const CVolEntry& application);

CString MakeFileURL(const CVolEntry& entry);  // only spaces are escaped; empty when nothing is there
bool IsShortcut(const CVolEntry& entry);

// What an item of the shell is on disk; of a shortcut, what it leads to. False when it is nothing there.
bool PathFromItemIDList(PCIDLIST_ABSOLUTE item, CVolEntry& entry);

}  // namespace Velmar
