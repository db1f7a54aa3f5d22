/*
 * Checks the growable byte blocks: when they ask for new storage, how bytes and items are
 * inserted, cut and compared, and what is left after an allocation fails. A subclass counts the
 * calls for storage, and small helpers turn text into blocks and back so that contents can be
 * compared as strings.
 */
#include "foundation/memory/block.h"

#include "foundation/error/exception.h"

#include <gtest/gtest.h>
#include <string_view>

using namespace Velmar;

namespace {

// Remembers how it is asked for storage.
class CountingBlock : public CMemoryBlock {
public:
    using CMemoryBlock::CMemoryBlock;
    // Freed here, while a virtual call still reaches this class's Reallocate; from the base
    // destructor it would not.
    ~CountingBlock() override { Free(); }

    int reallocations = 0;
    uint64_t newCapacity = 0;
    uint64_t oldCapacity = 0;

protected:
    void Reallocate(uint64_t newSize, uint64_t oldSize, bool keepContents) override
    {
        ++reallocations;
        newCapacity = newSize;
        oldCapacity = oldSize;
        CMemoryBlock::Reallocate(newSize, oldSize, keepContents);
    }
};

CMemoryBlock Block(std::string_view text)
{
    return CMemoryBlock(text.data(), 0, text.size());
}

std::string_view Text(const CBlock& block)
{
    // The view points into the block and holds only until the block changes or goes.
    return {reinterpret_cast<const char*>(block.GetData()), block.GetSize()};
}

}  // namespace

TEST(Blocks, GrowAndShrinkWithinTheirGranularity)
{
    // Capacity goes in steps of 256. Size 10 takes 256 bytes, 200 and 10 again fit in them, and
    // 257 needs the second step, 512.
    CountingBlock block(0, 256);
    block.SetSize(10);
    block.SetSize(200);
    block.SetSize(10);
    EXPECT_EQ(block.reallocations, 1);
    block.SetSize(257);
    EXPECT_EQ(block.reallocations, 2);
    EXPECT_EQ(block.newCapacity, 512u);
    EXPECT_EQ(block.oldCapacity, 256u);
    block.SetSize(0);
    EXPECT_FALSE(block.HasData());
}

TEST(Blocks, EditBytes)
{
    CMemoryBlock block = Block("abcdef");
    // Position 6 is the end, so this appends; start 1 and length 2 choose "yz" out of "xyz".
    block.InsertBytes(6, Block("xyz"), 1, 2);
    EXPECT_EQ(Text(block), "abcdefyz");
    block.InsertFilled(0, 2, '-');
    EXPECT_EQ(Text(block), "--abcdefyz");
    CObjectBlock cut;
    block.CutTo(2, 3, cut);
    EXPECT_EQ(Text(cut), "abc");
    EXPECT_EQ(Text(block), "--defyz");
    block.ResizeFilled(9, '!');
    EXPECT_EQ(Text(block), "--defyz!!");
    // The argument is the number of bytes to take off: 9 - 4 leaves 5. Taking off more than there
    // are leaves an empty block.
    block.Shrink(4);
    EXPECT_EQ(Text(block), "--def");
    block.Shrink(100);
    EXPECT_EQ(block.GetSize(), 0u);
}

TEST(Blocks, AreArraysOfItems)
{
    CPointerBlock block;
    // Indexes count items of two bytes, not bytes: the block goes from 7 to 7, 9 and then to 7, 8,
    // 9.
    block.InsertUInt16At(0, 7);
    block.InsertUInt16At(1, 9);
    block.InsertUInt16At(1, 8);
    EXPECT_EQ(block.GetUInt16At(1), 8);
    EXPECT_EQ(block.GetUInt16At(2), 9);

    int a, b;
    // One pointer to a, widened to three with b, gives a, b, b. The exchange returns the a it
    // replaces.
    block.AssignPointers(1, &a);
    block.ResizePointers(3, &b);
    EXPECT_EQ(block.ExchangePointerAt(0, &b), &a);
    EXPECT_EQ(block.As<void*>().size(), 3u);
    EXPECT_EQ(block.As<void*>()[2], &b);
}

TEST(Blocks, CompareTheirBytes)
{
    // Only the bytes count, not the class of the block, and two empty blocks are equal.
    EXPECT_TRUE(CMemoryBlock().Equals(CPointerBlock()));
    EXPECT_TRUE(Block("ab").Equals(CPointerBlock(Block("ab"))));
    EXPECT_FALSE(Block("ab").Equals(Block("ac")));
    EXPECT_FALSE(Block("ab").Equals(Block("abc")));
}

TEST(Blocks, SurviveAFailureToGrow)
{
    CMemoryBlock block(Block("abc"), 16);
    // The first size is far more than can be allocated. The second is the largest number there is,
    // so rounding it up to a multiple of 16 would wrap around to 0.
    for (const uint64_t size : {uint64_t{1} << 62, ~uint64_t{0}}) {
        try {
            block.SetSize(size);
            FAIL();
        } catch (const CSystemError& error) {
            EXPECT_EQ(error.GetCode(), DWORD{ERROR_OUTOFMEMORY});
        }
        EXPECT_EQ(Text(block), "abc");
    }
    EXPECT_NO_THROW(FreeMemory(AllocateMemory(0, true)));
}
