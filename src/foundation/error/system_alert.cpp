/*
 * Shows the system's message box and translates between the framework's identifiers and the
 * system's. Run localises the texts, joins the style from the buttons, the default button, the
 * icon and the modality, and maps the pressed button back to an answer. Values that the helpers
 * don't know fall back to a plain choice instead of failing.
 */
#include "foundation/error/system_alert.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/modality.h"
#include "foundation/run/process.h"
#include "foundation/text/string.h"

#include <iterator>
#include <string>

namespace Velmar {

namespace {

// The box of a kind, and the answers that make its second or third button the default one.
struct BoxType {
    UINT style;
    CObjID second;
    CObjID third;
};

const BoxType& BoxTypeOf(AlertKind kind)
{
    static const BoxType types[] = {
        {MB_OK, {}, {}},
        {MB_OKCANCEL, kAlert_Cancel, {}},
        {MB_YESNO, kAlert_No, {}},
        {MB_YESNOCANCEL, kAlert_No, kAlert_Cancel},
        {MB_RETRYCANCEL, kAlert_Cancel, {}},
        {MB_ABORTRETRYIGNORE, kAlert_Retry, kAlert_Ignore},
        {MB_YESNOCANCEL, kAlert_No, kAlert_Cancel},
        {MB_YESNO, kAlert_No, {}},
        {MB_YESNOCANCEL, kAlert_No, kAlert_Cancel},
    };
    // The rows follow the order of AlertKind. There are 9, from 0 to 8, so
    // kAlertKind_YesCancelYesToAllNo, which is 9, takes row 0 with the single OK. A negative kind
    // becomes a large number here and lands there, too.
    const auto index = static_cast<uint32_t>(kind);
    return types[index < std::size(types) ? index : 0];
}

UINT DefaultButton(const BoxType& type, CObjID answer)
{
    // Tested first, so that a missing default can't match the empty second or third answer of a
    // smaller box.
    if (answer == 0)
        return MB_DEFBUTTON1;
    if (answer == type.second)
        return MB_DEFBUTTON2;
    return answer == type.third ? MB_DEFBUTTON3 : MB_DEFBUTTON1;
}

UINT IconStyle(AlertIcon icon)
{
    switch (icon) {
    case kAlertIcon_Information:
        return MB_ICONINFORMATION;
    case kAlertIcon_Question:
        return MB_ICONQUESTION;
    case kAlertIcon_Warning:
        return MB_ICONWARNING;
    case kAlertIcon_Error:
        return MB_ICONERROR;
    default:
        return 0;
    }
}

UINT ModalityStyle(AlertModality modality)
{
    switch (modality) {
    case kAlertModality_Task:
        return MB_TASKMODAL;
    case kAlertModality_System:
        return MB_SYSTEMMODAL;
    default:
        return MB_APPLMODAL;
    }
}

CObjID AnswerOf(int button)
{
    switch (button) {
    case IDOK:
        return kAlert_Ok;
    case IDRETRY:
        return kAlert_Retry;
    case IDIGNORE:
        return kAlert_Ignore;
    case IDYES:
        return kAlert_Yes;
    case IDNO:
        return kAlert_No;
    // Takes IDCANCEL and IDABORT, and also the 0 that MessageBoxW answers when it fails.
    default:
        return kAlert_Cancel;
    }
}

HWND ChooseOwner(HWND owner)
{
    const HWND active = GetActiveWindow();
    // Without an active window on this thread there is nothing to fall back to, so the owner stays
    // as given, even null.
    if (owner || !active)
        return owner;
    auto* process = CProcess::Current();
    const HWND window = process ? process->GetNativeOwner() : nullptr;
    // The system enables and activates the owner afterwards, but not under a dialog that is still open.
    return !window || IsWindowEnabled(window) ? window : active;
}

// Works on a copy, because Localize changes the text and the caller's is to stay as it was.
std::wstring LocalizedText(CString text)
{
    text.Localize();
    return text.GetWString();
}

}  // namespace

CObjID CSystemAlert::Run(AlertKind kind, AlertIcon icon, AlertModality modality, const CString& message,
                         const CString& explanation, const CString& title, CObjID defaultAnswer,
                         HWND owner) noexcept
{
    try {
        auto text = LocalizedText(message);
        const auto more = LocalizedText(explanation);
        const auto caption = LocalizedText(title);
        if (!more.empty())
            text += L"\n\n" + more;
        const auto& type = BoxTypeOf(kind);
        const UINT style = type.style | DefaultButton(type, defaultAnswer) | IconStyle(icon) |
                           ModalityStyle(modality) | MB_SETFOREGROUND;
        // Needs a name: an unnamed scope would end before the box is even shown.
        const CModalScope modal;
        return AnswerOf(MessageBoxW(ChooseOwner(owner), text.c_str(), caption.c_str(), style));
    } catch (...) {
        Beep();
        return kAlert_Cancel;
    }
}

void Beep()
{
    MessageBeep(MB_ICONEXCLAMATION);
}

}  // namespace Velmar
