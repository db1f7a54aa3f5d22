/*
 * Tests native windows from creation to closing: painting, input, help, modality, placement and
 * the reports they make. Most tests place a CTestWindow, open it with Enter, and then either call
 * it directly or send it native messages, reading the result from a pane's log, the screen or the
 * system. Sent messages are handled before Send returns, whereas invalidated areas wait for Pump
 * unless a test shows otherwise. The fixture keeps a process alive around each test and clears the
 * services after it.
 */
#include "windows/window/window.h"

#include "foundation/error/exception.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/gesture.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/modality.h"
#include "support/open_things.h"
#include "windows/desktop/desktop.h"
#include "windows/window/dialog.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class Windows : public testing::Test {
protected:
    // A destructor's body runs before the members go, so the services are destroyed while the
    // process still exists.
    ~Windows() override { CService::DestroyAll(); }

    CProcess process;
};

// Despite the name it lacks kWin_CanZoom, which the test for maximising adds itself.
constexpr uint32_t kAll = kWin_CanClose | kWin_CanMove | kWin_CanSize | kWin_CanBullseye;

// Notes the reports of windows below it.
struct Supervisor : CExecutable {
    // Attaches itself to the current process, so one has to exist first. The fixture provides it.
    Supervisor()
        : CExecutable(CProcess::Current(), false, false)
    {
    }
    bool HandleValueMessage(CValueMessage& message) override
    {
        // Writes 'm' for a move and 's' for any other message, then the number of its kind.
        // Returning true ends the message here.
        log += message.GetWhat() == kMessage_WindowMove ? 'm' : 's';
        log += std::to_string(message.GetKind());
        return true;
    }
    std::string TakeLog() { return std::exchange(log, {}); }
    std::string log;
};

}  // namespace

TEST_F(Windows, AreCreatedHiddenAndFoundAgain)
{
    // Constructing the object makes no native window yet. That takes Create, and showing it is a
    // further step.
    CTestWindow window(PlaceWindow(kWin_Document, kAll, {100, 80, 400, 280}));
    EXPECT_EQ(window.GetHWND(), nullptr);
    // The part up to the equals sign is the key of a translation. Without one the text after it is
    // used.
    window.SetTitle("$$$/Test/Title=A title");
    window.Create();
    const HWND handle = window.GetHWND();
    ASSERT_NE(handle, nullptr);
    EXPECT_FALSE(IsWindowVisible(handle));
    EXPECT_EQ(window.GetContentScreenRect(), (CRectD{100, 80, 400, 280}));
    // The same rectangle in the window's own coordinates: 400 - 100 wide and 280 - 80 high.
    EXPECT_EQ(window.GetBounds(), (CRectD{0, 0, 300, 200}));
    EXPECT_EQ(window.GetTitle(), CString("A title"));

    // A plain system control that no CWindow stands behind. Looking it up directly finds nothing,
    // while the search through its ancestors arrives at the window.
    const HWND child =
        CreateWindowExW(0, L"STATIC", L"", WS_CHILD, 0, 0, 10, 10, handle, nullptr, nullptr, nullptr);
    EXPECT_EQ(CWindow::FromNativeWindow(handle), &window);
    EXPECT_EQ(CWindow::FromNativeWindow(child), nullptr);
    EXPECT_EQ(CWindow::FromNativeAncestor(child), &window);
    EXPECT_EQ(CWindow::FromNativeWindow(GetDesktopWindow()), nullptr);

    // Closing destroys the handle but not the object, which can therefore make itself a new one.
    window.CloseNativeWindow();
    EXPECT_FALSE(IsWindow(handle));
    EXPECT_EQ(CWindow::FromNativeWindow(handle), nullptr);
    window.Create();
    EXPECT_NE(window.GetHWND(), nullptr) << "a closed window can be created again";
}

// Alone on the screen: the system keeps more once another program has taken the keys.
using WindowsDisplay = Windows;
TEST_F(WindowsDisplay, LeaveNothingBehind)
{
    const auto openAndClose = [] {
        {
            // The inner block makes the window go before the services that it may still need on
            // its way out.
            CTestWindow window(PlaceWindow(kWin_Document, kAll, {100, 80, 400, 280}));
            MakePane<CNotingPane>(window, CRectD{10, 10, 50, 50});
            window.Enter();
            window.Pump();
        }
        CService::DestroyAll();
    };
    openAndClose();  // the system keeps some things from the first time on
    const auto before = CountOpenThings();
    openAndClose();
    const auto after = CountOpenThings();
    EXPECT_EQ(after.gdiObjects, before.gdiObjects);
    EXPECT_EQ(after.windows, before.windows);
    // The window class must be gone too, so the lookup by name has to fail.
    WNDCLASSW description;
    EXPECT_FALSE(GetClassInfoW(GetModuleHandleW(nullptr), L"Velmar_WindowClass", &description));
}

TEST_F(Windows, PaintTheirViews)
{
    CTestWindow window(PlaceWindow(kWin_PlainPopup, 0, {100, 80, 300, 180}));
    auto& below = MakePane<CNotingPane>(window, CRectD{10, 10, 100, 60});
    // Placed within the pane below, so in the window it covers 30 to 50 across and 20 to 40 down.
    // Of the points read, (35, 25) hits it, while (12, 12) and (55, 45) hit just the pane below.
    auto& above = MakePane<CNotingPane>(below, CRectD{20, 10, 40, 30});
    below.brush = CBrush(0xFF0000);
    above.brush = CBrush(0x00FF00);
    window.Enter();
    window.Pump();
    const auto pixelAt = [&](int x, int y) { return GetPixel(window.GetDC(), x, y); };
    // Brushes take red in the highest byte and RGB() puts it in the lowest, hence the two ways to
    // write one colour.
    EXPECT_EQ(pixelAt(12, 12), RGB(255, 0, 0));
    EXPECT_EQ(pixelAt(35, 25), RGB(0, 255, 0));
    EXPECT_EQ(pixelAt(55, 45), RGB(255, 0, 0));
    // False means that no area is left to paint.
    EXPECT_FALSE(GetUpdateRect(window.GetHWND(), nullptr, FALSE));

    above.brush = CBrush(0x0000FF);
    // Marks the area and nothing more: the old green stays on the screen until Pump lets the paint
    // message through.
    above.Invalidate();
    EXPECT_TRUE(GetUpdateRect(window.GetHWND(), nullptr, FALSE));
    EXPECT_EQ(pixelAt(35, 25), RGB(0, 255, 0)) << "not before its turn";
    window.Pump();
    EXPECT_EQ(pixelAt(35, 25), RGB(0, 0, 255));

    // Another size usually has to wait for its turn, too.
    for (const bool atOnce : {false, true}) {
        window.SetRedrawOnResize(atOnce);
        // Paints what the round before left waiting, so that the update area checked below stems
        // from this resize alone.
        window.Pump();
        // Each round has a colour of its own. Cyan can show up only if the second resize has
        // painted by itself, as there is no Pump after it.
        below.brush = CBrush(atOnce ? 0x00FFFF : 0xFFFF00);
        window.ResizeBy(10, 10);
        EXPECT_EQ(pixelAt(12, 12) == RGB(0, 255, 255), atOnce);
        EXPECT_EQ(GetUpdateRect(window.GetHWND(), nullptr, FALSE), !atOnce);
    }
}

TEST_F(Windows, ShowAnotherThemeWhenTheUserComesBack)
{
    CTestWindow window(PlaceWindow(kWin_PlainPopup, 0, {100, 80, 300, 180}));
    auto& pane = MakePane<CNotingPane>(window, CRectD{10, 10, 100, 60});
    window.Enter();
    window.Pump();
    pane.brush = CBrush(0x0000FF);
    // No waiting message in between: a window of another test may come and go, too.
    window.Send(WM_THEMECHANGED);
    // Still the white of the pane's first brush: the change of theme alone has painted nothing.
    EXPECT_EQ(GetPixel(window.GetDC(), 12, 12), RGB(255, 255, 255));
    // The program becomes active again, and the new colour is there when Send returns, without a
    // Pump.
    window.Send(WM_ACTIVATEAPP, TRUE);
    EXPECT_EQ(GetPixel(window.GetDC(), 12, 12), RGB(0, 0, 255));
}

TEST_F(Windows, GiveTheMouseToTheViewUnderIt)
{
    CTestWindow window(PlaceWindow(kWin_PlainPopup, 0, {100, 80, 300, 180}));
    auto& pane = MakePane<CNotingPane>(window, CRectD{10, 10, 100, 60});
    window.Enter();
    // Button messages carry client coordinates, and the pane starts at (10, 10): (15, 30) is noted
    // as 5,20. The last click, at (5, 5), misses the pane and leaves no entry.
    window.Send(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(15, 30));
    window.Send(WM_LBUTTONUP, 0, MAKELPARAM(16, 31));
    window.Send(WM_RBUTTONDOWN, MK_RBUTTON, MAKELPARAM(10, 10));
    window.Send(WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(5, 5));
    EXPECT_EQ(pane.TakeLog(), "down 5,20 up 6,21 context 0,0 ");

    // The user can change this setting, so the expected text is built from it. The 3 stays if the
    // system gives no answer.
    UINT lines = 3;
    SystemParametersInfoW(SPI_GETWHEELSCROLLLINES, 0, &lines, 0);
    const std::string full = std::to_string(lines);
    // The order of the rows matters, as parts of a notch add up. A notch is 120, and with Control
    // each whole one counts as a single step instead of a number of lines. The first 80 gives
    // nothing, and the second makes 160, one step with 40 left over. That rest isn't carried into
    // the other direction: -80 and -40 make a full -120 and give 1. Shift swaps the axes, 2 being
    // vertical and 1 horizontal.
    const struct {
        UINT message;
        WORD keys;
        int delta;
        std::string log;
    } cases[] = {
        {WM_MOUSEWHEEL, 0, 120, "wheel 2,-" + full + " 0"},
        {WM_MOUSEWHEEL, MK_SHIFT, -120, "wheel 1," + full + " 8"},
        {WM_MOUSEWHEEL, MK_CONTROL, 240, "wheel 2,-2 68"},
        {WM_MOUSEWHEEL, MK_CONTROL, 80, "wheel 2,0 68"},  // a touch pad
        {WM_MOUSEWHEEL, MK_CONTROL, 80, "wheel 2,-1 68"},
        {WM_MOUSEWHEEL, MK_CONTROL, -80, "wheel 2,0 68"},
        {WM_MOUSEWHEEL, MK_CONTROL, -40, "wheel 2,1 68"},
        {WM_MOUSEHWHEEL, 0, 120, "wheel 1," + full + " 0"},
        {WM_MOUSEHWHEEL, MK_SHIFT, 120, "wheel 2," + full + " 8"},
    };
    for (const auto& c : cases) {
        // Wheel messages carry screen coordinates, unlike the clicks above, so the window's corner
        // at (100, 80) is added.
        window.Send(c.message, MAKEWPARAM(c.keys, c.delta), MAKELPARAM(100 + 20, 80 + 20));
        EXPECT_EQ(pane.TakeLog(), c.log);
    }
}

namespace {

struct ZoomedWindow : CTestWindow {
    using CTestWindow::CTestWindow;
    void HandleMagnify(const CMagnifyGesture& gesture) override { zoom += gesture.GetAmount(); }
    float zoom = 1;
};

}  // namespace

TEST_F(WindowsDisplay, HearOfGesturesOverThem)
{
    ZoomedWindow window(PlaceWindow(kWin_Document, kAll, {100, 80, 400, 280}));
    window.Create();
    window.Show();
    window.Activate();
    // Inside the contents, which reach from 100 to 400 across and 80 to 280 down. The point at 600
    // further below is outside.
    const CEventRecord over = {.position = {200, 200}};
    CProcess::ForwardGesture(CMagnifyGesture(0.5f, over));
    CProcess::ForwardGesture(CRotateGesture(0.5f, over));
    CProcess::ForwardGesture(CMagnifyGesture(0.5f, {.position = {600, 200}}));
    // Only the first gesture counts, 1 + 0.5: the second is a rotation and the third lies beside
    // the window.
    EXPECT_EQ(window.zoom, 1.5f);
    window.Deactivate();
    // Same gesture, same place, but the window is no longer active and doesn't hear of it.
    CProcess::ForwardGesture(CMagnifyGesture(0.5f, over));
    EXPECT_EQ(window.zoom, 1.5f);
}

TEST_F(Windows, ShowHelpOnWhatLiesUnderThePointer)
{
    struct CHelpingWindow : CTestWindow {
        using CTestWindow::CTestWindow;
        void ShowHelpText(const CString& text) override { help = text; }
        CString help;
    };
    const WindowPlacement placement = PlaceWindow(kWin_Document, kAll, {100, 80, 400, 280});
    CHelpingWindow window(placement), other(placement);
    auto& group = MakePane<CPane>(window, ViewPlacement{.frame = {0, 0, 100, 100}});
    // Lies inside the group, so (10, 10) is over both and the inner text wins, while (60, 10) is
    // over the group alone.
    auto& pane = MakePane<CPane>(group, ViewPlacement{.frame = {0, 0, 50, 50}});
    group.AddTip("$$$/Test/Help=How the picture is turned", kTip_Help);
    pane.AddTip("By how much", kTip_HelpEnabled);
    other.AddTip("Another window", kTip_Help);
    for (CWindow* shown : {&window, &other})
        shown->Enter();
    const auto moveTo = [](CWindow& under, const CPointD& point) {
        under.DispatchMouseMoved({.position = point});
    };

    moveTo(window, {10, 10});
    EXPECT_EQ(window.help, "By how much");
    moveTo(window, {60, 10});
    EXPECT_EQ(window.help, "How the picture is turned");
    // Entering another window must also clear the help in the one that the pointer has left.
    moveTo(other, {10, 10});
    EXPECT_EQ(window.help, "");
    EXPECT_EQ(other.help, "Another window");
    moveTo(window, {10, 10});
    // The pointer rests on this pane, so its text has to vanish with it and not wait for the next
    // move.
    delete &pane;
    EXPECT_EQ(window.help, "");
}

TEST_F(Windows, GiveTheKeysToTheTarget)
{
    CTestWindow window(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}));
    // Entering the window looks for a view that takes the tab key. Without this option the pane
    // wouldn't qualify, and the keys would go elsewhere.
    auto& pane = MakePane<CNotingPane>(window, CRectD{10, 10, 100, 60}, kView_TabStop);
    window.Enter();
    EXPECT_TRUE(pane.IsTarget()) << "the first one that takes the tab key";
    // Zero tells the system that the character has been dealt with. The 'x' after it is passed on
    // by the pane and adds nothing to the log.
    EXPECT_EQ(window.Send(WM_CHAR, 'k'), 0);
    window.Send(WM_CHAR, 'x');
    EXPECT_EQ(pane.TakeLog(), "key ");
}

TEST_F(Windows, ReportWhatAHandlerThrows)
{
    struct Broken : CTestWindow {
        using CTestWindow::CTestWindow;
        LRESULT HandleMessage(UINT message, WPARAM wParam, LPARAM lParam) override
        {
            // An exception must not travel out through the system code that called the window
            // procedure. It has to be caught on the way, and the sender gets 0.
            if (message == WM_USER)
                throw CAbort(true, false);
            return CTestWindow::HandleMessage(message, wParam, lParam);
        }
    };
    Broken window(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}));
    window.Create();
    EXPECT_EQ(window.Send(WM_USER), 0);
    // An ordinary question afterwards shows that the window still handles messages.
    EXPECT_EQ(window.Send(WM_NOTIFYFORMAT, 0, NF_QUERY), NFR_UNICODE);
}

TEST_F(Windows, MayGoWhileTheyOpen)
{
    // Static because the member functions of local classes can't use the automatic variables of
    // the function around them.
    static std::string when;
    struct CFleetingPane : CPane {
        using CPane::CPane;
        void Shown() override { Hear("the pane is shown"); }
        void Activated() override { Hear("the pane is active"); }
        void WindowShown() override { Hear("the pane knows that the window is shown"); }
        void TargetChainEntered() override { Hear("the pane gets the keys"); }
        void Hear(const char* what)
        {
            // Deleting the window takes this pane along, so nothing in here may touch a member
            // afterwards. The same holds for the window's own Hear.
            if (when == what)
                delete GetWindow();
        }
    };
    struct CFleetingWindow : CTestWindow {
        using CTestWindow::CTestWindow;
        void Shown() override { Hear("the window is shown"); }
        void Activated() override { Hear("the window is active"); }
        void Hear(const char* what)
        {
            if (when == what)
                delete this;
        }
    };
    for (const char* event :
         {"the window is shown", "the window is active", "the pane is shown", "the pane is active",
          "the pane knows that the window is shown", "the pane gets the keys"}) {
        when = event;
        // On the heap because it deletes itself during Enter. The pointer mustn't be used after
        // that call.
        auto* window = new CFleetingWindow(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}));
        MakePane<CFleetingPane>(*window, ViewPlacement{.frame = {10, 10, 100, 60}, .options = kView_TabStop});
        // Set up while the window still exists, so its end can be noticed without touching the
        // pointer.
        const CMessengerWatch watch(*window);
        window->Enter();
        // Also fails if the event never comes, since the window would then still be there.
        EXPECT_FALSE(watch.IsThere()) << event;
    }
}

TEST_F(Windows, DisableTheirOwnerWhileTheyAsk)
{
    CTestWindow owner(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}));
    owner.Enter();
    CDialog dialog(&owner,
                   {.features = kWin_CanMove, .state = CWindowState(0, CPointD{100, 50}, {-50, -33})});
    dialog.Enter();
    EXPECT_EQ(dialog.GetOwnerWindow(), &owner);
    EXPECT_FALSE(IsWindowEnabled(owner.GetHWND()));
    EXPECT_TRUE(IsModal());
    dialog.MoveTo({160, 120});

    // Closing merely asks the dialog to stop. The native window stays until Leave, so whoever runs
    // the dialog can still read from it.
    SendMessageW(dialog.GetHWND(), WM_CLOSE, 0, 0);
    EXPECT_TRUE(IsWindow(dialog.GetHWND())) << "its run decides";
    EXPECT_TRUE(dialog.IsStopRequested());

    // Undoes what Enter did: the handle goes, the owner takes input again and the modal state
    // ends.
    dialog.Leave();
    EXPECT_EQ(dialog.GetHWND(), nullptr);
    EXPECT_TRUE(IsWindowEnabled(owner.GetHWND()));
    EXPECT_FALSE(IsModal());
    EXPECT_EQ(dialog.GetWindowState().GetState(), kWinState_Normal);
    // The place is remembered beyond the native window: moved to (160, 120), with the size of 100
    // by 50 that it was given.
    EXPECT_EQ(dialog.GetWindowState().GetRect(), (CRectD{160, 120, 260, 170}));
}

TEST_F(Windows, ReportThatTheyMoveAndResize)
{
    Supervisor supervisor;
    CTestWindow window(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}), &supervisor);
    window.Enter();
    // Throws away the reports of opening, so the checks start from an empty log.
    supervisor.TakeLog();
    window.MoveTo({120, 90});
    // One call gives a whole sequence: 6 at the start, 7 for the step, 8 at the end and 2 after
    // it. During a drag, as below, 6 comes once, 7 with each step, and 8 and 2 wait for the mouse
    // to let go.
    EXPECT_EQ(supervisor.TakeLog(), "m6m7m8m2");
    window.SetSize(250, 120);
    EXPECT_EQ(supervisor.TakeLog(), "s6s7s8s2");
    // Resizing keeps the upper left corner: 120 + 250 is 370 and 90 + 120 is 210.
    EXPECT_EQ(window.GetContentScreenRect(), (CRectD{120, 90, 370, 210}));
    EXPECT_EQ(window.GetBounds(), (CRectD{0, 0, 250, 120}));
    // Neither an empty size nor a change by nothing is reported.
    window.SetSize(0, 100);
    window.ResizeBy(0, 0);
    EXPECT_EQ(supervisor.TakeLog(), "");

    // The user drags the frame.
    window.Send(WM_ENTERSIZEMOVE);
    window.MoveTo({130, 90});
    window.MoveTo({140, 90});
    EXPECT_EQ(supervisor.TakeLog(), "m6m7m7");
    window.Send(WM_EXITSIZEMOVE);
    EXPECT_EQ(supervisor.TakeLog(), "m8m2");
}

TEST_F(Windows, StayWithinTheirLimitsAndOnTheScreen)
{
    struct Limited : CTestWindow {
        using CTestWindow::CTestWindow;
        CPointD GetMinimumSize() const override { return {150, 90}; }
        CPointD GetMaximumSize() const override { return {400, 300}; }
    };
    Limited window(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}));
    window.Enter();
    // Width and height are limited separately: 1000 comes down to the maximum of 400 while 10 goes
    // up to the minimum of 90.
    window.SetSize(1000, 10);
    EXPECT_EQ(window.GetBounds(), (CRectD{0, 0, 400, 90}));

    const CRectD screen = CDesktop::Instance()->GetPrimaryMonitor().GetWorkArea();
    // Pushes the window over the right and the upper edge. The checks below use the whole frame,
    // as the title bar has to come back too.
    window.MoveTo({screen.right - 50, screen.top - 300});
    window.PlaceForMonitor(true);
    const CRectD frame = window.GetWindowScreenRect();
    EXPECT_EQ(frame.right, screen.right);
    EXPECT_EQ(frame.top, screen.top);

    CTestWindow above(PlaceWindow(kWin_Document, kAll, {100, 80, 200, 120}), &window);
    above.Create();
    above.CenterOver(true);
    const CRectD centred = above.GetWindowScreenRect();
    // Off by one is allowed, since half of an odd difference can't be a whole pixel.
    EXPECT_NEAR(GetCentre(centred).x, GetCentre(frame).x, 1);
    EXPECT_NEAR(GetCentre(centred).y, GetCentre(frame).y, 1);
    // Now the centre of the window lies above the screen, and a window centred over it would lose
    // its title bar. The upper edge stops it.
    window.MoveTo({100, screen.top - 80});
    above.CenterOver(true);
    EXPECT_EQ(above.GetWindowScreenRect().top, screen.top + 3) << "the title bar stays within reach";
}

TEST_F(Windows, RememberTheirNormalPlaceWhileMaximised)
{
    CTestWindow window(PlaceWindow(kWin_Document, kAll | kWin_CanZoom, {100, 80, 300, 180}));
    window.Enter();
    window.Maximize();
    EXPECT_EQ(window.GetMode(), CView::Mode::Maximized);
    // Maximising enlarges the contents, while the state read below still holds the normal
    // rectangle to return to.
    EXPECT_GT(window.GetBounds().right, 300);
    const CRectD contents = window.GetContentScreenRect();
    const CRectD screen = CDesktop::Instance()->GetPrimaryMonitor().GetBounds();
    // The intersection equals the contents just when they lie completely on the monitor. The frame
    // of a maximised window may reach beyond it.
    EXPECT_EQ(IntersectRects(contents, screen), contents) << "all of it can be reached";
    window.Hide();
    EXPECT_EQ(window.GetWindowState().GetState(), kWinState_Maximized);
    EXPECT_EQ(window.GetWindowState().GetRect(), (CRectD{100, 80, 300, 180}));
}

TEST_F(Windows, CoverTheWholeScreenAndComeBack)
{
    CTestWindow window(PlaceWindow(kWin_Document, kAll, {100, 80, 300, 180}));
    window.Enter();
    window.EnterFullScreen();
    // The full bounds of the monitor and not its work area, so the taskbar is covered as well.
    EXPECT_EQ(window.GetContentScreenRect(), CDesktop::Instance()->GetPrimaryMonitor().GetBounds());
    window.LeaveFullScreen();
    EXPECT_EQ(window.GetContentScreenRect(), (CRectD{100, 80, 300, 180}));

    window.EnterFullScreen();
    // Hiding doesn't end the full screen mode: the state keeps it for the next time.
    window.Hide();
    EXPECT_FALSE(IsWindowVisible(window.GetHWND()));
    EXPECT_EQ(window.GetWindowState().GetState(), kWinState_FullScreen);
}

TEST_F(Windows, TheFirstOpensAsTheProgramWasAskedTo)
{
    class Program : public CProcess {
        // Stands for a program that was started with the wish to open minimised.
        int GetStartupShowCommand() const override { return SW_SHOWMINNOACTIVE; }
    } program;
    const auto isMinimized = [](uint32_t type) {
        CTestWindow window(PlaceWindow(type, kAll, {100, 80, 400, 280}));
        window.Enter();
        const bool minimized = IsIconic(window.GetHWND());
        window.Leave();
        return minimized;
    };
    // The order of these three calls is the test. The palette neither follows the wish nor uses it
    // up, the first document does both, and the next one opens normally.
    EXPECT_FALSE(isMinimized(kWin_Palette)) << "not a window of its own";
    EXPECT_TRUE(isMinimized(kWin_Document));
    EXPECT_FALSE(isMinimized(kWin_Document)) << "the second";
}
