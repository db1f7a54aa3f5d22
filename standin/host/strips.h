#pragma once
// Spreads the host's own pixel work over all processors.

#include "standin/support/workers.h"

#include <algorithm>

namespace StandIn {

inline Workers& TheWorkers()
{
    static Workers workers(static_cast<int32_t>(std::max(1u, std::thread::hardware_concurrency())));
    return workers;
}

// Calls work(first, end) for strips of rows that cover all of them, side by side when there is enough to do.
template <typename Work>
void InStrips(int32_t rows, int64_t bytes, Work work)
{
    constexpr int64_t kWorthWaking = 1 << 18;
    if (bytes < kWorthWaking || rows < 2) {
        work(0, rows);
        return;
    }
    Workers& workers = TheWorkers();
    auto strip = [&, count = int64_t{workers.Count()}](int64_t index) {
        work(static_cast<int32_t>(rows * index / count), static_cast<int32_t>(rows * (index + 1) / count));
    };
    workers.Run(strip);
}

}  // namespace StandIn
