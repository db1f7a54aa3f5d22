// What is deleted is overwritten, so that a test whose code goes on using it fails, and not only now and
// then.

#include <cstdlib>
#include <cstring>

void operator delete(void* block) noexcept
{
    std::free(block);
}

void operator delete(void* block, size_t size) noexcept
{
    if (!block)
        return;
    std::memset(block, 0xDD, size);
    asm volatile("" : : "r"(block) : "memory");  // or the compiler leaves it out
    std::free(block);
}
