/*
 * Checks fixed-point arithmetic against worked values and against the C library's sine and cosine,
 * then has the workers of a thread pool record what they were given. Plain values have 16 bits
 * after the point and the Frac results 30. Results out of range are expected at the nearest limit
 * of an int.
 */
#include "host/support_library.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>

TEST(FixedPoint, RoundsAndPins)
{
    EXPECT_EQ(FixMul(0x18000, 0x20000), 0x30000);
    // The product is exactly half a unit, 0x8000 / 65536 = 0.5, and rounds up to 1.
    EXPECT_EQ(FixMul(1, 0x8000), 1);
    EXPECT_EQ(FixMul(INT_MAX, INT_MAX), INT_MAX);
    EXPECT_EQ(FixMul(INT_MIN, INT_MAX), INT_MIN);
    EXPECT_EQ(FixDiv(0x10000, 0x30000), 0x5555);
    EXPECT_EQ(FixDiv(-5, 0), INT_MIN);
    EXPECT_EQ(FixDiv(0, 0), INT_MAX);
    // -2 / 3 * 65536 is -43690.67, which rounds to -43691.
    EXPECT_EQ(FixRatio(-2, 3), -0xAAAB);
    EXPECT_EQ(FracDiv(1, 2), 1 << 29);
    EXPECT_EQ(FracDiv(5, 2), INT_MAX);
    EXPECT_EQ(FixRound(0x7FFF8000), 32768);
    EXPECT_EQ(X2Fix(-1.5), -0x18000);
    EXPECT_EQ(X2Fix(1e9), INT_MAX);
}

TEST(FixedPoint, SineAndCosineAreExact)
{
    // The counter has 64 bits because the last step goes beyond INT_MAX, which would overflow an
    // int.
    for (int64_t angle = INT_MIN; angle <= INT_MAX; angle += 99'991) {
        const double radians = angle / 65536.0;
        ASSERT_NEAR(FracSin(angle), std::sin(radians) * (1 << 30), 0.51) << angle;
        ASSERT_NEAR(FracCos(angle), std::cos(radians) * (1 << 30), 0.51) << angle;
    }
}

TEST(ThreadPool, CallsEveryWorkerWithItsBlock)
{
    struct Block {
        int32_t index, count, calls;
    };
    const auto work = [](void* block, int32_t index, int32_t count) {
        *static_cast<Block*>(block) = {index, count, static_cast<Block*>(block)->calls + 1};
    };
    const ThreadPool pool = PIThreadsInitWithThreadCount(sizeof(Block), 5);
    for (int32_t i = 0; i < PIThreadsGetNumThreads(pool); ++i)
        *static_cast<Block*>(PIThreadsGetParamsPtr(pool, i)) = {};
    for (int round = 0; round < 100; ++round)
        PIThreadsDoAll(nullptr, pool, work);
    for (int32_t i = 0; i < PIThreadsGetNumThreads(pool); ++i) {
        const auto& block = *static_cast<Block*>(PIThreadsGetParamsPtr(pool, i));
        EXPECT_EQ(block.index, i);
        EXPECT_EQ(block.count, 5);
        EXPECT_EQ(block.calls, 100);
    }
    EXPECT_EQ(PIThreadsGetParamsPtr(pool, 5), nullptr);
    PIThreadsEndThreads(pool);

    // Without a pool the caller's own block goes to a single worker.
    Block alone = {};
    PIThreadsDoAll(&alone, nullptr, work);
    EXPECT_EQ(alone.count, 1);
}
