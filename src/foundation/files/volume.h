#pragma once

#include "foundation/files/entries.h"

#include <string>

namespace Velmar {

enum VolumeKind : uint32_t {
    kVolume_Current = 0,
    kVolume_Drive = 1,  // the drives that are there, counted from 0 in the order of their letters
    kVolume_System = 2,
};

// A disk volume: a drive or a share of a network. An empty drive answers like one that isn't there; the
// system shows no message.
class CVolume {
public:
    CVolume() = default;
    explicit CVolume(const std::wstring& path);  // that it is on
    explicit CVolume(const CVolEntry& entry)
        : CVolume(entry.GetPathBlock())
    {
    }
    explicit CVolume(VolumeKind kind, uint32_t index = 0);

    friend bool operator==(const CVolume&, const CVolume&) = default;

    bool IsMounted() const;
    bool IsFixed() const;
    bool IsRemovable() const;  // the medium or the whole
    bool IsFloppy() const;
    bool IsCDROM() const;
    bool IsNetwork() const;

    uint64_t GetTotalSpace() const;
    uint64_t GetFreeSpace() const;
    CString GetLabel() const;
    CDirectory GetRootDirectory() const;

private:
    std::wstring m_root;
};

uint32_t CountDrives();

}  // namespace Velmar
