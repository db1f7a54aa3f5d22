/*
 * Drives a radio popup, which wraps the system's combo box, by its methods and by messages to the
 * native window, and compares the framework's choice with the native row. Choices count from one,
 * with zero for none, while native rows count from zero. What a user chooses arrives in the window
 * as a report of id, kind, new value, previous value and value at the start. TakeReports has to
 * run the event loop before it reads them.
 */
#include "controls/choice/radio_popup.h"

#include "control_window.h"
#include "layout/build/layout_generator.h"
#include "support/screen.h"

#include <thread>

using namespace Velmar;

namespace {

class RadioPopup : public Controls {
protected:
    RadioPopup()
    {
        for (const char* text : {"Normal", "Horizontal", "Vertical"})
            popup.AppendItem(text);
        popup.AppendSeparator();
        popup.AppendItem("Spiral", 0, false);
        popup.AppendItem("Both");
    }

    void Press(WPARAM key) { SendMessageW(popup.GetControlWindow(), WM_KEYDOWN, key, 0); }
    void Open() { SendMessageW(popup.GetControlWindow(), CB_SHOWDROPDOWN, TRUE, 0); }

    // Choices are reported once the present message is done with.
    Reports TakeReports()
    {
        while (process.RunEventStep(CProcess::kStep_DontWait)) {
        }
        return window.Take();
    }

    auto GetNativeSelection() { return SendMessageW(popup.GetControlWindow(), CB_GETCURSEL, 0, 0); }

    CRadioPopup& popup = MakePane<CRadioPopup>(window, At({10, 10, 160, 33}, 7), font);
};

}  // namespace

TEST_F(RadioPopup, TheSameItemStaysChosen)
{
    EXPECT_EQ(popup.GetChoice(), 0u);
    popup.SetChoice(2);
    // Goes in ahead of the chosen item: "Horizontal" moves from 2 to 3 and its native row from 1
    // to 2.
    popup.InsertItem(1, {.text = "First", .data = 5});
    EXPECT_EQ(popup.GetChoice(), 3u);
    EXPECT_EQ(popup.GetChosenItem()->text, "Horizontal");
    EXPECT_EQ(GetNativeSelection(), 2);
    popup.ReplaceItem(3, {.text = "Across"});
    EXPECT_EQ(GetNativeSelection(), 2);
    popup.RemoveItem(1);
    EXPECT_EQ(popup.GetChosenItem()->text, "Across");
    // A choice beyond the end becomes the last of the six items; in an empty list even 1 becomes
    // 0.
    popup.SetChoice(100);
    EXPECT_EQ(popup.GetChoice(), 6u);
    popup.RemoveAllItems();
    popup.SetChoice(1);
    EXPECT_EQ(popup.GetChoice(), 0u);
    EXPECT_EQ(TakeReports(), Reports());
}

TEST_F(RadioPopup, ALayoutMayTakeItOutOfTheTabOrder)
{
    for (const bool isTabStop : {true, false}) {
        const CString layout = isTabStop ? "CRadioPopup();" : "CRadioPopup(view_tabstop: false);";
        auto* built = BuildLayoutIntoView(layout, window);
        EXPECT_EQ(built->CanTabTo(), isTabStop);
        EXPECT_TRUE(built->IsTargetable());
    }
}

TEST_F(RadioPopup, ShowsNamesThatLookLikeKeys)
{
    // Only the form key=text is cut down to its text; the dollar signs alone leave a name whole.
    popup.InsertItem(1, {.text = "$$$ Preise"});
    popup.ReplaceItem(2, {.text = "$$$/Test/Popup=Text"});
    EXPECT_EQ(popup.GetItem(1)->text, "$$$ Preise");
    EXPECT_EQ(popup.GetItem(2)->text, "Text");
}

TEST_F(RadioPopup, HasOnlyTheItemsOfTheSystemsList)
{
    class CFullPopup : public CRadioPopup {
    public:
        using CRadioPopup::CRadioPopup;
        // Plays a system list that has no room. The append then has to throw, and the popup's own
        // count has to stay at 0.
        LRESULT HandleWindowMessage(const MSG& message) override
        {
            return message.message == CB_INSERTSTRING ? CB_ERRSPACE
                                                      : CRadioPopup::HandleWindowMessage(message);
        }
    };
    auto& full = MakePane<CFullPopup>(window, At({10, 50, 160, 73}, 8), font);
    EXPECT_THROW(full.AppendItem("One"), CSystemError);
    EXPECT_EQ(full.CountItems(), 0u);
    EXPECT_EQ(GetWindowLongPtrW(full.GetControlWindow(), GWLP_ID), "Vpop"_4cc);
}

TEST_F(RadioPopup, KeysChooseWhatCanBeChosen)
{
    popup.SetChoice(3);
    // Skips the separator at 4 and the disabled item at 5, so 3 goes to 6.
    Press(VK_DOWN);
    EXPECT_EQ(TakeReports(), (Reports{{7, kValue_Committed, 6, 3, 3}}));
    Press(VK_UP);
    EXPECT_EQ(TakeReports(), (Reports{{7, kValue_Committed, 3, 6, 6}}));
    EXPECT_EQ(GetNativeSelection(), 2);

    Open();
    // In the open list a key moves only the native row, here from 2 to 5. Escape puts the row
    // back, and Return commits it.
    Press(VK_DOWN);
    EXPECT_EQ(GetNativeSelection(), 5);
    EXPECT_EQ(TakeReports(), Reports());
    Press(VK_ESCAPE);
    EXPECT_FALSE(popup.IsDropped());
    EXPECT_EQ(GetNativeSelection(), 2);
    EXPECT_EQ(TakeReports(), Reports());

    Open();
    Press(VK_UP);
    Press(VK_RETURN);
    EXPECT_EQ(TakeReports(), (Reports{{7, kValue_Committed, 2, 3, 3}}));
}

TEST_F(RadioPopup, ReportsTheSameChoiceOnlyWhenAsked)
{
    auto& eager = MakePane<CRadioPopup>(window, At({10, 50, 160, 73}, 8), font,
                                        RadioStyle{.options = kRadio_ReportAll});
    for (auto* control : {&popup, &eager}) {
        control->AppendItem("One");
        control->SetChoice(1);
        // Item 1 is chosen already, so this ends a selection that changes nothing; only the popup
        // with kRadio_ReportAll reports it.
        control->HandleNotification(CBN_SELENDOK);
    }
    EXPECT_EQ(TakeReports(), (Reports{{8, kValue_Committed, 1, 1, 1}}));
}

using RadioPopupDisplay = RadioPopup;

TEST_F(RadioPopupDisplay, IsUsedWithTheMouse)
{
    window.SetTitle("Choices");
    // The clicks come from a second thread because this one has to run the event loop, without
    // which messages sent across threads get no answer.
    std::thread person([&, control = popup.GetControlWindow()] {
        WaitForWindow(L"Choices");
        const auto clickRow = [&](int row) {
            Click(control);
            for (int tries = 0; tries < 500 && !SendMessageW(control, CB_GETDROPPEDSTATE, 0, 0); ++tries)
                Sleep(10);
            COMBOBOXINFO info = {};
            info.cbSize = sizeof(info);
            GetComboBoxInfo(control, &info);
            RECT list;
            GetWindowRect(info.hwndList, &list);
            // The middle of one of six equal rows: row 3 lies at 5/12 of the height, row 4 at
            // 7/12.
            ClickAt({list.left + 20, list.top + (list.bottom - list.top) * (2 * row - 1) / 12});
        };
        clickRow(4);  // the separator
        clickRow(3);
    });
    Reports reports;
    while (reports.empty()) {
        process.RunEventStep(0);
        reports = window.Take();
    }
    person.join();
    EXPECT_EQ(reports, (Reports{{7, kValue_Committed, 3, 0, 0}}));
    EXPECT_TRUE(popup.IsTarget());
}
