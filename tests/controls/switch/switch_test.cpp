#include "controls/switch/switch_pane.h"

#include "controls/control_window.h"
#include "controls/switch/switch_popup.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_generator.h"

using namespace Velmar;

namespace {

class Switch : public Controls {
protected:
    // Which cases show, such as "-+-".
    std::string GetShown() const
    {
        std::string shown;
        for (uint32_t number = 1; number <= pane->CountCases(); ++number)
            shown += pane->GetCase(number)->IsShown() ? '+' : '-';
        return shown;
    }

    std::unique_ptr<CWindow> built = CreateWindowFromLayout(
        "CWindow() { CSwitchPopup(view_id: 'Test/Popup', switch_id: 'Test/Switch');"
        "    CSwitchPane(view_id: 'Test/Switch', case_id: 'Test/B') { CPane(view_id: 'Test/Bystander');"
        "        CCasePane(view_id: 'Test/A', title: 'First');"
        "        CCasePane(view_id: 'Test/B', title: '$$$/Test/Second=Second');"
        "        CCasePane(view_id: 'Test/C'); } }");
    CSwitchPane* pane = built->FindView<CSwitchPane>(RegisterItemId("Test/Switch"));
    CSwitchPopup* popup = built->FindView<CSwitchPopup>(RegisterItemId("Test/Popup"));
};

}  // namespace

TEST_F(Switch, ShowsOneCase)
{
    EXPECT_EQ(GetShown(), "-+-");
    EXPECT_EQ(pane->GetCurrentCase()->GetTitle(), "Second");
    pane->ShowCaseByNumber(3);
    EXPECT_EQ(GetShown(), "--+");
    EXPECT_EQ(pane->GetCurrentCaseId(), RegisterItemId("Test/C"));
    pane->ShowCaseById(RegisterItemId("Test/A"));
    EXPECT_EQ(GetShown(), "+--");
    for (const CObjID unknown : {CObjID(), RegisterItemId("Test/Bystander")}) {
        pane->ShowCaseById(unknown);
        EXPECT_EQ(GetShown(), "---");
        EXPECT_EQ(pane->GetCurrentCaseNumber(), 0u);
    }
    EXPECT_TRUE(built->FindViewById(RegisterItemId("Test/Bystander"))->IsShown());
}

TEST_F(Switch, FollowsItsPopup)
{
    EXPECT_EQ(popup->CountItems(), 3u);
    EXPECT_EQ(popup->GetChosenItem()->text, "Second");
    SendMessageW(popup->GetControlWindow(), CB_SETCURSEL, 0, 0);
    popup->HandleNotification(CBN_SELENDOK);
    EXPECT_EQ(GetShown(), "+--");
    pane->ShowCaseByNumber(3);
    popup->SyncChoice();
    EXPECT_EQ(popup->GetChoice(), 3u);
}
