#pragma once

#include "host/support_library.h"

#include <utility>

namespace Project {

// The host's threads for pixel work, from the start of a run to its end. Without Start, or when the host has
// no pool to give, all work is done on the calling thread.
class WorkerPool {
public:
    WorkerPool() = default;
    WorkerPool(WorkerPool&& other) noexcept
        : m_pool(std::exchange(other.m_pool, nullptr))
    {
    }
    WorkerPool& operator=(WorkerPool&& other) noexcept
    {
        std::swap(m_pool, other.m_pool);
        return *this;
    }
    ~WorkerPool();

    void Start();

    // Cuts the rows into strips and calls work(firstRow, endRow) for each, several at once. Returns when all
    // are done. How the rows are cut differs from machine to machine, so it must not show in the result. The
    // work must neither throw nor call the host.
    template <typename Work>
    void ForRows(int32_t rows, const Work& work) const
    {
        RunStrips(
            rows,
            [](const void* self, int32_t firstRow, int32_t endRow) {
                (*static_cast<const Work*>(self))(firstRow, endRow);
            },
            &work);
    }

private:
    using RowWork = void (*)(const void* self, int32_t firstRow, int32_t endRow);

    void RunStrips(int32_t rows, RowWork work, const void* self) const;

    ThreadPool m_pool = nullptr;
};

}  // namespace Project
