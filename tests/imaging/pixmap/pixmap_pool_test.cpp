/*
 * Checks that a pool returns the pixmap put back last among those of the asked depth and plane
 * count, and a fresh one after Clear.
 */
#include "imaging/pixmap/pixmap_pool.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(PixmapPool, HandsBackTheLatestOfItsKind)
{
    CPixmapPool pool;
    auto first = pool.Get(8, 3);
    auto second = pool.Get(8, 3);
    first->SetBounds({0, 0, 10, 20});
    EXPECT_EQ(first->GetBuffer().GetPlaneCount(), 3);
    EXPECT_EQ(first->GetBuffer().height, 20);
    const auto* latest = first.get();
    // The order matters: first goes in last, so it is the latest.
    pool.Put(std::move(second));
    pool.Put(std::move(first));
    pool.Put(pool.Get(8, 9));  // too many planes to be kept
    EXPECT_EQ(pool.Get(16, 3)->GetPixmap().GetDepth(), 16);
    EXPECT_EQ(pool.Get(8, 3).get(), latest);
    pool.Clear();
    EXPECT_EQ(pool.Get(8, 3)->GetPixmap().GetWidth(), 0);
}
