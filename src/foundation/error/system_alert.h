#pragma once
// The system's message box. It answers with the identifiers kAlert_Ok and its companions.

#include "foundation/base/platform.h"
#include "foundation/ident/object_id.h"

namespace Velmar {

class CString;

// The buttons. The system's box has its own texts for them.
enum AlertKind : int32_t {
    kAlertKind_Ok,
    kAlertKind_OkCancel,
    kAlertKind_YesNo,
    kAlertKind_YesCancelNo,
    kAlertKind_RetryCancel,
    kAlertKind_RetryAbortIgnore,
    kAlertKind_SaveCancelDontSave,
    kAlertKind_ApplyDontApply,
    kAlertKind_ApplyCancelDontApply,
    kAlertKind_YesCancelYesToAllNo,  // here a single OK
};

enum AlertIcon : uint32_t {
    kAlertIcon_None,
    kAlertIcon_Information,
    kAlertIcon_Question,
    kAlertIcon_Warning,
    kAlertIcon_Error,
};

enum AlertModality : uint32_t { kAlertModality_Owner, kAlertModality_Task, kAlertModality_System };

class CSystemAlert {
public:
    // Texts may be localisation keys. The explanation follows the message after an empty line. Without an
    // owner the application's window is it. Never throws: a box that can't be shown beeps and answers
    // kAlert_Cancel.
    static CObjID Run(AlertKind kind, AlertIcon icon, AlertModality modality, const CString& message,
                      const CString& explanation, const CString& title, CObjID defaultAnswer,
                      HWND owner = nullptr) noexcept;
};

// The system's exclamation sound.
void Beep();

}  // namespace Velmar
