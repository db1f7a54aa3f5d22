#include "filters/common/worker_pool.h"

#include <algorithm>
#include <atomic>

namespace Project {

namespace {

// Smaller strips than one for each worker: who is done early takes over from who is held up.
constexpr int32_t kStripsPerWorker = 4;

struct SharedRows {
    void TakeStrips()
    {
        for (int32_t first = next.fetch_add(stripRows); first < rows; first = next.fetch_add(stripRows))
            work(self, first, std::min(first + stripRows, rows));
    }

    void (*work)(const void* self, int32_t firstRow, int32_t endRow);
    const void* self;
    int32_t rows;
    int32_t stripRows;
    std::atomic<int32_t> next = 0;
};

// A worker's block holds where the rows are, or nothing when the host keeps the worker to itself.
void TakeStrips(void* block, int32_t, int32_t)
{
    if (block)
        (*static_cast<SharedRows**>(block))->TakeStrips();
}

}  // namespace

WorkerPool::~WorkerPool()
{
    if (m_pool)
        PIThreadsEndThreads(m_pool);
}

void WorkerPool::Start()
{
    *this = WorkerPool();
    m_pool = PIThreadsInit(sizeof(SharedRows*));
}

void WorkerPool::RunStrips(int32_t rows, RowWork work, const void* self) const
{
    if (rows == 1) {  // to wake the workers would take longer
        work(self, 0, 1);
        return;
    }
    const int32_t workers = m_pool ? PIThreadsGetNumThreads(m_pool) : 1;
    SharedRows shared = {work, self, rows, std::max(rows / (workers * kStripsPerWorker), 1)};
    for (int32_t index = 0; m_pool && index < workers; ++index) {
        if (void* block = PIThreadsGetParamsPtr(m_pool, index))
            *static_cast<SharedRows**>(block) = &shared;
    }
    if (m_pool)
        PIThreadsDoAll(nullptr, m_pool, TakeStrips);
    shared.TakeStrips();  // what no worker has taken
}

}  // namespace Project
