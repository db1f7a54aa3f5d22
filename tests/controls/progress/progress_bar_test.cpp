/*
 * Draws progress bars into a small window and compares one row of pixels as text. Draw turns
 * colours into signs, and Row builds the expected text for a bar without stripes.
 */
#include "controls/progress/progress_bar.h"

#include "drawing/theme/draw_tools.h"
#include "windows/view/view_window.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Velmar;

namespace {

class ProgressBar : public testing::Test {
protected:
    // One character a unit along the middle: done, rest, background; changes of them only.
    std::string Draw(CProgressBar& bar)
    {
        auto& tools = CDrawTools::Get();
        bar.Invalidate();
        window.DrawRegion(CBRVRegion(bar.GetFrame()));
        std::string row;
        for (int x = 0; x < 100; ++x) {
            const uint32_t colour = window.GetColour(x, 10);
            // Stays for a colour that is none of the three, such as the second colour of the
            // stripes.
            char sign = '?';
            if (colour == tools.GetColour(kColour_Selection))
                sign = '#';
            else if (colour == tools.GetColour(kColour_Panel))
                sign = ' ';
            else if (colour == tools.GetColour(kColour_Field))
                sign = '.';
            row += sign;
        }
        return row;
    }
    static std::string Row(int done, int rest, int background)
    {
        return std::string(done, '#') + std::string(rest, '.') + std::string(background, ' ');
    }

    CViewWindow window{100, 20};
};

}  // namespace

TEST_F(ProgressBar, ShowsHowMuchIsDone)
{
    auto& bar = MakePane<CProgressBar>(window, ViewPlacement{.frame = {0, 0, 100, 20}}, true);
    EXPECT_EQ(Draw(bar), Row(0, 100, 0));
    bar.SetValue(0.25);
    EXPECT_EQ(Draw(bar), Row(25, 75, 0));
    // Values above 1 are cut to 1, and a finished bar shows only background. NaN counts as 0.
    bar.SetValue(1.5);
    EXPECT_EQ(bar.GetValue(), 1);
    EXPECT_EQ(Draw(bar), Row(0, 0, 100));
    bar.SetValue(std::nan(""));
    EXPECT_EQ(bar.GetValue(), 0);

    delete &bar;
    auto& framed = MakePane<CSystemProgress>(window, ViewPlacement{.frame = {0, 0, 100, 20}});
    framed.SetValue(0.5);
    // The frame leaves 2 units free on the left, so half of 100 is 2 + 48, and the rest shows the
    // panel instead of the field.
    EXPECT_EQ(Draw(framed), "  " + Row(48, 0, 50));
}

TEST_F(ProgressBar, StripesMoveWhileTheWorkGoesOn)
{
    auto& bar = MakePane<CProgressBar>(window, ViewPlacement{.frame = {0, 0, 100, 20}});
    // A negative value stands for work of unknown length.
    bar.SetValue(-1);
    const std::string before = Draw(bar);
    EXPECT_NE(before.find("####????####"), std::string::npos) << before;
    // Time alone does not move the stripes. They move with another SetValue(-1), so a stalled task
    // looks stalled.
    Sleep(60);
    EXPECT_EQ(Draw(bar), before);
    bar.SetValue(-1);
    EXPECT_NE(Draw(bar), before);
}
