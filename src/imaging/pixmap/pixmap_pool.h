#pragma once
// Images that wait to be used again, so that who needs one for a moment finds its memory already there. The
// pool lives as long as a run. Interface thread only.

#include "foundation/error/service.h"
#include "imaging/pixmap/pixmap_cache.h"

#include <memory>
#include <vector>

namespace Velmar {

class CPixmapPool {
public:
    static CPixmapPool* Instance(bool create = true) { return CServiceT<CPixmapPool>::Instance(create); }

    // The one that came back last with this depth and plane count, as it was left, or an empty new one.
    std::unique_ptr<CPixmapCache> Get(int32_t depth, int32_t planeCount);
    void Put(std::unique_ptr<CPixmapCache> record);
    void Clear();

private:
    using Records = std::vector<std::unique_ptr<CPixmapCache>>;

    static constexpr int32_t kDepths = 4;  // 8, 16, 32 and 64 bits
    static constexpr int32_t kMostPlanes = 8;

    // Null for an image that isn't kept.
    Records* FindRecords(int32_t depth, int32_t planeCount);

    Records m_records[kDepths][kMostPlanes];
};

}  // namespace Velmar
