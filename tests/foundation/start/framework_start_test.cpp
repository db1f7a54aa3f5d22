#include "foundation/start/framework_start.h"

#include "foundation/base/platform.h"
#include "foundation/base/system_info.h"
#include "foundation/start/activation_context.h"

#include <gtest/gtest.h>
#include <thread>

using namespace Velmar;

TEST(FrameworkStart, TheLastCallerIsTheInterfaceThread)
{
    StartFramework();
    EXPECT_TRUE(IsUiThread());
    std::thread([] { StartFramework(); }).join();
    EXPECT_FALSE(IsUiThread());
}

TEST(ActivationContext, GivesTheModulesOwnControls)
{
    HANDLE before = nullptr, within = nullptr;
    GetCurrentActCtx(&before);
    {
        const CActivationContext context;
        GetCurrentActCtx(&within);
        EXPECT_NE(within, before);
    }
    GetCurrentActCtx(&within);
    EXPECT_EQ(within, before);
}

TEST(SystemInfo, ComparesVersions)
{
    EXPECT_TRUE(IsOSAtLeast6_1());
    EXPECT_FALSE(IsOSVersionAtLeast(200, 0, 0));
}
