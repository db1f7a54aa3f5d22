#include "imaging/heap/virtual_heap.h"

#include "foundation/error/exception.h"
#include "foundation/files/entries.h"
#include "foundation/memory/memory.h"
#include "imaging/heap/tile_store.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <memory>
#include <set>
#include <vector>

using namespace Velmar;

namespace {

constexpr uint8_t k64KiB = 8;
constexpr uint64_t kTileSize = GetTileSize(k64KiB);

size_t CountScratchFiles()
{
    const std::wstring ours = std::to_wstring(GetCurrentProcessId()) + L"_";
    size_t count = 0;
    for (const auto& entry :
         std::filesystem::directory_iterator(CDirectory(kFolder_Temporary).GetPathBlock())) {
        const std::wstring name = entry.path().filename().wstring();
        count += name.starts_with(ours) && name.find(L"_VVM_") != name.npos;
    }
    return count;
}

// A heap that has room for eight tiles and one scratch file in the folder for temporary files.
class VirtualHeap : public testing::Test {
protected:
    VirtualHeap()
    {
        heap.SetLimit(8 * kTileSize);
        heap.Init({CDirectory(kFolder_Temporary).GetPath()});
    }
    ~VirtualHeap() override { CService::DestroyAll(); }

    std::vector<CVirtualTile*> AcquireTiles(size_t count)
    {
        std::vector<CVirtualTile*> tiles(count);
        std::ranges::generate(tiles, [&] { return &heap.AcquireTile(k64KiB); });
        return tiles;
    }

    static void Fill(CVirtualTile& tile, uint8_t value)
    {
        std::fill_n(tile.Lock(), kTileSize, value);
        tile.MarkDirty();
        tile.Unlock();
    }

    static bool Holds(CVirtualTile& tile, uint8_t value)
    {
        const uint8_t* data = tile.Lock();
        const bool result = std::all_of(data, data + kTileSize, [=](uint8_t byte) { return byte == value; });
        tile.Unlock();
        return result;
    }

    CVirtualHeap& heap = *CVirtualHeap::Instance();
};

// Counts what it has given out.
class CountingAllocator : public CVirtualAllocator {
public:
    CountingAllocator(std::set<void*>& blocks, bool& isAlive)
        : m_blocks(blocks)
        , m_isAlive(isAlive)
    {
        m_isAlive = true;
    }
    ~CountingAllocator() override { m_isAlive = false; }

    void* Allocate(uint32_t size) override
    {
        if (m_blocks.size() == 2)
            return nullptr;
        return *m_blocks.insert(std::malloc(size)).first;
    }
    void Free(void* memory) override
    {
        EXPECT_EQ(m_blocks.erase(memory), 1u);
        std::free(memory);
    }

private:
    std::set<void*>& m_blocks;
    bool& m_isAlive;
};

}  // namespace

TEST_F(VirtualHeap, KeepsMoreThanTheMemoryItMayUse)
{
    const auto tiles = AcquireTiles(40);
    for (size_t i = 0; i < tiles.size(); ++i)
        Fill(*tiles[i], static_cast<uint8_t>(i + 1));
    EXPECT_EQ(heap.GetBytesInUse(), heap.GetLimit());
    for (size_t i = 0; i < tiles.size(); ++i)
        EXPECT_TRUE(Holds(*tiles[i], static_cast<uint8_t>(i + 1))) << i;

    EXPECT_GE(CountScratchFiles(), 1u);
    CService::DestroyAll();
    EXPECT_EQ(CountScratchFiles(), 0u);
}

TEST_F(VirtualHeap, LeavesLockedTilesWhereTheyAre)
{
    const auto tiles = AcquireTiles(12);
    std::vector<uint8_t*> places;
    for (CVirtualTile* tile : tiles)
        places.push_back(tile->Lock());
    EXPECT_EQ(heap.GetBytesInUse(), 12 * kTileSize);
    heap.SetLimit(0);
    for (size_t i = 0; i < tiles.size(); ++i) {
        EXPECT_EQ(tiles[i]->Lock(), places[i]);
        tiles[i]->Unlock();
        tiles[i]->Unlock();
    }
    heap.SetLimit(0);
    EXPECT_EQ(heap.GetBytesInUse(), 0u);
}

TEST_F(VirtualHeap, GivesMemoryBackToFailedAllocations)
{
    for (CVirtualTile* tile : AcquireTiles(8))
        Fill(*tile, 1);
    EXPECT_TRUE(ReserveFromVirtualHeap(kTileSize));  // and a margin, so two tiles go
    EXPECT_EQ(heap.GetBytesInUse(), 6 * kTileSize);
    CService::DestroyAll();
    EXPECT_FALSE(ReserveFromVirtualHeap(kTileSize));
}

TEST_F(VirtualHeap, ReportsEveryFailedRead)
{
    CVirtualTile& tile = heap.AcquireTile(k64KiB);
    Fill(tile, 7);
    heap.SetLimit(0);
    for (const auto& file : heap.GetScratchFiles())
        file->SetLength(0);
    EXPECT_THROW(tile.Lock(), CSystemError);
    EXPECT_THROW(tile.Lock(), CSystemError);
}

TEST_F(VirtualHeap, ReturnsMemoryToTheAllocatorItCameFrom)
{
    std::set<void*> blocks;
    bool isAlive = false;
    SetMemoryAllocator(std::make_unique<CountingAllocator>(blocks, isAlive));
    const auto tiles = AcquireTiles(3);  // the third finds the allocator exhausted
    for (CVirtualTile* tile : tiles)
        Fill(*tile, 9);
    EXPECT_EQ(blocks.size(), 2u);

    tiles[0]->Lock();
    SetMemoryAllocator(nullptr);
    heap.SetLimit(0);
    EXPECT_TRUE(isAlive);
    EXPECT_EQ(blocks.size(), 1u);
    tiles[0]->Unlock();
    heap.SetLimit(0);
    EXPECT_FALSE(isAlive);
    EXPECT_TRUE(Holds(*tiles[0], 9));
}

TEST_F(VirtualHeap, MayGoBeforeItsUsers)
{
    CTileStore store(k64KiB);
    store.Resize(3);
    store.AcquireAll();
    CService::DestroyAll();
    EXPECT_EQ(store.GetTile(0), nullptr);
    Fill(store.UseTile(0), 5);  // in a new heap
    EXPECT_TRUE(Holds(*store.GetTile(0), 5));
}
