#include "filters/common/worker_pool.h"

#include <gtest/gtest.h>

#include <atomic>
#include <vector>

TEST(WorkerPool, EveryRowIsWorkedOnOnce)
{
    Project::WorkerPool pool;
    for (const bool isStarted : {false, true}) {
        if (isStarted)
            pool.Start();
        for (const int32_t rows : {0, 1, 7, 100, 1001}) {
            std::vector<std::atomic<int>> visits(rows);
            pool.ForRows(rows, [&](int32_t firstRow, int32_t endRow) {
                for (int32_t row = firstRow; row < endRow; ++row)
                    ++visits[row];
            });
            for (const auto& count : visits)
                EXPECT_EQ(count, 1);
        }
    }
}
