#pragma once
// Keeps a tile's pixels in memory, at one address, while somebody works on them.

#include "imaging/heap/virtual_heap.h"

#include <cstdint>
#include <utility>

namespace Velmar {

class CTileLock {
public:
    explicit CTileLock(uint8_t* data)  // that always is in memory
        : m_data(data)
    {
    }
    explicit CTileLock(CVirtualTile& tile)
        : m_data(tile.Lock())
        , m_tile(&tile)
    {
    }
    CTileLock(CTileLock&& other) noexcept
        : m_data(other.m_data)
        , m_tile(std::exchange(other.m_tile, nullptr))
    {
    }
    CTileLock& operator=(CTileLock&&) = delete;
    ~CTileLock()
    {
        if (m_tile)
            m_tile->Unlock();
    }

    uint8_t* GetData() const { return m_data; }

    // Whoever wrote into the pixels says so, or they get lost.
    void MarkDirty()
    {
        if (m_tile)
            m_tile->MarkDirty();
    }

private:
    uint8_t* m_data;
    CVirtualTile* m_tile = nullptr;
};

}  // namespace Velmar
