/*
 * Tests a combo box: what keys and typed text choose, how rows are drawn, and how the list opens,
 * tracks and closes. The fixture gives most tests the same six entries, so an index means the same
 * in each of them; indexes start at 1, and 0 is no choice. Tests call the control directly or send
 * it input and then compare what the window has collected, which Take hands over and clears. The
 * test with the mouse needs a second thread for the input, because its own thread is busy running
 * the window.
 */
#include "controls/choice/combo_box.h"

#include "control_window.h"
#include "drawing/port/memory_port.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/run/event.h"
#include "support/screen.h"
#include "window_user.h"
#include "windows/popup/popup.h"

#include <thread>

using namespace Velmar;

namespace {

class ComboBox : public Controls {
protected:
    // The entries are 1 Normal, 2 Horizontal, 3 Vertical, 4 the separator, 5 Spiral, which can't
    // be chosen, and 6 Both. The view's id, 7, begins each expected report.
    CComboBox& MakeCombo(const CRectD& frame, uint32_t options = kCombo_NoOptions)
    {
        auto& combo = MakePane<CComboBox>(window, At(frame, 7), CDrawTools::Get().GetFont(kFont_UI),
                                          ComboStyle{.options = options});
        for (const char* text : {"Normal", "Horizontal", "Vertical"})
            combo.AppendItem(text);
        combo.AppendSeparator();
        combo.AppendItem("Spiral", 0, false);
        combo.AppendItem("Both");
        return combo;
    }
};

}  // namespace

TEST_F(ComboBox, ArrowKeysPassOverWhatCannotBeChosen)
{
    auto& combo = MakeCombo({10, 10, 160, 33});
    // A choice made by the program is not reported: the first report below comes from a key.
    combo.SetSelectedIndex(3);
    const auto press = [&](WPARAM key) {
        CKeyboardMessage message(WM_KEYDOWN, key, 1, false);
        return combo.HandleKey(message);
    };
    EXPECT_TRUE(press(VK_DOWN));
    EXPECT_TRUE(press(VK_DOWN));
    EXPECT_TRUE(press(VK_UP));
    // Three keys, two reports: Down goes from 3 past the separator and Spiral to 6, the second
    // Down finds nothing further but still counts as handled, and Up returns to 3. After the kind
    // come the new index, the one before it and the one last committed.
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_Committed, 6, 3, 3}, {7, kValue_Committed, 3, 6, 6}}));
    // With nothing chosen, either arrow takes the first item.
    for (const WPARAM key : {VK_UP, VK_DOWN}) {
        combo.SetSelectedIndex(0);
        EXPECT_TRUE(press(key));
        EXPECT_EQ(window.Take(), (Reports{{7, kValue_Committed, 1, 0, 0}})) << "nothing was chosen";
    }
}

TEST_F(ComboBox, IconsInTheListFitItsRowsAndShowOnAnyTheme)
{
    struct DarkProcess : CProcess {
        int32_t GetUiBrightness() const override { return 3; }
    } dark;
    const ChoiceItem item = {.icon = CStateIcon("ZoomPlus.png")};
    // The row below is 8 high, from 10 to 18. An icon no taller would fit anyway and prove
    // nothing.
    ASSERT_GT(item.icon.GetHeight(), 8);
    MemoryPort port;
    DrawChoiceRow(port, {0, 10, 60, 18}, item, {.font = font, .isEnabled = true, .isActive = true});
    const CRectI ink = port.GetInk();
    EXPECT_GE(ink.top, 10);
    EXPECT_LE(ink.bottom, 18);
    EXPECT_GT(ink.right - ink.left, 4);
    // Looks for the lowest colour byte within the ink. If nothing was drawn, this stays white and
    // the check fails.
    uint32_t darkest = kColour_White;
    for (int y = ink.top; y < ink.bottom; ++y)
        for (int x = ink.left; x < ink.right; ++x)
            darkest = std::min(darkest, port.GetPixel(x, y) & 0xFF);
    EXPECT_LT(darkest, 128u);
}

// Lines of different thickness, as a drawing program offers them.
TEST_F(ComboBox, ItemsMayDrawThemselves)
{
    auto& combo = MakeCombo({10, 10, 160, 33});
    std::vector<double> thicknesses;
    // Both are inserted at 1, so the second, of thickness 4, pushes the first to 2.
    for (const double thickness : {1.0, 4.0}) {
        // The thickness is copied, since the painter outlives the loop variable; the list is held
        // by reference to collect the calls.
        const auto drawLine = [&, thickness](CSystemPort& port, const CRectD& rect, uint32_t colour,
                                             const ChoiceLook&) {
            thicknesses.push_back(thickness);
            const CBrush brush(colour);
            port.DrawRect({rect.left + 3, rect.top + 2, rect.right - 3, rect.top + 2 + thickness}, &brush);
        };
        combo.InsertItem(1, {.text = "Line", .painter = drawLine});
    }
    combo.SetSelectedIndex(1);
    // Paints at once instead of waiting for the event loop. Only the chosen item draws itself in
    // the closed control, hence the single 4.
    UpdateWindow(window.GetHWND());
    EXPECT_EQ(thicknesses, std::vector<double>{4});

    MemoryPort port;
    DrawChoiceRow(port, {0, 10, 60, 30}, *combo.GetItems().Get(1),
                  {.font = font, .isEnabled = true, .isActive = true});
    // From the row's edges: 0 + 3 and 60 - 3 across, 10 + 2 and 12 + 4 down.
    EXPECT_EQ(port.GetInk(), (CRectI{3, 12, 57, 16}));
    combo.RemoveAllItems();  // the window is drawn once more, without what they count in
}

TEST_F(ComboBox, ChangesItsFont)
{
    for (const uint32_t options : {kCombo_NoOptions, kCombo_Editable}) {
        auto& combo = MakeCombo({10, 10, 160, 33}, options);
        // An editable combo box shows its text in a field, a view of its own that must grow as
        // well; otherwise the combo box is measured twice.
        const CPane& text = combo.GetField() ? static_cast<CPane&>(*combo.GetField()) : combo;
        const double height = combo.GetMinimumSize().y;
        const double textHeight = text.GetMinimumSize().y;
        combo.SetFont(CFont("Arial", 30, 0));
        EXPECT_GT(combo.GetMinimumSize().y, height);
        EXPECT_GT(text.GetMinimumSize().y, textHeight);
    }
}

TEST_F(ComboBox, WhatIsTypedChoosesAnItem)
{
    auto& combo = MakeCombo({10, 10, 160, 33}, kCombo_Editable);
    combo.SetSelectedIndex(1);
    EXPECT_EQ(combo.GetText(), "Normal");
    auto* field = combo.GetField();
    field->BecomeTarget(false);
    // Getting the keys starts the editing, and the whole text is selected, the 6 letters of
    // "Normal".
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_EditBegin}}));
    EXPECT_EQ(combo.GetSelection().GetLength(), 6);

    // Replaces the text as a whole and ends with Return, which finishes the editing and commits.
    const auto type = [&](const wchar_t* text) {
        SetWindowTextW(field->GetControlWindow(), text);
        SendMessageW(field->GetControlWindow(), WM_CHAR, VK_RETURN, 0x1C0001);
        return window.Take();
    };
    constexpr uint32_t kTyped = kValue_TextChanged;
    // Upper and lower case don't matter: this finds Vertical, item 3, though 1 was chosen before.
    EXPECT_EQ(type(L"vertical"),
              (Reports{{7, kTyped}, {7, kValue_EditEnd}, {7, kValue_Committed, 3, 1, 1}, {7, 0}}));
    // Spiral can't be chosen, so the index falls from 3 to 0, but the text stays as it was typed.
    EXPECT_EQ(type(L"spiral"),
              (Reports{{7, kTyped}, {7, kValue_EditEnd}, {7, kValue_Committed, 0, 3, 3}, {7, 0}}));
    EXPECT_EQ(combo.GetText(), "spiral");
}

namespace {

// Disables a view from within the event loop, so that the second thread needn't touch the view
// itself.
struct CDisabling : CProcessEvent {
    explicit CDisabling(CView& disabled)
        : view(disabled)
    {
    }
    void Process() override { view.Disable(); }

    // Only a reference: the view has to live until the event has been processed.
    CView& view;
};

}  // namespace

using ComboBoxDisplay = ComboBox;

TEST_F(ComboBoxDisplay, IsUsedWithTheMouseAndKeys)
{
    window.SetTitle("Combo");
    auto& combo = MakeCombo({10, 10, 160, 33});
    window.IgnoreCommands();
    std::thread person([&] {
        const HWND native = WaitForWindow(L"Combo");
        // Takes a height within the window and turns it into a place on the screen; without a
        // button it only moves.
        const auto move = [&](int y, DWORD button = 0) {
            POINT place = {80, y};
            ClientToScreen(native, &place);
            MovePointer(place, button);
            Sleep(50);  // where the pointer was before may come up late
        };
        // Gives up after 500 tries of 10 ms, about 5 seconds, so that a list that never opens
        // fails the checks instead of hanging the test.
        const auto wait = [&](bool open) {
            for (int tries = 0; tries < 500 && combo.IsOpen() != open; ++tries)
                Sleep(10);
            Sleep(50);
        };
        move(20);
        // From the control into the list, and the button goes up over the second item.
        move(20, MOUSEEVENTF_LEFTDOWN);
        wait(true);
        // Two moves at once count as one.
        move(50);
        // Waits until the list has taken the first move before making the next, or the report for
        // item 1 could be missing.
        WaitFor([&] { return combo.GetSelectedIndex() == 1; });
        move(60);
        WaitFor([&] { return combo.GetSelectedIndex() == 2; });
        move(60, MOUSEEVENTF_LEFTUP);
        wait(false);
        // A click opens it, Escape takes back what the arrows have chosen.
        move(20, MOUSEEVENTF_LEFTDOWN);
        move(20, MOUSEEVENTF_LEFTUP);
        wait(true);
        // Down goes from 2 to 3 and Escape back to 2. Both are reported live, but nothing is
        // committed.
        PressKey(VK_DOWN);
        PressKey(VK_ESCAPE);
        wait(false);
        move(20, MOUSEEVENTF_LEFTDOWN);
        move(20, MOUSEEVENTF_LEFTUP);
        wait(true);
        // End goes to the last entry, 6, and Return commits it.
        PressKey(VK_END);
        PressKey(VK_RETURN);
        wait(false);
        EXPECT_TRUE(combo.IsTarget()) << "the keys come back";
        move(20, MOUSEEVENTF_LEFTDOWN);
        move(20, MOUSEEVENTF_LEFTUP);
        wait(true);
        // The list is open when the event comes. The empty message wakes the loop so that the
        // event is processed, and disabling the control has to close the list.
        process.PostEvent(std::make_unique<CDisabling>(combo));
        PostMessageW(native, WM_NULL, 0, 0);
        wait(false);
        EXPECT_FALSE(combo.IsOpen()) << "though it is disabled";
        window.Stop(true);
        PostMessageW(native, WM_NULL, 0, 0);
    });
    window.Run();
    // The thread refers to the combo box and the window, so it must end before they are looked at.
    person.join();
    constexpr uint32_t kLive = kValue_TrackLive;
    // Live reports keep the committed index as their last number, 0 and later 2, while the one
    // before it follows the tracking. Opening the list and closing it by disabling the control add
    // nothing.
    EXPECT_EQ(window.Take(), (Reports{{7, kLive, 1, 0, 0},
                                      {7, kLive, 2, 1, 0},
                                      {7, kValue_Committed, 2, 0, 0},
                                      {7, kLive, 3, 2, 2},
                                      {7, kLive, 2, 3, 2},
                                      {7, kLive, 6, 2, 2},
                                      {7, kValue_Committed, 6, 2, 2}}));
}

TEST_F(ComboBoxDisplay, TheListHasTheKeysAgainWhenItHasBeenHidden)
{
    auto& combo = MakeCombo({10, 10, 160, 33});
    window.Show();
    CWindowUser user(process);
    user.Click(combo, {140, 10});
    // Hides the open list and shows it again. Down must then reach the list and choose the first
    // item, as nothing was chosen before.
    CPopup::HideAll();
    user.Look();
    CPopup::ShowAll();
    user.Press(VK_DOWN);
    EXPECT_EQ(combo.GetSelectedIndex(), 1u);
}
