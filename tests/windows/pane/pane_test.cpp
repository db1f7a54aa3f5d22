#include "windows/pane/pane.h"

#include "drawing/theme/frame_graphic.h"
#include "windows/pane/frame_pane.h"
#include "windows/view/view_window.h"

#include <gmock/gmock.h>

using namespace Velmar;

namespace {

constexpr uint32_t kGround = 0x204060;
constexpr uint32_t kPaint = 0xF0E0D0;

class CPaintedPane : public CPane {
public:
    using CPane::CPane;

protected:
    void Draw(const CViewRegion& request) override
    {
        const CBrush brush(kPaint);
        request.port.DrawRect(GetBounds(), &brush);
    }
};

class Pane : public testing::Test {
protected:
    Pane() { window.SetBackgroundBrush(CBrush(kGround), true); }

    void Draw() { window.DrawRegion(Area(window.GetBounds())); }

    CViewWindow window;
};

}  // namespace

TEST_F(Pane, WearsARingWhileItHasTheKeys)
{
    auto& pane = MakePane<CPaintedPane>(
        window, ViewPlacement{.frame = {20, 20, 60, 40}, .options = kView_TabStop | kView_TargetRing});
    Draw();
    EXPECT_EQ(window.GetColour(19, 30), kGround);

    EXPECT_TRUE(pane.TakeFocus());
    EXPECT_EQ(pane.GetPaneRegion(), Area({-2, -2, 42, 22}));
    EXPECT_EQ(pane.GetBoundsRegion(), Area({0, 0, 40, 20}));
    Draw();
    EXPECT_NE(window.GetColour(19, 30), kGround);
    EXPECT_EQ(window.GetColour(20, 30), kPaint);
    EXPECT_EQ(window.GetColour(17, 30), kGround);

    window.Deactivate();
    Draw();
    EXPECT_EQ(window.GetColour(19, 30), kGround);
    window.Activate();
    Draw();
    EXPECT_NE(window.GetColour(19, 30), kGround);
    delete &pane;
    Draw();
    EXPECT_EQ(window.GetColour(19, 30), kGround);
}

TEST_F(Pane, AnswersItselfOnItsFrame)
{
    auto& pane = MakePane<CPane>(window, ViewPlacement{.frame = {20, 20, 60, 40}});
    auto& inner = MakePane<CPane>(pane, ViewPlacement{.frame = {-10, -10, 50, 50}});
    pane.SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
    EXPECT_EQ(window.FindViewAt({19, 30}), &pane);
    EXPECT_EQ(window.FindViewAt({20, 30}), &inner);
}

TEST_F(Pane, LetsTheGroundShowThrough)
{
    auto& outer = MakePane<CPane>(window, ViewPlacement{.frame = {10, 10, 90, 90}});
    auto& inner = MakePane<CPane>(outer, ViewPlacement{.frame = {10, 10, 50, 50}});
    Draw();
    EXPECT_EQ(window.GetColour(30, 30), kGround);
    outer.SetBackgroundBrush(CBrush(kPaint), true);
    EXPECT_EQ(inner.GetBackgroundBrush().GetColour(), kPaint);
}

TEST_F(Pane, DrawsTheSameThroughABuffer)
{
    struct CWrittenPane : CPane {
        using CPane::CPane;
        void Draw(const CViewRegion& request) override
        {
            DrawEnclosingBackground(request);
            const CBrush brush(kPaint);
            request.port.DrawRect({5.3, 3, 30, 9.5}, &brush);
            request.port.DrawLine({1, 1}, {25, 14}, CPen(1));
            request.port.DrawText("Buffer", {3, 3}, GetFont(), TextAlign::Left, TextLine::Top);
        }
    };
    CViewWindow scaled(200, 100, 1.5);
    scaled.SetBackgroundBrush(CBrush(kGround), true);
    auto& pane = MakePane<CWrittenPane>(scaled, ViewPlacement{.frame = {21, 13, 61, 33}});
    const auto draw = [&] {
        scaled.Invalidate();
        scaled.DrawRegion(Area({0, 0, 55, 100}));
        return scaled.GetColours();
    };
    const auto direct = draw();
    EXPECT_THAT(direct, testing::Contains(kPaint));
    pane.SetOption(kView_DrawBuffer, true);
    EXPECT_EQ(draw(), direct);
    EXPECT_EQ(pane.GetPort(), static_cast<CSystemPort*>(&scaled));
}

// ---- framed panes ----

TEST_F(Pane, FramesItsContent)
{
    auto& pane = MakePane<CFramePane>(window, ViewPlacement{.frame = {10, 10, 60, 60}}, kFrameEtched,
                                      CRectD{6, 0, 6, 10});
    struct {
        uint32_t part;
        CRectD rect;
    } cases[] = {
        {0, {6, 2, 44, 40}},
        {CFramePane::kTopBand, {0, 0, 50, 2}},
        {CFramePane::kLeftBand, {0, 0, 6, 50}},
        {CFramePane::kBottomBand, {0, 40, 50, 50}},
        {CFramePane::kRightBand, {44, 0, 50, 50}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(pane.GetInteriorRect(c.part), c.rect) << c.part;

    Draw();
    const auto isGround = [&](int x, int y) { return window.GetColour(x, y) == kGround; };
    EXPECT_TRUE(isGround(11, 30));  // the frame runs along the middle of its band
    EXPECT_FALSE(isGround(12, 30));
    EXPECT_FALSE(isGround(13, 30));
    EXPECT_TRUE(isGround(14, 30));
    EXPECT_FALSE(isGround(30, 10));

    auto& empty = MakePane<CFramePane>(window, ViewPlacement{.frame = {100, 10, 150, 60}});
    EXPECT_EQ(empty.GetInteriorRect(0), empty.GetLayoutRect());
    Draw();
    EXPECT_TRUE(isGround(100, 10));
}
