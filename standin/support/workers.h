#pragma once
// Threads that wait for work that is cut into one share each. The first share runs on the calling thread.

#include "foundation/base/platform.h"

#include <cstdint>
#include <thread>
#include <vector>

class Workers {
public:
    explicit Workers(int32_t count)
    {
        for (int32_t index = 1; index < count; ++index)
            m_threads.emplace_back([this, index] { Serve(index); });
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

    // Calls work(index) once for each index below the count and returns when all calls have returned.
    template <typename Work>
    void Run(Work& work)
    {
        AcquireSRWLockExclusive(&m_lock);
        m_work = [](void* context, int32_t index) { (*static_cast<Work*>(context))(index); };
        m_context = &work;
        m_running = Count() - 1;
        ++m_round;
        ReleaseSRWLockExclusive(&m_lock);
        WakeAllConditionVariable(&m_wake);
        work(0);
        AcquireSRWLockExclusive(&m_lock);
        while (m_running > 0)
            SleepConditionVariableSRW(&m_done, &m_lock, INFINITE, 0);
        ReleaseSRWLockExclusive(&m_lock);
    }

private:
    void Serve(int32_t index)
    {
        uint32_t served = 0;
        AcquireSRWLockExclusive(&m_lock);
        while (true) {
            while (!m_ending && m_round == served)
                SleepConditionVariableSRW(&m_wake, &m_lock, INFINITE, 0);
            if (m_ending)
                break;
            served = m_round;
            ReleaseSRWLockExclusive(&m_lock);
            m_work(m_context, index);
            AcquireSRWLockExclusive(&m_lock);
            if (--m_running == 0)
                WakeConditionVariable(&m_done);
        }
        ReleaseSRWLockExclusive(&m_lock);
    }

    std::vector<std::thread> m_threads;
    SRWLOCK m_lock = SRWLOCK_INIT;
    CONDITION_VARIABLE m_wake = CONDITION_VARIABLE_INIT;
    CONDITION_VARIABLE m_done = CONDITION_VARIABLE_INIT;
    void (*m_work)(void* context, int32_t index) = nullptr;
    void* m_context = nullptr;
    uint32_t m_round = 0;
    int32_t m_running = 0;
    bool m_ending = false;
};
