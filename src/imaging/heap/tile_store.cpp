/*
 * Holds a row of slots that stay null until UseTile fetches a tile from the heap. The store
 * registers with the heap when it first needs it, and the destructor releases the tiles before it
 * unregisters. Copies take over the slot count and tile class but no tiles.
 */
#include "imaging/heap/tile_store.h"

#include <algorithm>
#include <utility>

namespace Velmar {

CTileStore::CTileStore(uint8_t tileClass)
    : m_tileClass(tileClass)
{
}

CTileStore::CTileStore(const CTileStore& other)
    : m_tiles(other.m_tiles.size())
    , m_tileClass(other.m_tileClass)
{
}

CTileStore& CTileStore::operator=(const CTileStore& other)
{
    if (&other == this)
        return *this;
    // Allocated before the release, so that running out of memory here leaves this store's tiles
    // in place.
    std::vector<CVirtualTile*> tiles(other.m_tiles.size());
    ReleaseAll();
    m_tiles.swap(tiles);
    m_tileClass = other.m_tileClass;
    return *this;
}

CTileStore::~CTileStore()
{
    ReleaseAll();
    if (m_heap)
        m_heap->UnregisterStore(*this);
}

CVirtualHeap& CTileStore::GetHeap()
{
    if (!m_heap) {
        CVirtualHeap* heap = CVirtualHeap::Instance();
        heap->RegisterStore(*this);
        // Set after registering, so that a non-null m_heap means there is a registration to undo.
        m_heap = heap;
    }
    return *m_heap;
}

void CTileStore::Forget()
{
    m_heap = nullptr;
    std::ranges::fill(m_tiles, nullptr);
}

void CTileStore::Resize(size_t count)
{
    ReleaseFrom(count);
    m_tiles.resize(count);
}

CVirtualTile& CTileStore::UseTile(size_t index)
{
    if (!m_tiles[index])
        m_tiles[index] = &GetHeap().AcquireTile(m_tileClass);
    return *m_tiles[index];
}

void CTileStore::AcquireAll()
{
    const auto missing = std::ranges::count(m_tiles, nullptr);
    if (missing == 0)
        return;
    GetHeap().ReserveTiles(m_tileClass, missing);
    for (size_t i = 0; i < m_tiles.size(); ++i)
        UseTile(i);
}

void CTileStore::ReleaseAll()
{
    ReleaseFrom(0);
}

void CTileStore::ReleaseFrom(size_t first)
{
    for (size_t i = m_tiles.size(); i > first; --i) {
        // A filled slot implies a heap, since UseTile fills it through GetHeap and Forget clears
        // both together.
        if (CVirtualTile* tile = std::exchange(m_tiles[i - 1], nullptr))
            m_heap->ReleaseTile(*tile);
    }
}

}  // namespace Velmar
