#pragma once
// Threads that wait for work that comes in parts.

#include "foundation/base/platform.h"

#include <algorithm>
#include <cstdint>
#include <thread>
#include <vector>

class Workers {
public:
    // With the calling thread there are so many.
    explicit Workers(int32_t count)
    {
        for (int32_t index = 1; index < count; ++index)
            m_threads.emplace_back([this] { Serve(); });
    }

    ~Workers()
    {
        AcquireSRWLockExclusive(&m_lock);
        m_ending = true;
        ReleaseSRWLockExclusive(&m_lock);
        WakeAllConditionVariable(&m_wake);
        for (auto& thread : m_threads)
            thread.join();
    }

    Workers(const Workers&) = delete;
    Workers& operator=(const Workers&) = delete;

    int32_t Count() const { return static_cast<int32_t>(m_threads.size()) + 1; }

    // Calls work(part) once for each part and returns when all calls have returned. Part 0 runs on the
    // calling thread, each other one on the first thread that is free, so that nothing waits for one that is
    // slow to wake.
    template <typename Work>
    void Run(int32_t parts, Work& work)
    {
        AcquireSRWLockExclusive(&m_lock);
        m_work = [](void* context, int32_t part) { (*static_cast<Work*>(context))(part); };
        m_context = &work;
        m_parts = parts;
        m_next = 1;
        m_unfinished = parts;
        ReleaseSRWLockExclusive(&m_lock);
        for (int32_t helper = 1; helper < std::min(parts, Count()); ++helper)
            WakeConditionVariable(&m_wake);
        work(0);
        AcquireSRWLockExclusive(&m_lock);
        --m_unfinished;
        while (m_next < m_parts)
            RunNext();
        while (m_unfinished > 0)
            SleepConditionVariableSRW(&m_done, &m_lock, INFINITE, 0);
        ReleaseSRWLockExclusive(&m_lock);
    }

private:
    // Holds the lock except while it works.
    void RunNext()
    {
        const auto work = m_work;
        void* const context = m_context;
        const int32_t part = m_next++;
        ReleaseSRWLockExclusive(&m_lock);
        work(context, part);
        AcquireSRWLockExclusive(&m_lock);
        if (--m_unfinished == 0)
            WakeConditionVariable(&m_done);
    }

    void Serve()
    {
        AcquireSRWLockExclusive(&m_lock);
        while (!m_ending) {
            if (m_next < m_parts)
                RunNext();
            else
                SleepConditionVariableSRW(&m_wake, &m_lock, INFINITE, 0);
        }
        ReleaseSRWLockExclusive(&m_lock);
    }

    std::vector<std::thread> m_threads;
    SRWLOCK m_lock = SRWLOCK_INIT;
    CONDITION_VARIABLE m_wake = CONDITION_VARIABLE_INIT;
    CONDITION_VARIABLE m_done = CONDITION_VARIABLE_INIT;
    void (*m_work)(void* context, int32_t part) = nullptr;
    void* m_context = nullptr;
    int32_t m_parts = 0;
    int32_t m_next = 0;
    int32_t m_unfinished = 0;
    bool m_ending = false;
};
