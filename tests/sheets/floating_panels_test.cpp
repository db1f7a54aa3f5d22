// Panels that leave their docks for a window of their own, and come back.

#include "controls/control_window.h"
#include "controls/menu/menu.h"
#include "controls/window_user.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_generator.h"
#include "sheets/tabs/tab_drag.h"
#include "sheets/tabs/tab_enclosure.h"
#include "sheets/tabs/tab_stack.h"
#include "windows/popup/window_kinds.h"

#include <functional>

using namespace Velmar;

namespace {

// The least a dock needs of a panel. CreatePane builds its pane from a layout text and yields null
// if the text makes anything but a CTabPane. The 60 in that text is the panel height that the
// expected sizes below start from, and 30 is the least height a drag can leave it.
class CPanel : public CTabPanelClient {
public:
    explicit CPanel(const char* title)
        : m_title(title)
    {
        m_menu->Add<CCommandItem>("Close", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    }
    CString GetTitle() const override { return m_title; }
    CMenu* GetMenu() const override { return m_menu.get(); }
    CTabPane* CreatePane(CTabDock& dock) override
    {
        return dynamic_cast<CTabPane*>(BuildLayoutIntoView(
            "CTabPane(width: 150, height: 60, panel_min_y: 30, panel_max_y: 200);", dock, this));
    }

private:
    CString m_title;
    const std::unique_ptr<CMenu> m_menu = std::make_unique<CMenu>(1);
};

// As large as its panels.
class CFloatingPanels : public CFloater, public CTabEnclosure {
public:
    // m_stack has to be set before anything calls StackChanged, which reads it without a check, so
    // docks are inserted and fitted only after MakePane has returned. The first size, 150 by 78,
    // is already what one open panel needs: 60 and 18 around it.
    CFloatingPanels(CWindow& window, CTabOwner& owner, uint32_t index, const CPointD& topLeft)
        : CFloater(&window,
                   {.features = kWin_CanMove,
                    .state = CWindowState(kWinState_Normal,
                                          CRectD{topLeft.x, topLeft.y, topLeft.x + 150, topLeft.y + 78})})
        , m_owner(owner)
        , m_index(index)
    {
        Create();
        m_stack = &MakePane<CTabStack>(*this, *this, GetLayoutRect());
        m_stack->InsertDock(0).Fill();
        m_stack->FitToDocks();
        InitializeTree();
        Show();
    }

    CTabOwner* GetOwner() const override { return &m_owner; }
    CTabStack* GetStack() const override { return m_stack; }
    CView& GetView() override { return *this; }
    uint32_t GetIndex() const override { return m_index; }

    bool IsSizedByStack() const override { return true; }
    // The size goes from the stack to the window: with two open panels the stack is 163 high, and
    // so is the window.
    void StackChanged() override
    {
        const CPointD size = RectSize(m_stack->GetFrame());
        SetSize(size.x, size.y);
    }
    // Both bases have these functions. The CFloater:: prefix picks the window's own, as a plain
    // Invalidate() here would call itself without end.
    void Invalidate() override { CFloater::Invalidate(); }
    void ResizeBy(const CPointD& change) override { CFloater::ResizeBy(change.x, change.y); }
    void MoveTo(const CPointD& topLeft) override { CFloater::MoveTo(topLeft); }
    // Closes the native window only. The object lives on in the owner's pointer, so a test can
    // still ask it for its HWND.
    void BecameEmpty() override { Close(); }

    bool HandleValueMessage(CValueMessage&) override { return Report(); }
    bool HandleCommand(CCommandMessage&) override { return Report(); }

private:
    // Defined below CPanelOwner, as the cast needs the complete type.
    bool Report();

    CTabOwner& m_owner;
    uint32_t m_index;
    CTabStack* m_stack = nullptr;
};

class CPanelOwner : public CTabOwner {
public:
    explicit CPanelOwner(CWindow& window)
        : m_window(window)
    {
    }
    uint32_t CountDocks(uint32_t) override { return 1; }
    // Enclosure 0 offers both panels by index alone. Another enclosure has just one panel, at
    // index 0: the first whose recorded place names that enclosure. Null means there are no more.
    CTabPanelClient* GetPanel(const TabPanelPlace& place) override
    {
        if (place.enclosure == 0)
            return place.index < std::size(panels) ? &panels[place.index] : nullptr;
        for (CPanel& panel : panels) {
            if (panel.place.enclosure == place.enclosure && place.index == 0)
                return &panel;
        }
        return nullptr;
    }
    bool CanFloat() const override { return canFloat; }
    // The same number each time, which is enough as these tests float one window at a time.
    uint32_t NewEnclosureIndex() override { return 1; }
    void OpenFloating(uint32_t enclosure, const CPointD& topLeft) override
    {
        // The new window is complete before the pointer lets go of an old one, so during the
        // constructor the member doesn't yet point to the new window.
        floating = std::make_unique<CFloatingPanels>(m_window, *this, enclosure, topLeft);
    }

    // Members go in reverse order: the floating window is destroyed first, while the panels and
    // the callback that it can reach through its owner still exist.
    CPanel panels[2] = {CPanel("Notes"), CPanel("Layers")};
    bool canFloat = true;
    std::function<void()> hear;  // what a floating window reports; may be empty
    std::unique_ptr<CFloatingPanels> floating;

private:
    CWindow& m_window;
};

bool CFloatingPanels::Report()
{
    // The callback may destroy this window. It belongs to the owner, so it outlives that, but
    // nothing after the call may touch a member of this object.
    if (const auto& hear = dynamic_cast<CPanelOwner&>(m_owner).hear)
        hear();
    return true;
}

class FloatingPanelsDisplay : public Controls {
protected:
    FloatingPanelsDisplay() { SetForegroundWindow(window.GetHWND()); }

    static CPointD GetTabPoint(CTabDock& dock, uint32_t index)
    {
        const CRectD tab = dock.GetTabRect(dock.GetPane(index));
        return {tab.left + 8, tab.top + 8};
    }

    // Declared in the fixture, so the owner and its floating window go before the main window of
    // the base class.
    CPanelOwner owner{window};
    CWindowUser user{process};
};

}  // namespace

TEST_F(FloatingPanelsDisplay, HaveAWindowAsLargeAsThemselves)
{
    owner.panels[0].isSelected = true;
    auto& docked = MakePane<CTabEnclosurePane>(window, At({0, 0, 200, 200}, 50), 0u, &owner);
    window.InitializeTree();
    CTabDock& dock = docked.GetStack()->GetDock(0);

    const CPointD outside = {450, 150};
    user.Drag(window, GetTabPoint(dock, 0), outside);
    user.Move(window, outside, MOUSEEVENTF_LEFTUP);
    // Stops the test if no window comes, since the next line dereferences the pointer.
    ASSERT_TRUE(user.WaitUntil([&] { return owner.floating != nullptr; }));
    CFloatingPanels& floating = *owner.floating;
    user.Look();
    ASSERT_EQ(floating.GetStack()->CountDocks(), 1u);
    CTabDock& floatingDock = floating.GetStack()->GetDock(0);
    const auto getSizes = [&] {
        return std::vector<CPointD>{floating.GetBoundsSize(), RectSize(floating.GetStack()->GetFrame()),
                                    RectSize(floatingDock.GetFrame())};
    };
    // For a panel of 60 the window and the stack are 78 high and the dock is 85. The dock's frame
    // is thus 7 higher than the stack; folded, they are 18 and 25.
    const auto expected = [](double panelHeight) {
        return std::vector<CPointD>{
            {150, panelHeight + 18}, {150, panelHeight + 18}, {150, panelHeight + 25}};
    };
    EXPECT_EQ(getSizes(), expected(60));

    user.DoubleClick(floatingDock, GetTabPoint(floatingDock, 0));
    EXPECT_EQ(getSizes(), expected(0));
    user.DoubleClick(floatingDock, GetTabPoint(floatingDock, 0));
    EXPECT_EQ(getSizes(), expected(60));

    // The other panel comes below it.
    user.Drag(window, GetTabPoint(dock, 0), GetTabPoint(dock, 0) + CPointD{10, 10});
    // The window is 78 high, so y = 74 is close to its lower edge, and the panel lands in a second
    // dock below the first.
    user.Move(floating, {100, 74});
    user.Move(floating, {100, 74}, MOUSEEVENTF_LEFTUP);
    ASSERT_TRUE(user.WaitUntil([&] { return floating.GetStack()->CountDocks() == 2; }));
    user.Look();
    const auto getHeights = [&] {
        return std::vector<double>{floating.GetBoundsSize().y, RectHeight(floating.GetStack()->GetFrame()),
                                   RectHeight(floating.GetStack()->GetDock(0).GetFrame()),
                                   RectHeight(floating.GetStack()->GetDock(1).GetFrame())};
    };
    // The 7 is taken off once, not for each dock: 85 + 85 - 7 = 163.
    EXPECT_EQ(getHeights(), (std::vector<double>{163, 163, 85, 85}));
    // The grip goes down by 50. The first dock grows from 85 to 135, but the second can give only
    // 30, until its panel has its least height: 30 + 25 = 55. The window grows by the other 20, to
    // 183.
    user.Drag(floating, {50, 81}, {50, 131});
    EXPECT_EQ(getHeights(), (std::vector<double>{183, 183, 135, 55}));
    // Sizes follow from where the drag began, not from the last step: 91 is 10 below 81, so the
    // docks are 95 and 75 and the window is back at 163.
    user.Move(floating, {50, 91});
    EXPECT_EQ(getHeights(), (std::vector<double>{163, 163, 95, 75}));
    user.Move(floating, {50, 91}, MOUSEEVENTF_LEFTUP);
    // The user makes the window higher: the last panel stretches.
    floating.CWindow::ResizeBy(0, 40);
    // All 40 go to the second dock, 75 + 40 = 115, and the first keeps its 95.
    EXPECT_EQ(getHeights(), (std::vector<double>{203, 203, 95, 115}));

    // And back.
    for (int i = 0; i < 2; ++i) {
        // Dock 0 serves both rounds: once its panel has left, the other dock is the first.
        user.Drag(floating, GetTabPoint(floating.GetStack()->GetDock(0), 0), {60, 10});
        user.Move(window, {100, 100});
        user.Move(window, {100, 100}, MOUSEEVENTF_LEFTUP);
        ASSERT_TRUE(user.WaitUntil([&] { return dock.CountPanes() == static_cast<uint32_t>(i) + 1; }));
        user.Look();
    }
    EXPECT_EQ(floating.GetHWND(), nullptr);
}

// As a command "Undock" does it.
TEST_F(FloatingPanelsDisplay, LeaveTheirDockForTheProgram)
{
    auto& docked = MakePane<CTabEnclosurePane>(window, At({0, 0, 200, 200}, 50), 0u, &owner);
    window.InitializeTree();
    const auto undock = [&](const CPointD& topLeft) {
        // The request is posted, so its result can be checked only after Look.
        PostTabFloat(*owner.panels[0].pane, topLeft);
        user.Look();
    };
    owner.canFloat = false;
    undock({450, 150});
    EXPECT_EQ(docked.GetStack()->GetDock(0).CountPanes(), 2u);
    owner.canFloat = true;
    undock({450, 150});
    EXPECT_EQ(docked.GetStack()->GetDock(0).CountPanes(), 1u);
    ASSERT_TRUE(owner.floating);
    // The point given becomes the top left corner: 450 + 150 = 600 and 150 + 78 = 228.
    EXPECT_EQ(owner.floating->GetContentScreenRect(), (CRectD{450, 150, 600, 228}));
    undock({430, 170});
    EXPECT_EQ(owner.floating->GetContentScreenRect(), (CRectD{430, 170, 580, 248})) << "it has one already";
}

// Whoever hears of their window or of a command may take them away.
TEST_F(FloatingPanelsDisplay, MayGoAtEachReport)
{
    // Run number n destroys the window at its nth report. The runs end with the first one that the
    // window survives, when n is beyond the number of reports, so each report has had its turn.
    bool hasGone = true;
    for (int report = 1; hasGone; ++report) {
        owner.panels[0].place = {1, 0, 0};
        owner.OpenFloating(1, {450, 150});
        CTabStack& stack = *owner.floating->GetStack();
        // GetPanel offers enclosure 1 a single panel, so the second dock is filled by hand.
        CTabDock& second = stack.InsertDock(1);
        second.SetCurrentPane(&second.AppendPane(owner.panels[1]));
        stack.FitToDocks();
        int count = 0;
        owner.hear = [&] {
            if (++count == report)
                owner.floating = nullptr;
        };

        // Kept apart, as the object may go at any step. Messages to a window that is gone just
        // fail, and the rest of the script runs on.
        const HWND native = owner.floating->GetHWND();
        const auto drag = [&](const CPointD& from, const CPointD& to) {
            SendMessageW(native, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(from.x, from.y));
            SendMessageW(native, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(to.x, to.y));
            SendMessageW(native, WM_LBUTTONUP, 0, MAKELPARAM(to.x, to.y));
        };
        const CPointD tab = {8, 8};
        drag({50, 81}, {50, 131});  // the grip
        for (int click = 0; click < 4; ++click)
            drag(tab, tab);  // folds the panel away, and brings it back
        // Posted, not sent: the keys wait in the queue until the click below has opened the menu,
        // where they choose its only item, "Close".
        for (const WPARAM key : {VK_DOWN, VK_RETURN})
            PostMessageW(native, WM_KEYDOWN, key, 1);
        drag({140, 8}, {140, 8});  // the menu
        // The stack belongs to the window, so the reference is valid only while the window exists.
        if (owner.floating) {
            PostTabMove(*owner.panels[1].pane, stack.GetDock(0), TabDrop::Into);
            user.Look();
        }
        drag(tab, tab);  // the other panel shows again
        // The callback refers to locals of this run and mustn't be called after it, such as when
        // the next run replaces the window.
        owner.hear = nullptr;
        hasGone = !owner.floating;
        // The run that the window survives must have had more than ten reports. Otherwise the loop
        // could end early because the script had reached nothing.
        EXPECT_TRUE(hasGone || count > 10) << count;
    }
}
