/*
 * Carries the bulk transfers of a stream: filling in chunks of up to 16384 bytes, and moving bytes
 * to and from a memory container.
 */
#include "foundation/stream/stream.h"

#include "foundation/stream/container.h"

namespace Velmar {

void CStream::WriteFill(uint64_t count, uint8_t value)
{
    constexpr uint64_t kChunk = 16384;
    const CMemoryBlock chunk(std::min(count, kChunk), value, 1);
    for (; count > 0; count -= std::min(count, kChunk))
        Write(chunk.GetData(), std::min(count, kChunk));
}

void CStream::ReadContainer(CMemoryContainer& container, uint64_t count)
{
    // Asked first, so that a count beyond a known end throws before the container is resized.
    RequireBytes(count);
    container.SetSize(count);
    if (count != 0)
        Read(container.GetData(), count);
    container.SetReadPosition(0);
    container.SetSwapped(m_isSwapped);
}

void CStream::WriteContainer(const CMemoryContainer& container)
{
    if (container.GetSize() != 0)
        Write(container.GetData(), container.GetSize());
}

}  // namespace Velmar
