#include "host/memory/lent_memory.h"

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

ResultCode LentBuffer::Borrow(const BufferProcs* procs, int64_t size)
{
    *this = LentBuffer();
    if (!CanLend(size))
        return kOutOfMemory;
    LentBuffer lent;
    lent.m_procs = procs;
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

LentHandle::LentHandle(const HandleProcs* procs, Handle handle)
    : m_procs(procs)
    , m_handle(handle)
    , m_data(handle ? HostLockHandle(procs, handle, false) : nullptr)
{
}

LentHandle::LentHandle(LentHandle&& other) noexcept
{
    *this = std::move(other);
}

LentHandle& LentHandle::operator=(LentHandle&& other) noexcept
{
    std::swap(m_procs, other.m_procs);
    std::swap(m_handle, other.m_handle);
    std::swap(m_data, other.m_data);
    return *this;
}

LentHandle::~LentHandle()
{
    if (const Handle handle = Release())
        HostDisposeHandle(m_procs, handle);
}

Handle LentHandle::Release()
{
    if (std::exchange(m_data, nullptr))
        HostUnlockHandle(m_procs, m_handle);
    return std::exchange(m_handle, nullptr);
}

ResultCode LentHandle::Borrow(const HandleProcs* procs, int64_t size)
{
    *this = LentHandle();
    if (!CanLend(size))
        return kOutOfMemory;
    *this = LentHandle(procs, HostNewHandle(procs, static_cast<int32_t>(size)));
    return m_data ? kNoError : kOutOfMemory;
}

}  // namespace Project
