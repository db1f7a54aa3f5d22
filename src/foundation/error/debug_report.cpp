#include "foundation/error/debug_report.h"

#include "foundation/run/process.h"
#include "foundation/start/framework_start.h"

#include <cstdio>
#include <memory>
#include <string>
#include <utility>

namespace Velmar {

namespace {

constexpr char kLogFile[] = "/tmp/DebugLog.txt";
constexpr int8_t kReportPriority = 50;

// Every process begins its log anew.
void WriteLogLine(const char* condition, const char* file, int32_t line)
{
    static bool isFirst = true;
    if (std::exchange(isFirst, false))
        std::remove(kLogFile);
    const std::unique_ptr<FILE, int (*)(FILE*)> log(std::fopen(kLogFile, "at"), std::fclose);
    if (log)
        std::fprintf(log.get(), "%s,%s,%d\n", condition ? condition : "", file ? file : "", line);
}

template <class Check>
void ReportFailure(const char* condition, const char* file, int32_t line, Check check)
{
    try {
        check();
    } catch (const CSystemError&) {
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
    if (!IsUiThread()) {
        CDebugEvent::Post(condition, file, line, throwIt);
        return;
    }
    WriteLogLine(condition, file, line);
    if (throwIt)
        throw CDebugError(condition, file, line);
}

CProcessEvent* CDebugEvent::Post(const char* condition, const char* file, int32_t line, bool throwIt)
{
    auto* process = CProcess::Current();
    return process ? process->PostEvent(std::make_unique<CDebugEvent>(condition, file, line, throwIt))
                   : nullptr;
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
    ReportDebugFailure(m_condition, m_file, m_line, m_throwsIt);
}

void OSThrow(DWORD code, const char* file, int32_t line)
{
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
