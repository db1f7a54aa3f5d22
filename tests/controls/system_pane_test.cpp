#include "controls/native/system_pane.h"

#include "controls/control_window.h"
#include "controls/text/edit_string.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"

using namespace Velmar;

namespace {

class NativePanes : public Controls {};

}  // namespace

TEST_F(NativePanes, TellTheirContentWhatHappens)
{
    auto& field = MakePane<CEditString>(window, At({10, 10, 90, 32}, 6), font);
    auto& pane = MakePane<CSystemPane>(window, At({10, 40, 90, 90}, 7));
    EXPECT_FALSE(pane.CanTabTo());

    std::string told;
    pane.SetContent({.activate = [&](bool active) { told += active ? "active " : "inactive "; },
                     .isTabStop = [] { return true; },
                     .takeFocus = [&] { return told += "focus ", true; },
                     .loseFocus = [&] { told += "lost "; }});
    field.TakeFocus();
    EXPECT_EQ(field.FindNextTabStop(nullptr, true), &pane);
    EXPECT_TRUE(pane.TakeFocus());
    CCommandMessage copy(kCommand_Copy);
    EXPECT_TRUE(pane.HandleCommand(copy)) << "the content copies by its own keys";
    field.TakeFocus();
    window.Deactivate();
    window.Activate();
    EXPECT_EQ(told, "focus lost inactive active ");
}
