#include "imaging/heap/virtual_heap.h"

#include "foundation/error/exception.h"
#include "foundation/memory/guard.h"
#include "foundation/memory/memory.h"
#include "foundation/run/thread_variable.h"
#include "foundation/start/library_entry.h"
#include "imaging/heap/scratch_volumes.h"
#include "imaging/heap/tile_store.h"

#include <algorithm>
#include <utility>

namespace Velmar {

namespace {

constexpr uint64_t kMega = 1 << 20;
constexpr size_t kMaximumFiles = 16;

// While contents go to or come from a file, the heap gives nobody memory: who asks then is the error that
// the transfer ends with, and the tile must stay as it is until that has arrived.
CThreadVariable<bool> s_isTransferring;

struct Transfer {
    Transfer() { s_isTransferring = true; }
    ~Transfer() { s_isTransferring = false; }
};

std::wstring GetScratchFileBaseName()
{
    return std::to_wstring(GetCurrentProcessId()) + L"_" + std::to_wstring(GetTickCount()) + L"_VVM_";
}

}  // namespace

// A tile's memory, or memory that waits for a tile.
struct CHeapBlock {
    CHeapBlock(uint8_t tileClass, const std::shared_ptr<CVirtualAllocator>& allocator)
        : tileClass(tileClass)
    {
        const uint32_t size = GetTileSize(tileClass);
        if (allocator)
            data = static_cast<uint8_t*>(allocator->Allocate(size));
        if (data)
            source = allocator;
        else
            data = static_cast<uint8_t*>(HeapAlloc(GetProcessHeapCached(), 0, size));
        OSThrowNull(data);
    }
    ~CHeapBlock()
    {
        if (source)
            source->Free(data);
        else
            HeapFree(GetProcessHeapCached(), 0, data);
    }
    CHeapBlock(const CHeapBlock&) = delete;
    CHeapBlock& operator=(const CHeapBlock&) = delete;

    uint8_t* data = nullptr;
    std::shared_ptr<CVirtualAllocator> source;  // null: the process heap
    CVirtualTile* owner = nullptr;
    std::list<CHeapBlock>::iterator place;
    const uint8_t tileClass;
};

std::recursive_mutex CVirtualHeap::s_lock;

void SetMemoryAllocator(std::unique_ptr<CVirtualAllocator> allocator)
{
    const std::lock_guard lock(CVirtualHeap::s_lock);
    auto* heap = CVirtualHeap::Instance(allocator != nullptr);
    if (!heap)
        return;
    const auto leaving = std::exchange(heap->m_allocator, std::move(allocator));
    if (leaving)
        heap->TrimFreeBlocks(UINT64_MAX);
}

bool ReserveFromVirtualHeap(uint64_t count)
{
    const std::lock_guard lock(CVirtualHeap::s_lock);
    auto* heap = CVirtualHeap::Instance(false);
    if (!heap || s_isTransferring)
        return false;
    heap->Reserve(count);
    return true;
}

CVirtualTile::CVirtualTile(CVirtualHeap& heap, CScratchFile& file, uint64_t offset, uint8_t tileClass)
    : m_heap(heap)
    , m_file(file)
    , m_offset(offset)
    , m_class(tileClass)
{
}

uint8_t* CVirtualTile::Lock()
{
    const std::lock_guard lock(CVirtualHeap::s_lock);
    if (m_block)
        m_heap.Touch(*this);
    else
        Load();
    ++m_locks;
    return m_block->data;
}

void CVirtualTile::Unlock()
{
    const std::lock_guard lock(CVirtualHeap::s_lock);
    --m_locks;
}

void CVirtualTile::MarkDirty()
{
    const std::lock_guard lock(CVirtualHeap::s_lock);
    m_flags |= kVirtualTileDirty;
    m_heap.Touch(*this);
}

void CVirtualTile::Touch()
{
    const std::lock_guard lock(CVirtualHeap::s_lock);
    m_heap.Touch(*this);
}

void CVirtualTile::Load()
{
    m_heap.AttachBlock(*this);
    if (!(m_flags & kVirtualTileSaved))
        return;
    try {
        const Transfer transfer;
        m_file.ReadAt(m_block->data, GetTileSize(m_class), m_offset);
    } catch (...) {
        m_heap.DetachBlock(*this);  // else the next lock would take what lies there for the contents
        throw;
    }
}

void CVirtualTile::WriteBack()
{
    if (!(m_flags & kVirtualTileDirty))
        return;
    const Transfer transfer;
    m_file.WriteAt(m_block->data, GetTileSize(m_class), m_offset);
    m_flags = (m_flags & ~kVirtualTileDirty) | kVirtualTileSaved;
}

CVirtualHeap::CVirtualHeap()
    : m_limit(std::max(GetPhysicalMemory() / 2, 16 * kMega))
{
}

CVirtualHeap::~CVirtualHeap()
{
    const std::lock_guard lock(s_lock);
    for (CTileStore* store : m_stores)
        store->Forget();
}

void CVirtualHeap::Init(const std::vector<CString>& scratchFolders)
{
    const std::lock_guard lock(s_lock);
    if (!std::exchange(m_isInitialised, true))
        m_scratchFolders = scratchFolders;
}

void CVirtualHeap::CreateScratchFiles()
{
    const std::wstring name = GetScratchFileBaseName();
    const auto volumes = FindScratchVolumes(m_scratchFolders);
    for (const auto& [folder, freeSpace] : volumes) {
        for (uint64_t space = freeSpace; space > CScratchFile::kMaximumSize;
             space -= CScratchFile::kMaximumSize) {
            if (!AddScratchFile(folder + name))
                break;
        }
    }
    for (const ScratchVolume& volume : volumes)
        AddScratchFile(volume.folder + name);
    if (m_files.empty())
        AddScratchFile(CDirectory(kFolder_Temporary).GetPathBlock() + name);
}

bool CVirtualHeap::AddScratchFile(const std::wstring& path)
{
    if (m_files.size() == kMaximumFiles)
        return false;
    try {
        m_files.push_back(std::make_unique<CScratchFile>(path + std::to_wstring(m_files.size()) + L".tmp"));
        return true;
    } catch (const CSystemError&) {
        return false;  // another volume may take it
    }
}

void CVirtualHeap::SetLimit(uint64_t bytes)
{
    const std::lock_guard lock(s_lock);
    m_limit = bytes;
    if (m_bytesInUse > bytes)
        MakeRoom(m_bytesInUse - bytes);
}

void CVirtualHeap::Reserve(uint64_t bytes)
{
    const std::lock_guard lock(s_lock);
    MakeRoom(bytes + std::clamp<uint64_t>(bytes / 16, 4096, 65536));
}

CVirtualTile& CVirtualHeap::AcquireTile(uint8_t tileClass, uint64_t minimumCount)
{
    const std::lock_guard lock(s_lock);
    if (!m_freeTiles[tileClass]) {
        const uint64_t batch = tileClass < 8 ? 1u << (8 - tileClass) : 1;  // the file grows by 64 KiB or more
        ReserveTiles(tileClass, std::max(minimumCount, batch));
    }
    CVirtualTile* tile = m_freeTiles[tileClass];
    if (!tile)
        throw CError("$$$/Velmar/VirtualHeap/AcquireTileError=No more virtual tiles can be allocated.");
    m_freeTiles[tileClass] = std::exchange(tile->m_next, nullptr);
    --m_freeTileCounts[tileClass];
    tile->m_flags = kVirtualTileInUse;
    return *tile;
}

uint64_t CVirtualHeap::ReserveTiles(uint8_t tileClass, uint64_t count)
{
    const std::lock_guard lock(s_lock);
    if (!std::exchange(m_hasFiles, true))
        CreateScratchFiles();
    const uint64_t& ready = m_freeTileCounts[tileClass];
    for (const auto& file : m_files) {
        if (ready < count)
            AddTiles(*file, tileClass, count - ready);
    }
    return ready;
}

void CVirtualHeap::AddTiles(CScratchFile& file, uint8_t tileClass, uint64_t count)
{
    count = file.AllocateSlots(GetTileSize(tileClass), count);
    // From the last one on, so that they are given out in the file's order.
    for (uint64_t offset = file.GetEnd(); count > 0; --count) {
        offset -= GetTileSize(tileClass);
        CVirtualTile& tile = m_tiles.emplace_back(*this, file, offset, tileClass);
        tile.m_next = std::exchange(m_freeTiles[tileClass], &tile);
        ++m_freeTileCounts[tileClass];
    }
}

void CVirtualHeap::ReleaseTile(CVirtualTile& tile)
{
    const std::lock_guard lock(s_lock);
    if (tile.m_block)
        DetachBlock(tile);
    tile.m_flags = 0;
    tile.m_next = std::exchange(m_freeTiles[tile.m_class], &tile);
    ++m_freeTileCounts[tile.m_class];
}

void CVirtualHeap::RegisterStore(CTileStore& store)
{
    const std::lock_guard lock(s_lock);
    m_stores.push_back(&store);
}

void CVirtualHeap::UnregisterStore(CTileStore& store)
{
    const std::lock_guard lock(s_lock);
    std::erase(m_stores, &store);
}

void CVirtualHeap::AttachBlock(CVirtualTile& tile)
{
    Blocks& free = m_freeBlocks[tile.m_class];
    if (free.empty())
        KeepWithinLimit(tile.m_class);
    if (free.empty())
        CreateBlock(tile.m_class);
    m_bytesFree -= GetTileSize(tile.m_class);
    m_usedBlocks.splice(m_usedBlocks.end(), free, free.begin());
    tile.m_block = &m_usedBlocks.back();
    tile.m_block->owner = &tile;
}

void CVirtualHeap::DetachBlock(CVirtualTile& tile)
{
    CHeapBlock& block = *std::exchange(tile.m_block, nullptr);
    block.owner = nullptr;
    Blocks& free = m_freeBlocks[tile.m_class];
    free.splice(free.begin(), m_usedBlocks, block.place);
    m_bytesFree += GetTileSize(tile.m_class);
}

// Makes room for one more block of the class, or leaves a free one.
void CVirtualHeap::KeepWithinLimit(uint8_t tileClass)
{
    const uint64_t size = GetTileSize(tileClass);
    const uint64_t headroom = m_limit - std::min(m_limit, m_bytesInUse);
    if (size > m_bytesFree + headroom)
        PageOut(size - m_bytesFree - headroom);
    if (m_freeBlocks[tileClass].empty() && size > headroom)
        TrimFreeBlocks(size - headroom);
}

void CVirtualHeap::CreateBlock(uint8_t tileClass)
{
    const uint64_t size = GetTileSize(tileClass);
    Blocks made;
    try {
        made.emplace_back(tileClass, m_allocator);
    } catch (const CSystemError&) {
        MakeRoom(size);
        if (m_bytesInUse > 16 * kMega)
            SetLimit(m_bytesInUse - m_bytesInUse / 20);
        made.emplace_back(tileClass, m_allocator);
    }
    made.front().place = made.begin();
    m_freeBlocks[tileClass].splice(m_freeBlocks[tileClass].begin(), made);
    m_bytesInUse += size;
    m_bytesFree += size;
}

void CVirtualHeap::Touch(CVirtualTile& tile)
{
    if (tile.m_block)
        m_usedBlocks.splice(m_usedBlocks.end(), m_usedBlocks, tile.m_block->place);
}

// Frees the blocks of the tiles that were used longest ago, until they add up. Answers the bytes.
uint64_t CVirtualHeap::PageOut(uint64_t bytes)
{
    uint64_t done = 0;
    for (auto block = m_usedBlocks.begin(); block != m_usedBlocks.end() && done < bytes;) {
        CVirtualTile& tile = *(block++)->owner;
        if (!tile.CanPageOut())
            continue;
        tile.WriteBack();
        DetachBlock(tile);
        done += GetTileSize(tile.m_class);
    }
    return done;
}

// Gives free blocks back to where they came from. Answers the bytes.
uint64_t CVirtualHeap::TrimFreeBlocks(uint64_t bytes)
{
    uint64_t done = 0;
    for (Blocks& blocks : m_freeBlocks) {
        while (!blocks.empty() && done < bytes) {
            done += GetTileSize(blocks.front().tileClass);
            blocks.pop_front();
        }
    }
    m_bytesFree -= done;
    m_bytesInUse -= done;
    return done;
}

void CVirtualHeap::MakeRoom(uint64_t bytes)
{
    if (bytes > m_bytesFree)
        PageOut(bytes - m_bytesFree);
    TrimFreeBlocks(bytes);
}

}  // namespace Velmar
