#include "host/memory/work_buffer.h"

#include <gtest/gtest.h>

using Project::WorkBuffer;

TEST(WorkBuffer, StartsAsZerosAndGrows)
{
    WorkBuffer<int64_t> buffer;
    EXPECT_FALSE(buffer);
    ASSERT_EQ(buffer.Reserve(10), kNoError);
    EXPECT_EQ(buffer[9], 0);
    buffer[9] = 5;
    const int64_t* values = buffer.Data();
    EXPECT_EQ(buffer.Reserve(3), kNoError);
    EXPECT_EQ(buffer.Data(), values);
    EXPECT_EQ(buffer[9], 5);
    EXPECT_EQ(buffer.Reserve(100'000), kNoError);
    EXPECT_EQ(buffer[99'999], 0);
    buffer = {};
    EXPECT_FALSE(buffer);
}

TEST(WorkBuffer, RefusesWhatNoBlockHolds)
{
    WorkBuffer<int32_t> buffer;
    ASSERT_EQ(buffer.Allocate(1), kNoError);
    // Its bytes would be 4 in 32 bits.
    EXPECT_EQ(buffer.Allocate((int64_t{1} << 30) + 1), kOutOfMemory);
    EXPECT_FALSE(buffer);
    EXPECT_EQ(buffer.Allocate(-1), kOutOfMemory);
}
