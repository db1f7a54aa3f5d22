/*
 * Builds the list of places for scratch files by gathering candidate volumes, dropping the
 * unsuitable ones and sorting the rest. Free space is measured once for each volume, while the
 * list is built, so the order reflects that moment.
 */
#include "imaging/heap/scratch_volumes.h"

#include "foundation/files/volume.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr size_t kMaximumVolumes = 64;

std::vector<CVolume> FindCandidates(const std::vector<CString>& folders)
{
    std::vector<CVolume> volumes;
    if (folders.empty()) {
        for (uint32_t drive = 0; drive < CountDrives(); ++drive)
            volumes.emplace_back(kVolume_Drive, drive);
    }
    for (const CString& folder : folders)
        volumes.emplace_back(folder.GetWString());
    return volumes;
}

}  // namespace

std::vector<ScratchVolume> FindScratchVolumes(const std::vector<CString>& folders)
{
    std::vector<ScratchVolume> volumes;
    for (const CVolume& volume : FindCandidates(folders)) {
        // Counts accepted volumes only, so skipped drives use up none of the 64 places.
        if (volumes.size() == kMaximumVolumes)
            break;
        if (volume.IsNetwork() || volume.IsCDROM() || !volume.IsMounted())
            continue;
        const CDirectory folder(kFolder_Temporary, volume.GetRootDirectory());
        volumes.push_back({folder.GetPathBlock(), volume.GetFreeSpace()});
    }
    // Being stable, the sort leaves volumes with equal space in the order of the folders or
    // drives.
    std::ranges::stable_sort(volumes, std::greater(), &ScratchVolume::freeSpace);
    return volumes;
}

}  // namespace Velmar
