#include "windows/desktop/desktop.h"

#include "foundation/run/process.h"
#include "windows/desktop/desktop_port.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class Desktop : public testing::Test {
protected:
    ~Desktop() override { CService::DestroyAll(); }

    CProcess process;
    CDesktop& desktop = *CDesktop::Instance();
};

}  // namespace

TEST_F(Desktop, KnowsItsMonitors)
{
    const auto& main = desktop.GetPrimaryMonitor();
    EXPECT_TRUE(main.IsPrimary());
    EXPECT_EQ(main.GetBounds(), (CRectD{0, 0, static_cast<double>(GetSystemMetrics(SM_CXSCREEN)),
                                        static_cast<double>(GetSystemMetrics(SM_CYSCREEN))}));
    EXPECT_EQ(main.GetScaleFactor(), 1);
    EXPECT_EQ(&desktop.GetMonitorForRect({-5000, -5000, -4000, -4000}), &main) << "in doubt the main one";
    EXPECT_EQ(&desktop.GetMonitorAtPoint({10, 10}), &main);
    EXPECT_EQ(desktop.ChooseScaleFactor({10, 10, 100, 100}, 2), main.GetScaleFactor());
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
    port.SetOrigin({100, 50});
    port.SetClipRegion(CBRVRegion({110, 60, 120, 80}));
    GetClipBox(port.GetDC(), &clip);
    EXPECT_EQ(clip, (CRectI{110, 60, 120, 80}));
}
