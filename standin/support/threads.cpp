// The pool for pixel work: as many workers as the machine has processors, the first on the calling thread.

#include "host/support_library.h"

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <mutex>
#include <thread>
#include <vector>

struct HostThreadPool {
    HostThreadPool(int32_t blockSize, int32_t count) : blockBytes((std::max(blockSize, 1) + 63) / 64 * 64),
        blocks(static_cast<size_t>(blockBytes) * count), count(count)
    {
        for (int32_t index = 1; index < count; ++index)
            threads.emplace_back([this, index] { Serve(index); });
    }

    ~HostThreadPool()
    {
        {
            std::lock_guard lock(mutex);
            ending = true;
        }
        wake.notify_all();
        for (auto& thread : threads)
            thread.join();
    }

    void* Block(int32_t index) { return blocks.data() + static_cast<size_t>(blockBytes) * index; }

    void Run(ThreadWorker work)
    {
        {
            std::lock_guard lock(mutex);
            worker = work;
            running = count - 1;
            ++round;
        }
        wake.notify_all();
        work(Block(0), 0, count);
        std::unique_lock lock(mutex);
        done.wait(lock, [this] { return running == 0; });
    }

    void Serve(int32_t index)
    {
        uint64_t served = 0;
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [&] { return ending || round != served; });
            if (ending)
                return;
            served = round;
            const ThreadWorker work = worker;
            lock.unlock();
            work(Block(index), index, count);
            lock.lock();
            if (--running == 0)
                done.notify_one();
        }
    }

    int32_t blockBytes;
    std::vector<char> blocks;
    int32_t count;
    std::vector<std::thread> threads;
    std::mutex mutex;
    std::condition_variable wake;
    std::condition_variable done;
    ThreadWorker worker = nullptr;
    uint64_t round = 0;
    int32_t running = 0;
    bool ending = false;
};

ThreadPool PIThreadsInit(int32_t blockSize)
{
    return PIThreadsInitWithThreadCount(blockSize, static_cast<int32_t>(std::thread::hardware_concurrency()));
}

ThreadPool PIThreadsInitWithThreadCount(int32_t blockSize, int32_t count)
{
    return new HostThreadPool(blockSize, std::max(count, 1));
}

int32_t PIThreadsGetNumThreads(ThreadPool pool) { return pool ? pool->count : 1; }

void* PIThreadsGetParamsPtr(ThreadPool pool, int32_t index)
{
    return pool && index >= 0 && index < pool->count ? pool->Block(index) : nullptr;
}

void PIThreadsDoAll(void* block, ThreadPool pool, ThreadWorker worker)
{
    if (pool)
        pool->Run(worker);
    else
        worker(block, 0, 1);
}

void PIThreadsEndThreads(ThreadPool pool) { delete pool; }
