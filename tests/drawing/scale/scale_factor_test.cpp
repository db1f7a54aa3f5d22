#include "drawing/port/memory_port.h"
#include "drawing/scale/dpi_awareness.h"
#include "drawing/scale/scale_factor.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

namespace Velmar {

namespace {

TEST(ScaleFactor, KnowOnlyOneAndTwoUnlessEachMonitorHasItsOwn)
{
    const VelmarSDKWrapper global(DpiMode::System, false);
    EXPECT_EQ(global.UIScaleFromActual(1.25), 1);
    EXPECT_EQ(global.UIScaleFromActual(1.498), 1);
    EXPECT_EQ(global.UIScaleFromActual(1.499), 2);
    EXPECT_EQ(global.UIScaleFromActual(3), 2);
    const VelmarSDKWrapper perMonitor(DpiMode::System, true);
    EXPECT_EQ(perMonitor.UIScaleFromActual(1.75), 1.75);
    EXPECT_EQ(perMonitor.UIScaleFromActual(10), 8);
}

TEST(ScaleFactor, ServeEveryWindowAsTheModeSays)
{
    const HWND desktop = GetDesktopWindow();
    EXPECT_EQ(VelmarSDKWrapper(DpiMode::Unscaled, false).GetWindowScaleFactor(desktop), 1);
    EXPECT_EQ(VelmarSDKWrapper(DpiMode::Double, false).GetWindowScaleFactor(desktop), 2);
    EXPECT_EQ(VelmarSDKWrapper(DpiMode::Double, false).GetWindowScaleFactor(nullptr), 2);
    EXPECT_EQ(VelmarSDKWrapper(DpiMode::Double, true).GetWindowScaleFactor(desktop), 1);
    EXPECT_EQ(VelmarSDKWrapper(DpiMode::Double, true).GetWindowScaleFactor(nullptr), 1);
}

TEST(ScaleFactor, AddTheFrameOfThatScaleToAWindow)
{
    const auto getTop = [](bool isPerMonitor, double scale) {
        RECT rect = {0, 0, 300, 200};
        EXPECT_TRUE(
            VelmarSDKWrapper(DpiMode::Unscaled, isPerMonitor)
                .AdjustWindowRectExForDpi(rect, WS_OVERLAPPEDWINDOW, false, 0, DpiFromScaleFactor(scale)));
        return rect.top;
    };
    RECT system = {0, 0, 300, 200};
    AdjustWindowRectEx(&system, WS_OVERLAPPEDWINDOW, FALSE, 0);
    EXPECT_EQ(getTop(false, 2), system.top);
    EXPECT_EQ(getTop(true, 1), system.top);
    EXPECT_LT(getTop(true, 2), system.top);
}

TEST(ScaleFactor, KnowTheTallestMonitor)
{
    const int height = GetSystemMetrics(SM_CYSCREEN);
    EXPECT_TRUE(IsTallestMonitorAtLeast(height));
    EXPECT_FALSE(IsTallestMonitorAtLeast(height + 1));
}

TEST(ScaleFactor, ServeEveryWindowForAWhile)
{
    const HWND desktop = GetDesktopWindow();
    VelmarSDKWrapper global(DpiMode::Unscaled, false);
    {
        const stSetTemporaryScaleFactor enlarged(1.5, global);
        EXPECT_EQ(global.GetWindowScaleFactor(desktop), 1.5);
    }
    EXPECT_EQ(global.GetWindowScaleFactor(desktop), 1);
    VelmarSDKWrapper perMonitor(DpiMode::Unscaled, true);
    EXPECT_THROW(stSetTemporaryScaleFactor(1.5, perMonitor), std::logic_error);
}

TEST(ScaleFactor, AThreadLearnsWhetherEachMonitorHasItsOwn)
{
    std::thread([] {
        const bool isSet = TrySetThreadPerMonitorAwareV2();
        EXPECT_EQ(isSet, AreDpiAwarenessContextsEqual(GetThreadDpiAwarenessContext(),
                                                      DPI_AWARENESS_CONTEXT_PER_MONITOR_AWARE_V2));
    }).join();
}

TEST(ScaleFactor, DrawInPixelsForAWhile)
{
    MemoryPort port(1.5);
    port.SetOrigin({-2, -2});
    const CBrush black(kColour_Black);
    {
        const stSetTemporaryGDIMatrix inPixels(port);
        EXPECT_EQ(inPixels.GetFormerScale(), 1.5f);
        EXPECT_EQ(port.GetScaleFactor(), 1);
        port.DrawRect({1, 1, 2, 2}, &black);
        EXPECT_EQ(port.GetInk(), (CRectI{{1, 1, 2, 2}}));
    }
    EXPECT_EQ(port.GetScaleFactor(), 1.5f);
    EXPECT_EQ(port.GetOrigin(), (CPointD{-2, -2}));
}

}  // namespace

}  // namespace Velmar
