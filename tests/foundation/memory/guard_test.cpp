/*
 * Checks the guarded heap, and so is compiled only with LUMENO_CHECKED. Writes beyond a block must
 * end the program, at once or when the block is freed, while ordinary blocks keep their contents
 * and alignment. The faulty writes run in the child process of a death test.
 */
#include "foundation/memory/guard.h"

#include <gtest/gtest.h>

#ifdef LUMENO_CHECKED

#include <cstdint>
#include <memory>
#include <vector>

namespace {

// Keeps the compiler from seeing the fault, or from leaving it out.
volatile size_t one = 1;

void WriteTo(volatile char* address)
{
    *address = 1;
}

}  // namespace

TEST(GuardDeathTest, AWriteBeyondABlockStopsTheProgram)
{
    // 48 is a multiple of 16, so no spare bytes follow the block, and byte 48 already faults.
    auto block = std::make_unique<char[]>(48);
    WriteTo(block.get() + 48 - one);
    EXPECT_DEATH(WriteTo(block.get() + 47 + one), "");
}

TEST(GuardDeathTest, AWriteIntoTheSpaceBeforeThePageShowsAtTheEnd)
{
    EXPECT_DEATH(
        {
            std::vector<char> block(13);
            WriteTo(block.data() + 12 + one);
        },
        "A block of 13 bytes was written beyond its end");
}

TEST(Guard, BlocksKeepTheirContentsAndAlignment)
{
    std::vector<char*> blocks;
    // The sizes lie on both sides of a 4096-byte page.
    for (const size_t size : {1, 16, 100, 4080, 4096, 70000, 1000000}) {
        char* block = static_cast<char*>(std::calloc(1, size));
        EXPECT_EQ(reinterpret_cast<uintptr_t>(block) % 16, 0u) << size;
        EXPECT_EQ(block[size - 1], 0);
        block[0] = 7;
        block = static_cast<char*>(std::realloc(block, size * 3));
        EXPECT_EQ(block[0], 7);
        blocks.push_back(block);
    }
    for (char* block : blocks)
        std::free(block);
}

#endif
