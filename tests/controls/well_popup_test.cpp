#include "controls/choice/well_popup.h"

#include "control_window.h"

using namespace Velmar;

namespace {

class WellPopup : public Controls {
protected:
    void Mouse(UINT message, int x)
    {
        SendMessageW(window.GetHWND(), message, MK_LBUTTON, MAKELPARAM(x, 20));
    }

    // The well ends at 93.
    CWellPopup& popup = MakePane<CWellPopup>(window, At({10, 10, 110, 30}, 7));
};

}  // namespace

TEST_F(WellPopup, IsAButton)
{
    const Reports click = {{7, 0}};
    Mouse(WM_LBUTTONDOWN, 50);
    Mouse(WM_MOUSEMOVE, 100);
    Mouse(WM_LBUTTONUP, 100);
    EXPECT_EQ(window.Take(), Reports());
    Mouse(WM_RBUTTONDOWN, 50);
    Mouse(WM_MOUSEMOVE, 100);
    Mouse(WM_MOUSEMOVE, 92);
    Mouse(WM_RBUTTONUP, 92);
    EXPECT_EQ(window.Take(), click);
    EXPECT_TRUE(popup.Press());
    EXPECT_EQ(window.Take(), click);
    popup.Disable();
    EXPECT_FALSE(popup.Press());
    EXPECT_EQ(window.Take(), Reports());
}

TEST_F(WellPopup, HasAMenuBehindItsArrow)
{
    Mouse(WM_LBUTTONDOWN, 100);
    CMenu menu(1);
    menu.Add<CCommandItem>("Red", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    popup.SetMenu(&menu);
    PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_DOWN, 0);
    PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_RETURN, 0);
    Mouse(WM_LBUTTONDOWN, 100);
    EXPECT_EQ(window.Take(), (Reports{{20, 0}}));
}
