#include "standin/host/guarded_block.h"

#include "foundation/base/platform.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <mutex>
#include <utility>

namespace StandIn {

namespace {

constexpr size_t kPage = 4096;
constexpr size_t kAlignment = 16;
constexpr size_t kLeastFrontBytes = 64;
constexpr size_t kMostPoisonedBytes = 16 << 20;
constexpr size_t kMostFreedBlocks = 64;
constexpr size_t kLarge = 512 << 10;
constexpr size_t kMostReusedBlocks = 4;
constexpr char kGuardByte = '\xFD';
constexpr char kPoisonByte = '\xCD';

size_t DistanceToEnd(size_t size)
{
    return (size + kAlignment - 1) / kAlignment * kAlignment;
}

size_t UsedBytes(size_t size)
{
    return (kLeastFrontBytes + DistanceToEnd(size) + kPage - 1) / kPage * kPage;
}

char* StartOf(const char* data, size_t size)
{
    return const_cast<char*>(data) + DistanceToEnd(size) - UsedBytes(size);
}

bool IsMarked(const char* begin, const char* end)
{
    return std::all_of(begin, end, [](char byte) { return byte == kGuardByte; });
}

struct Pages {
    char* start;
    size_t bytes;  // without the unreadable page
};

// These lists are never destroyed, as blocks are freed until the very end. Every thread of the host's uses
// them.
std::mutex freedLock;

// Freed blocks stay unreadable until so many others are freed.
void KeepUnreadable(const Pages& pages)
{
    static auto& freed = *new std::deque<char*>;
    VirtualFree(pages.start, pages.bytes, MEM_DECOMMIT);
    freed.push_back(pages.start);
    if (freed.size() > kMostFreedBlocks) {
        VirtualFree(freed.front(), 0, MEM_RELEASE);
        freed.pop_front();
    }
}

// The system takes long to clear memory, so the pages of large blocks are used again.
std::deque<Pages>& LargeFreedBlocks()
{
    static auto& freed = *new std::deque<Pages>;
    return freed;
}

void KeepForReuse(const Pages& pages)
{
    auto& freed = LargeFreedBlocks();
    freed.push_back(pages);
    if (freed.size() > kMostReusedBlocks) {
        VirtualFree(freed.front().start, 0, MEM_RELEASE);
        freed.pop_front();
    }
}

char* TakePages(size_t bytes)
{
    const std::lock_guard lock(freedLock);
    auto& freed = LargeFreedBlocks();
    const auto reused = std::ranges::find(freed, bytes, &Pages::bytes);
    if (reused != freed.end()) {
        char* start = reused->start;
        freed.erase(reused);
        return start;
    }
    auto* start = static_cast<char*>(VirtualAlloc(nullptr, bytes + kPage, MEM_RESERVE, PAGE_NOACCESS));
    if (start && !VirtualAlloc(start, bytes, MEM_COMMIT, PAGE_READWRITE)) {
        VirtualFree(start, 0, MEM_RELEASE);
        return nullptr;
    }
    return start;
}

}  // namespace

GuardedBlock::GuardedBlock(size_t size)
{
    const size_t used = UsedBytes(size);
    char* start = TakePages(used);
    if (!start)
        return;
    m_size = size;
    m_data = start + used - DistanceToEnd(size);
    std::memset(start, kGuardByte, m_data - start);
    std::memset(m_data + size, kGuardByte, DistanceToEnd(size) - size);
}

GuardedBlock::GuardedBlock(GuardedBlock&& other) noexcept
    : m_data(std::exchange(other.m_data, nullptr))
    , m_size(std::exchange(other.m_size, 0))
{
}

GuardedBlock& GuardedBlock::operator=(GuardedBlock&& other) noexcept
{
    std::swap(m_data, other.m_data);
    std::swap(m_size, other.m_size);
    return *this;
}

GuardedBlock::~GuardedBlock()
{
    if (!m_data)
        return;
    const Pages pages = {StartOf(m_data, m_size), UsedBytes(m_size)};
    const std::lock_guard lock(freedLock);
    if (pages.bytes < kLarge)
        KeepUnreadable(pages);
    else
        KeepForReuse(pages);
}

bool GuardedBlock::IsIntact() const
{
    return !m_data || (IsMarked(StartOf(m_data, m_size), m_data) &&
                       IsMarked(m_data + m_size, m_data + DistanceToEnd(m_size)));
}

void GuardedBlock::Poison()
{
    if (m_data && m_size <= kMostPoisonedBytes)
        std::memset(m_data, kPoisonByte, m_size);
}

}  // namespace StandIn
