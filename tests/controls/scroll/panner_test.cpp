/*
 * Drags a pane's content: a press at 50, 50 starts from scroll position 100, 100, and each move
 * adds the distance the pointer has gone back to that start, in the directions the options allow.
 */
#include "controls/scroll/panner.h"

#include "foundation/ident/framework_ids.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(Panner, DragsTheContentInItsDirections)
{
    CProcess process;
    CTestWindow window(PlaceWindow(kWin_Document, kWin_NoFeatures, {100, 100, 300, 200}));
    window.Create();
    window.Show();
    auto& pane = MakePane<CPane>(
        window,
        ViewPlacement{.frame = {0, 0, 60, 60}, .binding = kBind_Scrollable, .imageSize = CPointD{300, 300}});
    const auto dragBy = [&](int x, int y) {
        window.Send(WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(50 + x, 50 + y));
        return pane.GetScrollPosition();
    };
    const CMouseEvent press = {{{50, 50}}, kMouseButton_Primary, kMessage_MouseDown};
    const auto start = [&](auto... options) {
        pane.FocusPort();
        pane.ClipToVisible();
        pane.SetScrollPosition({100, 100});
        auto panner = std::make_shared<CPanner>(pane, press, options...);
        CTracker::Start(panner);
        return panner;
    };

    start();
    EXPECT_EQ(dragBy(-10, -20), (CPointD{110, 120}));
    // The pointer is at -20, left of the pane, and 170 is still below the limit of 300 - 60 = 240.
    EXPECT_EQ(dragBy(-70, -20), (CPointD{170, 120})) << "out of the view, too";
    start(kTrack_ScrollX);
    EXPECT_EQ(dragBy(-10, -20), (CPointD{110, 100}));
    const auto panner = start(kTrack_ScrollY);
    EXPECT_EQ(dragBy(-10, -20), (CPointD{100, 120}));
    // Distances count from the press and not from this moment, so x goes straight from 100 to 111.
    panner->SetOption(kTrack_ScrollX, true);
    EXPECT_EQ(dragBy(-11, -20), (CPointD{111, 120})) << "another direction while it drags";
    // No release was sent, so the last drag has to be ended before its pane goes.
    panner->Cancel();
}
