/*
 * Checks where panes end up when their parent or their own frame changes size, how content lies in
 * a scrollable pane, and how points travel between nested panes and the port. The tests of
 * bindings run a table of cases over the same rectangles and print the binding of a row that
 * fails. MapRect is tried by itself, without a window.
 */
#include "windows/view/view_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(ViewGeometry, FollowsTheParentAsItIsBound)
{
    // In a parent of 100 by 100 that grows to 140 by 160.
    const CRectD frame = {10, 20, 30, 50};
    // The parent grows by 40 and 60. Sizeable moves the right and bottom edges by that much: 30 +
    // 40 = 70 and 50 + 60 = 110. Centring ignores the old place: the middle comes to 140 / 2 = 70,
    // or with Left or Right one edge does. XCenter with XSizeable widens 20 to 60 around 70; with
    // a side added it takes half of the growth, 20 to 40.
    struct {
        uint32_t binding;
        CRectD followed;
    } cases[] = {
        {kBind_Fixed, {10, 20, 30, 50}},
        {kBind_Sizeable, {10, 20, 70, 110}},
        {kBind_FixedTopLeft, {10, 20, 30, 50}},
        {kBind_Right | kBind_Bottom, {50, 80, 70, 110}},
        {kBind_Left | kBind_Right, {10, 20, 30, 50}},
        {kBind_XSizeable | kBind_Left, {10, 20, 30, 50}},
        {kBind_XSizeable | kBind_Right, {10, 20, 70, 50}},
        {kBind_XCenter | kBind_YCenter, {60, 65, 80, 95}},
        {kBind_XCenter | kBind_Left, {50, 20, 70, 50}},
        {kBind_XCenter | kBind_Right, {70, 20, 90, 50}},
        {kBind_XCenter | kBind_XSizeable, {40, 20, 100, 50}},
        {kBind_XCenter | kBind_XSizeable | kBind_Left, {30, 20, 70, 50}},
        {kBind_XCenter | kBind_XSizeable | kBind_Right, {70, 20, 110, 50}},
    };
    for (const auto& c : cases) {
        CViewWindow window(300, 300);
        auto& parent = MakePane<CPane>(window, ViewPlacement{.frame = {0, 0, 100, 100}});
        auto& pane = MakePane<CPane>(parent, ViewPlacement{.binding = c.binding});
        pane.SetFrame(frame);
        parent.SetSize(140, 160);
        EXPECT_EQ(pane.GetFrame(), c.followed) << "binding " << c.binding;
    }
}

TEST(ViewGeometry, KeepsThePinnedEdgeOfItsBounds)
{
    CViewWindow window;
    struct {
        uint32_t binding;
        CRectD bounds;
    } cases[] = {
        {kBind_Fixed, {0, 0, 60, 30}},
        {kBind_PinTopLeft, {0, 0, 60, 30}},
        {kBind_PinRight | kBind_PinBottom, {-10, 10, 50, 40}},
        {kBind_NoPin, {-5, 10, 55, 40}},
        {kBind_PortCoordinates, {15, 30, 75, 60}},
    };
    for (const auto& c : cases) {
        auto& pane = MakePane<CPane>(window, ViewPlacement{.frame = {20, 20, 70, 60}, .binding = c.binding});
        // The numbers are added edge by edge, so 50 by 40 becomes 60 by 30. Pinned right and
        // bottom, the bounds keep 50 and 40 there and now start at -10 and 10.
        pane.ChangeFrame({-5, 10, 5, 0});
        EXPECT_EQ(pane.GetBounds(), c.bounds) << "binding " << c.binding;
        EXPECT_EQ(pane.GetFrame(), CRectD(15, 30, 75, 60));
        EXPECT_EQ(pane.GetLayoutRect(), pane.GetBounds());
    }
}

TEST(ViewGeometry, PlacesASmallContentWithinItsBounds)
{
    CViewWindow window;
    struct {
        uint32_t binding;
        double left;  // of the content
    } cases[] = {{kBind_LimitLeft, 0}, {kBind_LimitRight, 60}, {0, 30}};
    for (const auto& c : cases) {
        auto& pane = MakePane<CPane>(window, ViewPlacement{.frame = {0, 0, 100, 50},
                                                           .binding = kBind_Scrollable | c.binding,
                                                           .imageSize = CPointD{40, 80}});
        // Across, 40 fits into 100 and leaves nothing to scroll; down, 80 - 50 leaves 30. The 60
        // spare units across go to the right, to the left or half to each side.
        EXPECT_EQ(pane.GetScrollRange(), CPointD(0, 30)) << c.binding;
        EXPECT_EQ(pane.GetLayoutRect().left - pane.GetBounds().left, c.left) << c.binding;
    }
}

TEST(ViewGeometry, ConvertsThroughAllParents)
{
    CViewWindow window;
    auto& outer = MakePane<CPane>(window, ViewPlacement{.frame = {10, 20, 110, 70},
                                                        .binding = kBind_Scrollable,
                                                        .imageSize = CPointD{300, 300}});
    auto& inner = MakePane<CPane>(outer, ViewPlacement{.frame = {5, 6, 50, 50}});
    outer.SetScrollPosition({3, 4});
    // In the content of outer the point is (6, 7), scrolling takes off (3, 4), and the frame of
    // outer adds (10, 20).
    EXPECT_EQ(inner.LocalToPort(CPointD(1, 1)), CPointD(13, 23));
    EXPECT_EQ(inner.PortToLocal(CRectD(13, 23, 14, 25)), CRectD(1, 1, 2, 3));
    EXPECT_EQ(outer.ParentToLocal({10, 20}), CPointD(3, 4));
}

TEST(Rectangles, MapsAFrameOntoAnother)
{
    EXPECT_EQ(MapRect({10, 10, 20, 20}, {0, 0, 100, 50}, {100, 100, 150, 200}), CRectD(105, 120, 110, 140));
    // A source without width has no scale across, so both edges land on the left edge of the
    // target.
    EXPECT_EQ(MapRect({10, 10, 20, 20}, {5, 0, 5, 50}, {100, 100, 150, 150}), CRectD(100, 110, 100, 120));
}
