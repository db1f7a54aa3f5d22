// Dialogs for which the system hasn't got everything: a request for memory, or for an object to draw with, is
// refused. Then the user hears of it, or the dialog works all the same.
//
// A sample of Twirl's requests is refused. This refuses each one of the filter that it names, which takes ten
// minutes or more; the filter must paint the same each time, unlike Wind. Nothing else may use the display
// meanwhile, as it would take the keys away:
//
//     LUMENO_ALL=Wave tools/wine.sh build/release/tests.exe --gtest_filter='Shortage*'

#include "standin/host/module_memory.h"
#include "tests/dialogs/dialog_run.h"
#include "tests/filters/common/filter_checks.h"
#include "tests/support/open_things.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <iostream>
#include <utility>

using namespace StandIn;

namespace {

bool IsMessageBox(HWND window)
{
    wchar_t name[100] = {};
    GetClassNameW(window, name, std::size(name));
    return name == std::wstring(L"#32770");
}

bool HasButton(HWND dialog, const wchar_t* text)
{
    const HWND button = FindWindowExW(dialog, nullptr, L"Button", text);
    return button && IsWindowVisible(button);
}

// Enter and Escape close dialogs and messages alike. A message may come up in between.
void Close(HWND dialog, WORD key)
{
    const bool isComplete =
        IsMessageBox(dialog) || (HasButton(dialog, L"OK") && HasButton(dialog, L"Cancel"));
    EXPECT_TRUE(isComplete || !IsWindowVisible(dialog)) << "a button is missing";
    for (int tries = 0; tries < 100 && IsWindowVisible(dialog); ++tries) {
        PressKey(key);
        for (int i = 0; i < 5 && IsWindowVisible(dialog); ++i)
            Sleep(10);
    }
}

// A key pressed once too often would close the next dialog, also that of another test, before anybody has
// seen it.
struct KeysForgottenAtTheEnd {
    ~KeysForgottenAtTheEnd()
    {
        for (MSG message; PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE);) {
        }
    }
};

// What the filter has made of the picture; empty when it has failed or was cancelled.
Picture OpenAndClose(Filter& filter, WORD key, const Failure& failure = {})
{
    const KeysForgottenAtTheEnd keys;  // the user, who presses them, goes first
    Document document(MakePicture(60, 50, 3));
    DialogUser user([key](HWND dialog) { Close(dialog, key); });
    const FilterOutcome outcome = filter.Run(document, {.playInfo = kPlay_ShowDialog, .failure = failure});
    EXPECT_FALSE(user.HasLeftOpen());
    EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
    return outcome.Succeeded() ? document.picture : Picture();
}

// The system keeps some things for the next time. What grows each time is lost.
bool LeavesNothing(Filter& filter, const Failure& failure, OpenThings& open)
{
    for (int tries = 0; tries < 6; ++tries) {
        EXPECT_EQ(OpenAndClose(filter, VK_ESCAPE, failure), Picture());
        const OpenThings before = std::exchange(open, CountOpenThings());
        if (open.gdiObjects <= before.gdiObjects && open.windows <= before.windows &&
            open.handles <= before.handles)
            return true;
    }
    return false;
}

}  // namespace

TEST(ShortageDisplay, IsReportedOrOvercome)
{
    const char* all = std::getenv("LUMENO_ALL");
    Filter filter(all ? all : "Twirl");
    for (int i = 0; i < 8; ++i)
        OpenAndClose(filter, VK_ESCAPE);  // each shows the next of the busy pointer's pictures, which stay
    std::vector<Request> requests;
    Picture expected;
    {
        const RequestSearch search;
        expected = OpenAndClose(filter, VK_RETURN);
        requests = search.Found();
    }
    EXPECT_NE(expected, Picture());
    EXPECT_FALSE(requests.empty());
    OpenThings open = CountOpenThings();
    for (size_t i = 0; i < requests.size(); i += all ? 1 : requests.size() / 5) {
        const Request& request = requests[i];
        SCOPED_TRACE(request.call + " " + std::to_string(request.number) + request.callers);
        if (all)
            std::cout << i << " of " << requests.size() << ": " << request.call << " " << request.number
                      << std::endl;
        EXPECT_TRUE(LeavesNothing(filter, request, open));
        const Picture accepted = OpenAndClose(filter, VK_RETURN, request);
        EXPECT_TRUE(accepted == Picture() || accepted == expected) << "a success without the result";
    }
}
