/*
 * Checks how monitors are listed and chosen, and how a port draws on the desktop. Tests on Desktop
 * use the real screen. Those on DesktopOfThree first have the monitors read through four replaced
 * system routines, which hand a monitor's number on from one to the next: as its handle, then as
 * its device name, and at last as the depth of the screen just opened. The system's routines are
 * back before a test's body runs, so it works on what RefreshMonitors has kept.
 */
#include "windows/desktop/desktop.h"

#include "foundation/run/process.h"
#include "standin/host/imports.h"
#include "windows/desktop/desktop_port.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class Desktop : public testing::Test {
protected:
    ~Desktop() override { CService::DestroyAll(); }

    // Members are made in this order, so the process is there before Instance is called, and it
    // still is when the destructor's body runs.
    CProcess process;
    CDesktop& desktop = *CDesktop::Instance();
};

struct Screen {
    RECT bounds;
    int colourDepth;
};

// The main one is neither the first that the system names nor the deepest.
constexpr Screen kLeft = {{-1000, 0, 0, 800}, 24};
constexpr Screen kRight = {{1000, 0, 1800, 600}, 32};
constexpr Screen kMain = {{0, 0, 1000, 800}, 24};
constexpr Screen kScreens[] = {kLeft, kRight, kMain};

BOOL WINAPI EnumerateScreens(HDC, const RECT*, MONITORENUMPROC add, LPARAM list)
{
    // Counts from 1, so that no monitor's handle is null.
    for (INT_PTR number = 1; number <= std::ssize(kScreens); ++number)
        add(reinterpret_cast<HMONITOR>(number), nullptr, nullptr, list);
    return TRUE;
}

BOOL WINAPI DescribeScreen(HMONITOR monitor, MONITORINFO* info)
{
    const auto number = reinterpret_cast<INT_PTR>(monitor);
    info->rcMonitor = info->rcWork = kScreens[number - 1].bounds;
    info->dwFlags = number == std::ssize(kScreens) ? MONITORINFOF_PRIMARY : 0;
    // The cast needs a caller that passes the larger MONITORINFOEXW. The number in place of a name
    // is what OpenScreen gets to see.
    reinterpret_cast<MONITORINFOEXW*>(info)->szDevice[0] = static_cast<wchar_t>(number);
    return TRUE;
}

// Of the screen opened last, whatever context is asked about: a depth must be read before the next
// screen is opened.
int openedDepth = 0;

HDC WINAPI OpenScreen(const wchar_t*, const wchar_t* device, const wchar_t*, const DEVMODEW*)
{
    openedDepth = kScreens[device[0] - 1].colourDepth;
    return CreateCompatibleDC(nullptr);
}

int WINAPI GetOpenedDepth(HDC, int)
{
    return openedDepth;
}

class DesktopOfThree : public Desktop {
protected:
    DesktopOfThree()
    {
        Replace(EnumerateScreens, DescribeScreen, OpenScreen, GetOpenedDepth);
        desktop.RefreshMonitors();
        // The members have held the real routines since before this body ran. Without this line,
        // later calls of GetDeviceCaps through the program's imports would still answer
        // openedDepth.
        Replace(m_enumerate, m_describe, m_open, m_getCaps);
    }

private:
    static void Replace(auto* enumerate, auto* describe, auto* open, auto* getCaps)
    {
        const StandIn::Import routines[] = {{"EnumDisplayMonitors", StandIn::AddressOf(enumerate)},
                                            {"GetMonitorInfoW", StandIn::AddressOf(describe)},
                                            {"CreateICW", StandIn::AddressOf(open)},
                                            {"GetDeviceCaps", StandIn::AddressOf(getCaps)}};
        StandIn::ReplaceImports(GetModuleHandleW(nullptr), routines);
    }

    decltype(&EnumDisplayMonitors) m_enumerate = EnumDisplayMonitors;
    decltype(&GetMonitorInfoW) m_describe = GetMonitorInfoW;
    decltype(&CreateICW) m_open = CreateICW;
    decltype(&GetDeviceCaps) m_getCaps = GetDeviceCaps;
};

}  // namespace

TEST_F(Desktop, KnowsItsMonitors)
{
    const auto& main = desktop.GetPrimaryMonitor();
    EXPECT_TRUE(main.IsPrimary());
    EXPECT_EQ(main.GetBounds(), (CRectD{0, 0, static_cast<double>(GetSystemMetrics(SM_CXSCREEN)),
                                        static_cast<double>(GetSystemMetrics(SM_CYSCREEN))}));
    EXPECT_EQ(main.GetScaleFactor(), 1);
    const std::wstring device = main.GetDeviceName().GetWString();
    const CGdiDeviceContext screen(CreateDCW(device.c_str(), nullptr, nullptr, nullptr));
    EXPECT_EQ(main.GetColourDepth(), GetDeviceCaps(screen.get(), BITSPIXEL));
    EXPECT_EQ(&desktop.GetMonitorForRect({-5000, -5000, -4000, -4000}), &main) << "in doubt the main one";
    EXPECT_EQ(&desktop.GetMonitorAtPoint({10, 10}), &main);
    EXPECT_EQ(desktop.ChooseScaleFactor({10, 10, 100, 100}, 2), main.GetScaleFactor());
}

TEST_F(DesktopOfThree, FindsTheMonitorsOfARectangle)
{
    // A rectangle from -200 to 100 has 200 on the left monitor and 100 on the main one, so the
    // left has the larger part; from -100 to 100 it is a tie, which the main one wins. From 800 to
    // 1001, a single column on the right monitor is enough to make that the deepest.
    const struct {
        CRectD rect;
        size_t touched;
        const Screen& largestPart;
        const Screen& deepest;
    } cases[] = {
        {{-200, 0, 100, 100}, 2, kLeft, kMain},  // equally deep
        {{-100, 0, 100, 100}, 2, kMain, kMain},
        {{-200, 0, 0, 100}, 1, kLeft, kLeft},  // no more than the edge of the next
        {{800, 0, 1001, 100}, 2, kMain, kRight},
        {{-10, 0, 1010, 100}, 3, kMain, kRight},
        {{1100, 600, 1200, 700}, 0, kMain, kMain},
        {{1100, 100, 1100, 200}, 0, kMain, kMain},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(testing::PrintToString(each.rect.left) + " to " +
                     testing::PrintToString(each.rect.right));
        EXPECT_EQ(desktop.CountMonitorsTouching(each.rect), each.touched);
        EXPECT_EQ(desktop.GetMonitorForRect(each.rect).GetBounds(), ToDoubleRect(each.largestPart.bounds));
        EXPECT_EQ(desktop.GetDeepestMonitorForRect(each.rect).GetBounds(), ToDoubleRect(each.deepest.bounds));
    }
}

TEST_F(DesktopOfThree, HasCornersThatNoMonitorCovers)
{
    EXPECT_EQ(desktop.GetMonitorsBounds(), (CRectD{-1000, 0, 1800, 800}));
    const CBRVRegion screens = desktop.GetMonitorsBoundsRegion();
    EXPECT_TRUE(screens.ContainsPoint({1500, 599}));
    // The lower edge is exclusive: row 599 is the right monitor's last.
    EXPECT_FALSE(screens.ContainsPoint({1500, 600}));
}

TEST_F(Desktop, IsDrawnOnInScreenCoordinates)
{
    CDesktopPort port({100, 50, 300, 250});
    EXPECT_EQ(port.GetOrigin(), (CPointD{100, 50}));
    EXPECT_EQ(port.GetBounds(), (CRectD{100, 50, 300, 250}));
    EXPECT_EQ(port.ScreenToPortPoint({110, 70}), (CPointD{10, 20}));

    port.SetOrigin({0, 0});  // the corner of the area
    EXPECT_EQ(port.GetBounds(), (CRectD{0, 0, 200, 200}));
    port.SetClipRegion(CBRVRegion({10, 10, 20, 30}));
    EXPECT_EQ(port.GetClipRegion().GetBounds(), (CRectD{10, 10, 20, 30}));
    CRectI clip = {};
    // The origin equals the area's corner on the screen again, so port and screen coordinates
    // agree. GetClipBox answers in the context's logical coordinates, and so shows that the origin
    // has reached the context too.
    port.SetOrigin({100, 50});
    port.SetClipRegion(CBRVRegion({110, 60, 120, 80}));
    GetClipBox(port.GetDC(), &clip);
    EXPECT_EQ(clip, (CRectI{110, 60, 120, 80}));
}
