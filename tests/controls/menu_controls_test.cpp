/*
 * Opens a menu from a menu bar pane and another from a flyout pane with real mouse clicks, and
 * checks that both choices reach the window as reports. One thread plays the user while the main
 * thread shows the window and runs events until two reports are in.
 */
#include "controls/menu/menu_bar_pane.h"
#include "controls/menu/menu_popup.h"

#include "control_window.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "support/screen.h"

#include <thread>

using namespace Velmar;

TEST(MenuControlsDisplay, PopUpTheirMenus)
{
    CProcess process;
    CControlWindow window;
    window.SetTitle("Menus");

    CMenuBar bar;
    bar.Add("File", kMenu_File);
    CMenu& edit = bar.Add("Edit", kMenu_Edit, kMenuItem_DefaultEnabled);
    edit.Add<CCommandItem>("Copy", kCommand_Copy, CKeyCommand(), kMenuItem_DefaultEnabled);
    bar.Update();
    const CFont font = CDrawTools::Get().GetFont(kFont_UI);
    MakePane<CMenuBarPane>(window, ViewPlacement{.frame = {0, 0, 400, 23}}, font).SetMenuBar(&bar);

    CMenu menu(1);
    menu.Add<CCommandItem>("Options...", 5, CKeyCommand(), kMenuItem_DefaultEnabled);
    auto& flyout = MakePane<CFlyoutPopup>(window, ViewPlacement{.frame = {360, 40, 378, 53}},
                                          MenuAnchor{.ofControl = {1, 1}, .ofMenu = {1, 0}});
    flyout.SetMenu(&menu);

    // The clicks need their own thread, because Windows keeps the thread that opens a menu in a
    // loop until the menu closes.
    std::thread person([&] {
        const HWND native = WaitForWindow(L"Menus");
        const auto choose = [&](POINT place) {
            ClientToScreen(native, &place);
            ClickAt(place);
            const RECT frame = WaitForMenu();
            ClickAt({frame.left + 20, frame.top + 10});
            // Without this wait the next WaitForMenu could find the old menu, which is still
            // closing.
            WaitFor([] { return !FindWindowW(L"#32768", nullptr); });
            return frame;
        };
        choose({95, 10});
        const RECT frame = choose({370, 45});
        // The flyout's lower right corner, {1, 1} in its anchor, where the menu's upper right
        // corner {1, 0} should lie.
        POINT corner = {378, 53};
        ClientToScreen(native, &corner);
        EXPECT_NEAR(frame.right, corner.x, 2);
        EXPECT_NEAR(frame.top, corner.y, 2);
    });
    window.Show();
    Reports reports;
    while (reports.size() < 2) {
        process.RunEventStep(0);
        const Reports more = window.Take();
        reports.insert(reports.end(), more.begin(), more.end());
    }
    person.join();
    EXPECT_EQ(reports, (Reports{{kCommand_Copy}, {5}}));
}
