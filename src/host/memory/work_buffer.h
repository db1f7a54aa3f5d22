#pragma once

#include "host/memory/handles.h"

#include <cstdint>
#include <limits>
#include <type_traits>
#include <utility>

namespace Project {

// An array of plain values that starts as zeros and gives its memory back by itself.
template <typename Value>
class WorkBuffer {
    static_assert(std::is_trivially_copyable_v<Value>);

public:
    WorkBuffer() = default;
    WorkBuffer(WorkBuffer&& other) noexcept
        : m_values(std::exchange(other.m_values, nullptr))
        , m_count(std::exchange(other.m_count, 0))
    {
    }
    WorkBuffer& operator=(WorkBuffer&& other) noexcept
    {
        std::swap(m_values, other.m_values);
        std::swap(m_count, other.m_count);
        return *this;
    }
    ~WorkBuffer() { DisposePtr(m_values); }

    // In place of what the buffer held. After a failure it holds nothing.
    ResultCode Allocate(int64_t count)
    {
        *this = WorkBuffer();
        if (count < 0 || count > std::numeric_limits<int32_t>::max() / static_cast<int64_t>(sizeof(Value)))
            return kOutOfMemory;
        m_values = static_cast<Value*>(NewPtrClear(static_cast<int32_t>(count * sizeof(Value))));
        m_count = m_values ? count : 0;
        return m_values ? kNoError : kOutOfMemory;
    }

    // Leaves a buffer that is large enough, and its values, as they are.
    ResultCode Reserve(int64_t count) { return m_values && count <= m_count ? kNoError : Allocate(count); }

    explicit operator bool() const { return m_values; }
    int64_t Count() const { return m_count; }
    Value* Data() { return m_values; }
    const Value* Data() const { return m_values; }
    Value& operator[](int64_t index) { return m_values[index]; }
    const Value& operator[](int64_t index) const { return m_values[index]; }
    Value* begin() { return m_values; }
    Value* end() { return m_values + m_count; }
    const Value* begin() const { return m_values; }
    const Value* end() const { return m_values + m_count; }

private:
    Value* m_values = nullptr;
    int64_t m_count = 0;
};

}  // namespace Project
