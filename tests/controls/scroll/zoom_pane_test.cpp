/*
 * Checks how scale and zoom panes map between source, view and render coordinates, and how zooming
 * chooses a step and a scroll position. A test sets a zoom or sends a click or wheel event, then
 * asks which source point lies in the middle or which rectangle has to be drawn. View points are
 * built from the corner of the layout rectangle, since the pane may place a small source away from
 * its own origin. The last tests draw, once into an image to look at pixels and once into a pane
 * that remembers the region it was asked for.
 */
#include "controls/scroll/zoom_pane.h"

#include "controls/control_window.h"
#include "drawing/port/image_port.h"
#include "drawing/scale/temporary_matrix.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "windows/view/view_window.h"

using namespace Velmar;

namespace {

// Makes protected members reachable and hands a press straight to PrimaryMouseDown, so that no
// native window message is needed.
class CTestZoomPane : public CZoomPane {
public:
    using CZoomPane::CZoomPane;
    using CZoomPane::DrawFrameArea;
    using CZoomPane::UpdateZoomLimits;

    void Click(uint32_t modifiers, const CPointD& point)
    {
        CMouseEvent event;
        event.modifiers = modifiers;
        event.position = point;
        PrimaryMouseDown(event);
    }
};

class ZoomPanes : public Controls {
protected:
    ViewPlacement Placement(double width, double height)
    {
        return {.frame = {0, 0, width, height},
                .options = kView_BigCoordinates | kView_DrawParts,
                .binding = kBind_Scrollable,
                .id = 5};
    }
    CTestZoomPane& MakeZoomPane(const CPointD& source, const ZoomRange& range = {})
    {
        // The number after the source is the zoom to start with, so view and source units have the
        // same size until a test zooms.
        return MakePane<CTestZoomPane>(window, Placement(400, 300),
                                       SourceScale{.source = {0, 0, source.x, source.y}}, 1, range);
    }
    // One notch of the wheel at a time.
    static double TurnWheel(CZoomPane& pane, int32_t amount, uint32_t modifiers)
    {
        CEventRecord event;
        event.modifiers = modifiers;
        EXPECT_TRUE(pane.HandleWheel(event, kWheel_Vertical, amount));
        return pane.GetZoom();
    }
};

}  // namespace

TEST_F(ZoomPanes, ShowTheSourceAtItsScale)
{
    auto& pane = MakePane<CScalePane>(window, Placement(400, 300),
                                      SourceScale{.source = {10, 0, 210, 100},
                                                  .scale = {2, 1},
                                                  .baseResolution = {72, 72},
                                                  .localResolution = {144, 72}});
    // The resolutions multiply the scale: across 2 * 144 / 72 = 4, down 1 * 72 / 72 = 1, so 200 by
    // 100 becomes 800 by 100.
    EXPECT_EQ(RectSize(pane.GetLayoutRect()), (CPointD{800, 100}));
    const CPointD corner = TopLeft(pane.GetLayoutRect());
    // The source starts at x = 10, so 11 is one unit in and lands 4 from the corner.
    EXPECT_EQ(pane.SourceToView(CPointD{11, 7}), corner + (CPointD{4, 7}));
    EXPECT_EQ(pane.ViewToSource(corner + CPointD{4, 7}), (CPointD{11, 7}));
}

TEST_F(ZoomPanes, KeepTheMiddleOrBringTheAnchorThere)
{
    auto& pane = MakeZoomPane({2000, 2000});
    const auto middle = [&] { return pane.ViewToSource(GetCentre(pane.GetBounds())); };
    pane.ScrollTo({600, 700}, false, false);
    // The view of 400 by 300 has its middle at 200, 150, which added to the scroll position gives
    // 800, 850. Setting a zoom must keep that source point in place, while zooming in on an anchor
    // moves the anchor there.
    EXPECT_EQ(middle(), (CPointD{800, 850}));
    pane.SetZoom(2);
    EXPECT_EQ(middle(), (CPointD{800, 850}));
    pane.ZoomIn(CPointD{1000, 400});
    EXPECT_EQ(pane.GetZoom(), 3);
    EXPECT_EQ(middle(), (CPointD{1000, 400}));
}

TEST_F(ZoomPanes, FitUntilAScaleIsSet)
{
    auto& pane =
        MakePane<CScalePane>(window, Placement(400, 300), SourceScale{.source = {0, 0, 760, 280}}, 10);
    pane.FitInView();
    // The margin of 10 counts on both sides: (400 - 20) / 760 = 0.5 across and (300 - 20) / 280 =
    // 1 down, and the smaller one wins. At a width of 210 it is 190 / 760 = 0.25.
    EXPECT_EQ(pane.GetScale().scale, (CPointD{0.5, 0.5}));
    pane.SetSize(210, 300);
    EXPECT_EQ(pane.GetScale().scale, (CPointD{0.25, 0.25}));
    // Setting a scale by hand ends the fitting, so the resize that follows leaves the scale at 2.
    pane.SetScaleValue({2, 2});
    pane.SetSize(400, 300);
    EXPECT_EQ(pane.GetScale().scale, (CPointD{2, 2}));

    // A small source isn't blown up.
    pane.SetScale({.source = {0, 0, 50, 50}});
    pane.SetScaleValue({0.5, 0.5});
    // True caps the fit at 1. With false the source grows to the smaller of 380 / 50 and 280 / 50,
    // which is 5.6.
    pane.FitScaleNow(true);
    EXPECT_EQ(pane.GetScale().scale, (CPointD{1, 1}));
    pane.FitScaleNow(false);
    EXPECT_DOUBLE_EQ(pane.GetScale().scale.x, 5.6);
}

TEST_F(ZoomPanes, ClimbTheLadderWithinTheirRange)
{
    auto& pane = MakeZoomPane({2000, 2000});
    // The last step is repeated to show that the ladder ends there and stays put. The same holds
    // for the way down from 1.
    for (const double step : {2, 3, 4, 6, 8, 10, 12, 16, 16}) {
        pane.ZoomIn();
        EXPECT_EQ(pane.GetZoom(), step);
    }
    pane.ActualPixels();
    for (const double step : {2.0 / 3, 0.5, 1.0 / 3, 0.25, 0.125, 0.0625, 0.0625}) {
        pane.ZoomOut();
        EXPECT_EQ(pane.GetZoom(), step);
    }
    // A zoom between two steps goes to the nearest step on the side asked for, here 1 or 2/3.
    EXPECT_EQ(pane.NextZoomStepUp(0.7), 1);
    EXPECT_EQ(pane.NextZoomStepDown(0.7), 2.0 / 3);
    pane.SetZoom(40);
    EXPECT_EQ(pane.GetZoom(), 16);
    EXPECT_EQ(pane.GetScale().scale, (CPointD{16, 16}));
}

TEST_F(ZoomPanes, NeverOutgrowSmallCoordinates)
{
    auto& pane = MakeZoomPane({4000, 3000});
    EXPECT_EQ(pane.GetMaximumZoom(), 16);
    pane.SetOption(kView_BigCoordinates, false);
    pane.UpdateZoomLimits();
    // At 8 the width of 4000 becomes 32000. The next step, 10, would make it 40000, which is too
    // much for small coordinates.
    EXPECT_EQ(pane.GetMaximumZoom(), 8);
}

TEST_F(ZoomPanes, ZoomByTenthsOfAStepWithAltAndTheWheel)
{
    auto& pane = MakeZoomPane({2000, 2000});
    // A negative amount zooms in. The way from 1 to 2 is cut into tenths, so one notch gives 1.1.
    EXPECT_DOUBLE_EQ(TurnWheel(pane, -1, kModifier_Alt), 1.1);
    pane.SetZoom(1.05);
    // From between two tenths the zoom lands on a tenth again, at 1.2 and not at 1.15.
    EXPECT_DOUBLE_EQ(TurnWheel(pane, -1, kModifier_Alt), 1.2);
    pane.SetZoom(1);
    // Downwards the tenths belong to the step from 1 to 2/3, so nine of them remain above 2/3.
    EXPECT_DOUBLE_EQ(TurnWheel(pane, 1, kModifier_Alt), 2.0 / 3 + 0.9 * (1 - 2.0 / 3));
    pane.SetZoom(1);
    EXPECT_EQ(TurnWheel(pane, -1, kModifier_Alt | kModifier_Page), 2);

    const CPointD before = pane.GetScrollPosition();
    // Without a modifier the wheel scrolls, 16 for each of the three notches, and the zoom stays
    // as it was.
    EXPECT_EQ(TurnWheel(pane, 3, 0), 2);
    EXPECT_EQ(pane.GetScrollPosition(), before + (CPointD{0, 48}));
}

TEST_F(ZoomPanes, ZoomToWhatWasDragged)
{
    auto& pane = MakeZoomPane({2000, 2000});
    const CPointD corner = TopLeft(pane.GetLayoutRect());
    // The dragged 200 by 100 would fit twice across and three times down, so the zoom is 2. Its
    // middle, 200, 150, comes to the middle of the pane.
    pane.ZoomRectOrPoint({}, MoveRect({100, 100, 300, 200}, corner));
    EXPECT_EQ(pane.GetZoom(), 2);
    EXPECT_EQ(pane.ViewToSource(GetCentre(pane.GetBounds())), (CPointD{200, 150}));

    // A rectangle of 3 by 3 is too small to be meant as a drag. The point is used instead, and the
    // zoom goes up one step. A click with Alt goes one step down and centres its point too.
    pane.ZoomRectOrPoint(pane.SourceToView(CPointD{300, 400}), {10, 10, 13, 13});
    EXPECT_EQ(pane.GetZoom(), 3);
    EXPECT_EQ(pane.ViewToSource(GetCentre(pane.GetBounds())), (CPointD{300, 400}));

    pane.Click(kModifier_Alt, pane.SourceToView(CPointD{500, 500}));
    EXPECT_EQ(pane.GetZoom(), 2);
    EXPECT_EQ(pane.ViewToSource(GetCentre(pane.GetBounds())), (CPointD{500, 500}));
}

TEST_F(ZoomPanes, TellWhatHasToBeComputed)
{
    auto& pane = MakeZoomPane({2000, 1000});
    pane.SetZoom(0.5);
    EXPECT_EQ(pane.GetRenderRect(), (CRectD{0, 0, 1000, 500}));
    pane.SetZoom(4);
    EXPECT_EQ(pane.GetRenderRect(), (CRectD{0, 0, 2000, 1000}));  // no more pixels than there are
    const CPointD corner = TopLeft(pane.GetLayoutRect());
    EXPECT_EQ(pane.RenderToViewPoint({10, 20}), corner + (CPointD{40, 80}));
    EXPECT_EQ(pane.ViewToRenderRect(MoveRect({40, 80, 80, 120}, corner)), (CRectD{10, 20, 20, 30}));

    // With a pixel around it, as far as there is one.
    const CoveredPart part = pane.RenderCoverage(MoveRect({0, 80, 80, 120}, corner));
    EXPECT_EQ(part.source, (CRectD{0, 19, 21, 31}));
    EXPECT_EQ(part.view, MoveRect({0, 76, 84, 124}, corner));
    EXPECT_EQ(pane.SourceCoverage(MoveRect({-500, -500, -400, -400}, corner)).source, (CRectD{0, 0, 0, 0}));
}

TEST_F(ZoomPanes, HaveALineAroundTheSourceThatTouchesIt)
{
    auto& pane = MakeZoomPane({101, 300});
    for (const double scale : {1.0, 1.25, 1.5, 1.75, 2.0}) {
        SCOPED_TRACE(scale);
        const auto width = static_cast<int>(RectWidth(pane.GetBounds()) * scale);
        CImage image(ImageColours::Display, width, 20);
        {
            // The matrix has to be gone before the pixels are read, because GetPixel takes logical
            // coordinates as well. Hence the block around it.
            const stSetTemporaryGDIMatrix inUnits(image, scale);
            pane.DrawFrameArea({image, CBRVRegion(pane.GetBounds())});
        }
        const auto left = static_cast<int>(std::round(pane.GetLayoutRect().left * scale));
        const auto right = static_cast<int>(std::round(pane.GetLayoutRect().right * scale));
        std::vector<int> expected;
        // The line is as many whole pixels thick as the scale has whole units: one up to 1.75, two
        // at 2. It lies outside the source, so it starts at left - 1 on one side and at right on
        // the other.
        for (int pixel = 1; pixel <= static_cast<int>(scale); ++pixel)
            expected.insert(expected.end(), {left - pixel, right + pixel - 1});
        std::ranges::sort(expected);
        std::vector<int> line;
        for (int x = 0; x < width; ++x) {
            // Row 10 crosses the source, which is as high as the pane, so the black pixels met
            // there are those of the two side lines.
            if (GetPixel(image.PrepareDC(), x, 10) == 0)
                line.push_back(x);
        }
        EXPECT_EQ(line, expected);
    }
}

namespace {

// Shows a chart that grows while it is measured.
class CChartPane : public CZoomPane {
public:
    using CZoomPane::CZoomPane;

    void AddValue(double value)
    {
        // The value goes in first, so the size is already the right edge of its column: the second
        // value redraws 1 to 2.
        m_values.push_back(value);
        const auto column = static_cast<double>(m_values.size());
        RedrawSource({column - 1, 0, column, 100}, true);
    }

    CRectD m_drawn = {};

protected:
    void DrawContentArea(const CViewRegion& request) override { m_drawn = request.region.GetBounds(); }

private:
    std::vector<double> m_values;
};

}  // namespace

TEST_F(ZoomPanes, DrawOnlyWhatHasChangedInTheSource)
{
    auto& chart =
        MakePane<CChartPane>(window, Placement(400, 300), SourceScale{.source = {0, 0, 100, 100}}, 4);
    chart.AddValue(50);
    chart.AddValue(70);
    const CPointD corner = TopLeft(chart.GetLayoutRect());
    // At zoom 4 the second column covers 4 to 8, and one unit on each side makes it 3 to 9. The
    // height of 400 is cut to the 300 of the pane. The first column must not be part of it.
    EXPECT_EQ(chart.m_drawn, MoveRect({3, 0, 9, 300}, corner));
}
