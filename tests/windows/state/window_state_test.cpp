#include "windows/state/window_state.h"

#include "foundation/stream/container.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Velmar;

TEST(WindowState, ComputesWhereAWindowOpens)
{
    const CRectD screen = {0, 0, 1000, 800};
    const CRectD insets = {-4, -24, 4, 4};  // a title bar and borders
    const struct {
        const char* what;
        CPointD size, position;
        double scale;
        CRectD frame;
    } cases[] = {
        {"all of the screen but the slop", {-100, -100}, {0, 0}, 1, {6, 26, 994, 794}},
        {"in the middle", {400, 300}, {-50, -50}, 1, {300, 260, 700, 560}},
        {"a third of the free space above it", {400, 300}, {-50, -33}, 1, {300, 180.44, 700, 480.44}},
        {"at a distance from the corner", {400, 300}, {10, 20}, 1, {16, 46, 416, 346}},
        {"never without a size", {0.5, 0}, {0, 0}, 1, {6, 26, 7, 27}},
        {"corner in pixels, size in units", {100, 50}, {10, 20}, 2, {32, 92, 132, 142}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const CRectD frame = CWindowState(0, c.size, c.position).ComputeFrame(screen, insets, c.scale);
        EXPECT_DOUBLE_EQ(frame.left, c.frame.left);
        EXPECT_DOUBLE_EQ(frame.top, c.frame.top);
        EXPECT_DOUBLE_EQ(frame.right, c.frame.right);
        EXPECT_DOUBLE_EQ(frame.bottom, c.frame.bottom);
    }
}

TEST(WindowState, KeepsOnlyPlacesThatCanBe)
{
    constexpr double kNoNumber = std::numeric_limits<double>::quiet_NaN();
    constexpr CRectD place = {100, 80, 400, 300};
    const struct {
        CWindowState stored;
        int32_t state;
    } cases[] = {
        {{kWinState_Normal, place}, kWinState_Normal},
        {{kWinState_Maximized, place}, kWinState_Maximized},
        {{kWinState_Minimized, place}, kWinState_Normal},
        {{kWinState_Normal, {100, 80, kNoNumber, 300}}, kWinState_Default},
        {{kWinState_Normal, {100, 80, 1e300, 300}}, kWinState_Default},
        {{kWinState_Normal, {100, 80, 100, 80}}, kWinState_Default},
        {{kWinState_FullScreen, place, {}}, kWinState_Default},  // nothing to come back to
    };
    for (const auto& c : cases) {
        CMemoryContainer file;
        c.stored.Write(file);
        file.SetReadPosition(0);
        CWindowState state;
        state.Read(file);
        EXPECT_EQ(state.GetState(), c.state);
        EXPECT_EQ(state.GetRect(), c.state == kWinState_Default ? CRectD() : place);
    }
}
