#pragma once

#include "host/suites.h"
#include "imaging/heap/virtual_heap.h"

namespace Velmar {

// Lends the framework's virtual heap the host's buffers. It has the suite for itself, as it outlives the
// plug-in object that asks for it.
class CBufferSuiteAllocator : public CVirtualAllocator {
public:
    explicit CBufferSuiteAllocator(AcquiredSuite<BufferSuite> suite)
        : m_suite(std::move(suite))
    {
    }

    // In place of the allocator before. A host without the suite leaves the heap to the system's memory.
    static void Install(const BasicSuite* broker)
    {
        SetMemoryAllocator(nullptr);
        if (AcquiredSuite<BufferSuite> suite{broker})
            SetMemoryAllocator(std::make_unique<CBufferSuiteAllocator>(std::move(suite)));
    }

    void* Allocate(uint32_t size) override { return m_suite->allocate(&size, size); }
    void Free(void* memory) override
    {
        char* buffer = static_cast<char*>(memory);
        m_suite->free(&buffer);
    }

private:
    AcquiredSuite<BufferSuite> m_suite;
};

}  // namespace Velmar
