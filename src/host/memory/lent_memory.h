#pragma once
// What the host lends to a plug-in, given back when the object dies. It takes the record of any plug-in.
// Sizes are 64-bit, as they come from files: what is negative or too large for the host is kOutOfMemory.

#include "host/callbacks/tables.h"

#include <cstdint>

namespace Project {

// A locked buffer, zeros at first, so that no byte of other people's memory gets into a file.
class LentBuffer {
public:
    LentBuffer() = default;
    LentBuffer(LentBuffer&& other) noexcept;
    LentBuffer& operator=(LentBuffer&& other) noexcept;
    ~LentBuffer();

    // In place of what the buffer held. After a failure it holds nothing.
    template <typename Record>
    ResultCode Allocate(const Record& record, int64_t size)
    {
        return Borrow(record.bufferProcs, size);
    }
    // Leaves a buffer that is large enough, and its content, as they are.
    template <typename Record>
    ResultCode Reserve(const Record& record, int64_t size)
    {
        return m_data && size <= m_size ? kNoError : Allocate(record, size);
    }

    explicit operator bool() const { return m_data; }
    char* Data() const { return m_data; }
    uint8_t* Bytes() const { return reinterpret_cast<uint8_t*>(m_data); }
    int64_t Size() const { return m_size; }

private:
    ResultCode Borrow(const BufferProcs* procs, int64_t size);

    const BufferProcs* m_procs = nullptr;
    BufferId m_buffer = nullptr;
    char* m_data = nullptr;
    int64_t m_size = 0;
};

// A locked handle.
class LentHandle {
public:
    LentHandle() = default;
    // One that the host has handed over.
    LentHandle(const HandleProcs* procs, Handle handle);
    LentHandle(LentHandle&& other) noexcept;
    LentHandle& operator=(LentHandle&& other) noexcept;
    ~LentHandle();

    template <typename Record>
    ResultCode Allocate(const Record& record, int64_t size)
    {
        return Borrow(record.handleProcs, size);
    }

    explicit operator bool() const { return m_data; }
    Handle Get() const { return m_handle; }
    Handle Release();  // to the host, for good
    char* Data() const { return m_data; }
    int32_t Size() const { return HostGetHandleSize(m_procs, m_handle); }

private:
    ResultCode Borrow(const HandleProcs* procs, int64_t size);

    const HandleProcs* m_procs = nullptr;
    Handle m_handle = nullptr;
    char* m_data = nullptr;
};

}  // namespace Project
