/*
 * Builds windows and panes from layout texts and checks the types, frames, properties and errors
 * that result. A probe pane with its own builder serves as content: it is 30 by 10 unless the text
 * says otherwise, and while it is built it hands its context to the function in s_examine. Tests
 * of properties set that function through Examine, which builds a window around one probe; tests
 * of geometry leave it empty and look up frames by view id. As s_examine is shared by the tests,
 * the fixture clears it after each one.
 */
#include "layout/build/layout_generator.h"

#include "foundation/error/exception.h"
#include "foundation/ident/identifiers.h"
#include "foundation/run/process.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/window/dialog.h"

#include <gtest/gtest.h>

#include <clocale>
#include <functional>
#include <stdexcept>

using namespace Velmar;

namespace {

class CProbe : public CPane {
public:
    using CPane::CPane;
};

// What the test wants to know of the properties when a "CProbe" is built.
std::function<void(const CLayoutContext&, const CView& parent)> s_examine;

}  // namespace

template <>
class Velmar::CPaneBuilder<CProbe> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CProbe")
        : CPaneBuilder<CPane>(className)
    {
    }
    // Layout texts can use the name like a built-in constant; as the height of 'Test/Second' it
    // makes a frame of 0..42.
    void DefineConstants(CLayoutProperties& layout) override { layout.SetInteger("kProbe_Answer", 42); }
    // Fills in just what the text leaves open: CProbe(width: 300) becomes 300 by 10. The base
    // class comes last so that it finds both sizes set.
    void FindDefaultSize(CLayoutContext& context) override
    {
        context.geometry.width = context.geometry.width.value_or(30);
        context.geometry.height = context.geometry.height.value_or(10);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        // Called before the pane is made, so an exception from here leaves no half-built probe.
        // The check is needed because calling an empty std::function throws.
        if (s_examine)
            s_examine(context, parent);
        return &MakePane<CProbe>(parent, GetLayoutPlacement(context, parent));
    }
};

static CPaneBuilder<CProbe> s_probeBuilder;

namespace {

class LayoutGenerator : public testing::Test {
protected:
    // Examine leaves a function in s_examine that refers to its own locals, which have ended by
    // then. Without this reset the next test that builds a probe would call it.
    ~LayoutGenerator() override { s_examine = nullptr; }

    // Builds a window with one probe that has these properties.
    void Examine(const std::string& properties,
                 std::function<void(const CLayoutContext&, const CView&)> examine)
    {
        // The calls are counted because a layout that builds no probe would skip the checks in
        // examine and pass unnoticed.
        int callCount = 0;
        s_examine = [&](const CLayoutContext& context, const CView& parent) {
            ++callCount;
            examine(context, parent);
        };
        CreateWindowFromLayout(CString::FromUtf8("CWindow() { CProbe(" + properties + "); }"));
        EXPECT_EQ(callCount, 1) << properties;
    }

    // Frames are relative to the parent view. An unknown id gives a rectangle of -1, so that the
    // comparison fails and the test goes on instead of reading through null.
    static CRectD GetFrame(const CView& view, const char* id)
    {
        const auto* found = view.FindViewById(RegisterItemId(id));
        return found ? found->GetFrame() : CRectD{-1, -1, -1, -1};
    }
};

}  // namespace

// First starts at margin 5 + cushion 1 = 6 and ends at 16; its cushion and the spacing lead to 19.
// CUnknown isn't built, yet its lost probe still takes 10, up to 29. The inner dialog has no
// height but a spacing on either side, from 29 to 33, where the row begins. The column is as wide
// as First with its cushions, 32, so Second is pushed right by 32 - 30 = 2 within the row.
TEST_F(LayoutGenerator, BuildsWindowAndPanes)
{
    const auto window = CreateWindowFromLayout(
        "CWindow(window_title: 'Test', view_id: 'Test/Window', window_style: kWin_Dialog, margin: 5, "
        "spacing: 2,"
        "        window_features: kWin_CanMove, window_can_size: true) {"
        "    CProbe(view_id: 'Test/First', cushion: 1, horizontal: align_left);"
        "    CUnknown() { CProbe(view_id: 'Test/Lost'); }"
        "    CDialog(window_title: 'Inner', spacing: 0);"
        "    CPane(view_id: 'Test/Row', placement: place_row, horizontal: align_fill) {"
        "        CProbe(view_id: 'Test/Second', height: kProbe_Answer, horizontal: align_right);"
        "    }"
        "}");
    ASSERT_NE(window, nullptr);
    EXPECT_EQ(window->GetTitle(), "Test");
    EXPECT_EQ(window->GetType(), kWin_Dialog);
    EXPECT_EQ(window->GetFeatures(), kWin_CanMove | kWin_CanSize);
    EXPECT_EQ(window->FindViewById(RegisterItemId("Test/Lost")), nullptr);
    EXPECT_EQ(GetFrame(*window, "Test/First"), (CRectD{6, 6, 36, 16}));
    EXPECT_EQ(GetFrame(*window, "Test/Row"), (CRectD{5, 33, 37, 75}));
    EXPECT_EQ(GetFrame(*window, "Test/Second"), (CRectD{2, 0, 32, 42}));
}

TEST_F(LayoutGenerator, PlacementMayBeSetOutsideOfAllViews)
{
    const auto window =
        CreateWindowFromLayout("margin = 3; cushion_left = 2; horizontal = align_left; vertical = align_top;"
                               "CWindow() { CProbe(view_id: 'Test/First'); }");
    // The left edge is margin 3 + cushion 2 = 5, the top is the margin alone.
    EXPECT_EQ(GetFrame(*window, "Test/First"), (CRectD{5, 3, 35, 13}));
}

// As the plug-ins do it: the dialog is made in the code, with a place and no size.
TEST_F(LayoutGenerator, FillsAWindowOnce)
{
    // The result must be the same whether the native window exists before the layout is loaded or
    // not.
    for (const bool hasNativeWindow : {false, true}) {
        CDialog dialog(nullptr,
                       {.features = kWin_CanMove, .state = CWindowState(0, CPointD(), CPointD{-50, -33})});
        if (hasNativeWindow)
            dialog.Create();
        const CString layout =
            "CDialog(margin: 20, window_title: 'Filled') { CProbe(width: 300, height: 200); }";
        dialog.LoadLayoutFromText(layout);
        EXPECT_TRUE(dialog.IsEntered());
        EXPECT_TRUE(dialog.IsVisible());
        EXPECT_TRUE(dialog.IsInitialized());
        EXPECT_EQ(dialog.GetTitle(), "Filled");
        // The contents and two margins: 300 + 2 * 20 by 200 + 2 * 20.
        EXPECT_EQ(dialog.GetBounds(), (CRectD{0, 0, 340, 240}));
        ASSERT_EQ(dialog.CountSubviews(), 1u);
        EXPECT_EQ(dialog.GetSubview(0)->GetFrame(), (CRectD{20, 20, 320, 220}));

        // Loading into a window that is already filled must not add the probe again.
        dialog.LoadLayoutFromText(layout);
        EXPECT_EQ(dialog.CountSubviews(), 1u);
    }
}

TEST_F(LayoutGenerator, WindowsOpenAsLargeAsTheirContents)
{
    // The given sizes act as a lower bound: 50 gives way to the probe's 300, while 400 stays,
    // being more than its 10.
    const auto window = CreateWindowFromLayout("CWindow(width: 50, height: 400) { CProbe(width: 300); }");
    ASSERT_NE(window, nullptr);
    EXPECT_EQ(window->GetBounds(), (CRectD{0, 0, 300, 400}));

    // It was larger in another language, and the user can't size it.
    CWindowState last(0, CPointD{500, 300}, CPointD{-50, -33});
    // Of this rectangle of 500 by 300 just the corner at 40, 60 survives; the size becomes that of
    // the contents, 300 by 200.
    last.Set(kWinState_Normal, {40, 60, 540, 360});
    CDialog dialog(nullptr, {.features = kWin_CanMove, .state = last});
    dialog.LoadLayoutFromText("CDialog() { CProbe(width: 300, height: 200); }");
    EXPECT_EQ(dialog.GetContentScreenRect(), (CRectD{40, 60, 340, 260}));
}

// The editor's other parts may set one that writes commas.
TEST_F(LayoutGenerator, NumbersHaveAPointInEveryLocale)
{
    // Copied, since a later call of setlocale may overwrite the text that it returned.
    const std::string before = std::setlocale(LC_NUMERIC, nullptr);
    ASSERT_NE(std::setlocale(LC_NUMERIC, "German"), nullptr);
    ASSERT_STREQ(std::localeconv()->decimal_point, ",");
    // The number is quoted because the layout language has no fractions: it is passed on as text,
    // and GetDouble converts it.
    Examine("fraction: '0.25'", [](const CLayoutContext& context, const CView&) {
        EXPECT_EQ(context.GetDouble("fraction"), 0.25);
    });
    // The locale belongs to the whole process, so later tests would go on with the comma.
    std::setlocale(LC_NUMERIC, before.c_str());
}

TEST_F(LayoutGenerator, AWindowWithoutALayoutStaysClosed)
{
    CDialog dialog(nullptr, {});
    // An empty result means that no CError was thrown; exceptions of other types pass through to
    // the test.
    const auto getError = [](const std::function<void()>& load) {
        try {
            load();
        } catch (const CError& error) {
            return std::string(error.GetReportMessage().GetBytes());
        }
        return std::string();
    };
    EXPECT_EQ(getError([&] { dialog.LoadLayout("Twril.ulm"); }),
              "There is no window in the layout Twril.ulm.");
    EXPECT_NE(getError([&] { dialog.LoadLayoutFromText("CPane() { CDialog(); }"); }), "");
    EXPECT_EQ(getError([&] { dialog.LoadLayoutFromText("CDialog() { CProbe() }"); }),
              "There is a mistake in the layout text.");
    EXPECT_EQ(dialog.GetHWND(), nullptr);
    EXPECT_FALSE(dialog.IsEntered());
    // The failed loads must leave the same dialog usable. This text starts with a byte order mark,
    // which has to be accepted.
    dialog.LoadLayoutFromText(CString(L"\uFEFFCDialog() { CProbe(); }"));
    EXPECT_EQ(dialog.CountSubviews(), 1u);
}

TEST_F(LayoutGenerator, PropertiesHaveTheirTypes)
{
    // "none + 0" gives a property that exists but has no value; an unknown name alone would be an
    // error. Fallbacks are for missing properties: 'missing' gives -3, but 'nothing' gives 0 and
    // not 5, and 'number', which has no text, gives "" and not "fallback".
    Examine("number: 7, fraction: '0.25', label: 'Größe', name: 'Test/Name', code: 'abcd', nothing: none + 0",
            [](const CLayoutContext& context, const CView&) {
                EXPECT_EQ(context.GetInteger("number"), 7);
                EXPECT_EQ(context.GetInteger("missing", -3), -3);
                EXPECT_EQ(context.GetDouble("number"), 7);
                EXPECT_EQ(context.GetDouble("fraction"), 0.25);
                EXPECT_EQ(context.GetDouble("label"), 0);
                EXPECT_EQ(context.GetDouble("nothing", 5), 0);
                EXPECT_EQ(context.GetString("label"), CString(L"Größe"));
                EXPECT_EQ(context.GetString("code"), "abcd");
                EXPECT_EQ(context.GetString("number", "fallback"), "");
                EXPECT_EQ(context.GetItemId("name"), RegisterItemId("Test/Name"));
                EXPECT_EQ(context.GetItemId("number"), 7u);
                EXPECT_EQ(context.GetItemId("nothing", 5), 0u);
                EXPECT_FALSE(context.HasProperty("kView_Target"));
            });
}

TEST_F(LayoutGenerator, FlagsChangeTheirBits)
{
    // Single switches are applied on top of the set given as a whole: view_tabstop takes
    // kView_TabStop out of view_options again, and view_disabled adds its bit, as 5 counts as
    // true.
    Examine("window_features: kWin_CanClose, window_can_zoom: true, window_can_maximize: false,"
            "view_options: kView_Target + kView_TabStop, view_tabstop: false, view_disabled: 5",
            [](const CLayoutContext& context, const CView&) {
                EXPECT_EQ(GetLayoutWindowFeatures(context), kWin_CanClose);
                EXPECT_EQ(GetLayoutViewOptions(context), kView_Target | kView_Disabled);
                // The caller's .off wins over the text, which had set kView_Target.
                EXPECT_EQ(GetLayoutViewOptions(context, {.on = kView_Bullseye, .off = kView_Target}),
                          kView_Bullseye | kView_Disabled);
                EXPECT_EQ(GetLayoutViewBinding(context, {.fallback = kBind_Sizeable}), kBind_Sizeable);
            });
}

TEST_F(LayoutGenerator, SpecificNamesComeFirst)
{
    Examine("frame_size: 4, frame_size_x: 2, frame_size_left: 1, cell_size_y: 9, color1_c: 300, color1_b: 7",
            [](const CLayoutContext& context, const CView&) {
                // The sides are left, top, right and bottom. The left one takes the 1 under its
                // own name, the right one the 2 for x, and the other two the 4 for all.
                EXPECT_EQ(GetLayoutSides(context, "frame_size"), (CRectD{1, 4, 2, 4}));
                EXPECT_EQ(GetLayoutPair(context, "cell_size", {3, 3}), (CPointD{3, 9}));
                // 300 is capped at 255, so c turns 0x11 into 0xFF; b turns 0x33 into 0x07. The
                // channels without a property keep 0x80 and 0x22.
                EXPECT_EQ(GetLayoutColour(context, "color1", 0x80112233), 0x80FF2207u);
            });
}

TEST_F(LayoutGenerator, ErrorsLeaveNothingBehind)
{
    const auto window = CreateWindowFromLayout("CWindow(width: 100, height: 80);");
    ASSERT_NE(window, nullptr);
    s_examine = [](const CLayoutContext& context, const CView&) {
        if (context.GetFlag("fails"))
            throw std::runtime_error("no pane");
    };
    // The first probe is already built when the second one throws, so what was made by then has to
    // be taken away again to reach the count of 0 below.
    EXPECT_THROW(BuildLayoutIntoView("CPane() { CProbe(); CProbe(fails: true); }", *window),
                 std::runtime_error);
    EXPECT_THROW(BuildLayoutIntoView("CPane() { CProbe() }", *window), std::logic_error);
    // A window as the root can't go into a view; the answer is null and not an exception.
    EXPECT_EQ(BuildLayoutIntoView("CWindow() { CProbe(); }", *window), nullptr);
    EXPECT_EQ(window->CountSubviews(), 0u);

    EXPECT_NE(BuildLayoutIntoView("CPane() { CProbe(); }", *window), nullptr);
    EXPECT_EQ(window->CountSubviews(), 1u);
    EXPECT_EQ(CreateWindowFromLayout("CPane() { CWindow(); }"), nullptr);
    EXPECT_EQ(CreateWindowFromLayout(LoadLayoutText("Missing.ulm")), nullptr);
}

TEST_F(LayoutGenerator, MeasuresWithoutBuilding)
{
    const auto window = CreateWindowFromLayout("CWindow(width: 100, height: 80);");
    ASSERT_NE(window, nullptr);
    // The widest probe and two margins, 40 + 6, by two probes and two margins, 20 + 6.
    EXPECT_EQ(MeasureLayout("CPane(margin: 3) { CProbe(); CProbe(width: 40); }", *window), (CPointD{46, 26}));
    // Building throws on such a mistake, but measuring answers with a size of zero.
    EXPECT_EQ(MeasureLayout("CPane(", *window), CPointD());
    EXPECT_EQ(window->CountSubviews(), 0u);
}

TEST_F(LayoutGenerator, KnowsAllKindsOfWindows)
{
    // CWindow takes its type from window_style; the other classes bring their own.
    const struct {
        const char* text;
        uint32_t type;
    } cases[] = {
        {"CWindow(window_style: kWin_Toolbar);", kWin_Toolbar},
        {"CDialog();", kWin_Dialog},
        {"CPopup();", kWin_Popup},
        {"CDocumentWindow();", kWin_Document},
        {"CFloater();", kWin_Palette},
        {"CToolbar();", kWin_Toolbar},
        {"CAlert();", kWin_Alert},
    };
    for (const auto& c : cases) {
        const auto window = CreateWindowFromLayout(c.text);
        ASSERT_NE(window, nullptr) << c.text;
        EXPECT_EQ(window->GetType(), c.type) << c.text;
    }
}

// Whatever a text leaves out. Those of the plug-ins belong to their dialogs.
TEST_F(LayoutGenerator, BuildsEveryClassOfViewsFromItsNameAlone)
{
    const CProcess process;
    const auto window = CreateWindowFromLayout("CWindow(width: 300, height: 200);");
    for (const auto& [className, builder] : GetViewBuilders()) {
        if (className[0] != 'C' || className == "CSystemButton")  // the base of buttons isn't shown itself
            continue;
        const CString text = CString::FromUtf8(std::string(className) + "();");
        // Window builders have to be told apart, since BuildLayoutIntoView gives null for a window
        // even when its text is right.
        const bool isBuilt = dynamic_cast<CWindowBuilderBase*>(builder)
                                 ? CreateWindowFromLayout(text) != nullptr
                                 : BuildLayoutIntoView(text, *window) != nullptr;
        EXPECT_TRUE(isBuilt) << className;
    }
}
