#include "filters/common/fixed_point.h"

#include <gtest/gtest.h>

#include <climits>
#include <random>

TEST(InlineFixedPoint, EqualsTheHostsOwn)
{
    const auto compare = [](int32_t a, int32_t b) {
        ASSERT_EQ(Project::FixMul(a, b), ::FixMul(a, b)) << a << " " << b;
        ASSERT_EQ(Project::FracMul(a, b), ::FracMul(a, b)) << a << " " << b;
        if (std::abs(int64_t{a} * b) < int64_t{1} << 46) {
            ASSERT_EQ(Project::FixMulInRange(a, b), ::FixMul(a, b)) << a << " " << b;
            ASSERT_EQ(Project::FracMulInRange(a, b), ::FracMul(a, b)) << a << " " << b;
        }
    };
    const int32_t edges[] = {0, 1, -1, 0x7FFF, 0x8000, -0x8000, 0x10000, 1 << 30, INT_MAX, INT_MIN};
    for (const int32_t a : edges) {
        for (const int32_t b : edges)
            compare(a, b);
    }
    std::mt19937 random(1);
    for (int i = 0; i < 1'000'000; ++i)
        compare(static_cast<int32_t>(random()), static_cast<int32_t>(random()) >> (i & 31));
}
