#pragma once
// Memory that the host lends: exactly as large as asked, with an unreadable page right behind it and marked
// bytes around it. Unless it was large, what was freed stays unreadable for a while, so that a stale pointer
// stops the program.

#include <cstddef>

namespace StandIn {

class GuardedBlock {
public:
    GuardedBlock() = default;  // no memory
    // The content is undefined. Without memory the data is null.
    explicit GuardedBlock(size_t size);
    GuardedBlock(GuardedBlock&& other) noexcept;
    GuardedBlock& operator=(GuardedBlock&& other) noexcept;
    ~GuardedBlock();

    char* Data() const { return m_data; }
    size_t Size() const { return m_size; }

    // Whether the marked bytes around the data are as they were.
    bool IsIntact() const;
    // Fills the data with bytes that make a bad number, length and address. Very large blocks stay as they
    // are: filling them takes longer than most plug-ins run.
    void Poison();

private:
    char* m_data = nullptr;
    size_t m_size = 0;
};

}  // namespace StandIn
