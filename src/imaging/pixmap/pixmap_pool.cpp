#include "imaging/pixmap/pixmap_pool.h"

#include <bit>

namespace Velmar {

CPixmapPool::Records* CPixmapPool::FindRecords(int32_t depth, int32_t planeCount)
{
    const bool isKept = depth >= 8 && depth <= 64 && std::has_single_bit(static_cast<uint32_t>(depth)) &&
                        planeCount >= 1 && planeCount <= kMostPlanes;
    return isKept ? &m_records[std::countr_zero(static_cast<uint32_t>(depth)) - 3][planeCount - 1] : nullptr;
}

std::unique_ptr<CPixmapCache> CPixmapPool::Get(int32_t depth, int32_t planeCount)
{
    constexpr int32_t kAlignment = 4;
    constexpr uint32_t kBlockQuantum = 4096;
    Records* records = FindRecords(depth, planeCount);
    if (!records || records->empty())
        return std::make_unique<CPixmapCache>(CRectI{}, depth, planeCount, kAlignment, kBlockQuantum);
    auto record = std::move(records->back());
    records->pop_back();
    return record;
}

void CPixmapPool::Put(std::unique_ptr<CPixmapCache> record)
{
    const CMemoryPixmap& pixmap = record->GetPixmap();
    if (Records* records = FindRecords(pixmap.GetDepth(), pixmap.GetPlaneCount()))
        records->push_back(std::move(record));
}

void CPixmapPool::Clear()
{
    for (auto& depth : m_records)
        for (Records& records : depth)
            records.clear();
}

}  // namespace Velmar
