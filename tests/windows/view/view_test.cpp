/*
 * Covers what a view does in the tree: being found, initialised, shown, enabled, moved and
 * deleted, and after that how the tree is drawn. The state of a view depends on the views around
 * it, so most checks change a parent and look at what its subviews report, often through a log
 * shared by several panes. The drawing tests first empty the pending region or draw it, then
 * invalidate parts and compare regions. Regions reach a pane in its own coordinates, while the
 * pending one is in those of the window.
 */
#include "windows/view/view.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "windows/view/view_window.h"

#include <gmock/gmock.h>

using namespace Velmar;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const CObjID kFirst{101};
const CObjID kSecond{102};

using Log = std::vector<std::string>;

// Writes down what happens to it.
class CLoggedPane : public CPane {
public:
    CLoggedPane(CView& parent, Log& log, std::string name, uint32_t options = 0)
        : CPane(parent, {.frame = {0, 0, 10, 10}, .options = options})
        , m_log(log)
        , m_name(std::move(name))
    {
    }

protected:
    void Initialize() override { Note("initialised"); }
    void Shown() override { Note("shown"); }
    void Hidden() override { Note("hidden"); }
    void Enabled() override { Note("enabled"); }
    void Disabled() override { Note("disabled"); }

private:
    void Note(const char* what) { m_log.push_back(m_name + " " + what); }

    // The log belongs to the test and is shared, which puts the calls of different panes in one
    // order. It has to be declared before the window, so that it outlives the panes.
    Log& m_log;
    std::string m_name;
};

}  // namespace

TEST(View, FindsDirectSubviewsBeforeDeeperOnes)
{
    CViewWindow window;
    auto& group = MakePane<CPane>(window, ViewPlacement{.id = kFirst});
    auto& inner = MakePane<CPane>(group, ViewPlacement{.id = kSecond});
    auto& direct = MakePane<CPane>(window, ViewPlacement{.id = kSecond});

    // The direct subview wins although inner lies in a group made before it. The deeper one turns
    // up once direct is gone.
    EXPECT_EQ(window.FindViewById(kSecond), &direct);
    delete &direct;
    EXPECT_EQ(window.FindViewById(kSecond), &inner);
    // With false the search stays among the direct subviews.
    EXPECT_EQ(window.FindViewById(kSecond, false), nullptr);
    EXPECT_EQ(inner.FindAncestorById(kFirst, false), &group);
}

TEST(View, InitialisesEachViewOnceAndAfterItsSubviews)
{
    Log log;
    CViewWindow window;
    auto& outer = MakePane<CLoggedPane>(window, log, "outer", kView_Invisible);
    MakePane<CLoggedPane>(outer, log, "first");
    MakePane<CLoggedPane>(outer, log, "second");
    window.InitializeTree();
    // A second pass adds nothing to the log, so views already initialised are skipped.
    window.InitializeTree();
    // Subviews come before their parent, and the one made last comes first. That outer is
    // invisible does not hold any of it up.
    EXPECT_THAT(log, ElementsAre("second initialised", "first initialised", "outer initialised"));
}

TEST(View, IsShownAndEnabledOnlyWithItsParents)
{
    Log log;
    CViewWindow window;
    auto& outer = MakePane<CPane>(window, ViewPlacement{.options = kView_Invisible | kView_Disabled});
    auto& inner = MakePane<CLoggedPane>(outer, log, "inner", kView_TabStop);
    EXPECT_FALSE(inner.IsVisible());
    EXPECT_FALSE(inner.IsEnabled());

    outer.Show();
    // Repeated calls must not notify again; the log at the end has "inner shown" once.
    outer.Show();
    // Visible is not enough: outer is still disabled, and that counts for inner as well.
    EXPECT_FALSE(inner.IsTargetable());
    outer.Enable();
    EXPECT_TRUE(inner.IsTargetable());
    inner.Disable();
    outer.Hide();
    EXPECT_FALSE(inner.IsTargetEnabled());
    EXPECT_THAT(log, ElementsAre("inner shown", "inner enabled", "inner disabled", "inner hidden"));
}

// A failure half-way through showing has to undo the steps already taken, or some views would take
// themselves for shown inside a hidden group.
TEST(View, IsShownWithAllThatIsInItOrNotAtAll)
{
    struct CHeavyPane : CPane {
        using CPane::CPane;
        void Shown() override
        {
            // Throws on the first call and lets later ones pass, so the same pane serves for the
            // failed attempt and for the one that works.
            if (std::exchange(isTooHeavy, false))
                throw std::bad_alloc();
        }
        bool isTooHeavy = true;
    };
    CViewWindow window;
    Log log;
    auto& group = MakePane<CLoggedPane>(window, log, "group", kView_Invisible);
    MakePane<CLoggedPane>(group, log, "light");
    auto& heavy = MakePane<CHeavyPane>(group, ViewPlacement{});
    MakePane<CLoggedPane>(group, log, "last");
    EXPECT_THROW(group.Show(), std::bad_alloc);
    EXPECT_FALSE(group.IsShown());
    EXPECT_FALSE(heavy.IsVisible());
    // The panes told before the failure are told the opposite in reverse order. The last pane was
    // not reached, so it hears neither.
    EXPECT_THAT(log, ElementsAre("group shown", "light shown", "light hidden", "group hidden"));
    log.clear();
    group.Show();
    EXPECT_TRUE(heavy.IsVisible());
    EXPECT_THAT(log, ElementsAre("group shown", "light shown", "last shown"));
}

TEST(View, MayBeTheTargetAsItsOptionsSay)
{
    CViewWindow window;
    // Each step includes the one before: Target alone can be enabled but not targeted, Bullseye
    // adds that, and TabStop adds being reached with the tab key. Disabled overrides all three.
    struct {
        uint32_t options;
        bool isEnabled, isTargetable, canTabTo;
    } cases[] = {
        {kView_NoOptions, false, false, false},
        {kView_Target, true, false, false},
        {kView_Bullseye, true, true, false},
        {kView_TabStop, true, true, true},
        {kView_TabStop | kView_Disabled, false, false, false},
    };
    for (const auto& c : cases) {
        auto& pane = MakePane<CPane>(window, ViewPlacement{.options = c.options});
        EXPECT_EQ(pane.IsTargetEnabled(), c.isEnabled) << c.options;
        EXPECT_EQ(pane.IsTargetable(), c.isTargetable) << c.options;
        EXPECT_EQ(pane.CanTabTo(), c.canTabTo) << c.options;
    }
}

TEST(View, GivesRemovedSubviewsBack)
{
    CViewWindow window;
    auto& pane = MakePane<CPane>(window, ViewPlacement{.frame = {10, 10, 20, 20}});
    // Removing leaves the pane alive but without window or parent, so its origin falls back to
    // zero although its frame still starts at (10, 10). The place it covered becomes pending.
    window.RemoveSubview(&pane);
    EXPECT_EQ(window.CountSubviews(), 0u);
    EXPECT_EQ(pane.GetWindow(), nullptr);
    EXPECT_FALSE(pane.IsVisible());
    EXPECT_EQ(pane.GetOriginInPort(), CPointD());
    EXPECT_EQ(window.GetPendingUpdateRegion(), Area({10, 10, 20, 20}));

    // Another view takes it in, and out of there again.
    auto& group = MakePane<CPane>(window, ViewPlacement{});
    group.AppendSubview(&pane);
    // The pane is still in the group here. Inserting it elsewhere takes it out there first, so it
    // does not end up with two parents.
    window.InsertSubview(0, &pane);
    EXPECT_EQ(group.CountSubviews(), 0u);
    EXPECT_EQ(window.IndexOfSubview(&pane), 0u);
}

TEST(View, TellsItsSupervisorsBeforeItGoes)
{
    struct CListener : CPane {
        using CPane::CPane;
        bool HandleCommand(CCommandMessage& message) override
        {
            if (message.GetWhat() != kMessage_DisposePane)
                return false;
            // The sender is being destroyed when this arrives, so its pointer is kept for
            // comparing and not used otherwise.
            gone.push_back(message.GetSender());
            return true;
        }
        std::vector<CMessenger*> gone;
    };
    CViewWindow window;
    auto& group = MakePane<CListener>(window, ViewPlacement{});
    auto& pane = MakePane<CPane>(group, ViewPlacement{});
    auto& inner = MakePane<CPane>(pane, ViewPlacement{});
    const CMessenger* expected[] = {&pane, &inner};
    delete &pane;
    // Deleting pane announces pane itself and then its subview, and both messages reach the group
    // above.
    EXPECT_THAT(group.gone, testing::ElementsAreArray(expected));
}

// ---- drawing ----

namespace {

class CDrawnPane : public CPane {
public:
    using CPane::CPane;
    std::vector<CBRVRegion> drawn;

protected:
    void Draw(const CViewRegion& request) override
    {
        // The port has to be ready before Draw is called: clipped to the requested region, and
        // with its origin moved so that the pane can draw from its own zero.
        EXPECT_EQ(request.port.GetClipRegion(), request.region);
        EXPECT_EQ(request.port.GetOrigin(), -GetOriginInPort());
        drawn.push_back(request.region);
    }
};

}  // namespace

// Siblings overlap, and the one made earlier is on top. Each pixel should go to a single view, and
// a parent gets what its visible subviews leave over.
TEST(ViewDrawing, DrawsEachPixelOnceAndOnTopOfAll)
{
    CViewWindow window;
    auto& below = MakePane<CDrawnPane>(window, ViewPlacement{.frame = {0, 0, 200, 100}});
    auto& top = MakePane<CDrawnPane>(below, ViewPlacement{.frame = {10, 10, 50, 50}});
    auto& second = MakePane<CDrawnPane>(below, ViewPlacement{.frame = {30, 30, 70, 70}});
    auto& hidden =
        MakePane<CDrawnPane>(below, ViewPlacement{.frame = {0, 0, 9, 9}, .options = kView_Invisible});

    window.DrawBoundsNow();
    EXPECT_THAT(top.drawn, ElementsAre(Area({0, 0, 40, 40})));
    CBRVRegion uncovered;
    // Top covers 30 to 50 of second in both directions, which is 0 to 20 in its own coordinates.
    uncovered.SetRectMinusRect({0, 0, 40, 40}, {0, 0, 20, 20});
    EXPECT_THAT(second.drawn, ElementsAre(uncovered));
    CBRVRegion rest = Area({0, 0, 200, 100});
    rest.Subtract(Area({10, 10, 50, 50}));
    rest.Subtract(Area({30, 30, 70, 70}));
    // The invisible pane takes nothing away: its corner is part of what below draws.
    EXPECT_THAT(below.drawn, ElementsAre(rest));
    EXPECT_THAT(hidden.drawn, IsEmpty());
    EXPECT_EQ(second.GetVisibleRegion(), uncovered);
}

TEST(ViewDrawing, DrawsOnlyWhatIsPending)
{
    CViewWindow window;
    auto& pane = MakePane<CDrawnPane>(window, ViewPlacement{.frame = {100, 0, 200, 100}});
    // With true the region leaves the pending one without any Draw, and so the next call finds
    // nothing to do.
    window.DrawRegion(Area({0, 0, 200, 100}), true);
    window.DrawBoundsNow();
    EXPECT_THAT(pane.drawn, IsEmpty());

    // The left edge at -50 is cut off at the bounds; 0 to 20 in the pane is 100 to 120 in the
    // window.
    pane.InvalidateInBounds(Area({-50, 10, 20, 20}));
    EXPECT_EQ(window.GetPendingUpdateRegion(), Area({100, 10, 120, 20}));
    window.DrawRegion(Area({0, 0, 110, 100}));
    // The request ends at 110, so the pane draws 10 of the 20 columns and the others stay pending.
    EXPECT_THAT(pane.drawn, ElementsAre(Area({0, 10, 10, 20})));
    EXPECT_EQ(window.GetPendingUpdateRegion(), Area({110, 10, 120, 20}));

    window.Hide();
    // Invalidating a pane in a hidden window must not leave a remainder that outlasts the drawing
    // after it is shown again.
    pane.Invalidate();
    window.Show();
    window.DrawRegion(Area({0, 0, 200, 100}), true);
    EXPECT_TRUE(window.GetPendingUpdateRegion().IsEmpty());
}

TEST(ViewDrawing, SparesWhatSubviewsCover)
{
    CViewWindow window;
    auto& pane = MakePane<CPane>(window, ViewPlacement{.frame = {0, 0, 100, 100}});
    MakePane<CPane>(pane, ViewPlacement{.frame = {10, 10, 50, 50}});
    window.DrawRegion(Area({0, 0, 200, 100}), true);
    // The area lies wholly under the subview, so this call adds nothing. InvalidateInBounds below
    // does not look at subviews and makes it pending.
    pane.InvalidateRegion(Area({20, 20, 30, 30}));
    EXPECT_TRUE(window.GetPendingUpdateRegion().IsEmpty());
    pane.InvalidateInBounds(Area({20, 20, 30, 30}));
    EXPECT_EQ(window.GetPendingUpdateRegion(), Area({20, 20, 30, 30}));
}

TEST(ViewDrawing, TakesBrushesFromTheViewsAround)
{
    CViewWindow window;
    auto& outer = MakePane<CPane>(window, ViewPlacement{.frame = {10, 20, 100, 100}});
    auto& inner = MakePane<CPane>(outer, ViewPlacement{.frame = {5, 5, 50, 50}});
    outer.SetBackgroundBrush(CBrush(0x112233), true);
    // The flag tells the state a brush is for: true enabled, false disabled. Inner has none for
    // the enabled state and takes the one of outer until it is disabled.
    inner.SetBackgroundBrush(CBrush(0x445566), false);
    CPointD origin;
    EXPECT_EQ(inner.GetBackgroundBrush(&origin).GetColour(), 0x112233u);
    // The origin is the corner of the window as seen from inner, which lies at (10 + 5, 20 + 5).
    // Patterns thus line up across views that share a brush.
    EXPECT_EQ(origin, CPointD(-15, -25));
    inner.Disable();
    EXPECT_EQ(inner.GetBackgroundBrush().GetColour(), 0x445566u);
}
