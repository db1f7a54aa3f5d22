#include "controls/buttons/icon_button_drop_down.h"

#include "controls/control_window.h"
#include "foundation/run/message.h"

using namespace Velmar;

namespace {

class CustomButtons : public Controls {
protected:
    // Goes down inside and moves to the given points of the window; there the button is released.
    void Drag(std::initializer_list<POINT> points)
    {
        SendMessageW(window.GetHWND(), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(20, 20));
        POINT last = {20, 20};
        for (const POINT& point : points) {
            SendMessageW(window.GetHWND(), WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(point.x, point.y));
            last = point;
        }
        SendMessageW(window.GetHWND(), WM_LBUTTONUP, 0, MAKELPARAM(last.x, last.y));
    }
    static bool PressSpace(CView& view)
    {
        CKeyboardMessage message(WM_KEYDOWN, VK_SPACE, 0, false);
        return view.HandleKey(message);
    }
};

const CRectD kPlace = {10, 10, 50, 40};

}  // namespace

TEST_F(CustomButtons, ClickWhenReleasedInside)
{
    auto& button = MakePane<CCustomButton>(window, At(kPlace, 5));
    Drag({});
    Drag({{100, 20}});
    Drag({{100, 20}, {30, 30}});
    EXPECT_EQ(window.Take(), (Reports{{5, 0}, {5, 0}}));
    button.Disable();
    Drag({});
    EXPECT_EQ(window.Take(), Reports());
}

TEST_F(CustomButtons, CheckButtonsReportTheirValue)
{
    auto& button = MakePane<CCustomButton>(window, At(kPlace, 5), kCheckButton, kNeutral);
    Drag({});
    EXPECT_EQ(button.GetValue(), kOn);
    EXPECT_EQ(window.Take(), (Reports{{5, kValue_Committed, kOn, kNeutral, kNeutral}}));
}

TEST_F(CustomButtons, SpacePressesTheTargetButNotOnComingBack)
{
    auto& button = MakePane<CButton>(window, At(kPlace, 5, kView_TabStop), CButtonGraphic());
    EXPECT_FALSE(PressSpace(button));
    button.BecomeTarget(true);
    EXPECT_TRUE(PressSpace(button));
    EXPECT_EQ(window.Take(), (Reports{{5, 0}}));

    window.Deactivate();
    window.Activate();
    EXPECT_FALSE(PressSpace(button));
    EXPECT_TRUE(PressSpace(button));
    EXPECT_EQ(window.Take(), (Reports{{5, 0}}));
}

TEST_F(CustomButtons, AreAsLargeAsTheirFaceOrIcon)
{
    const CStateIcon icon("ZoomPlus.png");
    struct {
        ButtonStyle style;
        CPointD size;
        CPointD iconSize;
    } cases[] = {
        {ButtonStyle::Plain, {26, 23}, {18.5, 19.5}},
        {ButtonStyle::Tool, {27, 23}, {18.5, 18.5}},
        {ButtonStyle::Disclosure, {17, 16}, {16.5, 16.5}},
    };
    ASSERT_EQ(icon.GetWidth(), 14);
    for (const auto& c : cases) {
        const CButtonGraphic graphic(c.style);
        EXPECT_EQ(MakePane<CButton>(window, At(kPlace, 5), graphic).GetMinimumSize(), c.size);
        EXPECT_EQ(MakePane<CIconButton>(window, At(kPlace, 5), graphic, icon).GetMinimumSize(), c.iconSize);
    }
}

TEST_F(CustomButtons, DropDownsPopUpTheirMenuInPlaceOfAClick)
{
    auto& button = MakePane<CIconButtonDropDown>(window, At(kPlace, 5), CButtonGraphic(), CStateIcon());
    Drag({});
    EXPECT_EQ(window.Take(), Reports());

    CMenu menu(1);
    menu.Add<CCommandItem>("Red", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    button.SetMenu(&menu);
    PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_DOWN, 0);
    PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_RETURN, 0);
    Drag({});
    EXPECT_EQ(window.Take(), (Reports{{20, 0}}));
}
