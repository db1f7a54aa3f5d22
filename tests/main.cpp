#include "standin/host/screens.h"
#include "support/program.h"

#include <gtest/gtest.h>

int main(int argc, char** argv)
{
    StandIn::ShowScreensTo(GetModuleHandleW(nullptr));
    if (const auto role = ProgramRoles().find(argc > 1 ? argv[1] : ""); role != ProgramRoles().end()) {
        role->second();
        return 0;
    }
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
