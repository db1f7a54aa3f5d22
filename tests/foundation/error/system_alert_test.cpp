/*
 * Opens real alerts and answers them from a second thread, because the call that shows an alert
 * holds its own thread until the box is closed. That second thread finds the box by its title,
 * reads it and presses a button or key, and is joined before results are compared. The tests that
 * expect no alert run without a helper, so a box opened by mistake would stay open.
 */
#include "foundation/error/system_alert.h"

#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/files/entries.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/modality.h"
#include "support/screen.h"

#include <atomic>
#include <gmock/gmock.h>
#include <thread>

using namespace Velmar;

TEST(SystemAlertDisplay, IsAnsweredByItsButtons)
{
    // The answer follows the kind of alert, not just the button: IDOK gives kAlert_Ok in the first
    // rows but kAlert_Yes in the last, and IDNO gives kAlert_Other.
    const struct {
        AlertKind kind;
        CObjID defaultAnswer;
        int defaultButton, clicked;
        CObjID answer;
    } cases[] = {
        {kAlertKind_Ok, kAlert_Ok, IDOK, IDOK, kAlert_Ok},
        {kAlertKind_OkCancel, kAlert_Cancel, IDCANCEL, IDOK, kAlert_Ok},
        {kAlertKind_YesNo, kAlert_No, IDNO, IDNO, kAlert_Other},
        {kAlertKind_SaveCancelDontSave, kAlert_Cancel, IDCANCEL, IDCANCEL, kAlert_Cancel},
        {kAlertKind_RetryAbortIgnore, kAlert_Ok, IDRETRY, IDABORT, kAlert_Abort},
        {kAlertKind_YesCancelYesToAllNo, kAlert_Ok, IDOK, IDOK, kAlert_Yes},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.kind);
        std::thread person([&] {
            HWND box = WaitForWindow(L"Stand-in");
            EXPECT_TRUE(IsModal());
            EXPECT_EQ(GetChildText(box, L"Static"), L"Message\n\nWhy");
            EXPECT_EQ(GetFocusedItem(box), c.defaultButton);
            Click(GetDlgItem(box, c.clicked));
        });
        // Of the text with a key, only what follows the equals sign is shown. A blank line parts
        // it from the explanation.
        EXPECT_EQ(CSystemAlert::Run(c.kind, kAlertIcon_Question, kAlertModality_Task,
                                    "$$$/Test/Alert=Message", "Why", "Stand-in", c.defaultAnswer),
                  c.answer);
        person.join();
        EXPECT_FALSE(IsModal());
    }
}

TEST(ReporterDisplay, ShowsWhatFailed)
{
    // Written by the helper thread and read after the join, so it needs no lock.
    std::wstring shown;
    const auto read = [&] {
        HWND box = WaitForWindow(L"Error");
        shown = GetChildText(box, L"Static");
        PressKey(VK_RETURN);
    };
    const auto report = [&](auto work) {
        std::thread person(read);
        EXPECT_FALSE(ReportExceptions(work));
        person.join();
        return shown;
    };
    // Without a message the explanation stands alone, with no blank line before it. Exceptions of
    // foreign types, even a thrown number, get the general message.
    EXPECT_EQ(report([] { throw CError("Only a text", false, true); }), L"Only a text");
    EXPECT_EQ(report([] { throw CError("Message", "Explanation"); }), L"Message\n\nExplanation");
    EXPECT_EQ(report([] { throw std::bad_alloc(); }), L"The operation could not be completed.");
    EXPECT_EQ(report([] { throw 7; }), L"The operation could not be completed.");
    // Only the start is compared, because the reason after the path is worded by the system.
    EXPECT_THAT(
        report([] { CFile(CString(L"C:\\\u5199\u771f \u00fc.tif")); }),
        testing::StartsWith(L"The operation could not be completed.\n\nC:\\\u5199\u771f \u00fc.tif\n"));
}

TEST(ReporterDisplay, OnlyBeepsWhileItsAlertIsOpen)
{
    // A timer callback can't capture anything, so the counter has to be static and is set back by
    // hand.
    static std::atomic<int> reports;
    reports = 0;
    const UINT_PTR timer = SetTimer(nullptr, 0, 10, [](HWND, UINT, UINT_PTR, DWORD) {
        ReportExceptions([] { throw CError("Another one"); });
        ++reports;
    });
    std::thread person([] {
        const HWND box = WaitForWindow(L"Error");
        // The timer fires inside the first alert's message loop. Two finished reports prove that
        // neither waited for an answer, and the check after it that no other window came to the
        // front.
        EXPECT_TRUE(WaitFor([] { return reports > 1; }));
        EXPECT_EQ(GetForegroundWindow(), box);
        PressKey(VK_RETURN);
    });
    ReportExceptions([] { throw CError("The first"); });
    KillTimer(nullptr, timer);
    person.join();
}

TEST(Reporter, StaysQuietWhenAsked)
{
    // Fails while its own text is fetched, so the reporter meets a second exception while it
    // handles the first.
    struct Unspeakable : CException {
        void GetMessage(CString&) const override { throw CError("no text"); }
    };
    EXPECT_FALSE(ReportExceptions([] { throw CAbort(true, false); }));
    EXPECT_FALSE(ReportExceptions([] { throw CAbort(false, false); }));
    EXPECT_FALSE(ReportExceptions([] { throw Unspeakable(); })) << "beeps instead of ending the program";
    EXPECT_TRUE(ReportExceptions([] {}));
}
