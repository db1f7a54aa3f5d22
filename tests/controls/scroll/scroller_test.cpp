/*
 * Checks that a scroller, its bars and the pane inside it stay in agreement, whichever of them
 * starts a move: the pane itself, a bar's value message, a key or the wheel. The fixture makes the
 * scroller first and the pane second, because the pane's frame is taken from the interior that the
 * bars leave over. Expected numbers follow from a scroller of 216 by 116 and the thickness of its
 * bars, which is 16 where a test writes plain numbers. Later tests cover native child windows,
 * gaps beside the bars and bars that hide themselves.
 */
#include "controls/scroll/scroller.h"

#include "controls/control_window.h"
#include "controls/scroll/scroll_bar_control.h"
#include "controls/scroll/scroll_pane.h"
#include "controls/sheet/cell_sheet.h"
#include "controls/text/edit_string.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "windows/view/view_window.h"

using namespace Velmar;

namespace {

constexpr uint32_t kPane = 5;

class Scrollers : public Controls {
protected:
    CScroller& MakeScroller(const ScrollerControls& controls)
    {
        return MakePane<CScroller>(
            window, ViewPlacement{.frame = {0, 0, 216, 116}, .options = kView_Target, .id = 4}, controls);
    }
    // The frame is read once, at creation, so the scroller must already have its bars. Later
    // changes of the interior reach the pane too, as HideBarsThatHaveNothingToScroll expects.
    static CScrollPane& MakeScrollPane(CScroller& scroller, const CPointD& content)
    {
        return MakePane<CScrollPane>(scroller,
                                     ViewPlacement{.frame = scroller.GetInteriorRect(CScroller::kInterior),
                                                   .binding = kBind_Sizeable | kBind_Scrollable,
                                                   .id = kPane,
                                                   .imageSize = content});
    }
    // The key goes to the scroller and not to the pane, and the test fails if the scroller doesn't
    // take it.
    static void Press(CScroller& scroller, WPARAM key)
    {
        CKeyboardMessage message(WM_KEYDOWN, key, 0, false);
        EXPECT_TRUE(scroller.HandleKey(message));
    }
};

}  // namespace

TEST_F(Scrollers, KeepBarsAndPaneInStep)
{
    window.IgnoreCommands();
    for (const uint32_t style : {kScrollbarStyle_Default, kScrollbarStyle_Flat}) {
        auto& scroller = MakeScroller({.barStyle = style});
        const double thickness = GetScrollbarThickness(style);
        auto& pane = MakeScrollPane(scroller, {1000, 500});
        CScrollbarControl& across = *scroller.GetHorizontalBar();
        CScrollbarControl& down = *scroller.GetVerticalBar();
        // The maximum is the content less what shows: 1000 - (216 - thickness), so 800 for a bar
        // of 16. The page is the visible part, while a page step is 16 shorter than the visible
        // height of 116 - thickness, which keeps a strip of the old page in view.
        EXPECT_EQ(across.GetMaximum(), 800 - 16 + thickness);
        EXPECT_EQ(across.GetPage(), 216 - thickness);
        EXPECT_EQ(down.GetPageIncrement(), 100 - thickness);

        pane.ScrollTo({30, 40}, true, false);
        EXPECT_EQ(across.GetValue(), 30);
        EXPECT_EQ(down.GetValue(), 40);

        // As the bar reports it.
        CValMsg<CNumber> message(dynamic_cast<CMessenger*>(&down), dynamic_cast<CPane&>(down).GetId(),
                                 kValue_TrackLive, {10.5}, {}, {});
        message.GetSender()->PassValueUp(message);
        EXPECT_EQ(pane.GetScrollPosition(), (CPointD{30, 11}));
        EXPECT_EQ(window.Take(), Reports());

        Press(scroller, VK_NEXT);
        EXPECT_EQ(pane.GetScrollPosition(), (CPointD{30, 111 - thickness}));
        Press(scroller, VK_END);
        // End goes to the far corner on both axes, not just down, and Home comes back to the
        // origin on both.
        EXPECT_EQ(pane.GetScrollPosition(), pane.GetScrollRange());
        Press(scroller, VK_HOME);
        EXPECT_EQ(pane.GetScrollPosition(), CPointD());

        scroller.PageDown();
        scroller.LineDown();
        scroller.LineDown();
        scroller.LineUp();
        // Two lines down and one up leave one line beyond the page, so the page up below must end
        // at exactly one line.
        EXPECT_EQ(down.GetValue(), down.GetPageIncrement() + down.GetButtonIncrement());
        scroller.PageUp();
        EXPECT_EQ(pane.GetScrollPosition(), (CPointD{0, down.GetButtonIncrement()}));

        // Content smaller than the view leaves no range at all, rather than a negative one.
        pane.SetContentRect({0, 0, 50, 50}, true);
        EXPECT_EQ(across.GetMaximum(), 0);
        delete &pane;
        // With its pane deleted the scroller has nothing to measure, and the update must bring the
        // page to 0 instead of keeping the old one.
        scroller.UpdateScrollBars();
        EXPECT_EQ(down.GetPage(), 0);
        delete &scroller;
    }
}

TEST_F(Scrollers, MayTurnTheWheel)
{
    // Its pictures lie side by side, so the wheel that everybody has moves along them, a picture a notch.
    struct FilmStrip : CScrollPane {
        using CScrollPane::CScrollPane;
        // The sign of the vertical distance is all that is kept of it. Both outputs have to be
        // set, as the axis decides which part of the distance is used.
        void AdjustWheelScroll(CPointD& distance, int32_t& axes, const CEventRecord&) override
        {
            distance.x = distance.y > 0 ? 120 : -120;
            axes = kWheel_Horizontal;
        }
    };
    auto& scroller = MakeScroller({.attributes = kScroller_XBar});
    auto& strip =
        MakePane<FilmStrip>(scroller, ViewPlacement{.frame = scroller.GetInteriorRect(CScroller::kInterior),
                                                    .binding = kBind_Sizeable | kBind_Scrollable,
                                                    .id = kPane,
                                                    .imageSize = CPointD{1200, 100}});
    window.Enter();
    // The notches are vertical although the scroller has a horizontal bar alone, and it must take
    // them all the same. Two one way and one back end a single picture of 120 from the start, well
    // inside the range of 1200 - 216 = 984.
    for (const int32_t notch : {1, 1, -1})
        EXPECT_TRUE(scroller.HandleWheel({}, kWheel_Vertical, notch));
    EXPECT_EQ(strip.GetScrollPosition(), (CPointD{120, 0}));
    EXPECT_EQ(scroller.GetHorizontalBar()->GetValue(), 120);
}

TEST_F(Scrollers, ShowOfNativeControlsWhatLiesInThem)
{
    auto& scroller = MakeScroller({.attributes = kScroller_YBar});
    auto& pane = MakeScrollPane(scroller, {200, 1000});
    window.Enter();
    const auto addField = [&](double top) {
        return MakePane<CEditString>(pane, ViewPlacement{.frame = {10, top, 110, top + 20}}, font,
                                     EditStyle{.options = kEdit_NoFrame})
            .GetControlWindow();
    };
    // The height is read from the window region, in coordinates of the field itself, so a field
    // without a region counts as 0. The bottom of the region equals the visible height as long as
    // the field is cut off from below, as the one at 106 is.
    const auto getVisibleHeight = [](HWND field) -> LONG {
        RECT clip = {};
        return IsWindowVisible(field) && GetWindowRgnBox(field, &clip) != ERROR ? clip.bottom : 0;
    };
    const HWND fields[] = {addField(20), addField(106), addField(500)};
    const auto getHeights = [&] {
        return std::vector{getVisibleHeight(fields[0]), getVisibleHeight(fields[1]),
                           getVisibleHeight(fields[2])};
    };
    // The pane is 116 high without a horizontal bar: the field at 20 shows whole, the one at 106
    // shows 116 - 106 = 10, and the one at 500 is out of sight.
    EXPECT_EQ(getHeights(), (std::vector<LONG>{20, 10, 0})) << "though they came into an open window";
    // Now 450 to 566 shows, which holds just the third field, from 500 to 520. Scrolling back must
    // restore the partial region of the second as well.
    pane.ScrollTo({0, 450}, true, false);
    EXPECT_EQ(getHeights(), (std::vector<LONG>{0, 0, 20}));
    pane.ScrollTo({0, 0}, true, false);
    EXPECT_EQ(getHeights(), (std::vector<LONG>{20, 10, 0}));
}

TEST_F(Scrollers, LeaveRoomBesideTheBars)
{
    // The gaps shorten the bars from their left and upper ends: the horizontal one starts at 40,
    // the vertical one at 10. The interior stays 200 by 100, and the freed strips can be asked for
    // as rectangles of their own.
    auto& scroller = MakeScroller({.gaps = {40, 10, 0, 0}});
    const auto frameOf = [](CScrollbarControl* bar) { return dynamic_cast<CPane*>(bar)->GetFrame(); };
    EXPECT_EQ(frameOf(scroller.GetHorizontalBar()), (CRectD{40, 100, 200, 116}));
    EXPECT_EQ(frameOf(scroller.GetVerticalBar()), (CRectD{200, 10, 216, 100}));
    EXPECT_EQ(scroller.GetSizeBox()->GetFrame(), (CRectD{200, 100, 216, 116}));
    EXPECT_EQ(scroller.GetInteriorRect(CScroller::kInterior), (CRectD{0, 0, 200, 100}));
    EXPECT_EQ(scroller.GetInteriorRect(CScroller::kGapLeft), (CRectD{0, 100, 40, 116}));
    EXPECT_EQ(scroller.GetInteriorRect(CScroller::kGapTop), (CRectD{200, 0, 216, 10}));
}

TEST_F(Scrollers, HideBarsThatHaveNothingToScroll)
{
    auto& scroller =
        MakeScroller({.attributes = kScroller_XBar | kScroller_YBar | kScroller_AutoHideScrollBars});
    auto& pane = MakeScrollPane(scroller, {50, 500});
    const auto isShown = [](CScrollbarControl* bar) { return dynamic_cast<CPane*>(bar)->IsShown(); };
    EXPECT_FALSE(isShown(scroller.GetHorizontalBar()));
    EXPECT_TRUE(isShown(scroller.GetVerticalBar()));
    // A width of 50 fits, so the height of the hidden horizontal bar goes to the pane. That is why
    // the vertical range is 500 - 116 and not 500 - 100.
    EXPECT_EQ(pane.GetFrame(), (CRectD{0, 0, 200, 116}));
    EXPECT_EQ(scroller.GetVerticalBar()->GetMaximum(), 500 - 116);

    pane.SetContentRect({0, 0, 50, 50}, true);
    EXPECT_FALSE(isShown(scroller.GetVerticalBar()));
    EXPECT_FALSE(scroller.GetSizeBox()->IsShown());
    EXPECT_EQ(pane.GetFrame(), (CRectD{0, 0, 216, 116}));

    pane.SetContentRect({0, 0, 500, 500}, true);
    EXPECT_TRUE(isShown(scroller.GetHorizontalBar()));
    EXPECT_TRUE(isShown(scroller.GetVerticalBar()));
    EXPECT_TRUE(scroller.GetSizeBox()->IsShown());
    EXPECT_EQ(pane.GetFrame(), (CRectD{0, 0, 200, 100}));
    // With both bars shown the vertical one ends at 100, leaving the corner to the size box.
    EXPECT_EQ(dynamic_cast<CPane*>(scroller.GetVerticalBar())->GetFrame(), (CRectD{200, 0, 216, 100}));
}

// Such cells are a bit wider than their room in one width, and a bit narrower in the next.
TEST_F(Scrollers, SettleTheBarsOfCellsThatFillTheirRoom)
{
    auto& scroller =
        MakeScroller({.attributes = kScroller_XBar | kScroller_YBar | kScroller_AutoHideScrollBars});
    auto& sheet =
        MakePane<CCellSheet>(scroller,
                             ViewPlacement{.frame = scroller.GetInteriorRect(CScroller::kInterior),
                                           .binding = kBind_Sizeable | kBind_Scrollable,
                                           .id = kPane},
                             CellLayout{.options = kCellSheet_FillEmpty, .cellSize = {14, 14}, .count = 13});
    const auto isShown = [](CScrollbarControl* bar) { return dynamic_cast<CPane*>(bar)->IsShown(); };
    // Three rows of 14 fit into 45, and 13 cells need five columns to make three rows. So the need
    // for a vertical bar changes at a width of about 70, and the bar in turn takes room from the
    // columns.
    for (double width = 20; width < 200; ++width) {
        scroller.SetSize(width, 45);
        const CPointD range = sheet.GetScrollRange();
        // A range below 1 is a fraction left by the stretched cells and needs no bar. A range of 1
        // or more without its bar is what must not happen at any of these widths.
        EXPECT_TRUE(range.x < 1 || isShown(scroller.GetHorizontalBar())) << width;
        EXPECT_TRUE(range.y < 1 || isShown(scroller.GetVerticalBar())) << width;
    }
}
