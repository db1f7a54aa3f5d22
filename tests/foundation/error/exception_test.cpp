/*
 * Checks the texts and flags of the exception classes, the OSThrow helpers and the debug report.
 * Texts and CodeOf turn an exception into a string or a number, so that an expectation fits on one
 * line. The last test needs a running process and framework, works with a log file on drive C, and
 * puts the current folder back when it is done.
 */
#include "foundation/error/exception.h"

#include "foundation/error/debug_report.h"
#include "foundation/run/process.h"
#include "foundation/start/framework_start.h"

#include <cstdio>
#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <thread>

using namespace Velmar;

namespace {

// The bar keeps an empty part visible: "|text" has an explanation only, "message|" a message only.
std::string Texts(const CException& exception)
{
    std::string texts = exception.GetReportMessage().GetCString();
    texts += '|';
    return texts + exception.GetReportExplanation().GetCString();
}

// The code that is thrown; -1 for none.
int64_t CodeOf(const std::function<void()>& check)
{
    // Only CSystemError is turned into a code. Another exception leaves this function and fails
    // the test.
    try {
        check();
    } catch (const CSystemError& error) {
        return error.GetCode();
    }
    return -1;
}

std::string ReadLog()
{
    std::string text(1000, '\0');
    FILE* log = std::fopen("/tmp/DebugLog.txt", "rt");
    if (!log)
        return "none";
    // Cuts the buffer to what was read, at most 1000 bytes. A longer log would be compared without
    // its end.
    text.resize(std::fread(text.data(), 1, text.size(), log));
    std::fclose(log);
    return text;
}

}  // namespace

TEST(Exceptions, TextsAndFlags)
{
    EXPECT_EQ(Texts(CError()), "|");
    EXPECT_EQ(Texts(CError("message")), "message|");
    EXPECT_EQ(Texts(CError("text", false, true)), "|text");
    EXPECT_EQ(Texts(CError("message", "explanation")), "message|explanation");
    // Copying into the base class keeps the flags though the derived type is lost.
    const CError copy(CAbort(true, false));
    EXPECT_TRUE(copy.IsSilent());
    EXPECT_FALSE(copy.IsReportable());
    EXPECT_EQ(Texts(copy), Texts(CAbort(false, true)));
    EXPECT_EQ(Texts(CError(CString("mine"), CError("theirs", "cause"))), "mine|cause");
}

TEST(Exceptions, TheSystemExplainsItsCodes)
{
    EXPECT_NE(Texts(CSystemError(ERROR_FILE_NOT_FOUND)).find("not found"), std::string::npos);
    EXPECT_NE(Texts(CSystemError(ERROR_BAD_EXE_FORMAT)).find("%1"), std::string::npos);
    EXPECT_EQ(CSystemError(0x2FFFFFFF).GetReportExplanation().GetCString(), std::string());
    EXPECT_NE(Texts(CSystemError()).find("Win/Unknown"), std::string::npos);
}

TEST(Exceptions, SystemCallsAreChecked)
{
    const int object = 0;
    // With no error pending, OSThrowLast does nothing, but a null result is still a failure and
    // gets ERROR_OUTOFMEMORY.
    SetLastError(0);
    EXPECT_EQ(CodeOf([] { OSThrowLast(); }), -1);
    EXPECT_EQ(CodeOf([] { OSThrowLastNull(nullptr); }), ERROR_OUTOFMEMORY);
    // The next four checks share this value, so throwing must not clear it.
    SetLastError(5);
    EXPECT_EQ(CodeOf([] { OSThrowLast(); }), 5);
    EXPECT_EQ(CodeOf([] { OSThrowLastNull(nullptr); }), 5);
    EXPECT_EQ(CodeOf([] { OSThrowLastZero(0); }), 5);
    EXPECT_EQ(CodeOf([] { OSThrowLastFalse(FALSE); }), 5);
    EXPECT_EQ(CodeOf([] { OSThrowNull(nullptr); }), ERROR_OUTOFMEMORY);
    EXPECT_EQ(CodeOf([] { OSThrowFalse(FALSE, 7); }), 7);
    EXPECT_EQ(CodeOf([&] { OSThrowLastNull(&object); }), -1);
    EXPECT_EQ(CodeOf([] { OSThrowZero(1, 7); }), -1);
}

TEST(DebugReports, OnlyTheInterfaceThreadWritesTheLog)
{
    CProcess process;
    process.Enter();
    StartFramework();
    // The log lies on the current drive. Drive C belongs to this checkout alone.
    const auto folder = std::filesystem::current_path();
    std::filesystem::current_path("C:\\");
    std::filesystem::create_directory("/tmp");
    ReportDebugFailure("first", "a.cpp", 1, false);
    EXPECT_EQ(ReadLog(), "first,a.cpp,1\n");
    // The report made on the other thread neither reaches the log nor throws there. It waits until
    // this thread runs the next event, which logs it and throws CDebugError. Joining first makes
    // sure that it is waiting when the log is read.
    std::thread([] { ReportDebugFailure("second", "b.cpp", 2, true); }).join();
    EXPECT_EQ(ReadLog(), "first,a.cpp,1\n");
    EXPECT_THROW(process.RunNextEvent(), CDebugError);
    EXPECT_EQ(CodeOf([] { OSThrowNull(nullptr, "c.cpp", 3); }), ERROR_OUTOFMEMORY);
    EXPECT_EQ(ReadLog(), "first,a.cpp,1\nsecond,b.cpp,2\n"
                         "Exception thrown: \"CSystemError from OSThrowNull\".,c.cpp,3\n");
    EXPECT_EQ(Texts(CDebugError("why", "d.cpp", 4)), "why|File d.cpp, Line 4.");
    std::remove("/tmp/DebugLog.txt");
    std::filesystem::current_path(folder);
}
