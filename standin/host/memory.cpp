#include "standin/host/memory.h"

#include "standin/host/host.h"

#include <algorithm>
#include <cstring>

namespace StandIn {

BufferId Memory::NewBuffer(int64_t size)
{
    if (size < 0 || size > Space())
        return nullptr;
    GuardedBlock block(size);
    if (!block.Data())
        return nullptr;
    block.Poison();
    m_lent += size;
    m_mostLent = std::max(m_mostLent, m_lent);
    return &m_buffers.emplace_back(HostBuffer{.block = std::move(block)});
}

bool Memory::FreeBuffer(BufferId buffer)
{
    const auto entry = std::ranges::find(m_buffers, buffer, [](const HostBuffer& each) { return &each; });
    if (entry == m_buffers.end())
        return false;
    m_lent -= static_cast<int64_t>(entry->block.Size());
    m_buffers.erase(entry);
    return true;
}

HostBuffer* Memory::FindBuffer(const char* data)
{
    const auto entry =
        std::ranges::find(m_buffers, data, [](const HostBuffer& each) { return each.block.Data(); });
    return entry == m_buffers.end() ? nullptr : &*entry;
}

bool Memory::IsBuffer(BufferId buffer) const
{
    return std::ranges::any_of(m_buffers, [=](const HostBuffer& each) { return &each == buffer; });
}

Handle Memory::NewHandle(int64_t size)
{
    GuardedBlock block(std::max<int64_t>(size, 0));
    if (size < 0 || !block.Data())
        return nullptr;
    block.Poison();
    char* data = block.Data();
    return &m_handles.emplace_back(HandleRecord{.data = data, .block = std::move(block)}).data;
}

Handle Memory::NewHandle(const void* data, size_t size)
{
    const Handle handle = NewHandle(size);
    if (handle)
        std::memcpy(*handle, data, size);
    return handle;
}

bool Memory::FreeHandle(Handle handle)
{
    return std::erase_if(m_handles, [=](const HandleRecord& each) { return &each.data == handle; }) > 0;
}

bool Memory::IsHandle(Handle handle) const
{
    return std::ranges::any_of(m_handles, [=](const HandleRecord& each) { return &each.data == handle; });
}

void Memory::Keep(Handle handle)
{
    if (IsHandle(handle))
        reinterpret_cast<HandleRecord*>(handle)->isKept = true;
}

int32_t Memory::HandleCount() const
{
    return static_cast<int32_t>(std::ranges::count(m_handles, false, &HandleRecord::isKept));
}

GuardedBlock& Memory::BlockOf(Handle handle)
{
    return reinterpret_cast<HandleRecord*>(handle)->block;
}

bool Memory::IsIntact() const
{
    return std::ranges::all_of(m_buffers, [](const HostBuffer& each) { return each.block.IsIntact(); }) &&
           std::ranges::all_of(m_handles, [](const HandleRecord& each) {
               return each.block.IsIntact() && each.data == each.block.Data();
           });
}

namespace {

bool IsKnown(Handle handle, const char* call)
{
    const bool known = TheHost().memory.IsHandle(handle);
    if (!known)
        TheHost().calls.Blame(std::string(call) + ": the host has no such handle");
    return known;
}

bool IsKnown(BufferId buffer, const char* call)
{
    const bool known = TheHost().memory.IsBuffer(buffer);
    if (!known)
        TheHost().calls.Blame(std::string(call) + ": the host has no such buffer");
    return known;
}

ResultCode AllocateBuffer(int32_t size, BufferId* buffer)
{
    *buffer = TheHost().calls.Enter("allocateBuffer") ? nullptr : TheHost().memory.NewBuffer(size);
    return *buffer ? kNoError : kOutOfMemory;
}

char* LockBuffer(BufferId buffer, uint8_t)
{
    if (!IsKnown(buffer, "lockBuffer"))
        return nullptr;
    ++buffer->locks;
    return buffer->block.Data();
}

void UnlockBuffer(BufferId buffer)
{
    if (IsKnown(buffer, "unlockBuffer") && --buffer->locks < 0)
        TheHost().calls.Blame("unlockBuffer: the buffer isn't locked");
}

void FreeBuffer(BufferId buffer)
{
    if (IsKnown(buffer, "freeBuffer"))
        TheHost().memory.FreeBuffer(buffer);
}

int32_t BufferSpace()
{
    return static_cast<int32_t>(std::min<int64_t>(TheHost().memory.Space(), INT32_MAX));
}

Handle CreateHandle(int32_t size)
{
    return TheHost().calls.Enter("createHandle") ? nullptr : TheHost().memory.NewHandle(size);
}

void DisposeOfHandle(Handle handle)
{
    if (IsKnown(handle, "disposeHandle"))
        TheHost().memory.FreeHandle(handle);
}

int32_t GetHandleBytes(Handle handle)
{
    return IsKnown(handle, "getHandleSize") ? static_cast<int32_t>(TheHost().memory.BlockOf(handle).Size())
                                            : 0;
}

// The data always moves, as it may in a real host.
ResultCode ResizeHandle(Handle handle, int32_t size)
{
    if (!IsKnown(handle, "setHandleSize"))
        return kNullHandle;
    if (TheHost().calls.Enter("setHandleSize") || size < 0)
        return kOutOfMemory;
    GuardedBlock resized(size);
    if (!resized.Data())
        return kOutOfMemory;
    resized.Poison();
    GuardedBlock& block = TheHost().memory.BlockOf(handle);
    std::memcpy(resized.Data(), block.Data(), std::min(resized.Size(), block.Size()));
    block = std::move(resized);
    *handle = block.Data();
    return kNoError;
}

char* LockHandle(Handle handle, uint8_t)
{
    return IsKnown(handle, "lockHandle") ? *handle : nullptr;
}

void UnlockHandle(Handle handle)
{
    IsKnown(handle, "unlockHandle");
}

void RecoverSpace(int32_t) {}

// The host may lend less than asked, but not less than the minimum.
char* LendBuffer(uint32_t* size, uint32_t minimum)
{
    if (TheHost().calls.Enter("BufferSuite.allocate"))
        return nullptr;
    Memory& memory = TheHost().memory;
    const int64_t wanted = std::max(size ? *size : 0, minimum);
    const int64_t lent = std::max<int64_t>(std::min(wanted, memory.Space()), minimum);
    const BufferId buffer = memory.NewBuffer(lent);
    if (!buffer)
        return nullptr;
    if (size)
        *size = static_cast<uint32_t>(lent);
    return buffer->block.Data();
}

void TakeBackBuffer(char** data)
{
    if (!data || !*data)
        return;
    HostBuffer* buffer = TheHost().memory.FindBuffer(*data);
    if (buffer)
        TheHost().memory.FreeBuffer(buffer);
    else
        TheHost().calls.Blame("BufferSuite.free: the host has no such buffer");
    *data = nullptr;
}

uint32_t SpaceForBuffers()
{
    return static_cast<uint32_t>(std::min<int64_t>(TheHost().memory.Space(), UINT32_MAX));
}

}  // namespace

BufferProcs* TheBufferProcs()
{
    static BufferProcs procs = {
        .version = 2,
        .routineCount = 8,
        .allocate = AllocateBuffer,
        .lock = LockBuffer,
        .unlock = UnlockBuffer,
        .free = FreeBuffer,
        .space = BufferSpace,
        .reserved = {},
    };
    return &procs;
}

HandleProcs* TheHandleProcs()
{
    static HandleProcs procs = {
        .version = 1,
        .routineCount = 8,
        .create = CreateHandle,
        .dispose = DisposeOfHandle,
        .getSize = GetHandleBytes,
        .setSize = ResizeHandle,
        .lock = LockHandle,
        .unlock = UnlockHandle,
        .recoverSpace = RecoverSpace,
        .disposeRegular = DisposeOfHandle,
    };
    return &procs;
}

const BufferSuite* TheBufferSuite()
{
    static constexpr BufferSuite suite = {
        .allocate = LendBuffer, .free = TakeBackBuffer, .space = SpaceForBuffers};
    return &suite;
}

}  // namespace StandIn
