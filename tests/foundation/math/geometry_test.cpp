/*
 * Pins down the exact results of converting rectangles and numbers, including values that do not
 * fit the target type. The expectations are mostly exact comparisons, because callers can observe
 * each of these edge results. Rounding, fixed-point numbers, anchored rectangles and angles follow
 * the same pattern.
 */
#include "foundation/math/geometry.h"

#include <gtest/gtest.h>
#include <limits>

using namespace Velmar;

namespace {
// What the conversions to int32_t give for NaN and for values beyond the range, as the x86
// conversion instructions do.
constexpr int32_t kOutOfRange = std::numeric_limits<int32_t>::min();
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();
}  // namespace

TEST(Geometry, ConversionsDropTheFraction)
{
    const auto whole = ToIntRect(CRectD{-1.7, 2.9, 3.5, -0.5});
    EXPECT_TRUE(whole == (CRectI{-1, 2, 3, 0}));
    EXPECT_TRUE(ToDoubleRect(whole) == (CRectD{-1, 2, 3, 0}));
    // A float has 24 significant bits, so 16777217, which is 2^24 + 1, becomes 16777216.
    EXPECT_TRUE(ToFloatRect(CRectD{0.5, 1, 16777217, -2}) == (CRectF{0.5f, 1, 16777216, -2}));
    EXPECT_TRUE(ToIntRect(CRectF{-1.7f, 2.9f, 3e9f, 0}) == (CRectI{-1, 2, kOutOfRange, 0}));
}

TEST(Geometry, WhatDoesNotFitIsNotClamped)
{
    const CRectD wild = {kNaN, 3e9, -3e9, 2147483647.5};
    EXPECT_TRUE(ToIntRect(wild) == (CRectI{kOutOfRange, kOutOfRange, kOutOfRange, 2147483647}));
    // Shorts keep the low 16 bits of the int32_t value: the out-of-range mark 0x80000000 gives 0,
    // and 0x7FFFFFFF gives -1. In the same way 40000 becomes 40000 - 65536 = -25536.
    EXPECT_TRUE(ToShortRect(wild) == (CRectS{0, 0, 0, -1}));
    EXPECT_TRUE(ToShortRect(CRectI{65537, 40000, -1, 7}) == (CRectS{1, -25536, -1, 7}));
}

TEST(Geometry, Rounding)
{
    // The last value lies just below one half, but adding 0.5 to it as a double gives 1, hence the
    // 1.
    const struct {
        double value, rounded, truncated;
    } cases[] = {
        {2.5, 3, 2}, {-2.5, -3, -2}, {-0.4, 0, 0}, {1.7, 2, 1}, {-1.7, -2, -1}, {0.49999999999999994, 1, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(RoundHalfAwayFromZero(c.value), c.rounded) << c.value;
        EXPECT_EQ(TruncTowardZero(c.value), c.truncated) << c.value;
    }
    // The table cannot show this, because -0.0 compares equal to 0.
    EXPECT_TRUE(std::signbit(RoundHalfAwayFromZero(-0.4)));
}

TEST(Geometry, FixedPoint)
{
    // Fixed numbers count in 65536ths. 1/131072 is half a unit and rounds away from zero to 1,
    // while 40000 is beyond the upper limit of 32768.
    const struct {
        double value;
        int32_t fixed;
    } cases[] = {{0.5, 32768}, {-0.5, -32768}, {1.0 / 131072, 1}, {-1.0 / 131072, -1}, {40000, kOutOfRange}};
    for (const auto& c : cases)
        EXPECT_EQ(DoubleToFixed(c.value), c.fixed) << c.value;
    EXPECT_EQ(FixedToDouble(-98304), -1.5);
    EXPECT_EQ(IntToFixed(32768), kOutOfRange);
    EXPECT_EQ(IntToFixed(65536), 0);
}

TEST(Geometry, AnchoredRectangles)
{
    EXPECT_TRUE(AnchoredRect({10, 10}, 5, 4, 0.5, 0.5) == (CRectD{7.5, 8, 12.5, 12}));
    // Floor acts on the offset, not on the edge: half of 5 is 2.5, floored to 2, so left is 10 - 2
    // = 8 and right is 8 + 5 = 13.
    EXPECT_TRUE(AnchoredIntRect({10, 10}, 5, 4, 0.5, 0.5, Floor) == (CRectI{8, 8, 13, 12}));
}

TEST(Geometry, AnglesAndTolerance)
{
    EXPECT_EQ(DegreesToRadians(180), Pi());
    EXPECT_EQ(RadiansToDegrees(Pi()), 180);
    EXPECT_TRUE(IsWithinTolerance(1.00004, 1, 5e-5));
    EXPECT_FALSE(IsWithinTolerance(1.00006, 1, 5e-5));
    EXPECT_FALSE(IsWithinTolerance(kNaN, 1, 5e-5));
}
