#pragma once
// What the host lends to a format, given back when the object dies. Sizes are 64-bit, as they come from
// files: what is negative or too large for the host is kOutOfMemory.

#include "host/callbacks/tables.h"

#include <cstdint>
#include <initializer_list>

namespace Project {

// The product of sizes that aren't negative. One that is too large for the type is larger than any buffer.
int64_t SizeOf(std::initializer_list<int64_t> factors);

// A locked buffer, zeros at first, so that no byte of other people's memory gets into a file.
class LentBuffer {
public:
    LentBuffer() = default;
    LentBuffer(LentBuffer&& other) noexcept;
    LentBuffer& operator=(LentBuffer&& other) noexcept;
    ~LentBuffer();

    // In place of what the buffer held. After a failure it holds nothing.
    ResultCode Allocate(const FormatRecord& record, int64_t size);
    // Leaves a buffer that is large enough, and its content, as they are.
    ResultCode Reserve(const FormatRecord& record, int64_t size);

    explicit operator bool() const { return m_data; }
    char* Data() const { return m_data; }
    uint8_t* Bytes() const { return reinterpret_cast<uint8_t*>(m_data); }
    int64_t Size() const { return m_size; }

private:
    const BufferProcs* m_procs = nullptr;
    BufferId m_buffer = nullptr;
    char* m_data = nullptr;
    int64_t m_size = 0;
};

class LentHandle {
public:
    LentHandle() = default;
    LentHandle(LentHandle&& other) noexcept;
    LentHandle& operator=(LentHandle&& other) noexcept;
    ~LentHandle();

    ResultCode Allocate(const FormatRecord& record, int64_t size);

    explicit operator bool() const { return m_handle; }
    Handle Get() const { return m_handle; }
    char* Data() const { return *m_handle; }

private:
    const HandleProcs* m_procs = nullptr;
    Handle m_handle = nullptr;
};

}  // namespace Project
