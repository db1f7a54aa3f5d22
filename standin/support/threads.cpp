// The pool for pixel work: as many workers as the machine has processors, the first on the calling thread.

#include "standin/support/control.h"
#include "standin/support/workers.h"

#include <algorithm>
#include <atomic>

struct HostThreadPool {
    HostThreadPool(int32_t blockSize, int32_t count)
        : blockBytes((std::max(blockSize, 1) + 63) / 64 * 64)
        , blocks(static_cast<size_t>(blockBytes) * count, '\xCD')
        , workers(count)
    {
    }

    void* Block(int32_t index) { return blocks.data() + static_cast<size_t>(blockBytes) * index; }

    int32_t blockBytes;  // whole cache lines
    std::vector<char> blocks;
    Workers workers;
};

namespace {

std::atomic<int32_t> openPools = 0;

}  // namespace

int32_t SupportOpenPools()
{
    return openPools;
}

ThreadPool PIThreadsInit(int32_t blockSize)
{
    return PIThreadsInitWithThreadCount(blockSize, static_cast<int32_t>(std::thread::hardware_concurrency()));
}

// A pool always comes: without threads to spare it has one worker.
ThreadPool PIThreadsInitWithThreadCount(int32_t blockSize, int32_t count)
{
    const int32_t workers = MustFail("PIThreadsInit") ? 1 : std::max(count, 1);
    ++openPools;
    return new HostThreadPool(blockSize, workers);
}

int32_t PIThreadsGetNumThreads(ThreadPool pool)
{
    return pool ? pool->workers.Count() : 1;
}

void* PIThreadsGetParamsPtr(ThreadPool pool, int32_t index)
{
    return pool && index >= 0 && index < pool->workers.Count() ? pool->Block(index) : nullptr;
}

void PIThreadsDoAll(void* block, ThreadPool pool, ThreadWorker worker)
{
    if (!pool) {
        worker(block, 0, 1);
        return;
    }
    auto work = [=](int32_t index) { worker(pool->Block(index), index, pool->workers.Count()); };
    pool->workers.Run(work);
}

void PIThreadsEndThreads(ThreadPool pool)
{
    if (!pool)
        return;
    delete pool;
    --openPools;
}
