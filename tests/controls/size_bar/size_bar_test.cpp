/*
 * Checks that a size bar shares out the room between two neighbouring panes, by mouse, by program
 * and from a layout. The bar finds its neighbours by their ids, moves between them and gives each
 * the space on its side. Drags are sent as native mouse messages to the window, and the width is
 * read both before and after the button is released, because a limit may act during the drag or at
 * its end.
 */
#include "controls/size_bar/size_bar.h"

#include "controls/control_window.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_generator.h"
#include "windows/view/view_window.h"

using namespace Velmar;

namespace {

constexpr uint32_t kLeft = 1;
constexpr uint32_t kRight = 2;

// A vertical bar at 150 between two panes, in a room that is 307 wide. Its middle is at 153.
class SizeBars : public Controls {
protected:
    CSizeBar& MakeBar(SizeBarStyle style)
    {
        style.first.id = kLeft;
        style.second.id = kRight;
        return MakePane<CSizeBar>(window, At({150, 0, 157, 100}, 3), style);
    }
    void Mouse(UINT message, int x)
    {
        // The key state has to be 0 on release, since the button is then no longer down.
        SendMessageW(window.GetHWND(), message, message == WM_LBUTTONUP ? 0 : MK_LBUTTON, MAKELPARAM(x, 50));
    }
    // How wide the left pane is afterwards.
    double Drag(int from, int to)
    {
        // Drags follow each other quickly, and without the reset a press could count as a double
        // click.
        CView::ResetClickCount();
        Mouse(WM_LBUTTONDOWN, from);
        Mouse(WM_MOUSEMOVE, to);
        // The left pane starts at 0, so its right edge is its width. It is read before the
        // release, which may still move the bar.
        const double width = left.GetFrame().right;
        Mouse(WM_LBUTTONUP, to);
        return width;
    }

    CPane& left = MakePane<CPane>(window, At({0, 0, 150, 100}, kLeft));
    CPane& right = MakePane<CPane>(window, At({157, 0, 307, 100}, kRight));
};

}  // namespace

TEST_F(SizeBars, KeepTheMinimumOfTheirNeighbours)
{
    // The bar is held at its middle, so its left edge is 3 less than the mouse. With a soft limit
    // of 100, 53 gives 50, which settles back to 100, but 52 gives 49, less than half, and folds
    // the pane away. On the other side the right pane keeps 80: 307 - 7 - 80 = 220.
    struct {
        SizeBarLimit limit;
        int to;
        double width;    // of the left neighbour during the drag
        double settled;  // and after it
    } const cases[] = {
        {kSizeBar_LimitSoft, 98, 100, 100},  {kSizeBar_LimitSoft, 53, 50, 100},
        {kSizeBar_LimitSoft, 52, 49, 0},     {kSizeBar_LimitNone, 8, 0, 0},
        {kSizeBar_LimitNone, -200, 0, 0},    {kSizeBar_LimitHard, 8, 100, 100},
        {kSizeBar_LimitNone, 250, 247, 220}, {kSizeBar_LimitHard, 300, 220, 220},
    };
    for (const auto& c : cases) {
        auto& bar = MakeBar({.limit = c.limit, .first = {.minimum = 100}, .second = {.minimum = 80}});
        EXPECT_EQ(Drag(153, c.to), c.width) << c.to;
        EXPECT_EQ(left.GetFrame(), (CRectD{0, 0, c.settled, 100})) << c.to;
        EXPECT_EQ(bar.GetFrame(), (CRectD{c.settled, 0, c.settled + 7, 100})) << c.to;
        EXPECT_EQ(right.GetFrame(), (CRectD{c.settled + 7, 0, 307, 100})) << c.to;
        EXPECT_EQ(left.IsVisible(), c.settled > 0) << c.to;
        // Bar and panes go back to the start, so no case depends on the one before it.
        delete &bar;
        left.SetFrame({0, 0, 150, 100});
        left.Show();
        right.SetFrame({157, 0, 307, 100});
    }
}

TEST_F(SizeBars, FoldANeighbourAway)
{
    auto& bar = MakeBar({.snap = kSizeBar_SnapRight});
    bar.SetAnimated(true);
    const double start = GetTimeSeconds();
    bar.ToggleSnap();
    EXPECT_GE(GetTimeSeconds() - start, 0.1);
    // The animation has just been timed at a tenth of a second or more, so it is switched off for
    // the later toggles.
    bar.SetAnimated(!bar.IsAnimated());
    EXPECT_TRUE(bar.IsSnapped());
    EXPECT_FALSE(right.IsVisible());
    EXPECT_EQ(bar.GetFrame(), (CRectD{300, 0, 307, 100}));
    EXPECT_EQ(left.GetFrame(), (CRectD{0, 0, 300, 100}));
    bar.ToggleSnap();
    EXPECT_EQ(right.GetFrame(), (CRectD{157, 0, 307, 100}));
    EXPECT_TRUE(right.IsVisible());

    // A drag far past the edge folds the right pane too. Toggling then returns the bar to where
    // the drag began, at 150.
    Drag(153, 400);
    EXPECT_TRUE(bar.IsSnapped());
    bar.ToggleSnap();
    EXPECT_EQ(bar.GetFrame(), (CRectD{150, 0, 157, 100}));
    Drag(153, 163);
    EXPECT_FALSE(bar.IsSnapped());
}

TEST_F(SizeBars, MoveForTheProgram)
{
    auto& bar = MakeBar({.snap = kSizeBar_SnapLeft});
    bar.MoveBy(-30);
    EXPECT_EQ(left.GetFrame(), (CRectD{0, 0, 120, 100}));
    EXPECT_EQ(bar.GetFrame(), (CRectD{120, 0, 127, 100}));
    EXPECT_EQ(right.GetFrame(), (CRectD{127, 0, 307, 100}));
    // The left pane is 120 wide here, so this leaves nothing of it and counts as folded. Toggling
    // brings back the 120.
    bar.MoveBy(-120);
    EXPECT_TRUE(bar.IsSnapped());
    bar.ToggleSnap();
    EXPECT_EQ(left.GetFrame(), (CRectD{0, 0, 120, 100}));

    // With one neighbour gone a move changes nothing. The fixture's reference to it must not be
    // used after this.
    delete &right;
    bar.MoveBy(10);
    EXPECT_EQ(left.GetFrame(), (CRectD{0, 0, 120, 100}));
}

TEST_F(SizeBars, ComeFromLayouts)
{
    const auto built = CreateWindowFromLayout(
        "CWindow(spacing: 0) { CPane(view_id: 'Test/Top', width: 50, height: 60);"
        "    CHorizontalSizeBar(view_id: 'Test/Bar', top_id: 'Test/Top', bottom_id: 'Test/Bottom',"
        "                       snap_direction: kHorizontalSizeBar_SnapUp);"
        "    CPane(view_id: 'Test/Bottom', width: 50, height: 60); }");
    auto* bar = built->FindView<CSizeBar>(RegisterItemId("Test/Bar"));
    // The bar is 7 high and lies below the first pane, so the second one starts at 67 and ends at
    // 127. Folded upwards, the bar takes 0 to 7 and the second pane gets everything from there to
    // 127.
    EXPECT_EQ(bar->GetFrame(), (CRectD{0, 60, 11, 67}));
    bar->ToggleSnap();
    EXPECT_EQ(built->FindViewById(RegisterItemId("Test/Bottom"))->GetFrame(), (CRectD{0, 7, 50, 127}));
}
