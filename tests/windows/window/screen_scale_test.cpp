#include "controls/buttons/native_button.h"
#include "controls/choice/radio_popup.h"
#include "drawing/scale/pixel_rounding.h"
#include "foundation/math/rectangles.h"
#include "standin/host/screens.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class ScreenScale : public testing::Test {
protected:
    ~ScreenScale() override
    {
        StandIn::SetScreenScale(1);
        CService::DestroyAll();
    }

    // Where a native window lies in its parent.
    static CRectD GetPlace(HWND window)
    {
        CRectI rect = {};
        GetWindowRect(window, &rect);
        MapWindowPoints(nullptr, GetParent(window), reinterpret_cast<POINT*>(&rect), 2);
        return ToDoubleRect(rect);
    }

    CProcess process;
};

constexpr CRectD kButton = {11, 13, 94, 35};
constexpr CRectD kPopup = {11, 43, 94, 62};

struct FixedWindow : CTestWindow {
    FixedWindow()
        : CTestWindow(PlaceWindow(kWin_Dialog, kWin_CanMove | kWin_CanSize, {100, 80, 401, 281}))
    {
    }
    CPointD GetMinimumSize() const override { return {301, 201}; }
    CPointD GetMaximumSize() const override { return {301, 201}; }
};

}  // namespace

TEST_F(ScreenScale, WindowsFollowIt)
{
    constexpr double scales[] = {1, 1.25, 1.5, 1.75, 2};
    for (const double scale : scales) {
        for (const double next : scales) {
            SCOPED_TRACE(std::to_string(scale) + " to " + std::to_string(next));
            StandIn::SetScreenScale(scale);
            CService::DestroyAll();
            FixedWindow window;
            window.Create();
            auto& button = MakePane<CPushButton>(window, ViewPlacement{.frame = kButton}, CFont(), "OK",
                                                 PushButtonRole());
            auto& popup = MakePane<CRadioPopup>(window, ViewPlacement{.frame = kPopup}, CFont());
            window.Enter();
            const auto check = [&](double expected) {
                EXPECT_EQ(window.GetScaleFactor(), expected);
                EXPECT_NEAR(window.GetBounds().right, 301, 1);
                EXPECT_NEAR(window.GetBounds().bottom, 201, 1);
                EXPECT_EQ(GetPlace(button.GetControlWindow()), ScaleRoundRect(kButton, expected));
                EXPECT_NEAR(RectHeight(GetPlace(popup.GetControlWindow())), RectHeight(kPopup) * expected, 1);
            };
            check(scale);
            EXPECT_GE(window.GetBounds().right, 301) << "or the last line of the contents is cut off";
            EXPECT_GE(window.GetBounds().bottom, 201);
            RECT dragged;
            GetWindowRect(window.GetHWND(), &dragged);
            const RECT smallest = dragged;
            window.Send(WM_SIZING, WMSZ_BOTTOMRIGHT, reinterpret_cast<LPARAM>(&dragged));
            EXPECT_TRUE(EqualRect(&dragged, &smallest));
            StandIn::MoveToScreenOfScale(window.GetHWND(), next);
            check(next);
            StandIn::MoveToScreenOfScale(window.GetHWND(), scale);
            RECT back;
            GetWindowRect(window.GetHWND(), &back);
            EXPECT_EQ(back.right - back.left, smallest.right - smallest.left);
            EXPECT_EQ(back.bottom - back.top, smallest.bottom - smallest.top);
        }
    }
}
