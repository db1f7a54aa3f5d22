/*
 * Keeps a temporary file that grows by whole slots and is read and written at explicit offsets.
 * Only AllocateSlots moves the end that the object remembers; ReadAt and WriteAt don't check
 * against it, so callers must stay inside slots they were given. A transfer that fails or comes up
 * short is raised as an error with the file's path.
 */
#include "imaging/heap/scratch_file.h"

#include "foundation/files/file_error.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr uint64_t kVolumeReserve = 8 << 20;  // what the volume's other users keep

// Passing the position with each transfer makes it independent of the file pointer, which
// SetLength moves.
OVERLAPPED At(uint64_t offset)
{
    OVERLAPPED place{};
    place.Offset = static_cast<DWORD>(offset);
    place.OffsetHigh = static_cast<DWORD>(offset >> 32);
    return place;
}

}  // namespace

CScratchFile::CScratchFile(const std::wstring& path)
    : m_file(CreateFileW(path.c_str(), GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ, nullptr, CREATE_ALWAYS,
                         FILE_ATTRIBUTE_TEMPORARY | FILE_FLAG_RANDOM_ACCESS | FILE_FLAG_DELETE_ON_CLOSE,
                         nullptr))
    , m_path(path)
    , m_volume(path)
{
    OSThrowLastFalse(m_file != INVALID_HANDLE_VALUE, path);
}

CScratchFile::~CScratchFile()
{
    CloseHandle(m_file);
}

uint64_t CScratchFile::AllocateSlots(uint64_t slotSize, uint64_t count)
{
    const uint64_t freeSpace = m_volume.GetFreeSpace();
    // Neither difference can wrap below zero: with 5 MB free, the reserve shrinks to 5 MB and the
    // room is 0.
    const uint64_t room = std::min(kMaximumSize - m_end, freeSpace - std::min(freeSpace, kVolumeReserve));
    count = std::min(count, room / slotSize);
    if (count == 0)
        return 0;
    // Growing the file comes first, so that m_end keeps its old value if this throws.
    SetLength(m_end + count * slotSize);
    m_end += count * slotSize;
    return count;
}

void CScratchFile::ReadAt(void* destination, uint32_t count, uint64_t offset) const
{
    OVERLAPPED place = At(offset);
    DWORD done = 0;
    OSThrowLastFalse(ReadFile(m_file, destination, count, &done, &place), m_path);
    OSThrowFalse(done == count, ERROR_HANDLE_EOF, m_path);
}

void CScratchFile::WriteAt(const void* source, uint32_t count, uint64_t offset) const
{
    OVERLAPPED place = At(offset);
    DWORD done = 0;
    OSThrowLastFalse(WriteFile(m_file, source, count, &done, &place), m_path);
    OSThrowFalse(done == count, ERROR_DISK_FULL, m_path);
}

void CScratchFile::SetLength(uint64_t length) const
{
    LARGE_INTEGER end;
    end.QuadPart = static_cast<LONGLONG>(length);
    OSThrowLastFalse(SetFilePointerEx(m_file, end, nullptr, FILE_BEGIN), m_path);
    OSThrowLastFalse(SetEndOfFile(m_file), m_path);
}

}  // namespace Velmar
