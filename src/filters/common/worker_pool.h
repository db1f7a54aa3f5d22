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

    // Cuts the rows into one strip for each worker, the last with the remainder, and calls work(firstRow,
    // endRow) for all strips at once. Returns when all are done. The work must not throw.
    template <typename Work>
    void ForRows(int32_t rows, const Work& work) const
    {
        RunStrips(rows, {[](const void* self, int32_t firstRow, int32_t endRow) {
                             (*static_cast<const Work*>(self))(firstRow, endRow);
                         },
                         &work});
    }

private:
    struct RowWork {
        void (*run)(const void* self, int32_t firstRow, int32_t endRow);
        const void* self;
    };
    struct Strip {
        RowWork work;
        int32_t firstRow;
        int32_t endRow;
    };

    void RunStrips(int32_t rows, const RowWork& work) const;
    static void RunStrip(void* strip, int32_t index, int32_t count);

    ThreadPool m_pool = nullptr;
};

}  // namespace Project
