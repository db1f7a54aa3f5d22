#pragma once
// A growable piece of memory: the framework's byte buffer, and its array of plain records and pointers (whose
// targets it doesn't own). Storage is reserved in multiples of the granularity, so a block that grows and
// shrinks by small steps rarely touches the heap. All offsets, sizes and counts are in bytes, and the caller
// keeps them inside the block.

#include "foundation/memory/memory.h"

#include <cstdint>
#include <span>

namespace Velmar {

class CBlock {
public:
    virtual ~CBlock() = default;
    CBlock& operator=(const CBlock& other);

    uint8_t* GetData() { return m_data; }
    const uint8_t* GetData() const { return m_data; }
    uint64_t GetSize() const { return m_size; }
    uint64_t GetGranularity() const { return m_granularity; }
    bool HasData() const { return m_data != nullptr; }
    bool Equals(const CBlock& other) const;

    // The contents as an array: block.As<uint32_t>()[3].
    template <class T>
    std::span<T> As()
    {
        return {reinterpret_cast<T*>(m_data), m_size / sizeof(T)};
    }
    template <class T>
    std::span<const T> As() const
    {
        return {reinterpret_cast<const T*>(m_data), m_size / sizeof(T)};
    }

    // A failure to grow throws and leaves the block as it was. Added bytes are undefined.
    void SetSize(uint64_t size, bool keepContents = true);
    void Free();
    void Shrink(uint64_t count);  // by more than the size: to nothing

    // These replace the contents; the granularity stays.
    void Assign(const CBlock& other);
    void AssignFrom(const CBlock& other, uint64_t offset, uint64_t count);
    void AssignBytes(const void* bytes, uint64_t offset, uint64_t count);  // null leaves them undefined
    void Fill(uint64_t count, uint8_t value);

    void FillRange(uint64_t offset, uint64_t count, uint8_t value);
    void ResizeFilled(uint64_t size, uint8_t value);  // the value fills what is added

    // These open a gap at the offset and fill it, with nothing, one value, or other bytes.
    void InsertSpace(uint64_t offset, uint64_t count);
    void InsertFilled(uint64_t offset, uint64_t count, uint8_t value);
    void InsertBytes(uint64_t offset, const CBlock& other, uint64_t otherOffset, uint64_t count);
    void InsertRaw(uint64_t offset, const void* bytes, uint64_t bytesOffset, uint64_t count);

    // Cutting removes what it copies out. CutTo sizes the other block, the others need room there.
    void RemoveBytes(uint64_t offset, uint64_t count);
    void CutTo(uint64_t offset, uint64_t count, CBlock& other);
    void CutToBlock(uint64_t offset, uint64_t count, CBlock& other, uint64_t otherOffset);
    void CutToBytes(uint64_t offset, uint64_t count, void* bytes, uint64_t bytesOffset);
    void CopyOut(uint64_t offset, uint64_t count, CBlock& other, uint64_t otherOffset) const;

    // The block as an array of items: indexes and counts in items.
    void InsertByteAt(uint64_t index, uint8_t item) { InsertItemAt(index, item); }
    void InsertUInt16At(uint64_t index, uint16_t item) { InsertItemAt(index, item); }
    void InsertUInt32At(uint64_t index, uint32_t item) { InsertItemAt(index, item); }
    uint16_t GetUInt16At(uint64_t index) const { return As<uint16_t>()[index]; }
    void* ExchangePointerAt(uint64_t index, void* pointer);  // answers the one it replaces
    void AssignPointers(uint64_t count, void* pointer);
    void ResizePointers(uint64_t count, void* pointer);  // the pointer fills what is added

    // The next multiple of the granularity.
    static uint64_t RoundUp(uint64_t count, uint64_t granularity);

protected:
    explicit CBlock(uint64_t granularity);
    CBlock(const CBlock&) = delete;

    // For an empty block: takes the storage of another of the same kind and granularity.
    void TakeFrom(CBlock& other) noexcept;

    // Gives the block storage of the new capacity in m_data, or throws and changes nothing. It may keep the
    // contents where it needn't.
    virtual void Reallocate(uint64_t newCapacity, uint64_t oldCapacity, bool keepContents) = 0;
    // Frees the storage and clears m_data.
    virtual void Release(uint64_t capacity) = 0;

    uint8_t* m_data = nullptr;

private:
    uint64_t Capacity(uint64_t size) const { return RoundUp(size, m_granularity); }

    template <class Item>
    void InsertItemAt(uint64_t index, Item item)
    {
        InsertRaw(index * sizeof(Item), &item, 0, sizeof(Item));
    }

    uint64_t m_size = 0;
    uint64_t m_granularity;
};

void FillPointers(void** pointers, uint64_t count, void* pointer);

// What all kinds of block have in common: they differ in the heap that their storage comes from.
template <class Heap>
class CBlockFrom : public CBlock {
public:
    CBlockFrom()
        : CBlock(1)
    {
    }
    explicit CBlockFrom(uint64_t size, uint64_t granularity = 1)
        : CBlock(granularity)
    {
        SetSize(size, false);
    }
    CBlockFrom(uint64_t count, uint8_t value, uint64_t granularity)
        : CBlock(granularity)
    {
        Fill(count, value);
    }
    CBlockFrom(const CBlockFrom& other)
        : CBlockFrom(other, other.GetGranularity())
    {
    }
    CBlockFrom(CBlockFrom&& other) noexcept
        : CBlock(other.GetGranularity())
    {
        TakeFrom(other);
    }
    explicit CBlockFrom(const CBlock& other)
        : CBlockFrom(other, other.GetGranularity())
    {
    }
    CBlockFrom(const CBlock& other, uint64_t granularity)
        : CBlock(granularity)
    {
        Assign(other);
    }
    CBlockFrom(const CBlock& other, uint64_t offset, uint64_t count)
        : CBlockFrom(other, offset, count, other.GetGranularity())
    {
    }
    CBlockFrom(const CBlock& other, uint64_t offset, uint64_t count, uint64_t granularity)
        : CBlock(granularity)
    {
        AssignFrom(other, offset, count);
    }
    CBlockFrom(const void* bytes, uint64_t offset, uint64_t count, uint64_t granularity = 1)
        : CBlock(granularity)
    {
        AssignBytes(bytes, offset, count);
    }
    ~CBlockFrom() override { Free(); }

    CBlockFrom& operator=(const CBlockFrom& other)
    {
        Assign(other);
        return *this;
    }

protected:
    void Reallocate(uint64_t newCapacity, uint64_t, bool) override
    {
        m_data = static_cast<uint8_t*>(Heap::Reallocate(m_data, newCapacity));
    }
    void Release(uint64_t) override
    {
        Heap::Free(m_data);
        m_data = nullptr;
    }
};

struct RuntimeHeap {
    static void* Reallocate(void* memory, uint64_t count) { return ReallocateMemory(memory, count); }
    static void Free(void* memory) { FreeMemory(memory); }
};

struct ProcessHeap {
    static void* Reallocate(void* memory, uint64_t count) { return HeapReallocate(memory, count); }
    static void Free(void* memory) { HeapFreeBlock(memory); }
};

class CMemoryBlock : public CBlockFrom<RuntimeHeap> {
public:
    using CBlockFrom::CBlockFrom;
};

class CObjectBlock : public CBlockFrom<RuntimeHeap> {
public:
    using CBlockFrom::CBlockFrom;

    // So many 64-bit entries of one value; the granularity, too, is in entries.
    static CObjectBlock OfEntries(uint64_t count, uint64_t value, uint64_t granularity);
    void FillEntries(uint64_t count, uint64_t value);
};

class CPointerBlock : public CBlockFrom<ProcessHeap> {
public:
    using CBlockFrom::CBlockFrom;
};

}  // namespace Velmar
