/*
 * Checks the sizes of the zoom panel and of its combination with a progress bar, built directly or
 * from a layout text, and the menu that the panel opens. Default widths are static and outlast a
 * test, so the fixture sets them before each one, and a test that changes them must do so before
 * it builds its window.
 */
#include "controls/scroll/zoom_panel.h"

#include "controls/buttons/icon_button.h"
#include "controls/control_window.h"
#include "controls/menu/menu.h"
#include "controls/progress/progress_bar.h"
#include "controls/scroll/zoom_progress_combo.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_generator.h"
#include "windows/view/view_window.h"

using namespace Velmar;

namespace {

class ZoomPanels : public Controls {
protected:
    // Dialogs of other tests have chosen their own.
    ZoomPanels() { SetWidths(112, 120); }

    static void SetWidths(double panel, double progress)
    {
        CZoomPanel::SetDefaultWidth(panel);
        CZoomProgressCombo::SetDefaultWidth(progress);
    }
};

}  // namespace

TEST_F(ZoomPanels, HaveTheSizesThatTheApplicationWants)
{
    EXPECT_EQ(CZoomPanel::GetDefaultSize(true), (CPointD{112, 16}));
    EXPECT_EQ(CZoomPanel::GetDefaultSize(false), (CPointD{113, 18}));
    SetWidths(30, 80);
    // Outside a scroll gap the panel is one wider than its default, so the combination takes 31 +
    // 80 = 111.
    EXPECT_EQ(CZoomProgressCombo::GetDefaultSize(false), (CPointD{111, 18}));

    const auto built = CreateWindowFromLayout(
        "CWindow() { CZoomPanel(view_id: 'Test/Zoom', in_scroll_gap: true);"
        "    CZoomProgressCombo(view_id: 'Test/Both', width: kZoomCombo_DefaultWidth + 2); }");
    EXPECT_EQ(RectSize(built->FindViewById(RegisterItemId("Test/Zoom"))->GetFrame()), (CPointD{30, 16}));
    const auto* both = built->FindView<CZoomProgressCombo>(RegisterItemId("Test/Both"));
    // In the layout the default width stands for 30 + 80 = 110, and the added 2 make 112. The
    // panel keeps its 31, so the progress bar gets the rest.
    EXPECT_EQ(RectSize(both->GetFrame()), (CPointD{112, 18}));
    EXPECT_EQ(both->GetZoomPanel().GetFrame(), (CRectD{0, 0, 31, 18}));
    EXPECT_EQ(both->GetProgress().GetFrame(), (CRectD{32, 2, 111, 16}));
}

TEST_F(ZoomPanels, HaveRoomForTheirIconsInALargeInterface)
{
    // The host isn't handed to anything. It has to exist before the window is built, and being
    // declared first it also outlives it.
    class LargeHost : public CProcess {
        float GetUiScaleFactor() const override { return 2; }
    } host;
    const auto built = CreateWindowFromLayout("CWindow() { CZoomPanel(in_scroll_gap: true); }");
    for (const CObjID id : {kZoomPanel_DecButton, kZoomPanel_IncButton}) {
        const auto* button = built->FindView<CIconButton>(id);
        EXPECT_LE(button->GetMinimumSize().x, RectWidth(button->GetFrame()));
    }
}

// An open menu needs the keys, which other programs may take.
using ZoomPanelsDisplay = ZoomPanels;
TEST_F(ZoomPanelsDisplay, PopUpTheMenuOfTheirOwner)
{
    auto& panel = MakePane<CZoomPanel>(window, At({10, 100, 122, 116}, 7));
    CMenu menu(1);
    menu.Add<CCommandItem>("100%", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    const auto press = [&](double x, double y) {
        // The keys are posted before the press, because MouseDown doesn't return while the menu is
        // open. The menu then finds them in the queue and chooses its first item.
        PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_DOWN, 0);
        PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_RETURN, 0);
        CMouseEvent event({CPointD{x, y}, 0, GetTimeSeconds()}, kMouseButton_Primary, kMessage_MouseDown);
        panel.MouseDown(event);
        const bool hasOpened = menu.ClosedSince(event.time);
        panel.MouseDown(event);  // this press has closed the menu
        MSG message;
        // Where no menu has opened the two keys are still queued and would answer the next press.
        while (PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE)) {
        }
        return hasOpened;
    };
    EXPECT_FALSE(press(100, 8));
    panel.SetMenu(&menu);
    // The menu belongs to the part right of the buttons: 37 is too far left, 112 is just past the
    // panel, and 111, 15 is its last point.
    EXPECT_FALSE(press(37, 8));
    EXPECT_FALSE(press(112, 8));
    EXPECT_TRUE(press(111, 15));
    // A single report shows that the second press, with the same event time, did not open the menu
    // again.
    EXPECT_EQ(window.Take(), (Reports{{20, 0}}));
    panel.FindView<CIconButton>(kZoomPanel_IncButton)->Press();
    EXPECT_EQ(window.Take(), (Reports{{kZoomPanel_IncButton, 0}}));
    panel.Disable();
    EXPECT_FALSE(press(100, 8));
}
