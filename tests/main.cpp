#include "standin/host/imports.h"
#include "standin/host/screens.h"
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
    return RUN_ALL_TESTS();
}
