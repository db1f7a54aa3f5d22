#pragma once
// One of the files that the virtual heap pages its tiles out to. It gives out slots from its start on, grows
// with them, and disappears with the object, or with the process when that ends by force.

#include "foundation/base/platform.h"
#include "foundation/files/volume.h"

#include <cstdint>
#include <string>

namespace Velmar {

class CScratchFile {
public:
    static constexpr uint64_t kMaximumSize = 64ull << 30;

    explicit CScratchFile(const std::wstring& path);
    ~CScratchFile();
    CScratchFile(const CScratchFile&) = delete;
    CScratchFile& operator=(const CScratchFile&) = delete;

    // Adds up to so many slots at the end, as far as the volume has room, and answers how many.
    uint64_t AllocateSlots(uint64_t slotSize, uint64_t count);
    uint64_t GetEnd() const { return m_end; }

    void ReadAt(void* destination, uint32_t count, uint64_t offset) const;
    void WriteAt(const void* source, uint32_t count, uint64_t offset) const;
    void SetLength(uint64_t length) const;

private:
    HANDLE m_file;
    std::wstring m_path;
    CVolume m_volume;
    uint64_t m_end = 0;
};

}  // namespace Velmar
