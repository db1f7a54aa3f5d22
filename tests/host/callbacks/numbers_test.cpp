/*
 * Checks the table-based length approximation and the random number generator against known
 * values. RandomSeed and RandomNext share one state, while each RandomSequence has its own and
 * starts like seed 1.
 */
#include "host/callbacks/numbers.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

TEST(HostNumbers, ApproximateLengths)
{
    uint16_t table[kHypotEntries];
    LoadHypotTable(table);
    EXPECT_EQ(table[192], 20480);
    EXPECT_EQ(ApproxHypot(table, 0, 0), 0);
    EXPECT_EQ(ApproxHypot(table, 3, 4), 5);
    EXPECT_EQ(ApproxHypot(table, -4, 3), 5);
    EXPECT_EQ(ApproxHypot(table, 23000, 23000), 32526);
    for (const int64_t size : {1'000'000, 100'000'000, 1'500'000'000})  // 32-bit products would overflow
        EXPECT_NEAR(ApproxHypot(table, size, -size), size * std::sqrt(2.0), size * 0.0001);
}

TEST(HostNumbers, RandomSequenceIsFixed)
{
    // 0, INT_MIN and INT_MAX must act like seed 1, whose first state is 16807: (16807 - 1) % 65534
    // - 32767 = -15961.
    for (const int32_t seed : {1, 0, INT_MIN, INT_MAX}) {
        RandomSeed(seed);
        EXPECT_EQ(RandomNext(), -15961) << seed;
    }
    RandomSeed(1);
    int16_t last = 0;
    for (int i = 0; i < 10'000; ++i)
        last = RandomNext();
    EXPECT_EQ(last, (1043618065 - 1) % 65534 - 32767);  // the generator's published check value

    RandomSequence skipping;
    skipping.Skip(9'999);
    EXPECT_EQ(skipping.Next(), last);

    RandomSequence single;
    RandomSequence several;
    int16_t numbers[200];
    // Both sequences run on from count to count, so a batch that draws more numbers than it hands
    // out would show in the next round.
    for (const int32_t count : {200, 1, 64, 65}) {
        several.Next(numbers, count);
        for (int32_t i = 0; i < count; ++i)
            ASSERT_EQ(numbers[i], single.Next()) << i << " of " << count;
    }
}
