#include "foundation/stream/container.h"

#include "foundation/error/exception.h"

#include <gtest/gtest.h>
#include <vector>

using namespace Velmar;

namespace {

using Bytes = std::vector<uint8_t>;

Bytes Contents(const CMemoryContainer& container)
{
    return Bytes(container.GetData(), container.GetData() + container.GetSize());
}

}  // namespace

TEST(Containers, KeepValuesInEitherByteOrder)
{
    for (const bool swapped : {false, true}) {
        CMemoryContainer container(64);
        container.SetSwapped(swapped);
        container.WriteUInt16(258);
        container.WriteOSType("WnSt"_4cc);
        container.WriteDouble(1.5);
        container.WriteBoolean(true);
        const uint32_t values[] = {1, 2};
        container.WriteArray(values, 2);
        const Bytes start(container.GetData(), container.GetData() + 6);
        EXPECT_EQ(start, swapped ? (Bytes{1, 2, 'W', 'n', 'S', 't'}) : (Bytes{2, 1, 't', 'S', 'n', 'W'}));

        container.SetReadPosition(0);
        EXPECT_EQ(container.ReadUInt16(), 258);
        EXPECT_EQ(container.ReadOSType(), "WnSt"_4cc);
        EXPECT_EQ(container.ReadDouble(), 1.5);
        EXPECT_TRUE(container.ReadBoolean());
        uint32_t readBack[2];
        container.ReadArray(readBack, 2);
        EXPECT_EQ(readBack[0], 1u);
        EXPECT_EQ(readBack[1], 2u);
        EXPECT_EQ(container.GetPosition(), container.GetSize());
    }
}

TEST(Containers, ReadNothingBeyondTheirEnd)
{
    CMemoryContainer container;
    container.WriteFill(3, 7);
    container.SetReadPosition(1);
    CMemoryContainer other;
    EXPECT_THROW(container.ReadUInt32(), CError);
    EXPECT_THROW(container.SkipRead(~uint64_t{0}), CError);
    EXPECT_THROW(container.SetReadPosition(4), CError);
    EXPECT_THROW(container.ReadContainer(other, uint64_t{1} << 40), CError);
    EXPECT_EQ(container.GetPosition(), 1u);
    EXPECT_EQ(other.GetSize(), 0u);
}

TEST(Containers, GrowWhereTheyAreWritten)
{
    CMemoryContainer container;
    container.SetWritePosition(2);
    container.WriteUInt32(0x04030201);
    EXPECT_EQ(container.GetSize(), 6u);
    container.AlignWriteFill(4, 0xEE);
    container.AlignWriteFill(4, 0xEE);
    container.WriteAt("\x09", 1, 0);
    container.WriteAt("\x08", 1, 1);
    EXPECT_EQ(Contents(container), (Bytes{9, 8, 1, 2, 3, 4, 0xEE, 0xEE}));
    container.SetSize(1);
    EXPECT_EQ(container.GetPosition(), 1u);
}

TEST(Containers, PassTheirBytesOn)
{
    CMemoryContainer source(4096);
    source.WriteFill((2 << 20) + 5, 1);
    source.WriteUInt8(2);
    source.SetReadPosition(0);
    source.SetSwapped(true);

    CMemoryContainer copy;
    copy.WriteUInt8(9);
    copy.CopyFrom(source);
    EXPECT_EQ(Contents(copy), Contents(source));

    source.SetReadPosition((2 << 20) + 4);
    CMemoryContainer part;
    source.ReadContainer(part, 2);
    EXPECT_TRUE(part.IsSwapped());
    EXPECT_EQ(part.GetPosition(), 0u);
    EXPECT_EQ(Contents(part), (Bytes{1, 2}));
    copy.SetSize(0);
    copy.WriteContainer(part);
    EXPECT_EQ(Contents(copy), (Bytes{1, 2}));
}
