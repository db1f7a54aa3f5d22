/*
 * Checks the rectangle helpers with 16-bit coordinates, whose right and bottom edges lie outside
 * the rectangle. Rectangles that merely touch do not intersect, and null pointers get an answer.
 */
#include "host/callbacks/rectangles.h"

#include <gtest/gtest.h>

static bool operator==(const Rect16& a, const Rect16& b)
{
    return a.top == b.top && a.left == b.left && a.bottom == b.bottom && a.right == b.right;
}

TEST(Rectangles16, IntersectOnlyWhereTheyOverlap)
{
    const Rect16 a = {.top = 0, .left = 0, .bottom = 10, .right = 20};
    const Rect16 overlapping = {.top = -5, .left = 15, .bottom = 5, .right = 40};
    const Rect16 touching = {.top = 0, .left = 20, .bottom = 10, .right = 30};
    Rect16 common;
    EXPECT_TRUE(IntersectRect16(&a, &overlapping, &common));
    EXPECT_EQ(common, (Rect16{0, 15, 5, 20}));
    EXPECT_FALSE(IntersectRect16(&a, &touching, &common));
    // Without overlap the result is zeroed, not left as it was.
    EXPECT_EQ(common, Rect16{});
    EXPECT_FALSE(IntersectRect16(nullptr, &a, &common));
}

TEST(Rectangles16, MoveShrinkAndHoldPoints)
{
    Rect16 rect;
    // The arguments go left, top, right, bottom, unlike the members.
    SetRect16(&rect, 1, 2, 11, 12);
    EXPECT_EQ(rect, (Rect16{.top = 2, .left = 1, .bottom = 12, .right = 11}));
    EXPECT_TRUE(OffsetRect16(&rect, 10, 100));
    EXPECT_TRUE(InsetRect16(&rect, 1, 2));
    // Moved, then shrunk on each side: top 2 + 100 + 2 = 104, right 11 + 10 - 1 = 20.
    EXPECT_EQ(rect, (Rect16{.top = 104, .left = 12, .bottom = 110, .right = 20}));
    EXPECT_TRUE(PointInRect16({.v = 104, .h = 12}, &rect));
    EXPECT_FALSE(PointInRect16({.v = 110, .h = 12}, &rect));
    EXPECT_FALSE(PointInRect16({.v = 104, .h = 20}, &rect));
    EXPECT_TRUE(IsRectEmpty16(nullptr));
    EXPECT_FALSE(OffsetRect16(nullptr, 1, 1));
}
