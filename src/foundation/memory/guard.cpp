// The linker sends every call of malloc and its kin here (--wrap), also those of the libraries.

#include "foundation/base/platform.h"

#include "foundation/memory/guard.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <utility>

extern "C" {
// Under --wrap the linker binds these two names to the library's own malloc and free; the plain
// name malloc would lead back to __wrap_malloc.
void* __real_malloc(size_t size);
void __real_free(void* block);
}

namespace Velmar {

namespace {

constexpr size_t kPage = 4096;
constexpr size_t kAlignment = 16;
constexpr size_t kChunk = 16 << 20;
constexpr size_t kMostPooledPages = 16;
constexpr uint8_t kFreshByte = 0xCD;
constexpr uint8_t kSlackByte = 0xFD;

// The system allows a process 65530 separate mappings, and each pooled block takes two. Small blocks beyond
// this number come from the ordinary heap, unguarded.
constexpr int kMostPooledBlocks = 12000;

// Stands before each block. The marks depend on the address, so no stray data looks like one.
struct Header {
    size_t size;
    uint32_t slack;
    uint32_t mark;
};
static_assert(sizeof(Header) == 16);

constexpr uint32_t kLive = 0x9E3779B1;
constexpr uint32_t kFreed = 0x85EBCA77;

uint32_t MarkFor(const void* block, uint32_t state)
{
    // For a block at 0x7FF0 the live mark is 0x7FF ^ 0x9E3779B1, which is 0x9E377E4E. As the two
    // states differ, one address never has the same mark for both.
    return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(block) >> 4) ^ state;
}

// Blocks need not be aligned, so neither is their header.
Header HeaderOf(const void* block)
{
    Header header;
    std::memcpy(&header, static_cast<const char*>(block) - sizeof(Header), sizeof(Header));
    return header;
}

void SetHeader(void* block, const Header& header)
{
    std::memcpy(static_cast<char*>(block) - sizeof(Header), &header, sizeof(Header));
}

[[noreturn]] void Stop(const char* fault, size_t size)
{
    std::fprintf(stderr, "A block of %llu bytes was %s.\n", static_cast<unsigned long long>(size), fault);
    // The trap runs no exit handlers, so the message is pushed out first.
    std::fflush(stderr);
    __builtin_trap();
}

bool IsGuarded(const void* block)
{
    // This reads the 16 bytes before the block even if it came from the ordinary heap; a mark that
    // doesn't match tells such a block apart.
    const Header header = HeaderOf(block);
    if (header.mark == MarkFor(block, kFreed))
        Stop("freed twice", header.size);
    return header.mark == MarkFor(block, kLive);
}

size_t PagesFor(size_t size, size_t slack)
{
    // Rounds up to whole pages: 100 bytes with 12 of slack need 128 and take one page, 4081 with
    // 15 need 4112 and take two. Free repeats this sum to find the first page.
    return (sizeof(Header) + size + slack + kPage - 1) / kPage;
}

// Blocks of a few pages are kept and used again, because the system is slow to map them.
class Pool {
public:
    char* Take(size_t pages)
    {
        AcquireSRWLockExclusive(&m_lock);
        char* start = m_free[pages];
        if (start)
            std::memcpy(&m_free[pages], start, sizeof(char*));
        else if (m_blocks < kMostPooledBlocks)
            start = Carve(pages);
        ReleaseSRWLockExclusive(&m_lock);
        return start;
    }

    void Give(char* start, size_t pages)
    {
        AcquireSRWLockExclusive(&m_lock);
        // The link to the next free block takes the first eight bytes. Even where the header
        // stands at the very start, as for 4080 bytes in one page, the mark at byte 12 stays
        // intact for IsGuarded.
        std::memcpy(start, &m_free[pages], sizeof(char*));
        m_free[pages] = start;
        ReleaseSRWLockExclusive(&m_lock);
    }

private:
    // The page after the block stays reserved without memory, so nobody can touch it.
    char* Carve(size_t pages)
    {
        const size_t bytes = (pages + 1) * kPage;
        if (m_chunkLeft < bytes) {
            m_chunk = static_cast<char*>(VirtualAlloc(nullptr, kChunk, MEM_RESERVE, PAGE_NOACCESS));
            // What was left of the old chunk is given up. After a failed reservation, the 0 makes
            // the next test fail too.
            m_chunkLeft = m_chunk ? kChunk : 0;
        }
        if (m_chunkLeft < bytes || !VirtualAlloc(m_chunk, pages * kPage, MEM_COMMIT, PAGE_READWRITE))
            return nullptr;
        // Reached only after the commit, so a failed one leaves the chunk unchanged for the next
        // call.
        m_chunkLeft -= bytes;
        // Counts the blocks ever carved; Give doesn't lower it, as their mappings stay.
        ++m_blocks;
        return std::exchange(m_chunk, m_chunk + bytes);
    }

    SRWLOCK m_lock = SRWLOCK_INIT;
    char* m_free[kMostPooledPages + 1] = {};
    char* m_chunk = nullptr;
    size_t m_chunkLeft = 0;
    int m_blocks = 0;
};

// Initialised before any code runs, as constructors of other static objects may already ask for
// memory.
constinit Pool pool;

char* TakePages(size_t pages)
{
    if (pages <= kMostPooledPages)
        return pool.Take(pages);
    char* start = static_cast<char*>(VirtualAlloc(nullptr, (pages + 1) * kPage, MEM_RESERVE, PAGE_NOACCESS));
    if (start && !VirtualAlloc(start, pages * kPage, MEM_COMMIT, PAGE_READWRITE)) {
        VirtualFree(start, 0, MEM_RELEASE);
        return nullptr;
    }
    return start;
}

void* Allocate(size_t size, uint8_t fill)
{
    constexpr size_t kLargest = size_t(1) << 40;
    // The limit keeps the sums in PagesFor far from overflowing.
    if (size > kLargest)
        return nullptr;
    // The outer remainder turns 16 into 0: 32 bytes get no slack, 20 bytes get 12.
    const size_t slack = (kAlignment - size % kAlignment) % kAlignment;
    const size_t pages = PagesFor(size, slack);
    char* start = TakePages(pages);
    if (!start) {
        void* block = pages <= kMostPooledPages ? __real_malloc(size) : nullptr;
        return block ? std::memset(block, fill, size) : nullptr;
    }
    // Counted back from the guard page: 100 bytes with 12 of slack in one page start at 3984, a
    // multiple of 16, with the header at 3968.
    char* block = start + pages * kPage - slack - size;
    SetHeader(block, {size, static_cast<uint32_t>(slack), MarkFor(block, kLive)});
    std::memset(block, fill, size);
    std::memset(block + size, kSlackByte, slack);
    return block;
}

void Free(void* block)
{
    if (!block)
        return;
    if (!IsGuarded(block)) {
        __real_free(block);
        return;
    }
    const Header header = HeaderOf(block);
    char* end = static_cast<char*>(block) + header.size;
    if (std::any_of(end, end + header.slack,
                    [](char byte) { return static_cast<uint8_t>(byte) != kSlackByte; }))
        Stop("written beyond its end", header.size);

    const size_t pages = PagesFor(header.size, header.slack);
    char* start = end + header.slack - pages * kPage;
    if (pages > kMostPooledPages) {
        VirtualFree(start, 0, MEM_RELEASE);
        return;
    }
    // Marked before it goes to the pool, since from then on another thread may take it.
    SetHeader(block, {header.size, header.slack, MarkFor(block, kFreed)});
    pool.Give(start, pages);
}

size_t SizeOf(const void* block)
{
    return IsGuarded(block) ? HeaderOf(block).size : _msize(const_cast<void*>(block));
}

// What is added is filled. The old block stays when there is no memory for the new one.
void* Resize(void* block, size_t size, uint8_t fill)
{
    // The whole new block is filled and then copied over: from 10 to 30 bytes, the last 20 keep
    // the fill. A block moves even when it shrinks, and a null one makes this a plain allocation.
    void* resized = Allocate(size, fill);
    if (resized && block) {
        std::memcpy(resized, block, std::min(size, SizeOf(block)));
        Free(block);
    }
    return resized;
}

uint8_t FillFor(bool zeros)
{
    return zeros ? 0 : kFreshByte;
}

}  // namespace

void* GuardedHeapAlloc(void*, unsigned long flags, size_t size)
{
    return Allocate(size, FillFor(flags & HEAP_ZERO_MEMORY));
}

void* GuardedHeapReAlloc(void*, unsigned long flags, void* block, size_t size)
{
    return Resize(block, size, FillFor(flags & HEAP_ZERO_MEMORY));
}

int GuardedHeapFree(void*, unsigned long, void* block)
{
    Free(block);
    return TRUE;
}

size_t GuardedHeapSize(void*, unsigned long, const void* block)
{
    return SizeOf(block);
}

void* GuardedGlobalAlloc(unsigned flags, size_t size)
{
    return Allocate(size, FillFor(flags & GMEM_ZEROINIT));
}

void* GuardedGlobalReAlloc(void* block, size_t size, unsigned flags)
{
    return Resize(block, size, FillFor(flags & GMEM_ZEROINIT));
}

void* GuardedGlobalFree(void* block)
{
    Free(block);
    // Null is how GlobalFree reports success.
    return nullptr;
}

size_t GuardedGlobalSize(void* block)
{
    return SizeOf(block);
}

}  // namespace Velmar

// The run-time library is asked each time, as tests refuse a request there.
static bool IsMemoryLeft()
{
    // Guarded blocks come from VirtualAlloc, so without this trial a refusal by the library would
    // go unnoticed.
    void* block = __real_malloc(1);
    __real_free(block);
    return block;
}

extern "C" {

void* __wrap_malloc(size_t size)
{
    return IsMemoryLeft() ? Velmar::GuardedHeapAlloc(nullptr, 0, size) : nullptr;
}

void* __wrap_calloc(size_t count, size_t size)
{
    size_t bytes = 0;
    // 2^32 items of 2^32 bytes would wrap to 0 bytes; such a product is refused.
    return __builtin_mul_overflow(count, size, &bytes) || !IsMemoryLeft()
               ? nullptr
               : Velmar::GuardedHeapAlloc(nullptr, HEAP_ZERO_MEMORY, bytes);
}

void* __wrap_realloc(void* block, size_t size)
{
    // Freeing needs no memory, so this comes before the trial. Resize would answer with a block of
    // no bytes instead.
    if (block && size == 0) {
        Velmar::GuardedHeapFree(nullptr, 0, block);
        return nullptr;
    }
    return IsMemoryLeft() ? Velmar::GuardedHeapReAlloc(nullptr, 0, block, size) : nullptr;
}

void __wrap_free(void* block)
{
    Velmar::GuardedHeapFree(nullptr, 0, block);
}
}
