#pragma once
// Files and folders on disk, named by their paths. An entry is a plain value that holds nothing open; it asks
// the system afresh for every answer. Names and paths given as text may be localisation keys, and paths may
// have slashes. Failures are CFileError exceptions; a question about what isn't there answers false or 0.

#include "foundation/base/four_char.h"
#include "foundation/text/string.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Velmar {

class CDirectory;
class CFile;
class CVolEntry;

// What the system knows of an entry. File times count 100 ns since 1601, in UTC.
struct CVolEntryInfo {
    CVolEntryInfo() = default;
    explicit CVolEntryInfo(const CVolEntry& entry);

    uint64_t creationTime = 0;
    uint64_t modificationTime = 0;
    uint64_t accessTime = 0;
    uint64_t size = 0;
    bool isDirectory = false;
    bool isReadOnly = false;
    bool isHidden = true;
};

class CVolEntry {
public:
    CVolEntry() = default;  // names nothing
    // Something must be there.
    explicit CVolEntry(const CString& path);
    CVolEntry(const CDirectory& folder, const CString& name);
    virtual ~CVolEntry() = default;

    // Empty when nothing is there.
    static CVolEntry Find(const CString& path);
    static CVolEntry Find(const CDirectory& folder, const CString& name);

    // Whatever the path names, be it something that isn't there yet.
    const std::wstring& GetPathBlock() const { return m_path; }
    void SetPathBlock(std::wstring path) { m_path = std::move(path); }
    bool IsEmpty() const { return m_path.empty(); }

    // A file that is a folder by now doesn't exist, and the other way round.
    virtual bool Exists() const;
    virtual bool IsFile() const;
    virtual bool IsDirectory() const;
    bool IsSameAs(const CVolEntry& other) const;  // the same path, letter by letter

    CString GetPath() const { return m_path; }
    CString GetName() const;       // with the extension; the label of a volume's root
    CString GetBaseName() const;   // without it
    CString GetExtension() const;  // without the period
    CString GetDisplayName() const { return GetName(); }
    CString GetDisplayPath() const { return GetPath(); }
    // An extension of up to four characters; what they leave of the code is 0.
    FourCharCode GetFileType() const;

    uint32_t GetDepth() const;  // how many folders are above it
    CDirectory GetParent() const;

    void GetInfo(CVolEntryInfo& info) const;  // without an answer only the times change, to 0
    void GetTimes(uint64_t& creation, uint64_t& modification, uint64_t& access) const;
    uint64_t GetCreationTime() const { return CVolEntryInfo(*this).creationTime; }
    uint64_t GetModificationTime() const { return CVolEntryInfo(*this).modificationTime; }
    uint64_t GetAccessTime() const { return CVolEntryInfo(*this).accessTime; }

    // As the other kind, if it is that; else empty.
    CFile AsFile() const;
    CDirectory AsDirectory() const;

    void Reveal() const;  // selected in a window of the system's file explorer

    virtual void Delete() const;  // a folder goes with its contents
    void Remove() const;          // only an empty folder goes

    // Copies a file, or a folder with its contents, into a folder, and answers the copy. A file that is there
    // stays, unless it may be overwritten; the answer is empty then.
    CVolEntry CopyTo(const CDirectory& folder, bool overwrite) const;
    CVolEntry CopyTo(const CDirectory& folder, const CString& name, bool overwrite) const;

    // Paths that come from outside: true, and the entry, when it is there. What is missing may be created,
    // with the folders above it. False for every failure; the entry then stays as it was.
    static bool SetFromPath(const CString& path, CFile& file, bool create);
    static bool SetDirectoryFromPath(const CString& path, CDirectory& folder, bool create);

private:
    CVolEntry CopyToPathBlock(const std::wstring& path, bool overwrite) const;

    std::wstring m_path;
};

class CFile : public CVolEntry {
public:
    CFile() = default;
    explicit CFile(const CString& path);  // must be there
    // A new file is empty.
    CFile(const CDirectory& folder, const CString& name, bool create);

    bool Exists() const override { return CVolEntry::IsFile(); }
    bool IsFile() const override { return true; }
    bool IsDirectory() const override { return false; }
};

enum FolderKind : uint32_t {
    kFolder_Current = 0,
    kFolder_System = 1,
    kFolder_Temporary = 2,
    kFolder_TemporaryLast = 4,  // and what is between
    kFolder_Desktop = 5,
    kFolder_Documents = 6,
    kFolder_Windows = 7,
    kFolder_AppData = 8,  // travels with the user
    kFolder_ProgramFiles = 9,
    kFolder_CommonFiles = 10,
    kFolder_LocalAppData = 11,
    kFolder_CommonAppData = 12,  // of all users
    kFolder_ProgramFilesX86 = 13,
    kFolder_CommonFilesX86 = 14,
};

class CDirectory : public CVolEntry {
public:
    CDirectory() = default;
    explicit CDirectory(const CString& path);  // must be there
    CDirectory(const CDirectory& parent, const CString& name, bool create);
    explicit CDirectory(const CVolEntry& entry);          // of the same path
    CDirectory(const CVolEntry& entry, uint32_t levels);  // so many levels above, the root at most

    explicit CDirectory(FolderKind kind);  // made when missing
    // The temporary folder if it is on the volume, else the volume's root. The folders that belong to the
    // system or to the user are where they are; the desktop, the documents and the programs are not for this.
    CDirectory(FolderKind kind, const CVolEntry& volumeRoot);

    bool Exists() const override { return CVolEntry::IsDirectory(); }
    bool IsFile() const override { return false; }
    bool IsDirectory() const override { return true; }
    bool IsRoot() const;
    std::wstring GetChildPathBlock(const CString& name) const;  // whether or not it is there

    // What is directly inside, as the system lists it. Nothing when the folder isn't there.
    std::vector<CVolEntry> GetEntries() const;

    void Delete() const override;
};

// Like the constructors, but false for every failure; the entry then stays as it was.
bool MakeChildFile(const CDirectory& parent, const CString& name, CFile& file, bool create);
bool MakeChildDirectory(const CDirectory& parent, const CString& name, CDirectory& folder, bool create);

// The folder and the name in it that a path is made of. The folder must be there or may be created; the name
// needn't. A volume alone is its root and no name.
bool SplitPathAtSeparator(CString path, char32_t separator, CDirectory& folder, CString& name, bool create);
bool SplitPathAtSeparator(const CString& path, CDirectory& folder, CString& name, bool create);

uint64_t GetSystemTimeStamp();  // now, as a file time

}  // namespace Velmar
