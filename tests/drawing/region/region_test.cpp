#include "drawing/region/region.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

CBRVRegion MakeFrame()
{
    CBRVRegion frame;
    frame.SetRectMinusRect({0, 0, 30, 30}, {10, 10, 20, 20});
    return frame;
}

RECT GetBox(const CGdiRegion& region)
{
    RECT box = {};
    GetRgnBox(region.get(), &box);
    return box;
}

}  // namespace

TEST(Region, HasItsLeftAndTopEdges)
{
    EXPECT_TRUE(CBRVRegion({3, 0, 3, 5}).IsEmpty());
    EXPECT_EQ(CBRVRegion().GetBounds(), CRectD());

    const CBRVRegion unit({0, 0, 1, 1});
    EXPECT_TRUE(unit.ContainsPoint({0, 0}));
    EXPECT_TRUE(unit.ContainsPoint({0.999, 0.5}));
    EXPECT_FALSE(unit.ContainsPoint({1, 0.5}));
    EXPECT_FALSE(unit.IntersectsRect({1, 0, 2, 1}));
    EXPECT_TRUE(unit.IntersectsRect({0.999, 0.999, 2, 2}));
}

TEST(Region, KeepsPixelsWhereverItGoes)
{
    for (const double scale : {1.0, 1.25, 1.5, 1.75, 2.0, 2.25, 2.5, 3.0, 3.5, 4.0}) {
        CBRVRegion region({0, 0, 1 / scale, 7 / scale});
        for (int i = 0; i < 1000; ++i)
            region.Offset(1 / scale, 5 / scale);
        EXPECT_EQ(region, CBRVRegion({1000 / scale, 5000 / scale, 1001 / scale, 5007 / scale})) << scale;
    }
}

TEST(Region, TellsWhetherSomethingIsLeft)
{
    CBRVRegion region({0, 0, 10, 10});
    EXPECT_TRUE(region.Subtract(CBRVRegion({0, 0, 5, 5})));
    EXPECT_FALSE(region.IsRectangle());
    EXPECT_FALSE(region.ContainsPoint({2, 2}));
    EXPECT_FALSE(region.Subtract(CBRVRegion({-1, -1, 10, 10})));
    EXPECT_TRUE(region.IsRectangle());
}

TEST(Region, FollowsAMapBetweenRectangles)
{
    CBRVRegion frame = MakeFrame();
    frame.Offset(100, 50);
    frame.Transform({100, 50, 130, 80}, {0, 0, 60, 15});
    CBRVRegion expected;
    expected.SetRectMinusRect({0, 0, 60, 15}, {20, 5, 40, 10});
    EXPECT_EQ(frame, expected);

    frame.Transform({0, 0, 0, 10}, {0, 0, 5, 5});
    EXPECT_TRUE(frame.IsEmpty());
}

TEST(Region, IsLaidOutInCells)
{
    CBRVRegion cells;
    cells.SetGrid({10, 20}, {3, 2}, {4, 5}, {1, 2});
    CBRVRegion expected;
    for (const CRectD& cell : {CRectD{10, 20, 14, 25},
                               {15, 20, 19, 25},
                               {20, 20, 24, 25},
                               {10, 27, 14, 32},
                               {15, 27, 19, 32},
                               {20, 27, 24, 32}})
        expected.UnionWith(CBRVRegion(cell));
    EXPECT_EQ(cells, expected);

    cells.SetGrid({0, 0}, {3, 2}, {4, 5}, {0, 0});
    EXPECT_EQ(cells, CBRVRegion({0, 0, 12, 10}));
    cells.SetGrid({0, 0}, {3, 0}, {4, 5}, {1, 1});
    EXPECT_TRUE(cells.IsEmpty());
}

TEST(Region, AlignsAPlaceOfItsOwn)
{
    CBRVRegion frame = MakeFrame();
    frame.AlignTo({100, 50}, {0.5, 1});
    EXPECT_EQ(frame.GetBounds(), (CRectD{85, 20, 115, 50}));
    EXPECT_FALSE(frame.ContainsPoint({100, 35})) << "the hole moves along";
}

TEST(Region, LeavesItsOutline)
{
    CBRVRegion inner({0, 0, 10, 8});
    inner.Outline(true);
    CBRVRegion expected;
    expected.SetRectMinusRect({0, 0, 10, 8}, {1, 1, 9, 7});
    EXPECT_EQ(inner, expected);

    // Around it the corners stay open: a place there touches the area with no side.
    CBRVRegion outer({0, 0, 10, 8});
    outer.Outline(false);
    expected.Clear();
    for (const CRectD& side : {CRectD{-1, 0, 0, 8}, {10, 0, 11, 8}, {0, -1, 10, 0}, {0, 8, 10, 9}})
        expected.UnionWith(CBRVRegion(side));
    EXPECT_EQ(outer, expected);
}

TEST(Region, ReadsWhatADeviceContextIsClippedTo)
{
    const CGdiDeviceContext dc(CreateCompatibleDC(nullptr));
    CBRVRegion region({0, 0, 7, 7});
    EXPECT_EQ(region.FromClipRegion(dc.get()), 1);
    EXPECT_EQ(region, CBRVRegion({0, 0, 7, 7}));

    SelectClipRgn(dc.get(), MakeFrame().ToHRGN(2).get());
    SetGraphicsMode(dc.get(), GM_ADVANCED);
    const XFORM doubled = {2, 0, 0, 2, 0, 0};
    SetWorldTransform(dc.get(), &doubled);
    EXPECT_EQ(region.FromClipRegion(dc.get()), 2);
    EXPECT_EQ(region, MakeFrame());
    EXPECT_EQ(region.FromClipRegion(nullptr), 0);
    EXPECT_EQ(region, MakeFrame());
}

TEST(Region, GoesToTheSystemAndBack)
{
    const RECT box = GetBox(CBRVRegion({0.33, 0, 1, 1}).ToHRGN(1.5f));
    EXPECT_EQ(ToDoubleRect(box), (CRectD{1, 0, 2, 2}));

    const CBRVRegion frame = MakeFrame();
    for (float scale : {1.0f, 1.25f, 2.0f}) {
        const CGdiRegion system = frame.ToHRGN(scale);
        EXPECT_FALSE(PtInRegion(system.get(), int(15 * scale), int(15 * scale)));
        CBRVRegion back;
        back.FromHRGN(system.get(), scale);
        EXPECT_TRUE(EqualRgn(back.ToHRGN(scale).get(), system.get()));
    }

    CBRVRegion region = frame;
    region.FromHRGN(nullptr, 1);
    EXPECT_TRUE(region.IsEmpty());
}
