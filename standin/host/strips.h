#pragma once
// Spreads the host's own pixel work over all processors.

#include "standin/support/workers.h"

#include <algorithm>
#include <mutex>

namespace StandIn {

inline Workers& TheWorkers()
{
    static Workers workers(static_cast<int32_t>(std::max(1u, std::thread::hardware_concurrency())));
    return workers;
}
inline std::mutex theWorkersLock;

// Calls work(first, end) for strips of rows that cover all of them. Each strip takes a while: so many bytes
// go into it, or come out.
template <typename Work>
void InStrips(int32_t rows, int64_t bytes, Work work)
{
    constexpr int64_t kWorthWaking = 1 << 18;
    const int64_t strips = std::min<int64_t>({bytes / kWorthWaking, rows, 4 * TheWorkers().Count()});
    std::unique_lock workers(theWorkersLock, std::defer_lock);
    if (strips < 2 || !workers.try_lock()) {  // another thread of the host's has them
        work(0, rows);
        return;
    }
    auto workOnStrip = [&](int64_t strip) {
        work(static_cast<int32_t>(rows * strip / strips), static_cast<int32_t>(rows * (strip + 1) / strips));
    };
    TheWorkers().Run(static_cast<int32_t>(strips), workOnStrip);
}

}  // namespace StandIn
