#include "standin/host/imports.h"
#include "standin/host/screens.h"
#include "support/held_keys.h"
#include "support/program.h"

#include <gtest/gtest.h>

namespace {

// The user writes numbers with a comma, as texts with a point are right by chance.
int WINAPI GetLocaleText(LCID, LCTYPE type, wchar_t* text, int size)
{
    const int length = GetLocaleInfoEx(LOCALE_NAME_USER_DEFAULT, type, text, size);
    if (type == LOCALE_SDECIMAL && length > 0 && size > 0)
        text[0] = ',';
    return length;
}

// Each test begins with a pointer and keys that nobody has touched.
class FreshInput : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override
    {
        SetCursorPos(0, 0);
        // What the last test hasn't taken in would reach the windows of this one.
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE | PM_QS_INPUT);)
            continue;
        const HeldKeys none = {};
        // A press that is sent has the time of the last message from the queue. Popups that have closed since
        // then don't open.
        PostThreadMessageW(GetCurrentThreadId(), WM_APP, 0, 0);
        for (MSG message = {}; message.message != WM_APP;)
            GetMessageW(&message, nullptr, 0, 0);
    }
};

}  // namespace

int main(int argc, char** argv)
{
    const StandIn::Import locale[] = {{"GetLocaleInfoW", StandIn::AddressOf(GetLocaleText)}};
    StandIn::ReplaceImports(GetModuleHandleW(nullptr), locale);
    StandIn::ShowScreensTo(GetModuleHandleW(nullptr));
    if (const auto role = ProgramRoles().find(argc > 1 ? argv[1] : ""); role != ProgramRoles().end()) {
        role->second();
        return 0;
    }
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshInput);
    return RUN_ALL_TESTS();
}
