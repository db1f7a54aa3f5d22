#include "controls/native/system_pane.h"

#include "controls/control_window.h"
#include "controls/text/edit_string.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "support/held_keys.h"

using namespace Velmar;

namespace {

class NativePanes : public Controls {};

}  // namespace

TEST_F(NativePanes, TellTheirContentWhatHappens)
{
    auto& field = MakePane<CEditString>(window, At({10, 10, 90, 32}, 6), font);
    auto& pane = MakePane<CSystemPane>(window, At({10, 40, 90, 90}, 7));
    auto& last = MakePane<CEditString>(window, At({10, 100, 90, 122}, 8), font);
    EXPECT_FALSE(pane.CanTabTo());

    std::string told;
    pane.SetContent({.activate = [&](bool active) { told += active ? "active " : "inactive "; },
                     .isTabStop = [] { return true; },
                     .takeFocus = [&](bool forward) { return told += forward ? "focus " : "last ", true; },
                     .loseFocus = [&] { told += "lost "; }});
    field.TakeFocus();
    EXPECT_EQ(field.FindNextTabStop(nullptr, true), &pane);
    const auto pressTab = [](CView& view) {
        CKeyboardMessage tab(WM_CHAR, VK_TAB, 1, false);
        EXPECT_TRUE(view.HandleKey(tab));
        EXPECT_FALSE(view.IsTarget());
    };
    pressTab(field);
    CCommandMessage copy(kCommand_Copy);
    EXPECT_TRUE(pane.HandleCommand(copy)) << "the content copies by its own keys";
    pressTab(pane);
    {
        const HeldKeys shift = {VK_SHIFT};
        pressTab(last);
        pressTab(pane);
    }
    window.Deactivate();
    window.Activate();
    EXPECT_EQ(std::exchange(told, ""), "focus lost last lost inactive active ");

    // Tab leads out of the content, and to its other end when there is nothing else.
    pane.TakeFocus();
    EXPECT_TRUE(pane.FocusFirstTabStop(true));
    EXPECT_TRUE(last.IsTarget());
    pane.TakeFocus();
    EXPECT_TRUE(pane.FocusFirstTabStop(false));
    EXPECT_TRUE(field.IsTarget());
    pane.TakeFocus();
    field.Disable();
    last.Disable();
    window.SetTargetOptions(true, true, false);  // no tab stop either
    EXPECT_TRUE(pane.FocusFirstTabStop(false));
    EXPECT_TRUE(pane.IsTarget());
    EXPECT_EQ(told, "focus focus focus last ");
    pane.SetContent({});  // the window closes after "told" has gone
}
