/*
 * Resizes, copies, cuts and fills a growable run of bytes. Growing and shrinking go through
 * SetSize, which decides whether the storage must change; the subclass's Reallocate and Release do
 * the heap work. The capacity isn't stored but reckoned from the size and the granularity, so
 * m_size must still match the old storage when either of them is called. Inserting grows first and
 * then moves the tail; removing moves the tail first and then shrinks.
 */
#include "foundation/memory/block.h"

#include "foundation/error/exception.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace Velmar {

CBlock::CBlock(uint64_t granularity)
    : m_granularity(std::max<uint64_t>(granularity, 1))
{
}

CBlock& CBlock::operator=(const CBlock& other)
{
    Assign(other);
    return *this;
}

// The other block ends up empty, so its destructor has nothing to free. The granularity isn't
// taken along, yet the capacity is reckoned from it, so both must have the same.
void CBlock::TakeFrom(CBlock& other) noexcept
{
    m_data = std::exchange(other.m_data, nullptr);
    m_size = std::exchange(other.m_size, 0);
}

uint64_t CBlock::RoundUp(uint64_t count, uint64_t granularity)
{
    if (granularity < 2)
        return count;
    // With granularity 16, a count of 20 is 4 beyond a multiple and gives 32, while 32 stays 32.
    const uint64_t beyond = count % granularity;
    return beyond == 0 ? count : count + (granularity - beyond);
}

bool CBlock::Equals(const CBlock& other) const
{
    return m_size == other.m_size && (m_size == 0 || std::memcmp(m_data, other.m_data, m_size) == 0);
}

void CBlock::SetSize(uint64_t size, bool keepContents)
{
    if (size == m_size)
        return;
    if (size == 0) {
        Free();
        return;
    }
    const uint64_t newCapacity = Capacity(size);
    const uint64_t oldCapacity = Capacity(m_size);
    // Rounding up can wrap around: 2^64 - 1 with granularity 16 gives 0, less than the size asked
    // for.
    if (newCapacity < size)
        OSThrow(ERROR_OUTOFMEMORY);
    // With granularity 16, going from 20 to 30 bytes stays at 32 and leaves the heap alone; 33
    // needs 48.
    if (newCapacity != oldCapacity)
        Reallocate(newCapacity, oldCapacity, keepContents);
    // Set last, so that a throw from Reallocate leaves the old size with the old storage.
    m_size = size;
}

void CBlock::Free()
{
    // Comes before the size is cleared, as the capacity is reckoned from it.
    if (m_size != 0)
        Release(Capacity(m_size));
    m_size = 0;
}

void CBlock::Shrink(uint64_t count)
{
    SetSize(m_size - std::min(m_size, count));
}

void CBlock::Assign(const CBlock& other)
{
    if (&other != this)
        AssignFrom(other, 0, other.m_size);
}

void CBlock::AssignFrom(const CBlock& other, uint64_t offset, uint64_t count)
{
    SetSize(count, false);
    MoveBytes(other.m_data + offset, m_data, count);
}

void CBlock::AssignBytes(const void* bytes, uint64_t offset, uint64_t count)
{
    SetSize(count, false);
    if (bytes)
        MoveBytes(static_cast<const uint8_t*>(bytes) + offset, m_data, count);
}

void CBlock::Fill(uint64_t count, uint8_t value)
{
    SetSize(count, false);
    FillRange(0, count, value);
}

void CBlock::FillRange(uint64_t offset, uint64_t count, uint8_t value)
{
    if (count != 0)
        std::memset(m_data + offset, value, count);
}

void CBlock::ResizeFilled(uint64_t size, uint8_t value)
{
    const uint64_t oldSize = m_size;
    SetSize(size);
    if (size > oldSize)
        FillRange(oldSize, size - oldSize, value);
}

void CBlock::InsertSpace(uint64_t offset, uint64_t count)
{
    if (count == 0)
        return;
    // Measured before the size grows. Opening 3 bytes at offset 4 of 10 moves the last 6 bytes
    // from 4 to 7.
    const uint64_t tail = m_size - offset;
    SetSize(m_size + count);
    MoveBytes(m_data + offset, m_data + offset + count, tail);
}

void CBlock::InsertFilled(uint64_t offset, uint64_t count, uint8_t value)
{
    InsertSpace(offset, count);
    FillRange(offset, count, value);
}

void CBlock::InsertBytes(uint64_t offset, const CBlock& other, uint64_t otherOffset, uint64_t count)
{
    InsertSpace(offset, count);
    MoveBytes(other.m_data + otherOffset, m_data + offset, count);
}

// The bytes must lie outside this block, as making the gap may move its storage before they are
// read.
void CBlock::InsertRaw(uint64_t offset, const void* bytes, uint64_t bytesOffset, uint64_t count)
{
    InsertSpace(offset, count);
    if (bytes)
        MoveBytes(static_cast<const uint8_t*>(bytes) + bytesOffset, m_data + offset, count);
}

void CBlock::RemoveBytes(uint64_t offset, uint64_t count)
{
    if (count == 0)
        return;
    // Closes the gap before the size drops, as shrinking may give the tail's storage back.
    MoveBytes(m_data + offset + count, m_data + offset, m_size - offset - count);
    SetSize(m_size - count);
}

void CBlock::CutTo(uint64_t offset, uint64_t count, CBlock& other)
{
    other.AssignFrom(*this, offset, count);
    RemoveBytes(offset, count);
}

void CBlock::CutToBlock(uint64_t offset, uint64_t count, CBlock& other, uint64_t otherOffset)
{
    CopyOut(offset, count, other, otherOffset);
    RemoveBytes(offset, count);
}

void CBlock::CutToBytes(uint64_t offset, uint64_t count, void* bytes, uint64_t bytesOffset)
{
    if (bytes)
        MoveBytes(m_data + offset, static_cast<uint8_t*>(bytes) + bytesOffset, count);
    RemoveBytes(offset, count);
}

void CBlock::CopyOut(uint64_t offset, uint64_t count, CBlock& other, uint64_t otherOffset) const
{
    MoveBytes(m_data + offset, other.m_data + otherOffset, count);
}

void* CBlock::ExchangePointerAt(uint64_t index, void* pointer)
{
    return std::exchange(As<void*>()[index], pointer);
}

void CBlock::AssignPointers(uint64_t count, void* pointer)
{
    SetSize(count * sizeof(void*), false);
    FillPointers(reinterpret_cast<void**>(m_data), count, pointer);
}

void CBlock::ResizePointers(uint64_t count, void* pointer)
{
    // Going from 3 pointers to 5 fills entries 3 and 4; shrinking fills nothing.
    const uint64_t oldCount = m_size / sizeof(void*);
    SetSize(count * sizeof(void*));
    if (count > oldCount)
        FillPointers(reinterpret_cast<void**>(m_data) + oldCount, count - oldCount, pointer);
}

void FillPointers(void** pointers, uint64_t count, void* pointer)
{
    std::fill_n(pointers, count, pointer);
}

CObjectBlock CObjectBlock::OfEntries(uint64_t count, uint64_t value, uint64_t granularity)
{
    // Starts empty, so no storage is taken until FillEntries sets the size. A granularity of 4
    // entries becomes 32 bytes.
    CObjectBlock block(0, granularity * sizeof(uint64_t));
    block.FillEntries(count, value);
    return block;
}

void CObjectBlock::FillEntries(uint64_t count, uint64_t value)
{
    SetSize(count * sizeof(uint64_t), false);
    std::ranges::fill(As<uint64_t>(), value);
}

}  // namespace Velmar
