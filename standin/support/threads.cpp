// The pool for pixel work: as many workers as the machine has processors, the first on the calling thread.

#include "standin/support/control.h"
#include "standin/support/workers.h"

#include <algorithm>
#include <memory>
#include <mutex>

namespace {

thread_local int32_t openPools = 0;

// Threads take longer to start than most plug-ins run, so those of a pool that has ended wait for the next.
// They stay until the process ends: a library can't wait for its threads while it is unloaded.
class IdleWorkers {
public:
    std::unique_ptr<Workers> Take(int32_t count)
    {
        const std::lock_guard lock(m_mutex);
        const auto idle = std::ranges::find(m_idle, count, [](const auto& each) { return each->Count(); });
        if (idle == m_idle.end())
            return std::make_unique<Workers>(count);
        std::unique_ptr<Workers> workers = std::move(*idle);
        m_idle.erase(idle);
        return workers;
    }

    void Give(std::unique_ptr<Workers> workers)
    {
        const std::lock_guard lock(m_mutex);
        m_idle.push_back(std::move(workers));
    }

private:
    std::mutex m_mutex;
    std::vector<std::unique_ptr<Workers>> m_idle;
};

IdleWorkers& TheIdleWorkers()
{
    static auto* idle = new IdleWorkers;
    return *idle;
}

}  // namespace

struct HostThreadPool {
    HostThreadPool(int32_t blockSize, int32_t count)
        : blockBytes((std::max(blockSize, 1) + 63) / 64 * 64)
        , blocks(static_cast<size_t>(blockBytes) * count, '\xCD')
        , workers(TheIdleWorkers().Take(count))
    {
        ++openPools;
    }

    ~HostThreadPool()
    {
        --openPools;
        TheIdleWorkers().Give(std::move(workers));
    }

    void* Block(int32_t index) { return blocks.data() + static_cast<size_t>(blockBytes) * index; }

    int32_t blockBytes;  // whole cache lines
    std::vector<char> blocks;
    std::unique_ptr<Workers> workers;
};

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
    return new HostThreadPool(blockSize, workers);
}

int32_t PIThreadsGetNumThreads(ThreadPool pool)
{
    return pool ? pool->workers->Count() : 1;
}

void* PIThreadsGetParamsPtr(ThreadPool pool, int32_t index)
{
    return pool && index >= 0 && index < pool->workers->Count() ? pool->Block(index) : nullptr;
}

void PIThreadsDoAll(void* block, ThreadPool pool, ThreadWorker worker)
{
    if (!pool) {
        worker(block, 0, 1);
        return;
    }
    auto work = [=](int32_t index) { worker(pool->Block(index), index, pool->workers->Count()); };
    pool->workers->Run(pool->workers->Count(), work);
}

void PIThreadsEndThreads(ThreadPool pool)
{
    delete pool;
}
