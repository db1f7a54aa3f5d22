// Dialogs for which the system hasn't got everything: a request for memory, or for an object to draw with, is
// refused. Then the user hears of it, or the dialog works all the same.
//
// A sample of the requests is refused. This refuses each of them, which takes an hour:
//
//     LUMENO_ALL=yes tools/wine.sh build/release/tests.exe --gtest_filter='Shortage*'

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

// Escape closes dialogs and messages alike. A message may come up in between.
void Close(HWND dialog)
{
    const bool isComplete =
        IsMessageBox(dialog) || (HasButton(dialog, L"OK") && HasButton(dialog, L"Cancel"));
    EXPECT_TRUE(isComplete || !IsWindowVisible(dialog)) << "a button is missing";
    for (int tries = 0; tries < 100 && IsWindowVisible(dialog); ++tries) {
        PressKey(VK_ESCAPE);
        for (int i = 0; i < 5 && IsWindowVisible(dialog); ++i)
            Sleep(10);
    }
}

void OpenAndClose(Filter& filter, const Failure& failure = {})
{
    Document document(MakePicture(60, 50, 3));
    DialogUser user(Close);
    const FilterOutcome outcome = filter.Run(document, {.playInfo = kPlay_ShowDialog, .failure = failure});
    EXPECT_FALSE(user.HasLeftOpen());
    EXPECT_NE(outcome.result, kNoError);
    EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
}

// The system keeps some things for the next time. What grows each time is lost.
bool LeavesNothing(Filter& filter, const Failure& failure, OpenThings& open)
{
    for (int tries = 0; tries < 6; ++tries) {
        const OpenThings before = std::exchange(open, (OpenAndClose(filter, failure), CountOpenThings()));
        if (open.gdiObjects <= before.gdiObjects && open.windows <= before.windows &&
            open.handles <= before.handles)
            return true;
    }
    return false;
}

}  // namespace

TEST(ShortageDisplay, IsReportedOrOvercome)
{
    const bool isAll = std::getenv("LUMENO_ALL");
    std::vector<const char*> names = {"Twirl"};
    if (isAll)
        names.insert(names.end(), {"Wave", "Shear", "Extrude", "LensFlare", "ColorHalftone", "Displace"});
    for (const char* name : names) {
        Filter filter(name);
        for (int i = 0; i < 8; ++i)
            OpenAndClose(filter);  // each shows the next of the busy pointer's pictures, which stay
        std::vector<Request> requests;
        {
            const RequestSearch search;
            OpenAndClose(filter);
            requests = search.Found();
        }
        EXPECT_FALSE(requests.empty());
        OpenThings open = CountOpenThings();
        for (size_t i = 0; i < requests.size(); i += isAll ? 1 : requests.size() / 10) {
            const Request& request = requests[i];
            SCOPED_TRACE(request.call + " " + std::to_string(request.number) + request.callers);
            if (isAll)
                std::cout << name << ", " << i << " of " << requests.size() << ": " << request.call << " "
                          << request.number << std::endl;
            EXPECT_TRUE(LeavesNothing(filter, request, open));
        }
    }
}
