#include "imaging/heap/scratch_volumes.h"

#include "foundation/base/platform.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr size_t kMaximumVolumes = 64;

// An empty drive answers with an error instead of a message of the system's.
class QuietDrives {
public:
    QuietDrives() { SetThreadErrorMode(SEM_FAILCRITICALERRORS, &m_previousMode); }
    ~QuietDrives() { SetThreadErrorMode(m_previousMode, nullptr); }

private:
    DWORD m_previousMode = 0;
};

std::wstring GetRoot(const std::wstring& folder)
{
    wchar_t root[MAX_PATH + 1];
    return GetVolumePathNameW(folder.c_str(), root, MAX_PATH) ? root : std::wstring();
}

std::vector<std::wstring> GetDriveRoots()
{
    std::vector<std::wstring> roots;
    const DWORD drives = GetLogicalDrives();
    for (int i = 0; i < 26; ++i) {
        if (drives >> i & 1)
            roots.push_back({static_cast<wchar_t>(L'A' + i), L':', L'\\'});
    }
    return roots;
}

bool CanHoldFiles(const std::wstring& root)
{
    const UINT type = GetDriveTypeW(root.c_str());
    return type != DRIVE_REMOTE && type != DRIVE_NO_ROOT_DIR && type != DRIVE_CDROM &&
           GetFileAttributesW(root.c_str()) != INVALID_FILE_ATTRIBUTES;
}

}  // namespace

std::vector<ScratchVolume> FindScratchVolumes(const std::vector<CString>& folders)
{
    const QuietDrives quiet;
    std::vector<std::wstring> roots;
    for (const CString& folder : folders)
        roots.push_back(GetRoot(folder.GetWString()));
    if (folders.empty())
        roots = GetDriveRoots();

    const std::wstring temporary = GetTemporaryFolder();
    const std::wstring temporaryRoot = GetRoot(temporary);
    std::vector<ScratchVolume> volumes;
    for (const std::wstring& root : roots) {
        if (volumes.size() < kMaximumVolumes && CanHoldFiles(root)) {
            const bool isTemporary = lstrcmpiW(root.c_str(), temporaryRoot.c_str()) == 0;
            volumes.push_back({isTemporary ? temporary : root, GetFreeVolumeSpace(root)});
        }
    }
    std::ranges::stable_sort(volumes, std::greater(), &ScratchVolume::freeSpace);
    return volumes;
}

std::wstring GetTemporaryFolder()
{
    wchar_t folder[MAX_PATH + 2];
    return std::wstring(folder, GetTempPathW(MAX_PATH + 1, folder));
}

uint64_t GetFreeVolumeSpace(const std::wstring& folder)
{
    ULARGE_INTEGER available{};
    return GetDiskFreeSpaceExW(folder.c_str(), &available, nullptr, nullptr) ? available.QuadPart : 0;
}

}  // namespace Velmar
