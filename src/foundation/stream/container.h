#pragma once
// A stream that knows its size and position. Reading stops at the end with an error; writing and the write
// positions extend the container.

#include "foundation/memory/block.h"
#include "foundation/stream/stream.h"

namespace Velmar {

class CContainer : public CStream {
public:
    uint64_t GetSize() const { return m_size; }
    uint64_t GetPosition() const { return m_position; }

    void SetSize(uint64_t size);  // takes the position along when it would lie beyond
    void SetReadPosition(uint64_t position);
    void SetWritePosition(uint64_t position);

    void Read(void* destination, uint64_t count) override;
    void Write(const void* source, uint64_t count) override;
    void SkipRead(uint64_t count) override;
    void SkipWrite(uint64_t count) override;  // what is skipped over is undefined
    void RequireBytes(uint64_t count) const override;
    virtual void ReadAt(void* destination, uint64_t count, uint64_t position);
    virtual void WriteAt(const void* source, uint64_t count, uint64_t position);
    virtual void Flush() {}

    // On to the next multiple of the alignment.
    void AlignRead(uint64_t alignment) { SkipRead(BytesToMultiple(alignment)); }
    void AlignWrite(uint64_t alignment) { SkipWrite(BytesToMultiple(alignment)); }
    void AlignWriteFill(uint64_t alignment, uint8_t value) { WriteFill(BytesToMultiple(alignment), value); }

    // Replaces the contents by as many bytes as the source holds, read from where it stands: rewind it first.
    void CopyFrom(CContainer& source);

protected:
    // For a kind whose storage holds bytes already.
    explicit CContainer(uint64_t size = 0)
        : m_size(size)
    {
    }

    // The storage. Reads and writes are at GetPosition; a write may go beyond the size that was set.
    virtual void DoSetSize(uint64_t size) = 0;
    virtual void DoSetPosition(uint64_t position) = 0;
    virtual void DoRead(void* destination, uint64_t count) = 0;
    virtual void DoWrite(const void* source, uint64_t count) = 0;

    [[noreturn]] static void ThrowEndOfData();

private:
    uint64_t BytesToMultiple(uint64_t alignment) const;
    void MoveTo(uint64_t position);

    uint64_t m_size;
    uint64_t m_position = 0;
};

// A container whose storage is a block, its own or a reference to another's. The first GetSize() bytes of the
// data are the contents.
template <class Block>
class CContainerOver : public CContainer {
public:
    uint8_t* GetData() { return m_block.GetData(); }
    const uint8_t* GetData() const { return m_block.GetData(); }

protected:
    explicit CContainerOver(Block block, uint64_t size)
        : CContainer(size)
        , m_block(block)
    {
    }

    void DoSetSize(uint64_t size) override { m_block.SetSize(size); }
    void DoSetPosition(uint64_t) override {}
    void DoRead(void* destination, uint64_t count) override
    {
        MoveBytes(GetData() + GetPosition(), destination, count);
    }
    void DoWrite(const void* source, uint64_t count) override
    {
        const uint64_t end = GetPosition() + count;
        if (end > m_block.GetSize())
            m_block.SetSize(end);
        MoveBytes(source, GetData() + GetPosition(), count);
    }

private:
    Block m_block;
};

class CMemoryContainer : public CContainerOver<CMemoryBlock> {
public:
    explicit CMemoryContainer(uint64_t granularity = 1)
        : CContainerOver(CMemoryBlock(0, granularity), 0)
    {
    }
};

class CBlockContainer : public CContainerOver<CBlock&> {
public:
    explicit CBlockContainer(CBlock& block)
        : CContainerOver(block, block.GetSize())
    {
    }
};

}  // namespace Velmar
