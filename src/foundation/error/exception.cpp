/*
 * Supplies the texts of the exception family and the throwers that turn failed system calls into a
 * CSystemError. The GetReport functions ask the virtual GetMessage and GetExplanation, so a class
 * that overrides those two changes both ways of asking. The constructors of CError defined here
 * all end in the one with two CStrings and two flags. A thrower keeps only the code; its text is
 * looked up when GetExplanation is called.
 */
#include "foundation/error/exception.h"

#include <iterator>

namespace Velmar {

CString CException::GetReportMessage() const
{
    CString message;
    GetMessage(message);
    return message;
}

void CException::GetMessage(CString& message) const
{
    message = CString("$$$/Velmar/Exception/Task=The operation could not be completed.");
}

CString CException::GetReportExplanation() const
{
    CString explanation;
    GetExplanation(explanation);
    return explanation;
}

void CException::GetExplanation(CString& explanation) const
{
    explanation = CString();
}

CError::CError(bool silent, bool reportable)
    : CError(CString(), CString(), silent, reportable)
{
}

CError::CError(const CString& message)
    : CError(message, CString())
{
}

CError::CError(const char* message)
    : CError(CString(message))
{
}

CError::CError(const CString& text, bool silent, bool reportable)
    : CError(CString(), text, silent, reportable)
{
}

CError::CError(const char* text, bool silent, bool reportable)
    : CError(CString(text), silent, reportable)
{
}

CError::CError(const CString& message, const CString& explanation, bool silent, bool reportable)
    : m_message(message)
    , m_explanation(explanation)
    , m_isSilent(silent)
    , m_isReportable(reportable)
{
}

CError::CError(const char* message, const char* explanation, bool silent, bool reportable)
    : CError(CString(message), CString(explanation), silent, reportable)
{
}

CError::CError(const CException& other)
    : CError(other.GetReportMessage(), other)
{
}

// The texts are copied out of the cause, so it need not outlive the new error. For a CSystemError
// this looks up the system's text at once.
CError::CError(const CString& message, const CException& cause)
    : CError(message, cause.GetReportExplanation(), cause.IsSilent(), cause.IsReportable())
{
}

void CAbort::GetMessage(CString& message) const
{
    message = CString("$$$/Velmar/Abort/Task=The operation was not completed.");
}

void CAbort::GetExplanation(CString& explanation) const
{
    explanation = CString("$$$/Velmar/Abort/Error=The operation has been canceled.");
}

void CSystemError::GetExplanation(CString& explanation) const
{
    explanation = CString();
    if (m_code == 0) {
        explanation =
            CString("$$$/Velmar/SystemError/Win/Unknown=An unknown operating system error has occurred.");
        return;
    }
    // Some texts have room for values that only the system knows; they stay as they are.
    wchar_t text[1024];
    // Without FORMAT_MESSAGE_IGNORE_INSERTS the call would want arguments, and it gets none. It
    // answers 0 when it fails, and the buffer then holds nothing to read, so the length goes along
    // with it.
    const DWORD length =
        FormatMessageW(FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS, nullptr, m_code,
                       MAKELANGID(LANG_NEUTRAL, SUBLANG_DEFAULT), text, std::size(text), nullptr);
    explanation.AssignWideChars(text, length);
}

void OSThrow(DWORD code)
{
    if (code != 0)
        throw CSystemError(code);
}

void OSThrowFalse(BOOL result, DWORD code)
{
    if (!result)
        throw CSystemError(code);
}

// The pointer-sized type keeps a 64-bit result whole: 0x100000000 cut to 32 bits would be 0 and
// count as a failure.
void OSThrowZero(intptr_t result, DWORD code)
{
    if (result == 0)
        throw CSystemError(code);
}

void OSThrowLast()
{
    // A last error of 0 throws nothing here, while OSThrowLastFalse and OSThrowLastZero throw even
    // then.
    OSThrow(GetLastError());
}

void OSThrowLastFalse(BOOL result)
{
    if (!result)
        throw CSystemError(GetLastError());
}

void OSThrowLastZero(intptr_t result)
{
    if (result == 0)
        throw CSystemError(GetLastError());
}

void OSThrowLastNull(const void* result)
{
    if (result)
        return;
    const DWORD code = GetLastError();
    throw CSystemError(code != 0 ? code : ERROR_OUTOFMEMORY);
}

void OSThrowNull(const void* result)
{
    if (!result)
        throw CSystemError(ERROR_OUTOFMEMORY);
}

}  // namespace Velmar
