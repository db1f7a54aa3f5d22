#include "formats/common/buffers.h"

#include <cstring>
#include <limits>
#include <utility>

namespace Project {

namespace {

bool CanLend(int64_t size)
{
    return size >= 0 && size <= std::numeric_limits<int32_t>::max();
}

}  // namespace

int64_t SizeOf(std::initializer_list<int64_t> factors)
{
    int64_t size = 1;
    for (const int64_t factor : factors) {
        if (__builtin_mul_overflow(size, factor, &size))
            return std::numeric_limits<int64_t>::max();
    }
    return size;
}

LentBuffer::LentBuffer(LentBuffer&& other) noexcept
{
    *this = std::move(other);
}

LentBuffer& LentBuffer::operator=(LentBuffer&& other) noexcept
{
    std::swap(m_procs, other.m_procs);
    std::swap(m_buffer, other.m_buffer);
    std::swap(m_data, other.m_data);
    std::swap(m_size, other.m_size);
    return *this;
}

LentBuffer::~LentBuffer()
{
    if (!m_buffer)
        return;
    if (m_data)
        HostUnlockBuffer(m_procs, m_buffer);
    HostFreeBuffer(m_procs, m_buffer);
}

ResultCode LentBuffer::Allocate(const FormatRecord& record, int64_t size)
{
    *this = LentBuffer();
    if (!CanLend(size))
        return kOutOfMemory;
    LentBuffer lent;
    lent.m_procs = record.bufferProcs;
    const ResultCode error = HostAllocateBuffer(lent.m_procs, static_cast<int32_t>(size), lent.m_buffer);
    if (!lent.m_buffer)
        return error ? error : kOutOfMemory;
    lent.m_data = HostLockBuffer(lent.m_procs, lent.m_buffer, true);
    if (!lent.m_data)
        return kOutOfMemory;
    std::memset(lent.m_data, 0, size);
    lent.m_size = size;
    *this = std::move(lent);
    return kNoError;
}

ResultCode LentBuffer::Reserve(const FormatRecord& record, int64_t size)
{
    return m_data && size <= m_size ? kNoError : Allocate(record, size);
}

LentHandle::LentHandle(LentHandle&& other) noexcept
{
    *this = std::move(other);
}

LentHandle& LentHandle::operator=(LentHandle&& other) noexcept
{
    std::swap(m_procs, other.m_procs);
    std::swap(m_handle, other.m_handle);
    return *this;
}

LentHandle::~LentHandle()
{
    if (m_handle)
        HostDisposeHandle(m_procs, m_handle);
}

ResultCode LentHandle::Allocate(const FormatRecord& record, int64_t size)
{
    *this = LentHandle();
    if (!CanLend(size))
        return kOutOfMemory;
    m_procs = record.handleProcs;
    m_handle = HostNewHandle(m_procs, static_cast<int32_t>(size));
    return m_handle ? kNoError : kOutOfMemory;
}

}  // namespace Project
