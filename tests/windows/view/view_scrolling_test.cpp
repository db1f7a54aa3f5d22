/*
 * Scrolls panes whose content is larger than they are, and checks the position, the coordinates
 * and the pixels that result. Positions are held to the range, which is the size of the content
 * less that of the pane. Drawing is checked by scrolling, letting the window draw what is pending,
 * and comparing the image with one drawn from scratch. The same comparison is repeated at several
 * scales, where a distance need not be a whole number of pixels.
 */
#include "windows/view/view_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class ViewScrolling : public testing::Test {
protected:
    // The content exceeds the pane by 200 across and 50 down, which is the range to scroll in.
    CPane& MakeScroller(uint32_t options)
    {
        auto& pane = MakePane<CPane>(window, ViewPlacement{.frame = {0, 0, 100, 100},
                                                           .options = options,
                                                           .binding = kBind_Scrollable,
                                                           .imageSize = CPointD{300, 150}});
        // Empties the pending region without calling Draw, so that what a test finds pending comes
        // from its own scrolling.
        window.DrawRegion(CBRVRegion(window.GetBounds()), true);
        return pane;
    }

    CViewWindow window;
};

}  // namespace

TEST_F(ViewScrolling, KeepsThePositionInTheRange)
{
    auto& pane = MakeScroller(kView_Invisible);
    pane.SetScrollPosition({-5, 1000});
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(0, 50));
    // Both steps would stay within the range, so it is their smallness and not the limits that is
    // tried here.
    pane.ScrollBy(3e-5, -4e-5, false, false);
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(0, 50));
    pane.ScrollTo({20, 10}, false, false);
    EXPECT_EQ(pane.GetBounds(), CRectD(20, 10, 120, 110));
}

TEST_F(ViewScrolling, MovesTheContentUnderBigCoordinates)
{
    auto& pane = MakeScroller(kView_BigCoordinates);
    auto& content =
        MakePane<CPane>(pane, ViewPlacement{.frame = {10, 10, 20, 20}, .binding = kBind_FixedTopLeft});
    pane.ScrollTo({30, 20}, false, false);
    // With this option the bounds stay at zero and the content moves instead: its left edge goes
    // to -30, its right to 300 - 30 = 270. Without it, the bounds take on the position.
    EXPECT_EQ(pane.GetBounds(), CRectD(0, 0, 100, 100));
    EXPECT_EQ(pane.GetLayoutRect(), CRectD(-30, -20, 270, 130));
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(30, 20));
    // Subviews have to move along with the content: 10 - 30 = -20 and 10 - 20 = -10.
    EXPECT_EQ(content.GetOriginInPort(), CPointD(-20, -10));
}

TEST_F(ViewScrolling, MovesPixelsAndDrawsWhatIsMissing)
{
    struct CStripes : CPane {
        using CPane::CPane;
        void Draw(const CViewRegion& request) override
        {
            // Stripes start at the layout rectangle and not at the bounds, so they stick to the
            // content also where the bounds do not move. Neighbours differ in colour, which shows
            // a shift by a wrong distance across.
            const CRectD& content = GetLayoutRect();
            for (int x = 0; x < 300; x += 7) {
                const CBrush brush(0x010203 * x);
                const double left = content.left + x;
                request.port.DrawRect({left, content.top, left + 7, content.bottom}, &brush);
            }
        }
    };
    const ViewPlacement placement{
        .frame = {0, 0, 100, 80}, .binding = kBind_Scrollable, .imageSize = CPointD{300, 150}};
    auto& pane = MakePane<CStripes>(window, placement);
    const CBRVRegion all = Area({0, 0, 200, 100});
    // Options are not taken back between rounds: the last one runs with big coordinates and chunky
    // scrolling together.
    for (const uint32_t option : {kView_NoOptions, kView_ChunkyScroll, kView_BigCoordinates}) {
        pane.SetOption(option, true);
        pane.SetScrollPosition({50, 20});
        window.Invalidate();
        window.DrawRegion(all);
        pane.ScrollBy(13, -6, false, false);
        // Scrolling by 13 moves the pixels left and bares 100 - 13 = 87 to 100; scrolling by -6
        // moves them down and bares the top 6 rows.
        CBRVRegion missing = Area({87, 0, 100, 80});
        missing.UnionWith(Area({0, 0, 100, 6}));
        EXPECT_EQ(window.GetPendingUpdateRegion(), missing) << option;
        // Draws the bared strips alone. The image then has to equal the one drawn in full below,
        // or the pixels were moved to the wrong place.
        window.DrawRegion(all);
        const auto scrolled = window.GetColours();
        window.Invalidate();
        window.DrawRegion(all);
        EXPECT_EQ(scrolled, window.GetColours()) << option;
    }
}

TEST(ViewScrollingAtScales, LeavesWhatADrawingFromScratchWould)
{
    struct CPage : CPane {
        using CPane::CPane;
        void Draw(const CViewRegion& request) override
        {
            const CBrush grey(0x808080);
            const CPen pen(kColour_Black, 1, 1);
            CView::Draw(request);
            for (double y = 0; y < 300; y += 13) {
                request.port.DrawRect({y, y, y + 40, y + 5}, &grey);
                request.port.DrawLine({y, y + 8}, {y + 40, y + 8}, pen);
                request.port.DrawText("text", {y + 50, y}, CFont("Tahoma", 11, 0), TextAlign::Left,
                                      TextLine::Ascent);
            }
        }
    };
    // At 1.25 a distance of 1 makes one and a quarter pixels, so edges, lines and text may round
    // differently at the new place.
    for (const double scale : {1.0, 1.25, 1.5, 1.75, 2.0}) {
        CViewWindow window(160, 80, scale);
        auto& page = MakePane<CPage>(window, ViewPlacement{.frame = {7, 5, 60, 40},
                                                           .binding = kBind_Scrollable,
                                                           .imageSize = CPointD{300, 300}});
        // A patterned background gives away moved pixels that are out of step with newly drawn
        // ones.
        page.SetBackgroundBrush(CBrush({0xF0F0F0F0, 0x0F0F0F0F}, 0xC0C0C0, kColour_White), true);
        const CBRVRegion all(window.GetBounds());
        window.Invalidate();
        window.DrawRegion(all);
        // The distances add up to positions between 1 and 29.5, well inside the range, so none is
        // cut short. Each one starts from an image drawn in full, and a wrong pixel does not carry
        // over to the next.
        for (const double distance : {1.0, 1.0, 4.0, 0.5, 3.0, 20.0, -7.0, 1.0, -4.0}) {
            page.ScrollBy(distance, distance, false, false);
            window.DrawRegion(all);
            const auto scrolled = window.GetColours();
            window.Invalidate();
            window.DrawRegion(all);
            EXPECT_EQ(scrolled, window.GetColours()) << distance << " at " << scale;
        }
    }
}

TEST_F(ViewScrolling, DrawsAllOfItWhenPixelsMayNotMove)
{
    auto& pane = MakeScroller(kView_EntireScroll);
    pane.ScrollBy(0, 10, false, false);
    // Ten new rows would do if pixels could move; with this option the whole pane is pending.
    EXPECT_EQ(window.GetPendingUpdateRegion(), Area({0, 0, 100, 100}));
}

TEST_F(ViewScrolling, BringsRectanglesIntoView)
{
    // At (50, 20) the pane shows 50 to 150 across and 20 to 120 down. To meet the right edges, 160
    // - 100 gives 60 and 210 - 100 gives 110. A rectangle 130 wide cannot fit into 100, so its
    // left edge decides.
    auto& pane = MakeScroller(kView_Invisible);
    struct {
        CRectD rect;
        bool keepInside;
        CPointD position;
    } cases[] = {
        {{60, 40, 80, 60}, true, {50, 20}},     // it is inside
        {{140, 20, 160, 60}, true, {60, 20}},   // right edges meet
        {{140, 20, 160, 60}, false, {50, 20}},  // a part of it shows
        {{200, 30, 210, 60}, false, {110, 20}}, {{10, 0, 45, 30}, true, {10, 0}},
        {{160, 30, 290, 60}, true, {160, 20}},  // too wide: left edges meet
    };
    for (const auto& c : cases) {
        pane.SetScrollPosition({50, 20});
        pane.ScrollRectIntoView(c.rect, c.keepInside, false, false);
        EXPECT_EQ(pane.GetScrollPosition(), c.position);
    }
    pane.SetScrollPosition({50, 20});
    pane.CenterRectInView({140, 30, 160, 60}, false, false);
    // Across, the middle at 150 less half the width gives 100. Down, the rectangle is in view
    // already and the position stays, where centring would have gone to the limit at 0.
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(100, 20));
}

TEST_F(ViewScrolling, RevealsAViewInTheScrollerAroundIt)
{
    auto& pane = MakeScroller(0);
    auto& group = MakePane<CPane>(pane, ViewPlacement{.frame = {100, 0, 300, 150}});
    auto& field = MakePane<CPane>(group, ViewPlacement{.frame = {60, 20, 90, 40}});
    field.RevealInScrollers();
    // In the pane the field reaches from 160 to 190, through the offset of its group, and 190 -
    // 100 = 90 brings it in. It is in view from top to bottom, so nothing moves down.
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(90, 0));
}

TEST_F(ViewScrolling, TakesAnotherContent)
{
    auto& pane = MakeScroller(kView_Invisible);
    pane.SetScrollPosition({50, 20});
    pane.SetContentRect({0, 0, 500, 500}, true);
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(50, 20));
    pane.SetContentRectAt({0, 0, 1000, 1000}, {500, 400}, 0.5, 0.5, true);
    // The point goes to the given share of the pane: 500 - 0.5 * 100 = 450 and 400 - 50 = 350.
    EXPECT_EQ(pane.GetScrollPosition(), CPointD(450, 350));
}
