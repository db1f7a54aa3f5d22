#include "controls/buttons/icon_button_drop_down.h"

#include "controls/control_window.h"
#include "foundation/ident/identifiers.h"
#include "foundation/run/message.h"
#include "layout/build/layout_generator.h"
#include "windows/view/view_window.h"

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

// A face that an engineer has made.
class CRoundGraphic : public CButtonGraphic {
public:
    void Draw(CSystemPort& port) const override
    {
        const CBrush fill(GetState() == CStateIcon::kPressed ? 0x808080 : 0xFFFFFF);
        port.DrawEllipse(GetRect(), &fill);
    }
    bool NeedsBackground() const override { return true; }
    CPointD GetMinimumContentSize() const override { return {40, 41}; }
};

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
    auto& button = MakePane<CCustomButton>(window, At(kPlace, 5, kView_TabStop));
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

TEST_F(CustomButtons, TakeFacesThatAreRegistered)
{
    RegisterButtonGraphicStyle("CRoundGraphic", MakeButtonGraphic<CRoundGraphic>);
    const auto getSizes = [] {
        const auto built = CreateWindowFromLayout(
            "CWindow() { CButton(view_id: 'Test/Round', button_style_class: 'CRoundGraphic');"
            "            CButton(view_id: 'Test/Other', button_style_class: 'CUnknownGraphic'); }");
        const auto getSize = [&](const char* id) {
            return RectSize(built->FindViewById(RegisterItemId(id))->GetFrame());
        };
        return std::pair(getSize("Test/Round"), getSize("Test/Other"));
    };
    const CPointD plain = {22, 18};
    const CPointD round = {40, 41};
    EXPECT_EQ(getSizes(), std::pair(round, plain));
    const auto other = CButtonGraphic::CreateByName("CUnknownGraphic", MakeButtonGraphic<CRoundGraphic>);
    EXPECT_EQ(other->GetMinimumContentSize(), round);
    UnregisterButtonGraphicStyle("CRoundGraphic");
    EXPECT_EQ(getSizes(), std::pair(plain, plain));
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
        const auto makeGraphic = [&] { return std::make_unique<CButtonGraphic>(c.style); };
        EXPECT_EQ(MakePane<CButton>(window, At(kPlace, 5), makeGraphic()).GetMinimumSize(), c.size);
        auto& button = MakePane<CIconButton>(window, At(kPlace, 5), makeGraphic(), CStateIcon());
        button.SetIcon(icon);
        EXPECT_EQ(button.GetMinimumSize(), c.iconSize);
    }
}

namespace {

class CDarkApplication : public CProcess {
public:
    float GetBaseScaleFactor() const override { return 0.3f; }
};

}  // namespace

TEST_F(CustomButtons, LayoutsMayHaveAnotherIconForADarkGround)
{
    const auto getWidth = [&](const char* layout) {
        return BuildLayoutIntoView(layout, window)->GetMinimumSize().x;
    };
    constexpr const char* kPlus = "CIconButton(icon: 'ZoomPlus.png');";
    constexpr const char* kEither = "CIconButton(icon: 'ZoomPlus.png', icon_dbg: 'Tb2FlyoutShape.png');";
    const double plus = getWidth(kPlus);
    const double shape = getWidth("CIconButton(icon: 'Tb2FlyoutShape.png');");
    ASSERT_NE(plus, shape);
    EXPECT_EQ(getWidth(kEither), plus);
    const CDarkApplication application;
    EXPECT_EQ(getWidth(kEither), shape);
    EXPECT_EQ(getWidth(kPlus), plus);
}

// An open menu needs the keys, which other programs may take.
using CustomButtonsDisplay = CustomButtons;
TEST_F(CustomButtonsDisplay, DropDownsPopUpTheirMenuInPlaceOfAClick)
{
    auto& button = MakePane<CIconButtonDropDown>(window, At(kPlace, 5, kView_TabStop),
                                                 std::make_unique<CButtonGraphic>(), CStateIcon());
    Drag({});
    EXPECT_EQ(window.Take(), Reports());

    CMenu menu(1);
    menu.Add<CCommandItem>("Red", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    button.SetMenu(&menu);
    button.BecomeTarget(true);
    constexpr LPARAM kSpaceKey = 0x390001;
    for (const bool withMouse : {true, false}) {
        if (!withMouse)
            PostMessageW(window.GetHWND(), WM_CHAR, ' ', kSpaceKey);  // as the system does before the press
        PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_DOWN, 0);
        PostMessageW(window.GetHWND(), WM_KEYDOWN, VK_RETURN, 0);
        if (withMouse)
            Drag({});
        else
            SendMessageW(window.GetHWND(), WM_KEYDOWN, VK_SPACE, kSpaceKey);
        EXPECT_EQ(window.Take(), (Reports{{20, 0}}));
        Sleep(20);  // a press at the same moment would count as the one that has closed the menu
    }
}
