#pragma once
// For the engineers: failures that are written to a log file with the place in the source. The texts handed
// over here are kept by address, so they must be constants of the program.

#include "foundation/error/exception.h"
#include "foundation/run/event.h"

namespace Velmar {

class CDebugError : public CException {
public:
    explicit CDebugError(const char* condition = nullptr, const char* file = nullptr, int32_t line = 0)
        : m_condition(condition)
        , m_file(file)
        , m_line(line)
    {
    }

    void GetMessage(CString& message) const override;
    void GetExplanation(CString& explanation) const override;

private:
    const char* m_condition;
    const char* m_file;
    int32_t m_line;
};

// Adds a line to the log, and throws a CDebugError if asked to. From another thread the report waits in the
// application object's queue until the interface thread gets to it.
void ReportDebugFailure(const char* condition, const char* file, int32_t line, bool throwIt);

class CDebugEvent : public CProcessEvent {
public:
    static CProcessEvent* Post(const char* condition, const char* file, int32_t line, bool throwIt);

    CDebugEvent(const char* condition, const char* file, int32_t line, bool throwIt);
    void Process() override;

private:
    const char* m_condition;
    const char* m_file;
    int32_t m_line;
    bool m_throwsIt;
};

// The throwers of error/exception.h, which here report the place before they throw.
void OSThrow(DWORD code, const char* file, int32_t line);
void OSThrowFalse(BOOL result, DWORD code, const char* file, int32_t line);
void OSThrowZero(intptr_t result, DWORD code, const char* file, int32_t line);
void OSThrowLast(const char* file, int32_t line);
void OSThrowLastFalse(BOOL result, const char* file, int32_t line);
void OSThrowLastZero(intptr_t result, const char* file, int32_t line);
void OSThrowLastNull(const void* result, const char* file, int32_t line);
void OSThrowNull(const void* result, const char* file, int32_t line);

}  // namespace Velmar
