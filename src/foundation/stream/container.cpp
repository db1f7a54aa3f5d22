#include "foundation/stream/container.h"

#include "foundation/error/exception.h"

namespace Velmar {

void CContainer::ThrowEndOfData()
{
    throw CError(
        "$$$/Velmar/Container/Error/EndOfData=The end of data was reached while reading from a container.",
        false, true);
}

void CContainer::SetSize(uint64_t size)
{
    if (size == m_size)
        return;
    DoSetSize(size);
    m_size = size;
    m_position = std::min(m_position, size);
}

void CContainer::MoveTo(uint64_t position)
{
    if (position == m_position)
        return;
    DoSetPosition(position);
    m_position = position;
}

void CContainer::SetReadPosition(uint64_t position)
{
    if (position > m_size)
        ThrowEndOfData();
    MoveTo(position);
}

void CContainer::SetWritePosition(uint64_t position)
{
    if (position > m_size)
        SetSize(position);
    MoveTo(position);
}

void CContainer::RequireBytes(uint64_t count) const
{
    if (count > m_size - m_position)
        ThrowEndOfData();
}

void CContainer::Read(void* destination, uint64_t count)
{
    if (count == 0)
        return;
    RequireBytes(count);
    DoRead(destination, count);
    m_position += count;
}

void CContainer::Write(const void* source, uint64_t count)
{
    if (count == 0)
        return;
    DoWrite(source, count);
    m_position += count;
    m_size = std::max(m_size, m_position);
}

void CContainer::SkipRead(uint64_t count)
{
    RequireBytes(count);
    MoveTo(m_position + count);
}

void CContainer::SkipWrite(uint64_t count)
{
    SetWritePosition(m_position + count);
}

void CContainer::ReadAt(void* destination, uint64_t count, uint64_t position)
{
    SetReadPosition(position);
    Read(destination, count);
}

void CContainer::WriteAt(const void* source, uint64_t count, uint64_t position)
{
    SetWritePosition(position);
    Write(source, count);
}

uint64_t CContainer::BytesToMultiple(uint64_t alignment) const
{
    return CBlock::RoundUp(m_position, alignment) - m_position;
}

void CContainer::CopyFrom(CContainer& source)
{
    SetSize(0);
    constexpr uint64_t kChunk = 1 << 20;
    const uint64_t size = source.m_size;
    CMemoryBlock chunk(std::min(size, kChunk));
    // The odd part goes first, so that all others are whole chunks.
    for (uint64_t done = 0; done < size;) {
        const uint64_t count = done == 0 && size % kChunk != 0 ? size % kChunk : kChunk;
        source.Read(chunk.GetData(), count);
        Write(chunk.GetData(), count);
        done += count;
    }
}

}  // namespace Velmar
