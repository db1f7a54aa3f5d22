/*
 * Answers questions about a drive or share by asking Windows anew each time, so two calls may
 * differ when a medium is changed. A volume keeps only its root path, closed by a backslash as the
 * system's calls want it. The questions that reach for the medium itself hold a QuietDrives while
 * they ask.
 */
#include "foundation/files/volume.h"

#include "foundation/error/exception.h"
#include "foundation/files/path_block.h"

#include <bit>
#include <iterator>

namespace Velmar {

namespace {

constexpr uint64_t kFloppySize = 1474560;

// An empty drive is an error instead of a question of the system's to the user.
class QuietDrives {
public:
    // The mode is the thread's own, so other threads keep theirs. The destructor puts the former
    // one back on every way out.
    QuietDrives() { SetThreadErrorMode(SEM_FAILCRITICALERRORS, &m_previousMode); }
    ~QuietDrives() { SetThreadErrorMode(m_previousMode, nullptr); }
    QuietDrives(const QuietDrives&) = delete;
    QuietDrives& operator=(const QuietDrives&) = delete;

private:
    DWORD m_previousMode = 0;
};

struct Space {
    uint64_t clusterSize;
    uint64_t freeClusters;
    uint64_t totalClusters;
};

Space AskForSpace(const std::wstring& root)
{
    const QuietDrives quiet;
    DWORD sectorsPerCluster = 0, bytesPerSector = 0, freeClusters = 0, totalClusters = 0;
    if (!GetDiskFreeSpaceW(root.c_str(), &sectorsPerCluster, &bytesPerSector, &freeClusters, &totalClusters))
        return {};
    // Widened before multiplying, so that sizes are 64 bits wide: 2,000,000 clusters of 4096 bytes
    // are 8,192,000,000 bytes. A failure above gives zeros, and so a size of 0.
    return {uint64_t{sectorsPerCluster} * bytesPerSector, freeClusters, totalClusters};
}

std::wstring FindDriveRoot(uint32_t index)
{
    DWORD drives = GetLogicalDrives();
    // Each step clears the lowest set bit, which is the first remaining drive. With A, C and D the
    // bits are 1101; index 1 leaves 1100, whose lowest bit is 2, so the answer is "C:\". Too high
    // an index ends at 0.
    for (; index != 0; --index)
        drives &= drives - 1;
    OSThrowFalse(drives != 0, ERROR_INVALID_DRIVE);
    return {static_cast<wchar_t>(L'A' + std::countr_zero(drives)), L':', L'\\'};
}

}  // namespace

CVolume::CVolume(const std::wstring& path)
    : m_root(SplitPathBlock(path).root)
{
    EnsureTrailingBackslash(m_root);
}

// The index counts only for kVolume_Drive. A kind that is neither that nor kVolume_System means
// the current folder's volume.
CVolume::CVolume(VolumeKind kind, uint32_t index)
    : CVolume(kind == kVolume_Drive
                  ? FindDriveRoot(index)
                  : CDirectory(kind == kVolume_System ? kFolder_System : kFolder_Current).GetPathBlock())
{
}

bool CVolume::IsMounted() const
{
    const QuietDrives quiet;
    // A drive without a disk still has a type, but its root has no attributes.
    return GetDriveTypeW(m_root.c_str()) != DRIVE_NO_ROOT_DIR &&
           GetFileAttributesW(m_root.c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool CVolume::IsFixed() const
{
    return GetDriveTypeW(m_root.c_str()) == DRIVE_FIXED;
}

bool CVolume::IsRemovable() const
{
    return GetDriveTypeW(m_root.c_str()) == DRIVE_REMOVABLE || IsCDROM();
}

bool CVolume::IsFloppy() const
{
    // IsMounted has to be asked, because a drive that can't be read has a total of 0, which would
    // pass as small enough.
    return GetDriveTypeW(m_root.c_str()) == DRIVE_REMOVABLE && IsMounted() && GetTotalSpace() <= kFloppySize;
}

bool CVolume::IsCDROM() const
{
    return GetDriveTypeW(m_root.c_str()) == DRIVE_CDROM;
}

bool CVolume::IsNetwork() const
{
    return GetDriveTypeW(m_root.c_str()) == DRIVE_REMOTE;
}

uint64_t CVolume::GetTotalSpace() const
{
    const Space space = AskForSpace(m_root);
    return space.totalClusters * space.clusterSize;
}

uint64_t CVolume::GetFreeSpace() const
{
    const Space space = AskForSpace(m_root);
    return space.freeClusters * space.clusterSize;
}

CString CVolume::GetLabel() const
{
    const QuietDrives quiet;
    wchar_t label[256];
    const bool isKnown =
        GetVolumeInformationW(m_root.c_str(), label, std::size(label), nullptr, nullptr, nullptr, nullptr, 0);
    return isKnown ? label : L"";
}

CDirectory CVolume::GetRootDirectory() const
{
    CDirectory root;
    root.SetPathBlock(m_root);
    return root;
}

uint32_t CountDrives()
{
    return std::popcount(GetLogicalDrives());
}

}  // namespace Velmar
