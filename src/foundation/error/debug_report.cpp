/*
 * Writes failures to a log file with their place in the source, and turns them into a CDebugError
 * if asked. ReportDebugFailure wraps a report in a CDebugEvent, which it runs at once on the
 * interface thread and posts from another. Process writes the line first and throws afterwards, so
 * the log has it whoever catches the error. The throwers below run their namesakes without a place
 * inside ReportFailure, which logs a CSystemError and lets it go on.
 */
#include "foundation/error/debug_report.h"

#include "foundation/run/process.h"
#include "foundation/start/framework_start.h"

#include <cstdio>
#include <memory>
#include <string>

namespace Velmar {

namespace {

constexpr char kLogFile[] = "/tmp/DebugLog.txt";
constexpr int8_t kReportPriority = 50;

// Every process begins its log anew.
void WriteLogLine(const char* condition, const char* file, int32_t line)
{
    // The initialiser of the static runs at the first call only, so the old file goes once and
    // later calls append.
    [[maybe_unused]] static const int result = std::remove(kLogFile);
    const std::unique_ptr<FILE, int (*)(FILE*)> log(std::fopen(kLogFile, "at"), std::fclose);
    // A log that can't be opened drops the line. A null text becomes an empty field, as %s must
    // not get null: no condition, a.cpp and 12 give ",a.cpp,12".
    if (log)
        std::fprintf(log.get(), "%s,%s,%d\n", condition ? condition : "", file ? file : "", line);
}

template <class Check>
void ReportFailure(const char* condition, const char* file, int32_t line, Check check)
{
    try {
        check();
    } catch (const CSystemError&) {
        // Hence false: the caller is to get the CSystemError with its code, not a CDebugError in
        // its place.
        ReportDebugFailure(condition, file, line, false);
        throw;
    }
}

}  // namespace

void CDebugError::GetMessage(CString& message) const
{
    message = CString(m_condition ? m_condition : "An unknown debugging error was generated.");
}

void CDebugError::GetExplanation(CString& explanation) const
{
    if (m_file)
        explanation =
            CString(("File " + std::string(m_file) + ", Line " + std::to_string(m_line) + ".").c_str());
    else
        explanation = CString("File not specified.");
}

void ReportDebugFailure(const char* condition, const char* file, int32_t line, bool throwIt)
{
    // Only on the interface thread does throwIt reach the caller. From another one the CDebugError
    // comes out of Process later.
    if (IsUiThread())
        CDebugEvent(condition, file, line, throwIt).Process();
    else
        CDebugEvent::Post(condition, file, line, throwIt);
}

CProcessEvent* CDebugEvent::Post(const char* condition, const char* file, int32_t line, bool throwIt)
{
    return CProcess::PostToInterface(std::make_unique<CDebugEvent>(condition, file, line, throwIt));
}

CDebugEvent::CDebugEvent(const char* condition, const char* file, int32_t line, bool throwIt)
    : CProcessEvent(kReportPriority)
    , m_condition(condition)
    , m_file(file)
    , m_line(line)
    , m_throwsIt(throwIt)
{
}

void CDebugEvent::Process()
{
    WriteLogLine(m_condition, m_file, m_line);
    if (m_throwsIt)
        throw CDebugError(m_condition, m_file, m_line);
}

void OSThrow(DWORD code, const char* file, int32_t line)
{
    // One argument picks the overload without a place; with all three the function would call
    // itself.
    ReportFailure("Exception thrown: \"CSystemError from OSThrow\".", file, line, [&] { OSThrow(code); });
}

void OSThrowFalse(BOOL result, DWORD code, const char* file, int32_t line)
{
    ReportFailure("Exception thrown: \"CSystemError from OSThrowFalse\".", file, line,
                  [&] { OSThrowFalse(result, code); });
}

void OSThrowZero(intptr_t result, DWORD code, const char* file, int32_t line)
{
    ReportFailure("Exception thrown: \"CSystemError from OSThrowZero\".", file, line,
                  [&] { OSThrowZero(result, code); });
}

void OSThrowLast(const char* file, int32_t line)
{
    // The last error is read inside the check, before the log is opened, because file calls may
    // change it.
    ReportFailure("Exception thrown: \"CSystemError from OSThrowLast\".", file, line, [] { OSThrowLast(); });
}

void OSThrowLastFalse(BOOL result, const char* file, int32_t line)
{
    ReportFailure("Exception thrown: \"CSystemError from OSThrowLastFalse\".", file, line,
                  [&] { OSThrowLastFalse(result); });
}

void OSThrowLastZero(intptr_t result, const char* file, int32_t line)
{
    ReportFailure("Exception thrown: \"CSystemError from OSThrowLastZero\".", file, line,
                  [&] { OSThrowLastZero(result); });
}

void OSThrowLastNull(const void* result, const char* file, int32_t line)
{
    ReportFailure("Exception thrown: \"CSystemError from OSThrowLastNull\".", file, line,
                  [&] { OSThrowLastNull(result); });
}

void OSThrowNull(const void* result, const char* file, int32_t line)
{
    ReportFailure("Exception thrown: \"CSystemError from OSThrowNull\".", file, line,
                  [&] { OSThrowNull(result); });
}

}  // namespace Velmar
