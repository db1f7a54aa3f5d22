#pragma once

#include "host/memory/work_buffer.h"
#include "host/support_library.h"

#include <concepts>
#include <cstdint>

namespace Project {

// The open document's file, read or written through a buffer. The first error stays: after it nothing more is
// read or written, and what is read are zeros, so a format may go on to the end of its step and ask once. No
// byte is asked for beyond the file's end. It closes itself.
class HostFile {
public:
    HostFile() = default;
    HostFile(HostFile&& other) noexcept { Swap(other); }
    HostFile& operator=(HostFile&& other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~HostFile() { Close(); }

    // False when there is no such file, or no memory.
    bool OpenForReading(FormatRecord& record);
    bool OpenForWriting(FormatRecord& record);  // empty, in place of an older one
    // Writes what is still in the buffer and answers the file's first error.
    ResultCode Close();

    explicit operator bool() const { return m_file; }
    ResultCode Error() const { return m_error; }

    int64_t Size() const { return m_size; }  // with what has been written
    int64_t Position() const { return m_start + m_next; }
    int64_t Left() const { return m_size - Position(); }
    void Seek(int64_t position);
    void Skip(int64_t count) { Seek(Position() + count); }

    // All that is asked for, or an error. Beyond the end it is kEndOfFile.
    ResultCode Read(void* data, int64_t count);
    ResultCode Write(const void* data, int64_t count);

    uint8_t ReadByte()
    {
        if (m_next < m_filled)
            return m_buffer[m_next++];
        uint8_t value = 0;
        Read(&value, 1);
        return value;
    }

    void WriteByte(uint8_t value) { Write(&value, 1); }

    template <std::integral Value>
    Value ReadLittleEndian()
    {
        Value value = 0;
        Read(&value, sizeof(value));
        return value;
    }

    template <std::integral Value>
    Value ReadBigEndian()
    {
        return SwapBytes(ReadLittleEndian<Value>());
    }

    template <std::integral Value>
    void WriteLittleEndian(Value value)
    {
        Write(&value, sizeof(value));
    }

    template <std::integral Value>
    void WriteBigEndian(Value value)
    {
        WriteLittleEndian(SwapBytes(value));
    }

    void WriteZeros(int64_t count);

private:
    template <std::integral Value>
    static Value SwapBytes(Value value)
    {
        if constexpr (sizeof(Value) == 8)
            return static_cast<Value>(__builtin_bswap64(value));
        else if constexpr (sizeof(Value) == 4)
            return static_cast<Value>(__builtin_bswap32(value));
        else if constexpr (sizeof(Value) == 2)
            return static_cast<Value>(__builtin_bswap16(value));
        else
            return value;
    }

    bool Open(FormatRecord& record, bool forWriting);
    void Swap(HostFile& other);
    void Fail(ResultCode error);
    bool PlaceFileAt(int64_t position);
    bool ReadPiece(void* data, int64_t count);
    void ReadDirectly(void* data, int64_t count);
    void WriteDirectly(const void* data, int64_t count);
    void FillBuffer();
    void EmptyBuffer();

    FileRef m_file = nullptr;
    bool m_isWritten = false;
    ResultCode m_error = kNoError;
    int64_t m_size = 0;
    int64_t m_filePosition = 0;  // where the host stands
    WorkBuffer<uint8_t> m_buffer;
    int64_t m_start = 0;   // of the buffer in the file
    int64_t m_filled = 0;  // bytes that have been read into it
    int64_t m_next = 0;    // to be read or written
};

}  // namespace Project
