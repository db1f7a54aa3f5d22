// Whoever hears of a control may delete it, close its window or show an alert, which closes popups.

#include "controls/alert/message_alert.h"
#include "controls/buttons/icon_button_drop_down.h"
#include "controls/choice/combo_box.h"
#include "controls/choice/radio_popup.h"
#include "controls/choice/well_popup.h"
#include "controls/control_window.h"
#include "controls/menu/menu_bar_pane.h"
#include "controls/menu/menu_popup.h"
#include "controls/scroll/zoom_panel.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/event.h"
#include "foundation/run/message.h"
#include "layout/build/layout_generator.h"
#include "sheets/list/list_box.h"
#include "windows/popup/popup.h"

#include <functional>

using namespace Velmar;

namespace {

// Calls one function for each command, value message or other message that reaches it, except
// kMessage_DisposePane. The call may delete this very window, so afterwards the handlers read no
// member and use just the message or a constant.
class CHearingWindow : public CControlWindow {
public:
    explicit CHearingWindow(const std::function<void()>& hear)
        : m_hear(hear)
    {
    }

    bool HandleCommand(CCommandMessage& message) override
    {
        if (message.GetWhat() != kMessage_DisposePane)
            m_hear();
        return message.GetWhat() != kWindow_CloseBox;
    }
    bool HandleValueMessage(CValueMessage&) override
    {
        m_hear();
        return true;
    }
    bool HandleOtherMessage(CMessage&) override  // a pane has scrolled
    {
        m_hear();
        return true;
    }

private:
    // A reference, so the function itself survives when it deletes the window that is calling it.
    // Whoever makes the window has to keep the function until the window is gone.
    const std::function<void()>& m_hear;
};

void Mouse(HWND window, UINT message, int x, int y)
{
    // At the release no button is held any more, so that message carries 0.
    SendMessageW(window, message, message == WM_LBUTTONUP ? 0 : MK_LBUTTON, MAKELPARAM(x, y));
}

// Press, two moves and release at one height: from x 20 with a distance of 40, the moves go to 40
// and 60. Each message is handled before the next is sent. Once a report has destroyed the window,
// the remaining ones fail without effect.
void Drag(HWND window, int x, int y, int distance)
{
    Mouse(window, WM_LBUTTONDOWN, x, y);
    Mouse(window, WM_MOUSEMOVE, x + distance / 2, y);
    Mouse(window, WM_MOUSEMOVE, x + distance, y);
    Mouse(window, WM_LBUTTONUP, x + distance, y);
}

// A drag over no distance, so two moves at the same point come between press and release.
void Click(HWND window, int x, int y)
{
    Drag(window, x, y, 0);
}

void ClickInPopup(int x, int y)
{
    // A report may already have closed the popup, and then there is nothing to click in. The drag
    // of 30 gives a slider in the popup moves as well as a press.
    if (auto* popup = CPopup::GetLast())
        Drag(popup->GetHWND(), x, y, 30);
}

void Type(HWND field, WPARAM character)
{
    SendMessageW(field, WM_CHAR, character, 1);
}

// The first item of the menu that comes up next.
void ChooseFirstItem(HWND window)
{
    // Posted, not sent, so that the keys wait in the queue for the menu's loop. Callers do this
    // before the click that opens the menu, because a menu that runs inside that click would
    // otherwise get no keys.
    for (const WPARAM key : {VK_DOWN, VK_RETURN})
        PostMessageW(window, WM_KEYDOWN, key, 1);
}

HWND GetField(HWND window)
{
    // Looks at direct children only and gives null when none of them is a field.
    return FindWindowExW(window, nullptr, L"EDIT", nullptr);
}

// Does it to a field whose text has changed.
void WhileEditing(HWND window, void (*act)(CView& field))
{
    Type(GetField(window), '7');
    // The typed character may already have led to a report that removed the field, so it is looked
    // up afresh and acted on only if found.
    if (auto* control = CNativeControl::FromHandle(GetField(window)))
        act(control->GetControlPane());
}

// One row of the table: a layout to build and what the user does to it. The action is a plain
// function pointer, so its lambda can capture nothing and has to find everything from the window's
// handle.
struct ControlCase {
    // Ends up in the name of the test, so it has to be unique and made of letters and digits.
    const char* name;
    const char* layout;  // the control lies in the window's corner
    void (*use)(HWND window);

    // GoogleTest finds this through the type of its argument and then prints the name instead of
    // the raw bytes.
    friend void PrintTo(const ControlCase& control, std::ostream* stream) { *stream << control.name; }
};

// Two fields in one pane, so that disabling or hiding the pane affects both and a click can lead
// from one to the other.
const char kTwoFields[] = "CPane(view_id: 8, view_options: kView_Target) {"
                          "    CEditString(width: 80, height: 20, view_id: 9);"
                          "    CEditNumber(width: 80, height: 20, view_id: 10);"
                          "}";

const ControlCase kControls[] = {
    {"WindowThatIsMoved", "CPane(width: 80, height: 20);",
     [](HWND window) {
         // The two messages enclose the move as the system does when a user drags a window. MoveTo
         // then moves it once more from the program's side.
         SendMessageW(window, WM_ENTERSIZEMOVE, 0, 0);
         SetWindowPos(window, nullptr, 120, 110, 300, 200, SWP_NOZORDER | SWP_NOACTIVATE);
         SendMessageW(window, WM_EXITSIZEMOVE, 0, 0);
         // The first move may have been reported and the window deleted, so it is looked up from
         // its handle.
         if (auto* moved = CWindow::FromNativeWindow(window))
             moved->MoveTo({130, 120});
     }},
    {"Slider", "CTarvikSlider(width: 113, height: 12, slider_maximum: 100);",
     [](HWND window) { Drag(window, 20, 5, 40); }},
    {"Dial", "CAngleSlider(slider_maximum: 360);", [](HWND window) { Drag(window, 10, 10, 20); }},
    {"EditSlider", "CEditSlider(slider_maximum: 100);",
     [](HWND window) {
         // Tries both ways to a value: typing with Return, then a drag at y 30.
         Type(GetField(window), '7');
         Type(GetField(window), '\r');
         Drag(window, 20, 30, 40);
     }},
    {"PopupSlider", "CPopupSlider(width: 30, height: 20, slider_maximum: 100);",
     [](HWND window) {
         Click(window, 10, 10);
         ClickInPopup(20, 12);
     }},
    {"EditPopupSlider", "CEditPopupSlider(width: 100, height: 22, slider_maximum: 100);",
     [](HWND window) {
         Click(window, 90, 10);
         ClickInPopup(20, 12);
     }},
    {"SizeBar",
     "CPane(placement: place_row) { CPane(view_id: 8, width: 50, height: 40);"
     "    CVerticalSizeBar(left_id: 8, right_id: 9, height: 40); CPane(view_id: 9, width: 50, height: 40); }",
     [](HWND window) { Drag(window, 53, 20, 20); }},
    {"SizeBox", "CSizeBox(width: 16, height: 16);",
     [](HWND window) {
         if (auto* sized = CWindow::FromNativeWindow(window))
             sized->SetFeatures(sized->GetFeatures() | kWin_CanSize | kWin_LiveResize);
         Drag(window, 8, 8, 20);
     }},
    {"ScrollBar", "CScrollBar(width: 200, height: 16, slider_maximum: 100);",
     [](HWND window) { Drag(FindWindowExW(window, nullptr, L"SCROLLBAR", nullptr), 20, 8, 40); }},
    {"DrawnScrollBar", "CCustomScrollbar(width: 200, height: 15, slider_maximum: 100);",
     [](HWND window) {
         // First the thumb, then the button at the far end, as 196 is close to the bar's length of
         // 200.
         Drag(window, 30, 8, 40);
         Click(window, 196, 8);
     }},
    {"PushButton", "CPushButton(width: 80, height: 26, view_id: 7);",
     [](HWND window) { Click(FindWindowExW(window, nullptr, L"BUTTON", nullptr), 5, 5); }},
    {"CheckButton", "CCheckButton(width: 80, height: 16, view_id: 7);",
     [](HWND window) { Click(FindWindowExW(window, nullptr, L"BUTTON", nullptr), 5, 5); }},
    {"RadioButton", "CGroupPane(width: 80, height: 40, view_id: 8) { CRadioButton(view_id: 7); }",
     [](HWND window) { Click(FindWindowExW(window, nullptr, L"BUTTON", nullptr), 5, 5); }},
    {"IconButton", "CIconButton(width: 20, height: 20, button_kind: 1);",
     [](HWND window) { Click(window, 5, 5); }},
    {"CustomButton", "CCustomButton(width: 60, height: 20, button_kind: 1);",
     [](HWND window) {
         // Pressed by mouse and by key. If the report of the click had the control deleted, the
         // key reaches a window without it.
         Click(window, 5, 5);
         SendMessageW(window, WM_KEYDOWN, VK_SPACE, 1);
     }},
    {"DefaultButton",
     "CPane(view_options: kView_Target) {"
     "    CEditString(width: 80, height: 20);"
     "    CPushButton(width: 80, height: 26, view_id: 7, default_button: true);"
     "}",
     [](HWND window) { Type(GetField(window), '\r'); }},
    {"LabelThatIsDragged",
     "CPane(view_options: kView_Target) {"
     "    CStaticText(text: 'Width:', width: 60, height: 20, scrub_id: 9);"
     "    CEditNumber(width: 80, height: 20, view_id: 9);"
     "}",
     [](HWND window) { Drag(window, 5, 10, 20); }},
    {"SwitchPopup",
     "CPane(view_options: kView_Target) {"
     "    CSwitchPopup(width: 100, height: 22, view_id: 7, switch_id: 9);"
     "    CSwitchPane(view_id: 9) {"
     "        CCasePane(view_id: 10, title: 'a'); CCasePane(view_id: 11, title: 'b');"
     "    }"
     "}",
     [](HWND window) {
         SendMessageW(FindWindowExW(window, nullptr, L"COMBOBOX", nullptr), WM_KEYDOWN, VK_DOWN, 1);
     }},
    {"TextField", "CEditString(width: 80, height: 20);",
     [](HWND window) {
         Type(GetField(window), 'a');
         Type(GetField(window), '\r');
     }},
    {"NumberField", "CEditNumber(width: 80, height: 20);",
     [](HWND window) {
         Type(GetField(window), '7');
         Type(GetField(window), '\r');
     }},
    {"FieldThatIsLeft", "CEditNumber(width: 80, height: 20);",
     [](HWND window) {
         Type(GetField(window), '7');
         // The field is left without another one being entered: the window is told that it becomes
         // inactive and then active again.
         for (const WPARAM state : {WA_INACTIVE, WA_ACTIVE})
             SendMessageW(window, WM_ACTIVATE, state, 0);
     }},
    {"FieldThatIsDisabled", "CEditNumber(width: 80, height: 20);",
     [](HWND window) { WhileEditing(window, [](CView& field) { field.Disable(); }); }},
    {"FieldThatIsHidden", "CEditString(width: 80, height: 20);",
     [](HWND window) { WhileEditing(window, [](CView& field) { field.Hide(); }); }},
    {"FieldsInAPaneThatIsDisabled", kTwoFields,
     [](HWND window) { WhileEditing(window, [](CView& field) { field.GetEnclosingView()->Disable(); }); }},
    {"FieldsInAPaneThatIsHidden", kTwoFields,
     [](HWND window) { WhileEditing(window, [](CView& field) { field.GetEnclosingView()->Hide(); }); }},
    {"FieldInAWindowThatIsClosed", "CEditString(width: 80, height: 20);",
     [](HWND window) { WhileEditing(window, [](CView& field) { field.GetWindow()->Close(); }); }},
    {"FieldThatIsClicked", kTwoFields,
     [](HWND window) {
         // The search begins behind the first field and so yields the second. Tab then leaves that
         // one again.
         const HWND other = FindWindowExW(window, GetField(window), L"EDIT", nullptr);
         Click(other, 5, 5);
         Type(other, '\t');
     }},
    {"ComboBox", "CComboBox(width: 100, height: 22);",
     [](HWND window) {
         // Opened twice, to pick a row with the mouse and then to move through the list by key.
         // The second time there may be no list, because a report can have removed the control.
         Click(window, 90, 10);
         ClickInPopup(20, 25);
         Click(window, 90, 10);
         if (auto* list = CPopup::GetLast())
             SendMessageW(list->GetHWND(), WM_KEYDOWN, VK_DOWN, 1);
     }},
    {"EditableComboBox", "CComboBox(width: 100, height: 22, combo_options: 1);",
     [](HWND window) {
         Type(GetField(window), 'a');
         Type(GetField(window), '\r');
     }},
    {"RadioPopup", "CRadioPopup(width: 100, height: 22);",
     [](HWND window) {
         SendMessageW(FindWindowExW(window, nullptr, L"COMBOBOX", nullptr), WM_KEYDOWN, VK_DOWN, 1);
     }},
    {"DropDownButton", "CIconButtonDropDown(width: 40, height: 20);",
     [](HWND window) {
         ChooseFirstItem(window);
         Click(window, 5, 5);
     }},
    {"Flyout", "CFlyoutPopup(width: 20, height: 20);",
     [](HWND window) {
         ChooseFirstItem(window);
         Click(window, 5, 5);
     }},
    {"Well", "CWellPopup(width: 60, height: 20);",
     [](HWND window) {
         // The clicks hit two places of the same control, at 5 and at 55 of its 60. The keys are
         // posted just before the click whose menu is to take them.
         Click(window, 5, 5);
         ChooseFirstItem(window);
         Click(window, 55, 5);
     }},
    {"MenuBarPane", "CMenuBarPane(width: 200, height: 23);",
     [](HWND window) {
         ChooseFirstItem(window);
         Click(window, 20, 10);
     }},
    {"ZoomPanel", "CZoomPanel();",
     [](HWND window) {
         Click(window, 8, 8);
         ChooseFirstItem(window);
         Click(window, 70, 8);
     }},
    {"ListBox", "CListBox(width: 100, height: 60);",
     [](HWND window) {
         Click(window, 5, 5);
         SendMessageW(window, WM_KEYDOWN, VK_SPACE, 1);
     }},
    {"TabbedFrame",
     "CTabbedFrame(width: 200, height: 80, case_id: 11) {"
     "    CTabbedPane(view_id: 11, title: 'a'); CTabbedPane(view_id: 12, title: 'b');"
     "}",
     [](HWND window) { Click(window, 35, 10); }},
    // Of sheet_windows_test.cpp.
    {"SheetWithABand", "CThumbnailSheet(width: 100, height: 60, cell_size: 40, frame_size: 10);",
     [](HWND window) { Drag(window, 2, 30, 40); }},
    {"SheetThatScrolls", "CThumbnailSheet(width: 100, height: 60, cell_size: 40, frame_size: 10);",
     [](HWND window) {
         // The wheel message takes screen coordinates, unlike the mouse messages below, which take
         // those of the window. A negative delta turns the wheel towards the user.
         SendMessageW(window, WM_MOUSEWHEEL, MAKEWPARAM(0, -WHEEL_DELTA), MAKELPARAM(120, 130));
         Mouse(window, WM_LBUTTONDOWN, 2, 30);
         // The pointer goes to 90, past the sheet's height of 60, so that the drag can scroll the
         // sheet.
         Mouse(window, WM_MOUSEMOVE, 40, 90);
         Mouse(window, WM_LBUTTONUP, 40, 90);
     }},
};

// Puts each row of the table through the four tests below. The fixture holds what has to outlast
// the window of a round: the process with its event loop, and the menus, to which the controls get
// only pointers.
class ControlReportsDisplay : public testing::TestWithParam<ControlCase> {
protected:
    // Gives a control that needs them its menu or its items.
    void Fill(CPane& control)
    {
        // Only the outermost control comes here, and the first type that matches decides. Any
        // other, such as a pane around fields, stays as the layout made it.
        if (auto* combo = dynamic_cast<CComboBox*>(&control)) {
            for (const char* text : {"a", "b", "c"})
                combo->AppendItem(text);
        } else if (auto* popup = dynamic_cast<CRadioPopup*>(&control)) {
            for (const char* text : {"a", "b", "c"})
                popup->AppendItem(text);
        } else if (auto* button = dynamic_cast<CIconButtonDropDown*>(&control)) {
            button->SetMenu(m_menu);
        } else if (auto* flyout = dynamic_cast<CMenuPopup*>(&control)) {
            flyout->SetMenu(m_menu);
        } else if (auto* well = dynamic_cast<CWellPopup*>(&control)) {
            well->SetMenu(m_menu);
        } else if (auto* panel = dynamic_cast<CZoomPanel*>(&control)) {
            panel->SetMenu(m_menu);
        } else if (auto* pane = dynamic_cast<CMenuBarPane*>(&control)) {
            pane->SetMenuBar(&m_bar);
        } else if (auto* list = dynamic_cast<CListBox*>(&control)) {
            auto item = std::make_unique<CListBoxItem>(*list, "a");
            item->SetCheckBox(false);
            list->AppendItem(std::move(item));
        }
    }

    // Does it at each report that the user's action leads to, every time with another control.
    void ActAtEachReport(const std::function<void(std::unique_ptr<CHearingWindow>&, CPane&)>& act)
    {
        bool hasActed = true;
        // Round n counts the reports and acts at the nth. A control with three reports gets four
        // rounds: the first three act, and the fourth counts only three and ends the loop. Each
        // round builds a new window, since the act may have destroyed the last one.
        for (int report = 1; hasActed; ++report) {
            std::unique_ptr<CHearingWindow> window;
            CPane* control = nullptr;
            int count = 0;
            // Captures by reference, so that the act gets the window and the control that are
            // assigned further down.
            const std::function<void()> hear = [&] {
                if (++count == report)
                    act(window, *control);
            };
            window = std::make_unique<CHearingWindow>(hear);
            control = BuildLayoutIntoView(GetParam().layout, *window);
            ASSERT_TRUE(control);
            if (!control->GetId())
                control->SetId(7);
            window->InitializeTree();
            Fill(*control);
            window->Show();
            window->Activate();
            const HWND nativeWindow = window->GetHWND();
            CView* const field = control->FindFirstTabStop();
            (field ? field : control)->BecomeTarget(false);
            // The steps above, such as becoming the target, can already have brought the report
            // and the act with it. The control or the window may then be gone, so the user's
            // action is left out.
            if (count < report)
                GetParam().use(nativeWindow);
            for (int step = 0; step < 5; ++step) {  // what was posted
                // RunEventStep(0) may wait for a message, so each step gets an empty one to wake
                // it. It goes to the thread, as the window may no longer exist.
                PostThreadMessageW(GetCurrentThreadId(), WM_NULL, 0, 0);
                process.RunEventStep(0);
            }
            hasActed = count >= report;
            // A first round without a report is a failure, because the case would test nothing. In
            // later rounds it only means that no further report is left to act at.
            EXPECT_TRUE(hasActed || report > 1) << "nothing was reported";
            count = report;  // it acts once
            // hear is declared after window and would be destroyed before it, while a window being
            // torn down may still call it. Clearing the pointer here lets the window go first.
            window = nullptr;
        }
    }

    CProcess process;

private:
    static CMenu& AddItem(CMenu& menu)
    {
        menu.Add<CCommandItem>("Go", 5, CKeyCommand(), kMenuItem_DefaultEnabled);
        // Handed back so that the initializer of m_menu can fill the menu and take its address in
        // one expression.
        return menu;
    }

    // Has to stand before m_menu, whose initializer adds a menu to it.
    CMenuBar m_bar;
    CMenu* m_menu = &AddItem(m_bar.Add("File", 1, kMenuItem_DefaultEnabled));
};

}  // namespace

TEST_P(ControlReportsDisplay, MayDeleteTheControl)
{
    // The control goes while its own report is still on the call stack, so whatever sent the
    // report must not touch the control afterwards.
    ActAtEachReport([](auto&, CPane& control) { delete &control; });
}

TEST_P(ControlReportsDisplay, MayCloseTheWindow)
{
    ActAtEachReport([](auto& window, CPane&) { window->Close(); });
}

TEST_P(ControlReportsDisplay, MayDeleteTheWindow)
{
    // Clears the round's own pointer, which destroys the window, with the control in it, inside
    // the window's own handler.
    ActAtEachReport([](auto& window, CPane&) { window = nullptr; });
}

TEST_P(ControlReportsDisplay, MayShowAnAlert)
{
    ActAtEachReport([](auto&, CPane&) {
        CMessageAlert alert(nullptr, {.message = "Really?"});
        // The answer is posted before Run starts, because Run does not return until the alert is
        // answered.
        CMessageEvent::Post(CCommandMessage(&alert, kAlert_Ok), &alert);
        alert.Run();
    });
}

// A row added to kControls gets all four tests without further code, with names such as
// Each/ControlReportsDisplay.MayDeleteTheControl/Slider.
INSTANTIATE_TEST_SUITE_P(Each, ControlReportsDisplay, testing::ValuesIn(kControls),
                         [](const auto& info) { return std::string(info.param.name); });
