#include "windows/track/tracker.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "windows/track/view_tracker.h"
#include "windows/view/view_window.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace Velmar;

namespace {

class CLoggedTracker : public CCoalescedTracker {
public:
    CLoggedTracker(CView& view, std::string& log, uint32_t options = kTrack_NoOptions, CPointD step = {})
        : CCoalescedTracker(view, {{{5, 5}}, kMouseButton_Primary, kMessage_MouseDown}, options, step)
        , log(log)
    {
    }

    bool begins = true;
    bool goesOn = true;
    bool throws = false;

private:
    void OnPrepare() override { log += "prepare "; }
    bool OnBegin() override
    {
        log += "begin ";
        return begins;
    }
    bool OnStep(bool moved, bool) override
    {
        const CPointD& position = GetCurrentEvent().position;
        log += (moved ? "step " : "keys ") + std::to_string(static_cast<int>(position.x)) + "," +
               std::to_string(static_cast<int>(position.y)) + " ";
        if (throws)
            throw std::runtime_error("no");
        return goesOn;
    }
    bool OnKey(CKeyboardMessage&) override
    {
        log += "key ";
        return true;
    }
    bool OnButtonDown(const CMouseEvent& event) override
    {
        log += event.button == kMouseButton_Context ? "context " : "button ";
        return true;
    }
    void OnEnd(bool cancelled) override { log += cancelled ? "cancelled " : "end "; }
    void OnFinish() override { log += "finish "; }

    std::string& log;
};

class Tracker : public testing::Test {
protected:
    Tracker()
    {
        window.Create();
        window.Show();
        pane = &MakePane<CPane>(window, ViewPlacement{.frame = {10, 20, 60, 70},
                                                      .binding = kBind_Scrollable | kBind_FixedTopLeft,
                                                      .imageSize = CPointD{200, 50}});
        pane->FocusPort();
        pane->ClipToVisible();
    }

    std::shared_ptr<CLoggedTracker> Make(uint32_t options = kTrack_NoOptions, CPointD step = {})
    {
        return std::make_shared<CLoggedTracker>(*pane, log, options, step);
    }
    void Send(UINT message, WPARAM wParam, int x = 0, int y = 0)
    {
        window.HandleMessage(message, wParam, MAKELPARAM(x, y));
    }
    std::string TakeLog() { return std::exchange(log, {}); }

    CProcess process;
    CTestWindow window{PlaceWindow(kWin_Document, kWin_NoFeatures, {100, 100, 300, 200})};
    CPane* pane;
    std::string log;
};

}  // namespace

TEST_F(Tracker, FollowsThePointerUntilTheButtonIsReleased)
{
    CTracker::Start(Make());
    EXPECT_EQ(TakeLog(), "prepare begin ");
    EXPECT_TRUE(CTracker::Of(*pane));
    Send(WM_MOUSEMOVE, MK_LBUTTON, 15, 25);
    EXPECT_EQ(TakeLog(), "") << "it hasn't moved";
    Send(WM_MOUSEMOVE, MK_LBUTTON, 17, 90);
    EXPECT_EQ(TakeLog(), "step 7,70 ");
    Send(WM_RBUTTONUP, MK_LBUTTON, 17, 90);
    Send(WM_KEYDOWN, 'A');
    EXPECT_EQ(TakeLog(), "");
    Send(WM_LBUTTONUP, 0, 17, 90);
    EXPECT_EQ(TakeLog(), "end finish ");
    EXPECT_FALSE(CTracker::Current());
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(Tracker, EndsInEveryWay)
{
    auto refuses = Make();
    refuses->begins = false;
    CTracker::Start(refuses);
    EXPECT_EQ(TakeLog(), "prepare begin finish ");

    CTracker::Start(Make());
    Send(WM_MOUSEMOVE, 0, 17, 90);  // the release went elsewhere
    EXPECT_EQ(TakeLog(), "prepare begin end finish ");

    CTracker::Start(Make());
    Send(WM_CANCELMODE, 0);
    EXPECT_EQ(TakeLog(), "prepare begin cancelled finish ");

    CTracker::Start(Make());
    CTracker::Start(Make());
    EXPECT_EQ(TakeLog(), "prepare begin cancelled finish prepare begin ");
    CTracker::Current()->Cancel();
    TakeLog();

    auto throws = Make();
    throws->throws = true;
    CTracker::Start(throws);
    EXPECT_THROW(throws->HandleWindowMessage(window, {window.GetHWND(), WM_MOUSEMOVE, MK_LBUTTON, 0, 0, {}}),
                 std::runtime_error);
    EXPECT_EQ(TakeLog(), "prepare begin step -10,-20 cancelled finish ");
    EXPECT_FALSE(CTracker::Current());

    CTracker::Start(Make());
    TakeLog();
    delete pane;
    EXPECT_EQ(TakeLog(), "") << "nobody is left to hear of it";
    EXPECT_FALSE(CTracker::Current());
}

TEST_F(Tracker, ADeclinedStepEndsWithTheNextTick)
{
    auto tracker = Make();
    tracker->goesOn = false;
    CTracker::Start(tracker);
    Send(WM_MOUSEMOVE, MK_LBUTTON, 30, 30);
    EXPECT_EQ(TakeLog(), "prepare begin step 20,10 ");
    const DWORD start = GetTickCount();
    while (CTracker::Current() && GetTickCount() - start < 5000)
        process.RunEventStep(0);
    EXPECT_EQ(TakeLog(), "end finish ");
}

TEST_F(Tracker, OffersKeysAndButtonsThatItWants)
{
    auto tracker = Make(kTrack_ButtonDowns | kTrack_Keys);
    CTracker::Start(tracker);
    TakeLog();
    Send(WM_RBUTTONDOWN, MK_LBUTTON | MK_RBUTTON, 15, 25);
    EXPECT_EQ(TakeLog(), "context ");
    Send(WM_KEYDOWN, 'A');
    EXPECT_EQ(TakeLog(), "") << "the view isn't the target";
}

TEST_F(Tracker, ScrollsAViewThatThePointerHasLeft)
{
    const struct {
        CPointD step;
        int x;  // in the window
        double scrolled;
    } cases[] = {{{0, 0}, 63, 4}, {{10, 10}, 63, 14}, {{0, 0}, 7, 11}, {{0, 0}, 500, 150}};
    for (const auto& c : cases) {
        CTracker::Start(Make(kTrack_ScrollX | kTrack_ScrollY, c.step));
        Send(WM_MOUSEMOVE, MK_LBUTTON, c.x, 30);
        EXPECT_EQ(pane->GetScrollPosition().x, c.scrolled) << c.x;
        CTracker::Current()->Cancel();
        pane->FocusPort();
        pane->ClipToVisible();
    }
}
