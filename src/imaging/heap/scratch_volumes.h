#pragma once
// Where the virtual heap may keep its scratch files.

#include "foundation/text/string.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Velmar {

struct ScratchVolume {
    std::wstring folder;  // for the files, with a backslash at its end
    uint64_t freeSpace;
};

// The volumes of the folders, or every drive when there are none, with the largest free space first. Network
// drives, CD drives and what can't be read are left out.
std::vector<ScratchVolume> FindScratchVolumes(const std::vector<CString>& folders);

}  // namespace Velmar
