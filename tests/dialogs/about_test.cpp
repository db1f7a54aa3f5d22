/*
 * Shows a filter's about box twice while a simulated user closes it, and checks that both boxes
 * appeared and neither stayed open.
 */
#include "host/frame/filter.h"
#include "standin/host/dialog_user.h"
#include "support/screen.h"

#include <gtest/gtest.h>

using namespace Project;

TEST(AboutBoxDisplay, AClickOrEscapeClosesIt)
{
    const auto filter = CreateFilterPlugin(kPlugin_Twirl);
    StandIn::DialogUser user([&, isFirst = true](HWND box) mutable {
        // The exchange yields true just once: a click for the first box, Escape for the second.
        if (std::exchange(isFirst, false))
            Click(box);
        else
            PressKey(VK_ESCAPE);
    });
    filter->ShowAboutBox();
    filter->ShowAboutBox();
    EXPECT_EQ(user.DialogCount(), 2);
    EXPECT_FALSE(user.HasLeftOpen());
}
