#pragma once
// The framework's own message box. Beside the message and the buttons it may have a field to type a line
// into, and a check box that offers not to show it again.
//     CMessageAlert alert(&dialog, {.icon = kAlertIcon_Warning, .message = "$$$/..."});
//     alert.Run();

#include "foundation/error/system_alert.h"
#include "foundation/ident/framework_ids.h"
#include "windows/popup/window_kinds.h"

#include <array>
#include <vector>

namespace Velmar {

// Texts may be localisation keys.
struct AlertContent {
    AlertKind kind = kAlertKind_Ok;
    AlertIcon icon = kAlertIcon_None;
    CString message = {};
    CString explanation = {};
    CString title = {};
    CObjID defaultAnswer = kAlert_Ok;  // of the button that Enter presses

    bool hasPrompt = false;
    CString prompt = {};  // what stands in the field; the user's text afterwards

    bool hasCheckBox = false;
    CString checkBoxLabel = "$$$/Velmar/Alert/DontShowAgain=Don^}t show again";
    bool isChecked = false;  // likewise
};

class CMessageAlert : public CAlert {
public:
    CMessageAlert(CExecutable* supervisor, const AlertContent& content);

    // Of the first button with that answer. One without a label isn't shown.
    void SetButtonLabel(CObjID answer, const CString& label);
    // What Escape answers; nothing when it is empty. Before the run.
    void SetCancelIdentifier(CObjID answer) { m_cancelAnswer = answer; }

    // After the run.
    CObjID GetAnswer() const { return m_answer; }
    const CString& GetPromptText() const { return m_content.prompt; }
    bool IsChecked() const { return m_content.isChecked; }

    bool HandleCommand(CCommandMessage& message) override;
    bool HandleMenuMessage(CMenuMessage& message) override;

protected:
    void DidCreateNativeWindow() override;
    void Draw(const CViewRegion& request) override;
    CView* GetDefaultTabStop() override;  // the field to type into, else the button that Enter presses

private:
    struct Button {
        const char* label = "";
        CObjID answer = {};
    };
    using Buttons = std::array<Button, 4>;

    static const Buttons& GetButtons(AlertKind kind);
    CObjID GetCancelAnswer() const;
    bool HasButton(size_t index) const { return m_answers[index] && m_labels[index].IsNotEmpty(); }
    double GetUsualWidth() const;
    std::vector<CPane*> MakeButtons();
    CPane& MakeText(const CString& text, const CFont& font, double left, double width);

    AlertContent m_content;
    std::array<CObjID, 4> m_answers;
    std::array<CString, 4> m_labels;
    CObjID m_cancelAnswer = kAlert_Cancel;
    CObjID m_answer;
};

}  // namespace Velmar
