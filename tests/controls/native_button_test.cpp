/*
 * Checks the buttons that are panes with a native Windows control inside. Clicks go to the control
 * by SendMessageW, which returns once they are handled, so the window's reports can be read
 * straight after. Other tests change the pane, its parent or its window and check that the control
 * follows in place, visibility, enabling and parent. The window's choice of default, cancel and
 * Enter button is checked along the way.
 */
#include "controls/buttons/native_button.h"

#include "controls/control_window.h"
#include "drawing/port/memory_port.h"
#include "drawing/skin/widget_skin.h"

using namespace Velmar;

namespace {

class NativeButtons : public Controls {
protected:
    // As the system reports a click.
    static void Click(CSystemButton& button) { SendMessageW(button.GetControlWindow(), BM_CLICK, 0, 0); }
};

}  // namespace

TEST_F(NativeButtons, PushButtonsSendTheirCommand)
{
    auto& button = MakePane<CPushButton>(window, At({10, 10, 90, 36}, 5), font, "&Load...");
    EXPECT_EQ(button.GetHotKey(), 'L');
    Click(button);
    // Making a push button the target presses it, which accounts for the second report.
    EXPECT_TRUE(button.TakeTarget());
    EXPECT_EQ(window.Take(), (Reports{{5, 0}, {5, 0}}));

    button.SetNativeText("Load");
    EXPECT_EQ(button.GetHotKey(), 0u);
    button.Disable();
    // A disabled button refuses the press and reports nothing, and its control is disabled with
    // it.
    EXPECT_FALSE(button.Press());
    EXPECT_FALSE(IsWindowEnabled(button.GetControlWindow()));
    EXPECT_EQ(window.Take(), Reports{});
}

// A button that shows the colour which it lets the user choose.
TEST_F(NativeButtons, MayHaveALookOfTheirOwn)
{
    constexpr uint32_t kOrange = 0xFF8000, kGrey = 0x808080;
    auto& button = MakePane<CPushButton>(window, At({10, 10, 50, 36}, 5), font, "");
    const auto getColour = [&](int x, int y) {
        MemoryPort port;
        // Only the port's DC is filled in. The enabled state handed to the painter must come from
        // the pane, not from this request.
        DRAWITEMSTRUCT request = {};
        request.hDC = port.GetDC();
        button.DrawItem(request);
        return port.GetPixel(x, y);
    };
    const uint32_t usual = getColour(20, 13);
    button.SetCustomPainter(
        [&](CPushButton&, CSystemPort& port, const CRectD& rect, const WidgetState& state) {
            const CBrush sample(state.enabled ? kOrange : kGrey);
            // The button is 40 by 26, so the sample covers x 4 to 35 and y 4 to 21. That makes
            // (35, 21) its last pixel and (36, 22) the first one outside.
            port.DrawRect({rect.left + 4, rect.top + 4, rect.right - 4, rect.bottom - 4}, &sample);
        });
    EXPECT_EQ(getColour(35, 21), kOrange);
    EXPECT_EQ(getColour(36, 22), button.GetBackgroundBrush().GetColour() & 0xFFFFFF);
    button.Disable();
    EXPECT_EQ(getColour(20, 13), kGrey);
    button.Enable();
    Click(button);
    EXPECT_EQ(window.Take(), (Reports{{5, 0}}));
    // An empty painter brings the usual look back.
    button.SetCustomPainter({});
    EXPECT_EQ(getColour(20, 13), usual);
}

TEST_F(NativeButtons, CheckBoxesToggleAndReport)
{
    auto& box = MakePane<CCheckButton>(window, At({10, 10, 90, 26}, 5), font, "Colour", kNeutral);
    EXPECT_EQ(box.GetValue(), kNeutral);
    Click(box);
    Click(box);
    // From neutral the first click turns the box on and the second turns it off. The third value
    // of a report is the new state, the two after it the state before.
    EXPECT_EQ(window.Take(), (Reports{{5, kValue_Committed, kOn, kNeutral, kNeutral},
                                      {5, kValue_Committed, kOff, kOn, kOn}}));
    EXPECT_TRUE(box.CanTabTo());

    // Other programs see and set its state.
    const HWND native = box.GetControlWindow();
    // The native messages must agree with the pane both ways. 3 counts as on and is read back just
    // as 1 is.
    struct {
        WPARAM sent;
        EButtonValue value;
    } cases[] = {{1, kOn}, {3, kOn}, {2, kNeutral}, {0, kOff}};
    for (const auto& c : cases) {
        SendMessageW(native, BM_SETCHECK, c.sent, 0);
        EXPECT_EQ(box.GetValue(), c.value) << c.sent;
        EXPECT_EQ(SendMessageW(native, BM_GETCHECK, 0, 0), c.value);
    }
}

TEST_F(NativeButtons, RadioButtonsLeaveTheChoiceToTheirOwner)
{
    auto& button = MakePane<CRadioButton>(window, At({10, 10, 90, 26}, 5), font, "&Odd Lines");
    Click(button);
    // The click is only reported. Turning the button on is left to the owner, who calls SetValue.
    EXPECT_EQ(window.Take(), (Reports{{5, 0}}));
    EXPECT_FALSE(button.IsOn());
    EXPECT_FALSE(button.CanTabTo());
    button.SetValue(kOn);
    // The Tab key reaches a radio button only while it is on.
    EXPECT_TRUE(button.CanTabTo());
    // A radio button has no third state, so neutral becomes off.
    button.SetValue(kNeutral);
    EXPECT_EQ(button.GetValue(), kOff);
}

TEST_F(NativeButtons, EnterAndEscapeFindTheirButtons)
{
    auto& ok =
        MakePane<CPushButton>(window, At({10, 10, 90, 36}, 1), font, "OK", PushButtonRole{.isDefault = true});
    auto& cancel = MakePane<CPushButton>(window, At({10, 40, 90, 66}, 2), font, "Cancel",
                                         PushButtonRole{.isCancel = true});
    auto& load = MakePane<CPushButton>(window, At({10, 70, 90, 96}, 3), font, "Load");
    EXPECT_EQ(window.GetCancelButton(), &cancel);

    load.BecomeTarget(true);
    // A plain push button that is the target takes Enter for itself. The cancel button does not,
    // so Enter goes back to the default one.
    EXPECT_EQ(window.GetEnterButton(), &load);
    cancel.BecomeTarget(true);
    EXPECT_EQ(window.GetEnterButton(), &ok);

    // The window must drop its pointer to the default button when that is destroyed.
    delete &ok;
    EXPECT_EQ(window.GetEnterButton(), nullptr);
}

TEST_F(NativeButtons, TheNativeWindowFollowsThePane)
{
    auto& frame = MakePane<CPane>(window, At({20, 20, 220, 120}, 1));
    auto& button = MakePane<CPushButton>(frame, At({10, 10, 90, 36}, 2), font, "Load");
    const HWND native = button.GetControlWindow();
    const auto getPlace = [&] {
        RECT rect;
        GetWindowRect(native, &rect);
        // Turns the two corners from screen to window coordinates, so they compare with the
        // frames: 20 + 10 = 30 on the left, 20 + 90 = 110 on the right.
        MapWindowPoints(nullptr, window.GetHWND(), reinterpret_cast<POINT*>(&rect), 2);
        return CRectD(ToDoubleRect(rect));
    };
    // Reads the control's own style, because IsWindowVisible depends on the parent windows too.
    const auto isShown = [&] { return (GetWindowLongPtrW(native, GWL_STYLE) & WS_VISIBLE) != 0; };
    EXPECT_EQ(getPlace(), (CRectD{30, 30, 110, 56}));
    EXPECT_TRUE(isShown());

    frame.SetFrame({40, 20, 240, 120});
    EXPECT_EQ(getPlace(), (CRectD{50, 30, 130, 56}));
    // The parent is 200 wide, so a button at 300 is wholly clipped. Its control is parked at 4096
    // and hidden.
    button.SetFrame({300, 10, 380, 36});
    EXPECT_EQ(getPlace().left, 4096) << "nothing of it shows";
    EXPECT_FALSE(isShown());
    button.SetFrame({10, 10, 90, 36});
    EXPECT_TRUE(isShown());

    frame.Hide();
    EXPECT_FALSE(isShown());
    frame.Show();
    EXPECT_TRUE(isShown());

    window.Deactivate();
    EXPECT_FALSE(IsWindowEnabled(native));
    window.Activate();
    EXPECT_TRUE(IsWindowEnabled(native));
    frame.Disable();
    EXPECT_FALSE(IsWindowEnabled(native));

    // Dispose destroys the control but not the pane, which still has to be deleted.
    button.Dispose();
    EXPECT_FALSE(IsWindow(native));
    delete &button;
}

TEST_F(NativeButtons, TheNativeWindowShowsAllOfItselfBetweenPixels)
{
    auto& button = MakePane<CPushButton>(window, At({10, 10, 90, 36}, 5), font, "Load");
    // Fractional edges such as 10.7 to 91.4 have to be rounded alike for the control's size and
    // its clipping region. Otherwise a row or column of pixels would be cut off.
    for (const double left : {20.0, 10.3, 10.7}) {
        for (const double width : {80.0, 80.3, 80.7}) {
            button.SetFrame({left, left, left + width, left + 26.4});
            RECT native{}, shown{};
            GetClientRect(button.GetControlWindow(), &native);
            GetWindowRgnBox(button.GetControlWindow(), &shown);
            EXPECT_EQ(ToDoubleRect(shown), ToDoubleRect(native)) << left << ", " << width;
        }
    }
}

TEST_F(NativeButtons, GoWithTheirPaneToAnotherWindow)
{
    auto& pane = MakePane<CPane>(window, At({10, 10, 200, 60}, 1));
    auto& button =
        MakePane<CPushButton>(pane, At({0, 0, 80, 20}, 2), font, "OK", PushButtonRole{.isDefault = true});
    {
        CControlWindow next;
        next.Show();
        next.Activate();
        // Moves the pane without removing it from the first window. The control gets a new native
        // parent, and the role of default button changes windows with it.
        next.AppendSubview(&pane);
        EXPECT_EQ(button.GetWindow(), &next);
        EXPECT_EQ(GetParent(button.GetControlWindow()), next.GetHWND());
        EXPECT_TRUE(IsWindowVisible(button.GetControlWindow()));
        EXPECT_EQ(next.GetDefaultButton(), &button);
        EXPECT_EQ(window.GetDefaultButton(), nullptr);

        // Taken out before next is destroyed, since pane and button are used again below.
        next.RemoveSubview(&pane);
        EXPECT_EQ(button.GetWindow(), nullptr);
        EXPECT_FALSE(button.IsVisible());
    }
    window.AppendSubview(&pane);
    EXPECT_TRUE(IsWindowVisible(button.GetControlWindow())) << "it has outlived the window in between";
}
