#include "filters/common/worker_pool.h"

namespace Project {

WorkerPool::~WorkerPool()
{
    if (m_pool)
        PIThreadsEndThreads(m_pool);
}

void WorkerPool::Start()
{
    *this = WorkerPool();
    m_pool = PIThreadsInit(sizeof(Strip));
}

void WorkerPool::RunStrips(int32_t rows, const RowWork& work) const
{
    if (!m_pool) {
        work.run(work.self, 0, rows);
        return;
    }
    const int32_t count = PIThreadsGetNumThreads(m_pool);
    const int32_t stripRows = rows / count;
    for (int32_t index = 0; index < count; ++index) {
        const int32_t firstRow = index * stripRows;
        const int32_t endRow = index + 1 < count ? firstRow + stripRows : rows;
        if (void* block = PIThreadsGetParamsPtr(m_pool, index))
            *static_cast<Strip*>(block) = {work, firstRow, endRow};
        else
            work.run(work.self, firstRow, endRow);  // the host keeps this worker to itself
    }
    PIThreadsDoAll(nullptr, m_pool, RunStrip);
}

void WorkerPool::RunStrip(void* block, int32_t, int32_t)
{
    if (const auto* strip = static_cast<const Strip*>(block))
        strip->work.run(strip->work.self, strip->firstRow, strip->endRow);
}

}  // namespace Project
