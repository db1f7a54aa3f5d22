#pragma once
// Every failure inside the framework and the plug-ins travels as an exception of this family, thrown by
// value. It carries two texts for the user, usually localisation keys, and tells the reporter (see
// error/reporter.h) whether to show them: a silent one leaves no sign, one that is not reportable only beeps.

#include "foundation/base/platform.h"
#include "foundation/text/string.h"

namespace Velmar {

class CException {
public:
    virtual ~CException() = default;

    virtual bool IsSilent() const { return false; }
    virtual bool IsReportable() const { return true; }

    virtual CString GetReportMessage() const;
    virtual void GetMessage(CString& message) const;
    virtual void SetMessage(const CString& /*message*/) {}

    virtual CString GetReportExplanation() const;
    virtual void GetExplanation(CString& explanation) const;
    virtual void SetExplanation(const CString& /*explanation*/) {}
};

class CError : public CException {
public:
    // Without texts the reporter shows its own.
    explicit CError(bool silent = false, bool reportable = true);
    explicit CError(const CString& message);
    explicit CError(const char* message);
    // One text with flags is the explanation.
    CError(const CString& text, bool silent, bool reportable);
    CError(const char* text, bool silent, bool reportable);
    CError(const CString& message, const CString& explanation, bool silent = false, bool reportable = true);
    CError(const char* message, const char* explanation, bool silent = false, bool reportable = true);
    // Takes everything, or all but the message, from another exception.
    explicit CError(const CException& other);
    CError(const CString& message, const CException& cause);

    bool IsSilent() const override { return m_isSilent; }
    bool IsReportable() const override { return m_isReportable; }
    void GetMessage(CString& message) const override { message = m_message; }
    void SetMessage(const CString& message) override { m_message = message; }
    void GetExplanation(CString& explanation) const override { explanation = m_explanation; }
    void SetExplanation(const CString& explanation) override { m_explanation = explanation; }

private:
    CString m_message;
    CString m_explanation;
    bool m_isSilent;
    bool m_isReportable;
};

// The user gave up, or a step refuses to go on. The usual cancel is CAbort(true, false): nothing is shown.
class CAbort : public CException {
public:
    CAbort(bool silent, bool reportable)
        : m_isSilent(silent)
        , m_isReportable(reportable)
    {
    }

    bool IsSilent() const override { return m_isSilent; }
    bool IsReportable() const override { return m_isReportable; }
    void GetMessage(CString& message) const override;
    void GetExplanation(CString& explanation) const override;

private:
    bool m_isSilent;
    bool m_isReportable;
};

// A call of the system failed. The system explains the code when somebody asks for the text.
class CSystemError : public CException {
public:
    explicit CSystemError(DWORD code = 0)
        : m_code(code)
    {
    }

    DWORD GetCode() const { return m_code; }
    void GetExplanation(CString& explanation) const override;

private:
    DWORD m_code;
};

// Each throws a CSystemError when the result of a system call means failure, else does nothing. Those with
// Last take the thread's last error: call them before anything that could change it.
void OSThrow(DWORD code);
void OSThrowFalse(BOOL result, DWORD code);
void OSThrowZero(intptr_t result, DWORD code);
void OSThrowLast();
void OSThrowLastFalse(BOOL result);
void OSThrowLastZero(intptr_t result);
void OSThrowLastNull(const void* result);  // without a last error: out of memory
void OSThrowNull(const void* result);      // out of memory

}  // namespace Velmar
