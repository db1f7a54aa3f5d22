/*
 * Checks the values and reports of two scroll bars: a native one, which gets messages in its own
 * window, and one drawn by the framework, which gets them through the window around it. A gesture
 * is reported as begin, live values, commit and end, each with the new value, the one before and
 * the one at the start. The native bar reports a full set for each step, even while its thumb is
 * held, whereas the drawn bar makes one gesture of a whole drag.
 */
#include "controls/scroll/scroll_bar.h"

#include "controls/control_window.h"
#include "controls/scroll/custom_scroll_bar.h"
#include "drawing/port/memory_port.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/error/exception.h"
#include "windows/track/tracker.h"

using namespace Velmar;

namespace {

constexpr uint32_t kBar = 7;

class ScrollBars : public Controls {
protected:
    static LPARAM Place(int x, int y) { return MAKELPARAM(x, y); }

    // What a gesture from start to value reports that is done in one step.
    static Reports Step(double start, double value)
    {
        // A step that ends where it began, such as one against the end of the range, has no live
        // value and nothing to commit.
        if (value == start)
            return {{kBar, kValue_TrackBegin, start, start, start},
                    {kBar, kValue_TrackEnd, value, start, start}};
        return {{kBar, kValue_TrackBegin, start, start, start},
                {kBar, kValue_TrackLive, value, start, start},
                {kBar, kValue_Committed, value, start, start},
                {kBar, kValue_TrackEnd, value, start, start}};
    }
};

// A native bar, 16 wide and 232 high: the track is 200 long.
class NativeScrollBars : public ScrollBars {
protected:
    CScrollBar& MakeBar(const ScrollbarValues& values)
    {
        return MakePane<CScrollBar>(window, At({10, 10, 26, 242}, kBar), kControlOrient_Default, values);
    }
    void Click(CScrollBar& bar, int y)
    {
        SendMessageW(bar.GetControlWindow(), WM_LBUTTONDOWN, MK_LBUTTON, Place(8, y));
        SendMessageW(bar.GetControlWindow(), WM_LBUTTONUP, 0, Place(8, y));
    }
};

// One drawn by the framework, which follows the pointer over the window.
class DrawnScrollBars : public ScrollBars {
protected:
    // The page is as large as the range, 100, so the thumb takes half of the track of 200 and one
    // pixel stands for one unit.
    CCustomScrollbar& bar = MakePane<CCustomScrollbar>(
        window, At({100, 0, 115, 228}, kBar), kScrollbarStyle_Flat, kControlOrient_Default,
        ScrollbarValues{.slider = {20, 20, 120}, .page = 100, .buttonIncrement = 5, .pageIncrement = 50});

    void Mouse(UINT message, int y)
    {
        SendMessageW(window.GetHWND(), message, message == WM_LBUTTONUP ? 0 : MK_LBUTTON, Place(107, y));
    }
};

}  // namespace

TEST_F(NativeScrollBars, ReportEachStep)
{
    auto& bar = MakeBar({.slider = {50, 0, 100}, .page = 101, .buttonIncrement = 3, .pageIncrement = 40});
    struct {
        int y;
        // In turn: upper button, lower button, a page up, three pages down and the lower button
        // again. From 90 a page of 40 would give 130, which is held at 100, and the last click
        // changes nothing.
        double value;
    } const clicks[] = {{2, 47}, {230, 50}, {20, 10}, {210, 50}, {210, 90}, {210, 100}, {230, 100}};
    double value = 50;
    for (const auto& click : clicks) {
        Click(bar, click.y);
        EXPECT_EQ(window.Take(), Step(value, click.value)) << click.y;
        value = click.value;
    }
    // A value set by the program is not reported.
    bar.SetValue(30);
    EXPECT_EQ(window.Take(), Reports());
}

TEST_F(NativeScrollBars, FollowTheirThumb)
{
    auto& bar = MakeBar({.slider = {50, 0, 100}, .page = 101});
    const HWND native = bar.GetControlWindow();
    // The thumb takes the half of the track, from 66 to 166.
    SendMessageW(native, WM_LBUTTONDOWN, MK_LBUTTON, Place(8, 100));
    // The thumb has 100 pixels to go for 100 units, so 10 pixels turn 50 into 60.
    SendMessageW(native, WM_MOUSEMOVE, MK_LBUTTON, Place(8, 110));
    EXPECT_EQ(window.Take(), Step(50, 60));
    SendMessageW(native, WM_MOUSEMOVE, MK_LBUTTON, Place(8, 300));
    EXPECT_EQ(bar.GetValue(), 100);
    // With the pointer far to the side the thumb returns to where it was pressed. Back over the
    // bar it follows again, still measured from the press at 100, so 101 gives 51.
    SendMessageW(native, WM_MOUSEMOVE, MK_LBUTTON, Place(130, 110));
    EXPECT_EQ(bar.GetValue(), 50);
    SendMessageW(native, WM_MOUSEMOVE, MK_LBUTTON, Place(8, 101));
    SendMessageW(native, WM_LBUTTONUP, 0, Place(8, 101));
    EXPECT_EQ(bar.GetValue(), 51);
}

TEST_F(NativeScrollBars, HaveAMenu)
{
    auto& bar = MakeBar({.slider = {50, 0, 100}, .page = 101, .buttonIncrement = 3, .pageIncrement = 40});
    const double values[] = {30, 0, 100, 60, 100, 97, 100};  // Scroll Here, Top, Bottom, Page Up ...
    double value = 50;
    for (int item = 0; item < 7; ++item) {
        // The keys are posted first, since the menu runs inside the WM_RBUTTONUP sent below and
        // takes them from the queue. Item 0 needs one Down, item 3 needs four.
        for (int downs = 0; downs <= item; ++downs)
            PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_DOWN, 0);
        PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_RETURN, 0);
        // The track begins at 16, so y 46 puts the thumb at 30 for the first item.
        SendMessageW(bar.GetControlWindow(), WM_RBUTTONUP, 0, Place(8, 46));
        EXPECT_EQ(window.Take(), Step(value, values[item])) << item;
        value = values[item];
    }
}

TEST_F(NativeScrollBars, TakePositionsOfOtherPrograms)
{
    auto& bar = MakeBar({.slider = {0, 0, 60000}});
    // The position travels in the upper 16 bits of the WPARAM. As 40000 is above 32767, it comes
    // out right only when read without a sign.
    SendMessageW(window.GetHWND(), WM_VSCROLL, MAKEWPARAM(SB_THUMBPOSITION, 40000),
                 reinterpret_cast<LPARAM>(bar.GetControlWindow()));
    EXPECT_EQ(window.Take(), Step(0, 40000));
}

TEST_F(NativeScrollBars, BeginAnewAfterAFailure)
{
    auto& bar = MakeBar({.slider = {50, 0, 100}, .buttonIncrement = 3});
    // Makes the next report throw, by which time the bar has already moved to 53. The step after
    // it has to begin a new gesture there, with 53 and not 50 as its start.
    window.FailNext();
    EXPECT_THROW(bar.HandleScroll(SB_LINEDOWN, 0), CError);
    window.Take();
    bar.HandleScroll(SB_LINEDOWN, 0);
    EXPECT_EQ(window.Take(), Step(53, 56));
}

TEST_F(NativeScrollBars, ShowSmallThumbsWhole)
{
    // It has the smallest length, 10, and is 16 wide.
    auto& bar = MakeBar({.slider = {0, 0, 5000}, .page = 100});
    MemoryPort port;
    // Has the bar draw itself into memory. At value 0 the thumb reaches from 16 to 26, so the
    // points tested below all lie inside it.
    SendMessageW(bar.GetControlWindow(), WM_PRINTCLIENT, reinterpret_cast<WPARAM>(port.GetDC()), 0);
    const uint32_t thumb = CDrawTools::Get().GetColour(kColour_ScrollBarThumb);
    for (const int x : {4, 8, 11})
        EXPECT_EQ(port.GetPixel(x, 21), thumb) << x;
    for (const int y : {19, 22})
        EXPECT_EQ(port.GetPixel(8, y), thumb) << y;
}

TEST_F(NativeScrollBars, TellTheSystemWhatTheyShow)
{
    // The system's highest position is nMax - nPage + 1, so a range of 100 with a page of 10 needs
    // 109. Equal ends leave nothing to scroll and disable the bar. The last row has values that do
    // not fit in 16 bits.
    struct {
        ScrollbarValues values;
        SCROLLINFO info;  // of which the range, the page and the position count
        bool enabled;
    } const cases[] = {
        {{.slider = {50, 0, 100}, .page = 10}, {0, 0, 0, 109, 10, 50, 0}, true},
        {{.slider = {0.25, 0, 0.5}}, {0, 0, 0, 1, 0, 1, 0}, true},
        {{.slider = {5, 5, 5}, .page = 10}, {0, 0, 0, 0, 0, 0, 0}, false},
        {{.slider = {70000, 0, 100000}}, {0, 0, 0, 100000, 0, 70000, 0}, true},
    };
    for (const auto& c : cases) {
        auto& bar = MakeBar(c.values);
        SCROLLINFO info = {};
        info.cbSize = sizeof(info);
        info.fMask = SIF_ALL;
        ASSERT_TRUE(GetScrollInfo(bar.GetControlWindow(), SB_CTL, &info));
        EXPECT_EQ(info.nMin, 0);
        EXPECT_EQ(info.nMax, c.info.nMax);
        EXPECT_EQ(info.nPage, c.info.nPage);
        EXPECT_EQ(info.nPos, c.info.nPos);
        EXPECT_EQ(IsWindowEnabled(bar.GetControlWindow()) != FALSE, c.enabled);
    }
}

TEST_F(DrawnScrollBars, FollowTheirThumb)
{
    // Track and thumb: 14 to 214 and 14 to 114.
    Mouse(WM_LBUTTONDOWN, 50);
    // 25 pixels below the press, so 20 becomes 45; far below the track the value stops at 120.
    Mouse(WM_MOUSEMOVE, 75);
    EXPECT_EQ(bar.GetValue(), 45);
    Mouse(WM_MOUSEMOVE, 400);
    EXPECT_EQ(bar.GetValue(), 120);
    Mouse(WM_MOUSEMOVE, 60);
    Mouse(WM_LBUTTONUP, 60);
    EXPECT_EQ(window.Take(), (Reports{{kBar, kValue_TrackBegin, 20, 20, 20},
                                      {kBar, kValue_TrackLive, 45, 20, 20},
                                      {kBar, kValue_TrackLive, 120, 45, 20},
                                      {kBar, kValue_TrackLive, 30, 120, 20},
                                      {kBar, kValue_Committed, 30, 20, 20},
                                      {kBar, kValue_TrackEnd, 30, 20, 20}}));

    Mouse(WM_LBUTTONDOWN, 60);
    Mouse(WM_MOUSEMOVE, 90);
    // Cancelling goes back to 30 with one more live report and ends the gesture without a commit.
    CTracker::Current()->Cancel();
    EXPECT_EQ(window.Take(), (Reports{{kBar, kValue_TrackBegin, 30, 30, 30},
                                      {kBar, kValue_TrackLive, 60, 30, 30},
                                      {kBar, kValue_TrackLive, 30, 60, 30},
                                      {kBar, kValue_TrackEnd, 30, 30, 30}}));
}

TEST_F(DrawnScrollBars, MayHaveFractions)
{
    // The new bar takes the place and the id of this one. From here on the fixture's reference
    // must not be used.
    delete &bar;
    auto& fine = MakePane<CCustomScrollbar>(window, At({100, 0, 115, 228}, kBar), kScrollbarStyle_Flat,
                                            kControlOrient_Default,
                                            ScrollbarValues{.slider = {0, 0, 1}, .page = 1}, false);
    Mouse(WM_LBUTTONDOWN, 50);
    // 25 of the 100 pixels the thumb can move, in a range from 0 to 1, give 0.25.
    Mouse(WM_MOUSEMOVE, 75);
    Mouse(WM_LBUTTONUP, 75);
    EXPECT_EQ(fine.GetValue(), 0.25);
}

TEST_F(DrawnScrollBars, RepeatStepsUntilTheThumbArrives)
{
    // Hits the lower button, between 214 and 228, which takes a step of 5 at once.
    Mouse(WM_LBUTTONDOWN, 220);
    EXPECT_EQ(bar.GetValue(), 25);
    const auto tracker = CTracker::Current();
    const double press = tracker->GetStartEvent().time;
    const auto valueAfter = [&](double seconds) {
        // The time is passed in, so the test need not wait. The first repeat comes more than 0.3
        // seconds after the press, the next one after a shorter time.
        tracker->Idle(press + seconds);
        return bar.GetValue();
    };
    EXPECT_EQ(valueAfter(0.3), 25);
    EXPECT_EQ(valueAfter(0.34), 30);
    EXPECT_EQ(valueAfter(0.45), 30);
    EXPECT_EQ(valueAfter(0.51), 35);
    // Off the button the repeating pauses. Back on it a single step follows, from 35 to 40,
    // although a whole second has gone by.
    Mouse(WM_MOUSEMOVE, 120);
    EXPECT_EQ(valueAfter(2), 35);
    Mouse(WM_MOUSEMOVE, 220);
    EXPECT_EQ(valueAfter(3), 40);
    Mouse(WM_LBUTTONUP, 220);

    // The thumb goes from 34 to 134; a page takes it under the pointer.
    Mouse(WM_LBUTTONDOWN, 150);
    EXPECT_EQ(bar.GetValue(), 90);
    // At 90 the thumb reaches from 84 to 184 and so covers the pointer at 150, which ends the
    // repeating however much time passes.
    CTracker::Current()->Idle(press + 10);
    EXPECT_EQ(bar.GetValue(), 90);
    Mouse(WM_LBUTTONUP, 150);

    // An empty range leaves nothing to scroll, and a press then does not even begin a gesture.
    bar.SetRange(20, 20);
    window.Take();
    Mouse(WM_LBUTTONDOWN, 220);
    EXPECT_EQ(window.Take(), Reports());
}
