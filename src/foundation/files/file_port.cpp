#include "foundation/files/file_port.h"

#include "foundation/files/entries.h"
#include "foundation/files/file_error.h"

#include <algorithm>
#include <cstring>

namespace Velmar {

namespace {

// The system counts the bytes of one call in 32 bits.
DWORD NextCount(uint64_t rest)
{
    return static_cast<DWORD>(std::min<uint64_t>(rest, 1 << 30));
}

}  // namespace

void CFilePort::Open(const CVolEntry& entry, OpenMode mode)
{
    Close();
    const DWORD access = mode == kOpen_ReadWrite ? GENERIC_READ | GENERIC_WRITE : GENERIC_READ;
    const bool othersMayWrite = mode != kOpen_ReadWrite && mode != kOpen_Read;
    m_path = entry.GetPathBlock();
    m_file = CreateFileW(m_path.c_str(), access, FILE_SHARE_READ | (othersMayWrite ? FILE_SHARE_WRITE : 0),
                         nullptr, OPEN_EXISTING, FILE_ATTRIBUTE_NORMAL, nullptr);
    OSThrowLastFalse(IsOpen(), m_path);
}

void CFilePort::Close()
{
    if (IsOpen())
        CloseHandle(m_file);
    m_file = INVALID_HANDLE_VALUE;
}

uint64_t CFilePort::GetSize() const
{
    LARGE_INTEGER size;
    OSThrowLastFalse(GetFileSizeEx(m_file, &size), m_path);
    return size.QuadPart;
}

void CFilePort::SetSize(uint64_t size)
{
    SetWritePosition(size);
    OSThrowLastFalse(SetEndOfFile(m_file), m_path);
}

uint64_t CFilePort::Seek(int64_t distance, DWORD origin) const
{
    LARGE_INTEGER offset, position;
    offset.QuadPart = distance;
    OSThrowLastFalse(SetFilePointerEx(m_file, offset, &position, origin), m_path);
    return position.QuadPart;
}

uint64_t CFilePort::GetPosition() const
{
    return Seek(0, FILE_CURRENT);
}

void CFilePort::SetReadPosition(uint64_t position)
{
    Seek(position, FILE_BEGIN);
}

void CFilePort::SkipRead(int64_t offset)
{
    Seek(offset, FILE_CURRENT);
}

uint64_t CFilePort::ReadUpTo(void* destination, uint64_t count)
{
    auto* bytes = static_cast<uint8_t*>(destination);
    uint64_t done = 0;
    while (done < count) {
        DWORD read = 0;
        OSThrowLastFalse(ReadFile(m_file, bytes + done, NextCount(count - done), &read, nullptr), m_path);
        if (read == 0)
            break;
        done += read;
    }
    return done;
}

void CFilePort::Read(void* destination, uint64_t count)
{
    const uint64_t done = ReadUpTo(destination, count);
    OSThrowFalse(done != 0 || count == 0, ERROR_HANDLE_EOF, m_path);
    std::memset(static_cast<uint8_t*>(destination) + done, 0, count - done);
}

void CFilePort::ReadAt(void* destination, uint64_t count, uint64_t position)
{
    SetReadPosition(position);
    Read(destination, count);
}

void CFilePort::ReadAtOffset(void* destination, uint64_t count, int64_t offset)
{
    SkipRead(offset);
    Read(destination, count);
}

void CFilePort::Write(const void* source, uint64_t count)
{
    auto* bytes = static_cast<const uint8_t*>(source);
    while (count != 0) {
        DWORD written = 0;
        OSThrowLastFalse(WriteFile(m_file, bytes, NextCount(count), &written, nullptr), m_path);
        OSThrowFalse(written == NextCount(count), ERROR_DISK_FULL, m_path);
        bytes += written;
        count -= written;
    }
}

void CFilePort::WriteAt(const void* source, uint64_t count, uint64_t position)
{
    SetWritePosition(position);
    Write(source, count);
}

void CFilePort::WriteAtOffset(const void* source, uint64_t count, int64_t offset)
{
    SkipWrite(offset);
    Write(source, count);
}

void CFilePort::Flush()
{
    OSThrowLastFalse(FlushFileBuffers(m_file), m_path);
}

}  // namespace Velmar
