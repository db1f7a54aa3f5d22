/*
 * Sends mouse, drag and key events into a window of panes and checks which pane hears of them, in
 * what order and in whose coordinates. The panes log each call, and the tests compare and empty
 * that log step by step. Click counting, the view under the pointer and the drop target are static
 * state of CView, so the fixture clears the first two after each test. The clock belongs to the
 * fixture and moves when a test moves it.
 */
#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "foundation/run/time.h"
#include "windows/drag/drag.h"
#include "windows/drag/drop.h"
#include "windows/tips/tip.h"
#include "windows/view/view_window.h"

#include <functional>
#include <gmock/gmock.h>
#include <thread>

using namespace Velmar;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Log = std::vector<std::string>;

// Position holds the point as the pane received it, in its own coordinates. Exits carry no event
// and leave it as it was.
class CClickedPane : public CPane {
public:
    CClickedPane(CView& parent, const CRectD& frame, uint32_t options = 0)
        : CPane(parent, {.frame = frame, .options = options})
    {
    }

    // Empties the log as it returns it, so that the next check sees just what came since.
    Log TakeLog() { return std::exchange(m_log, {}); }
    CPointD position;  // of the last event

protected:
    void PrimaryMouseDown(const CMouseEvent& event) override { Note("down", event); }
    void ContextMouseDown(const CMouseEvent& event) override { Note("context", event); }
    void PrimaryMouseUp(const CMouseEvent& event) override { Note("up", event); }
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override
    {
        // A count that goes on replaces the plain call, so a second press logs "click 2" and no
        // "down".
        Note("click " + std::to_string(count), event);
        return true;
    }
    void MouseEnter(const CEventRecord& event) override { Note("enter", event); }
    void MouseMoved(const CEventRecord& event) override { Note("moved", event); }
    void MouseExit() override { m_log.push_back("exit"); }

private:
    void Note(const std::string& what, const CEventRecord& event)
    {
        m_log.push_back(what);
        position = event.position;
    }

    Log m_log;
};

// Presses and releases go through the window, which looks for the view at the point. Both stamp
// the event with the current time of the fixture.
class ViewInput : public testing::Test {
protected:
    // This body runs before the window is destroyed. Without it, a click count or a view under the
    // pointer would carry over into the next test, where that view no longer exists.
    ~ViewInput() override
    {
        CView::ResetClickCount();
        CView::ClearMouseOverView();
    }

    void Press(const CPointD& point, CObjID button = kMouseButton_Primary)
    {
        window.RouteMouseDown(CMouseEvent({.position = point, .time = time}, button, kMessage_MouseDown));
    }
    void Release(const CPointD& point)
    {
        window.RouteMouseUp(
            CMouseEvent({.position = point, .time = time}, kMouseButton_Primary, kMessage_MouseUp));
    }

    CViewWindow window;
    // Presses made without changing this follow each other after no time at all, which leaves
    // distance, button and view to decide whether they count together.
    double time = 1000;
};

}  // namespace

TEST_F(ViewInput, GoesToTheTopmostViewThatTakesIt)
{
    auto& deaf = MakePane<CClickedPane>(window, CRectD(20, 20, 40, 40), kView_IgnoreMouseEvents);
    auto& pane = MakePane<CClickedPane>(window, CRectD(10, 10, 50, 50));
    auto& below = MakePane<CClickedPane>(window, CRectD(0, 0, 100, 100));
    // Panes made earlier lie on top. The point is in all three; deaf lets it pass, and pane takes
    // it before below can. The fraction survives: 30.7 - 10 = 20.7.
    Press({30.7, 30});
    EXPECT_THAT(deaf.TakeLog(), IsEmpty());
    EXPECT_THAT(pane.TakeLog(), ElementsAre("down"));
    EXPECT_EQ(pane.position, CPointD(20.7, 20));
    // The right edge at 50 is no longer part of pane, so below gets this one.
    Press({50, 30}, kMouseButton_Context);
    EXPECT_THAT(below.TakeLog(), ElementsAre("context"));
    // Looking up a view by point takes no notice of the option to ignore the mouse.
    EXPECT_EQ(window.FindViewAt({30, 30}), &deaf);
    EXPECT_EQ(window.FindViewAt({150, 30}), &window);
}

TEST_F(ViewInput, CountsPressesCloseTogether)
{
    auto& pane = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50));
    auto& other = MakePane<CClickedPane>(window, CRectD(50, 0, 100, 50));
    Press({10, 10});
    Release({10, 10});
    Press({12.9, 10});
    // Distance counts from the press before, not from the first: 12.9 to 15 is close enough,
    // although 10 to 15 would not be. A step of 2.9 still counts and one of 3 does not.
    Press({15, 12});
    EXPECT_THAT(pane.TakeLog(), ElementsAre("down", "up", "click 2", "click 3"));

    Press({18, 12});  // too far away
    time += GetDoubleClickSeconds() + 0.01;
    Press({18, 12});  // too late
    // Another button ends the series, and so the primary press after it starts again at one, at
    // the same place and time.
    Press({18, 12}, kMouseButton_Context);
    Press({18, 12});
    EXPECT_THAT(pane.TakeLog(), ElementsAre("down", "down", "context", "down"));

    // A release elsewhere also ends the series; otherwise the next press would come as "click 2".
    Release({60, 10});  // on another view
    Press({18, 12});
    EXPECT_THAT(pane.TakeLog(), ElementsAre("down"));
    EXPECT_THAT(other.TakeLog(), ElementsAre("up"));
}

TEST_F(ViewInput, CountsReleasesWhereTheViewWantsIt)
{
    auto& pane = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50), kView_MultiOnMouseUp);
    for (int i = 0; i < 3; ++i) {
        Press({10, 10});
        Release({10, 10});
    }
    // Here the releases carry the count and each press stays a plain "down". The first release is
    // an ordinary "up", as there is nothing to count yet.
    EXPECT_THAT(pane.TakeLog(), ElementsAre("down", "up", "down", "click 2", "down", "click 3"));
}

TEST_F(ViewInput, TellsWhereThePointerEntersAndLeaves)
{
    auto& pane = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50));
    auto& disabled = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50), kView_Disabled);
    // Entering is followed by a move for the same event, hence two calls from the first dispatch.
    window.DispatchMouseMoved({.position = {10, 10}});
    window.DispatchMouseMoved({.position = {20, 10}});
    window.DispatchMouseMoved({.position = {60, 10}});
    EXPECT_THAT(pane.TakeLog(), ElementsAre("enter", "moved", "moved", "exit"));
    EXPECT_THAT(disabled.TakeLog(), IsEmpty());

    window.DispatchMouseMoved({.position = {10, 10}});
    // Hiding has to send the exit itself, since no further mouse event comes, and must not leave a
    // pointer to the hidden pane behind.
    pane.Hide();
    EXPECT_THAT(pane.TakeLog(), ElementsAre("enter", "moved", "exit"));
    EXPECT_EQ(CView::GetMouseOverView(), nullptr);
}

// Dialogs may be open on several.
TEST_F(ViewInput, AThreadLeavesTheViewsOfOthersAlone)
{
    const auto& pane = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50));
    window.DispatchMouseMoved({{10, 10}});
    // The view under the pointer is kept for each thread, so clearing it on another one changes
    // nothing here.
    std::thread(CView::ClearMouseOverView).join();
    EXPECT_EQ(CView::GetMouseOverView(), &pane);
}

// Handlers may delete the view that is about to be entered, or the one being entered. The same
// steps run for the pointer and for a drag, which keep their views separately.
TEST_F(ViewInput, ViewsMayGoWhenThePointerOrADragComesOrLeaves)
{
    struct CHearingPane : CPane {
        using CPane::CPane;
        void MouseEnter(const CEventRecord&) override { comes(); }
        void MouseExit() override { leaves(); }
        void DragEnter(CDrop&) override { comes(); }
        void DragLeave(CDrop&) override { leaves(); }
        // Empty functions stand in until a test sets others, because calling a std::function
        // without a target throws.
        std::function<void()> comes = [] {}, leaves = [] {};
    };
    CDrop drop(nullptr, CEventRecord());
    const std::function<void(const CPointD&)> moves[] = {
        [&](const CPointD& point) { window.DispatchMouseMoved({.position = point}); },
        [&](const CPointD& point) { CView::DragOverView(window.FindViewAt(point), drop); },
    };
    for (const auto& moveTo : moves) {
        auto& first = MakePane<CHearingPane>(window, ViewPlacement{.frame = {0, 0, 50, 50}});
        auto& second = MakePane<CHearingPane>(window, ViewPlacement{.frame = {50, 0, 100, 50}});
        // The old view is left before the new one is entered, so second is gone by the time it
        // would hear of the pointer.
        first.leaves = [&] { delete &second; };
        moveTo({10, 10});
        moveTo({60, 10});
        EXPECT_EQ(window.CountSubviews(), 1u);
        first.comes = [&] { delete &first; };
        // The former function refers to second, which is deleted by now, and must not run again.
        first.leaves = [] {};
        moveTo({10, 10});
        EXPECT_EQ(window.CountSubviews(), 0u);
    }
    EXPECT_EQ(CView::GetDropTargetView(), nullptr);
}

TEST_F(ViewInput, TipsTellAlsoOfDisabledViews)
{
    auto& pane = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50), kView_Disabled);
    // The tip is of the kind for disabled views, which is why enabling the pane silences it at the
    // same point.
    pane.AddTip("Choose a file first", kTip_Disabled);
    const auto getKind = [&](const CPointD& point) -> uint32_t {
        window.DispatchMouseMoved({.position = point});
        return CTip::GetActive() ? CTip::GetActive()->GetKind() : 0;
    };
    EXPECT_EQ(getKind({10, 10}), kTip_Disabled);
    EXPECT_EQ(getKind({60, 10}), 0);
    pane.Enable();
    EXPECT_EQ(getKind({10, 10}), 0);
}

TEST_F(ViewInput, ClickedViewsBecomeTheTarget)
{
    auto& field = MakePane<CClickedPane>(window, CRectD(0, 0, 50, 50), kView_TabStop);
    auto& button =
        MakePane<CClickedPane>(window, CRectD(50, 0, 100, 50), kView_TabStop | kView_NoFocusOnClick);
    Press({10, 10});
    EXPECT_TRUE(field.IsTarget());
    Press({60, 10});
    EXPECT_TRUE(field.IsTarget());
    // The button still gets its press; the option keeps it from taking the target away from field.
    EXPECT_THAT(button.TakeLog(), ElementsAre("down"));
}

TEST_F(ViewInput, TabGoesRoundThroughAllTabStops)
{
    auto& first = MakePane<CClickedPane>(window, CRectD(0, 0, 10, 10), kView_TabStop);
    // The group can be a target but is no tab stop: the search passes over it and goes on into its
    // subviews.
    auto& group = MakePane<CClickedPane>(window, CRectD(0, 0, 10, 10), kView_Target);
    auto& inner = MakePane<CClickedPane>(group, CRectD(0, 0, 10, 10), kView_TabStop);
    MakePane<CClickedPane>(group, CRectD(0, 0, 10, 10), kView_TabStop | kView_Disabled);
    MakePane<CClickedPane>(window, CRectD(0, 0, 10, 10));
    auto& last = MakePane<CClickedPane>(window, CRectD(0, 0, 10, 10), kView_TabStop);

    // The disabled pane and the one without options are left out. The first view stands at the end
    // again to check that the search wraps round, forwards from last and backwards from first.
    CView* const order[] = {&first, &inner, &last, &first};
    for (int i = 0; i + 1 < 4; ++i) {
        EXPECT_EQ(order[i]->FindNextTabStop(nullptr, true), order[i + 1]) << i;
        EXPECT_EQ(order[i + 1]->FindNextTabStop(nullptr, false), order[i]) << i;
    }

    EXPECT_TRUE(first.TakeFocus());
    CKeyboardMessage tab(WM_CHAR, '\t', 1, false);
    EXPECT_TRUE(first.HandleKey(tab));
    EXPECT_TRUE(inner.IsTarget());
    inner.SetOption(kView_NoTabNavigate, true);
    // With the option set the tab counts as not handled, and the caller can pass it on.
    EXPECT_FALSE(inner.HandleKey(tab));
}
