#pragma once
// The table of one image's tiles in the virtual heap. A tile is acquired when it is first used, or all at
// once.

#include "imaging/heap/virtual_heap.h"

#include <cstdint>
#include <vector>

namespace Velmar {

class CTileStore {
public:
    explicit CTileStore(uint8_t tileClass);
    CTileStore(const CTileStore& other);  // as many tiles, none of them acquired: contents aren't copied
    CTileStore& operator=(const CTileStore& other);
    ~CTileStore();

    uint8_t GetTileClass() const { return m_tileClass; }
    size_t GetCount() const { return m_tiles.size(); }
    void Resize(size_t count);

    CVirtualTile* GetTile(size_t index) const { return m_tiles[index]; }  // null before it is used
    CVirtualTile& UseTile(size_t index);

    void AcquireAll();
    void ReleaseAll();

    void Forget();  // the heap is going

private:
    CVirtualHeap& GetHeap();
    void ReleaseFrom(size_t first);

    CVirtualHeap* m_heap = nullptr;  // while it knows the store
    std::vector<CVirtualTile*> m_tiles;
    uint8_t m_tileClass;
};

}  // namespace Velmar
