/*
 * Drives a frame with three tabbed panes through mouse messages and direct calls, then checks
 * which pane shows, what was reported and where the tabs lie. MakeFrame builds panes 11 to 13, of
 * which 12 shows first, and ClickTab picks a point in a tab for Click to send to the window.
 * Reports pile up until Take fetches them. The TabRow tests need no window and feed numbers
 * straight to the layout functions.
 */
#include "sheets/tabs/tabbed_frame.h"

#include "controls/control_window.h"
#include "controls/menu/menu.h"
#include "foundation/math/rectangles.h"

using namespace Velmar;

namespace {

constexpr uint32_t kFrame = 5;

class TabbedFrames : public Controls {
protected:
    TabbedFrames()
    {
        window.IgnoreCommands();
        window.InitializeTree();
    }

    CTabbedFrame& MakeFrame(TabStyle style)
    {
        auto& frame = MakePane<CTabbedFrame>(window, At({10, 10, 310, 110}, kFrame), CObjID(12), style,
                                             TabFonts{font, font});
        for (uint32_t id = 11; id <= 13; ++id)
            MakePane<CTabbedPane>(frame, At(frame.GetInteriorRect(0), id), "Tab");
        frame.InitializeTree();
        return frame;
    }
    static CTabbedPane& GetTab(const CTabbedFrame& frame, uint32_t id)
    {
        return *frame.FindView<CTabbedPane>(id);
    }
    void Click(const CTabbedFrame& frame, const CPointD& point)
    {
        // The frame lies directly in the window, so its parent's coordinates are those the mouse
        // messages need.
        const CPointD inWindow = frame.LocalToParent(point);
        const LPARAM position = MAKELPARAM(inWindow.x, inWindow.y);
        SendMessageW(window.GetHWND(), WM_LBUTTONDOWN, MK_LBUTTON, position);
        SendMessageW(window.GetHWND(), WM_LBUTTONUP, 0, position);
    }
    void ClickTab(CTabbedFrame& frame, uint32_t id)
    {
        // The pane needs a tab in the bar: without one the rectangle is empty and the click lands
        // at 3, 3 of the frame.
        const CRectD tab = frame.GetTabRect(GetTab(frame, id));
        Click(frame, {tab.left + 3, tab.top + 3});
    }
};

const Reports kChange = {{kFrame, kValue_Committed}};

}  // namespace

TEST_F(TabbedFrames, ShowThePaneWhoseTabIsClicked)
{
    for (const TabStyle style : {TabStyle::Titles, TabStyle::Icons}) {
        auto& frame = MakeFrame(style);
        EXPECT_TRUE(GetTab(frame, 12).IsVisible());
        ClickTab(frame, 13);
        EXPECT_TRUE(GetTab(frame, 13).IsVisible());
        EXPECT_FALSE(GetTab(frame, 12).IsVisible());
        EXPECT_EQ(window.Take(), kChange);
        ClickTab(frame, 13);
        Click(frame, {290, 5});
        EXPECT_EQ(window.Take(), Reports());
        delete &frame;
    }
}

TEST_F(TabbedFrames, ShowTheNeighbourOfATabThatGoes)
{
    auto& frame = MakeFrame(TabStyle::Titles);
    // The cases build on each other: without 12 its left neighbour 11 shows, without 11 only 13 on
    // the right remains, and without 13 the current id is 0.
    struct {
        uint32_t gone;
        uint32_t shown;
    } cases[] = {{12, 11}, {11, 13}, {13, 0}};
    for (const auto& c : cases) {
        frame.SetTabInBar(GetTab(frame, c.gone), false);
        EXPECT_EQ(frame.GetCurrentCaseId(), c.shown);
        EXPECT_EQ(frame.GetTabRect(GetTab(frame, c.gone)), CRectD());
        EXPECT_EQ(window.Take(), kChange);
    }
    frame.SetTabInBar(GetTab(frame, 12), true);
    EXPECT_FALSE(GetTab(frame, 12).IsVisible());
    ClickTab(frame, 12);
    EXPECT_TRUE(GetTab(frame, 12).IsVisible());

    frame.SelectTab(11);  // shows also without a tab, and stays when it gets one
    frame.SetTabInBar(GetTab(frame, 11), true);
    EXPECT_EQ(frame.GetCurrentCaseId(), 11u);
}

TEST_F(TabbedFrames, TabsComeAndGoWithTheirPanes)
{
    auto& frame = MakeFrame(TabStyle::Titles);
    // The point lies at the free end of the bar, so redrawing a single tab wouldn't put it into
    // the region.
    const auto isBarDrawnAnew = [&] {
        const CPointD end = frame.LocalToPort(CPointD{290, 10});
        return window.GetPendingUpdateRegion().ContainsPoint(end);
    };
    const auto draw = [&] { window.ValidateUpdateRegion(window.GetPendingUpdateRegion()); };
    draw();
    ASSERT_FALSE(isBarDrawnAnew());
    auto& tab = MakePane<CTabbedPane>(frame, At(frame.GetInteriorRect(0), 14, kView_Invisible), "New");
    EXPECT_TRUE(isBarDrawnAnew());
    draw();
    delete &tab;
    EXPECT_TRUE(isBarDrawnAnew());
    draw();
    frame.ShowCaseById(13);  // nobody is told
    EXPECT_TRUE(isBarDrawnAnew());
}

TEST_F(TabbedFrames, TabsAreAsWideAsTheirTitlesAndFonts)
{
    auto& frame = MakeFrame(TabStyle::Titles);
    CTabbedPane& tab = GetTab(frame, 11);
    const auto getWidth = [&] { return RectWidth(frame.GetTabRect(tab)); };
    const double shortWidth = getWidth();
    tab.SetTitle("A longer title");
    const double longWidth = getWidth();
    EXPECT_GT(longWidth, shortWidth);
    frame.SetFonts({font, CFont("Arial", 40, 0)});
    EXPECT_GT(getWidth(), longWidth);
}

TEST_F(TabbedFrames, HaveAButtonForTheMenuOfTheCurrentTab)
{
    auto& frame = MakeFrame(TabStyle::Titles);
    CMenu menu(1);
    menu.Add<CCommandItem>("Close", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    GetTab(frame, 12).SetMenu(&menu);
    const double beforeClick = GetTimeSeconds();
    // Posted before the click, as SendMessageW returns only when the click is handled: the key
    // waits in the queue until the open menu fetches it and closes.
    PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_ESCAPE, 0);
    Click(frame, {290, 5});
    EXPECT_TRUE(menu.ClosedSince(beforeClick));
}

TEST(TabRow, TabsOverlapWhereThereIsNoRoom)
{
    // In a row of 100, three tabs of 80 keep their width and start (100 - 80) / 2 = 10 apart. Two
    // of 200 have to shrink to 100 - 8 = 92, so that a sliver of 8 stays visible. A width of 10 is
    // raised to 24.
    const TabRowMeasures measures = {.minimumWidth = 24, .sliver = 8};
    struct {
        std::vector<double> widths;
        std::vector<CPointD> edges;
    } cases[] = {
        {{}, {}},
        {{10, 30}, {{0, 24}, {24, 54}}},
        {{200}, {{0, 100}}},
        {{80, 80, 80}, {{0, 80}, {10, 90}, {20, 100}}},
        {{200, 200}, {{0, 92}, {8, 100}}},
    };
    for (const auto& c : cases) {
        std::vector<CPointD> edges;
        for (const auto& tab : PlaceTabs({0, 0, 100, 18}, c.widths, measures))
            edges.push_back({Floor(tab.rect.left), Floor(tab.rect.right)});
        EXPECT_EQ(edges, c.edges) << c.widths.size();
    }
}

TEST(TabRow, TheCurrentTabLiesOnTop)
{
    using Order = std::vector<size_t>;
    // What is drawn last lies on top: first the tabs on the right from the far end inwards, then
    // those on the left, then the current one.
    EXPECT_EQ(GetTabDrawingOrder(5, 2), (Order{4, 3, 0, 1, 2}));
    EXPECT_EQ(GetTabDrawingOrder(5, 2, 4), (Order{3, 0, 1, 4, 2}));
    EXPECT_EQ(GetTabDrawingOrder(3, kNoTab), (Order{2, 1, 0}));

    const auto tabs = PlaceTabs({0, 0, 100, 18}, {80, 80, 80}, {.minimumWidth = 24, .sliver = 8});
    for (const size_t current : {0, 1, 2})
        EXPECT_EQ(FindTabAt(tabs, current, {50, 5}), current);
    // At 10 both tab 0 and tab 1 are hit, while tab 2 starts at 20; tab 1 lies higher, being
    // nearer to the current one.
    EXPECT_EQ(FindTabAt(tabs, 2, {10, 5}), 1u);
    EXPECT_EQ(FindTabAt(tabs, 2, {10, 20}), kNoTab);
}
