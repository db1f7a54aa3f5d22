#pragma once
// Where large images keep their pixels: in memory up to a limit, beyond it in scratch files. The heap gives
// out tiles of 256 bytes to 8 MiB. A tile has memory while it is locked; of the others, those that were used
// last keep theirs as long as there is room.
//
// The heap belongs to a run and lives as long. Its tiles may be used on any thread. The run's own asks it for
// memory when there is none left.

#include "foundation/error/service.h"
#include "foundation/text/string.h"
#include "imaging/heap/scratch_file.h"

#include <array>
#include <cstdint>
#include <deque>
#include <list>
#include <memory>
#include <mutex>
#include <vector>

namespace Velmar {

class CTileStore;
class CVirtualHeap;
struct CHeapBlock;

// Another source for the heap's memory than the process heap.
class CVirtualAllocator {
public:
    virtual ~CVirtualAllocator() = default;
    virtual void* Allocate(uint32_t size) = 0;  // null on failure: the process heap steps in
    virtual void Free(void* memory) = 0;
};

// Replaces the source of this run's heap; null is the process heap alone. The one before is deleted as soon
// as no tile uses its memory any more.
void SetMemoryAllocator(std::unique_ptr<CVirtualAllocator> allocator);

constexpr uint8_t kTileClassCount = 16;
constexpr uint32_t GetTileSize(uint8_t tileClass)
{
    return 256u << tileClass;
}

enum VirtualTileFlags : uint8_t {
    kVirtualTileInUse = 1,
    kVirtualTileSaved = 2,  // the scratch file has the contents
    kVirtualTileDirty = 4,  // the memory has newer ones
};

class CVirtualTile {
public:
    CVirtualTile(CVirtualHeap& heap, CScratchFile& file, uint64_t offset, uint8_t tileClass);
    CVirtualTile(const CVirtualTile&) = delete;
    CVirtualTile& operator=(const CVirtualTile&) = delete;

    // The contents, which stay at this address until the last of as many calls of Unlock. Those of a tile
    // that was never written are undefined.
    uint8_t* Lock();
    void Unlock();
    void MarkDirty();  // while it is locked
    void Touch();      // it has been used

private:
    friend class CVirtualHeap;

    void Load();
    void WriteBack();
    bool CanPageOut() const { return m_locks == 0; }

    CVirtualHeap& m_heap;
    CScratchFile& m_file;
    const uint64_t m_offset;
    CVirtualTile* m_next = nullptr;  // among the free ones
    CHeapBlock* m_block = nullptr;
    uint32_t m_locks = 0;
    uint8_t m_flags = 0;
    const uint8_t m_class;
};

class CVirtualHeap {
public:
    static CVirtualHeap* Instance(bool create = true) { return CServiceT<CVirtualHeap>::Instance(create); }

    CVirtualHeap();
    ~CVirtualHeap();
    CVirtualHeap(const CVirtualHeap&) = delete;
    CVirtualHeap& operator=(const CVirtualHeap&) = delete;

    // Makes the scratch files, once, on the volumes of these folders. Without any, or when nobody calls it,
    // the heap picks the drives itself.
    void Init(const std::vector<CString>& scratchFolders = {});
    bool IsInitialised() const { return m_isInitialised; }

    uint64_t GetLimit() const { return m_limit; }
    void SetLimit(uint64_t bytes);  // locked tiles may exceed it
    uint64_t GetBytesInUse() const { return m_bytesInUse; }

    // Gives back memory for an allocation of so many bytes outside the heap.
    void Reserve(uint64_t bytes);

    // The minimum is how many tiles the caller is going to ask for.
    CVirtualTile& AcquireTile(uint8_t tileClass, uint64_t minimumCount = 1);
    uint64_t ReserveTiles(uint8_t tileClass, uint64_t count);  // answers how many are ready
    void ReleaseTile(CVirtualTile& tile);

    // A store forgets its tiles when the heap goes before it.
    void RegisterStore(CTileStore& store);
    void UnregisterStore(CTileStore& store);

    const std::vector<std::unique_ptr<CScratchFile>>& GetScratchFiles() const { return m_files; }

private:
    friend class CVirtualTile;
    friend bool ReserveFromVirtualHeap(uint64_t);
    friend void SetMemoryAllocator(std::unique_ptr<CVirtualAllocator>);

    using Blocks = std::list<CHeapBlock>;

    void CreateScratchFiles();
    bool AddScratchFile(const std::wstring& path);
    void AddTiles(CScratchFile& file, uint8_t tileClass, uint64_t count);

    void AttachBlock(CVirtualTile& tile);
    void DetachBlock(CVirtualTile& tile);
    void KeepWithinLimit(uint8_t tileClass);
    void CreateBlock(uint8_t tileClass);
    void Touch(CVirtualTile& tile);

    uint64_t PageOut(uint64_t bytes);
    uint64_t TrimFreeBlocks(uint64_t bytes);
    void MakeRoom(uint64_t bytes);

    static std::recursive_mutex s_lock;

    std::shared_ptr<CVirtualAllocator> m_allocator;  // null: the process heap
    std::vector<CString> m_scratchFolders;
    std::vector<std::unique_ptr<CScratchFile>> m_files;
    std::deque<CVirtualTile> m_tiles;
    std::array<CVirtualTile*, kTileClassCount> m_freeTiles{};
    std::array<uint64_t, kTileClassCount> m_freeTileCounts{};
    std::vector<CTileStore*> m_stores;

    Blocks m_usedBlocks;  // the one that was used last is at the end
    std::array<Blocks, kTileClassCount> m_freeBlocks;
    uint64_t m_bytesInUse = 0;  // of both
    uint64_t m_bytesFree = 0;
    uint64_t m_limit;
    bool m_isInitialised = false;
    bool m_hasFiles = false;
};

}  // namespace Velmar
