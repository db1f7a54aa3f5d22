/*
 * Checks the alert's buttons, the answers it keeps and the keys that end it. The first tests only
 * create the alert and read or change its views directly, without running it. The last one calls
 * Run, which holds the main thread, while a second thread types and presses keys as the user
 * would. The fixture's process is there before the alerts and outlives them.
 */
#include "controls/alert/message_alert.h"

#include "control_window.h"
#include "controls/buttons/native_button.h"
#include "controls/text/edit_string.h"

#include "support/screen.h"

#include <algorithm>
#include <thread>

using namespace Velmar;

namespace {

class MessageAlert : public testing::Test {
protected:
    // The buttons from left to right, with "*" for the default one and "-" for the one that cancels.
    static std::string GetButtons(CMessageAlert& alert)
    {
        // Create builds the views without waiting for an answer, so the buttons can be read at
        // once.
        alert.Create();
        std::vector<CPushButton*> buttons;
        for (size_t i = 0; i < alert.CountSubviews(); ++i) {
            if (auto* button = dynamic_cast<CPushButton*>(alert.GetSubview(i)))
                buttons.push_back(button);
        }
        // Subviews need not be stored in the order in which they are shown, so their left edges
        // decide.
        std::ranges::sort(buttons, {}, [](const auto* button) { return button->GetFrame().left; });
        std::string all;
        for (const auto* button : buttons) {
            all += all.empty() ? "" : "|";
            all += button->GetNativeText().GetBytes();
            all += button->IsDefaultButton() ? "*" : "";
            all += button->IsCancelButton() ? "-" : "";
        }
        return all;
    }

    CProcess process;
};

}  // namespace

TEST_F(MessageAlert, HasTheButtonsOfItsKind)
{
    // The default button stands first and the cancelling one last. Where a kind has no Cancel,
    // another button takes that part, as No does for Yes and No. An unknown kind gets a lone OK.
    struct {
        AlertKind kind;
        const char* buttons;
    } const cases[] = {
        {kAlertKind_Ok, "OK*"},
        {kAlertKind_YesNo, "Yes*|No-"},
        {kAlertKind_RetryAbortIgnore, "Retry*|Ignore|Abort-"},
        {kAlertKind_YesCancelYesToAllNo, "Yes*|Yes to All|No|Cancel-"},
        {static_cast<AlertKind>(-1), "OK*"},
    };
    for (const auto& c : cases) {
        CMessageAlert alert(nullptr, {.kind = c.kind, .message = "Go on?"});
        EXPECT_EQ(GetButtons(alert), c.buttons);
    }
    // No comes first because it is the default answer here. The label for kAlert_Other2 adds
    // nothing, as this kind has no such button.
    CMessageAlert alert(nullptr, {.kind = kAlertKind_YesCancelNo, .defaultAnswer = kAlert_No});
    alert.SetButtonLabel(kAlert_Yes, "");
    alert.SetButtonLabel(kAlert_No, "Keep the Old One");
    alert.SetButtonLabel(kAlert_Other2, "Nobody");
    EXPECT_EQ(GetButtons(alert), "Keep the Old One*|Cancel-");
}

TEST_F(MessageAlert, KeepsWhatTheUserHasAnswered)
{
    CMessageAlert alert(nullptr, {.kind = kAlertKind_OkCancel,
                                  .message = "A name for the preset:",
                                  .hasPrompt = true,
                                  .prompt = "Waves",
                                  .hasCheckBox = true});
    alert.Create();
    EXPECT_EQ(alert.FindView<CEditString>(kAlert_Prompt)->GetText(), "Waves");
    alert.FindView<CEditString>(kAlert_Prompt)->SetText("Calm");
    alert.FindView<CCheckButton>(kAlert_DNSA)->SetOn(true);
    // Does what a click on OK would, without a native click.
    CCommandMessage message(&alert, kAlert_Ok);
    EXPECT_TRUE(alert.HandleCommand(message));
    alert.Close();
    // Read after Close, so the alert must have kept the answers apart from the views that showed
    // them.
    EXPECT_EQ(alert.GetAnswer(), kAlert_Ok);
    EXPECT_EQ(alert.GetPromptText(), "Calm");
    EXPECT_TRUE(alert.IsChecked());
}

using MessageAlertDisplay = MessageAlert;

TEST_F(MessageAlertDisplay, RunsUntilAKeyAnswers)
{
    const struct {
        const char* what;
        AlertContent content;
        CObjID cancelAnswer;
        const wchar_t* typed;
        WORD key;
        CObjID answer;
    } cases[] = {
        {"Escape cancels", {.kind = kAlertKind_OkCancel}, kAlert_Cancel, L"", VK_ESCAPE, kAlert_Cancel},
        {"Enter gives the default answer",
         {.kind = kAlertKind_YesNo, .defaultAnswer = kAlert_No},
         kAlert_Cancel,
         L"",
         VK_RETURN,
         kAlert_No},
        {"what is typed goes into the field",
         {.kind = kAlertKind_OkCancel, .hasPrompt = true, .prompt = "Waves"},
         kAlert_Cancel,
         L"Calm",
         VK_RETURN,
         kAlert_Ok},
        {"Escape stands for another answer",
         {.kind = kAlertKind_YesCancelNo},
         kAlert_No,
         L"",
         VK_ESCAPE,
         kAlert_No},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        AlertContent content = c.content;
        content.message = "Replace it?";
        // The title by which the other thread finds the window.
        content.title = "Preset";
        CMessageAlert alert(nullptr, content);
        // Sets the answer that Escape gives: in the last case kAlert_No, although that kind has a
        // Cancel button.
        alert.SetCancelIdentifier(c.cancelAnswer);
        std::thread person([&] {
            const HWND window = WaitForWindow(L"Preset");
            TypeText(c.typed);
            PressKey(c.key);
            // If the key has not closed the alert, WM_CLOSE ends Run, so the test fails instead of
            // hanging.
            if (!WaitFor([&] { return !IsWindow(window); }))
                PostMessageW(window, WM_CLOSE, 0, 0);
        });
        alert.Run();
        person.join();
        EXPECT_EQ(alert.GetAnswer(), c.answer);
        // "Calm" has replaced "Waves" rather than been added to it, so the field must start with
        // its text selected. Cases without a field type nothing and expect an empty text.
        EXPECT_EQ(alert.GetPromptText(), CString::CreateFromWideCString(c.typed));
        EXPECT_EQ(alert.GetHWND(), nullptr);
    }
}
