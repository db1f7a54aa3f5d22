#pragma once
// The bytes of one open file. A port opens files that are there, and changes nothing by opening them; CFile
// makes new ones. Failures are CFileError exceptions.

#include "foundation/base/platform.h"

#include <cstdint>
#include <string>

namespace Velmar {

class CVolEntry;

// What others may do meanwhile stands in the brackets.
enum OpenMode : uint32_t {
    kOpen_ReadShared,  // read (read and write)
    kOpen_ReadWrite,   // read and write (read)
    kOpen_Read,        // read (read)
};

class CFilePort {
public:
    CFilePort() = default;
    CFilePort(const CVolEntry& entry, OpenMode mode) { Open(entry, mode); }
    virtual ~CFilePort() { Close(); }
    CFilePort(const CFilePort&) = delete;
    CFilePort& operator=(const CFilePort&) = delete;

    void Open(const CVolEntry& entry, OpenMode mode);  // closes what was open
    void Close();
    bool IsOpen() const { return m_file != INVALID_HANDLE_VALUE; }

    uint64_t GetSize() const;
    void SetSize(uint64_t size);  // the position is the end then

    // Reading and writing share one position.
    uint64_t GetPosition() const;
    void SetReadPosition(uint64_t position);
    void SetWritePosition(uint64_t position) { SetReadPosition(position); }
    void SkipRead(int64_t offset);
    void SkipWrite(int64_t offset) { SkipRead(offset); }

    // Answers how many bytes there were up to the end.
    uint64_t ReadUpTo(void* destination, uint64_t count);
    // At the end it throws. Where only a part is left, the rest becomes 0.
    void Read(void* destination, uint64_t count);
    void ReadAt(void* destination, uint64_t count, uint64_t position);
    void ReadAtOffset(void* destination, uint64_t count, int64_t offset);

    void Write(const void* source, uint64_t count);
    void WriteAt(const void* source, uint64_t count, uint64_t position);
    void WriteAtOffset(const void* source, uint64_t count, int64_t offset);
    void Flush();

private:
    uint64_t Seek(int64_t distance, DWORD origin) const;

    HANDLE m_file = INVALID_HANDLE_VALUE;
    std::wstring m_path;
};

}  // namespace Velmar
