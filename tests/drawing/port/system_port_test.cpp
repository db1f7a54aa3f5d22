/*
 * Covers the state that a port carries along: origin, clip region, tools, and how all of it is put
 * back. The frame tests at the end draw borders, where the question is which edge owns a corner
 * and how fractions of a pixel are shared out. In the pictures, red and yellow both appear as
 * question marks.
 */
#include "drawing/port/memory_port.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Velmar {

namespace {

const CBrush kBlack(kColour_Black);

TEST(PortState, KeepTheOriginExactlyAndMoveWholePixels)
{
    MemoryPort port(2);
    port.SetOrigin({10.3, 5});
    EXPECT_EQ(port.GetOrigin(), (CPointD{10.3, 5}));
    POINT corner{};
    POINT patterns{};
    GetWindowOrgEx(port.GetDC(), &corner);
    GetBrushOrgEx(port.GetDC(), &patterns);
    // 10.3 * 2 is 20.6, but the window moves by 20 whole pixels, while GetOrigin above still
    // returns the fraction.
    EXPECT_EQ(corner.x, 20);
    EXPECT_EQ(corner.y, 10);
    // The patterns move by -20 and -10 pixels; modulo 8 that is 4 and 6.
    EXPECT_EQ(patterns.x & 7, 4);  // they repeat every eight pixels
    EXPECT_EQ(patterns.y & 7, 6);
}

TEST(PortState, ClipInTheCoordinatesOfTheOrigin)
{
    for (const double scale : {1.0, 1.5, 2.0}) {
        MemoryPort port(scale);
        EXPECT_EQ(port.GetClipRegion(), CBRVRegion(port.GetBounds()));
        port.ApplyState({-4, -2}, CBRVRegion(CRectD{2, 2, 6, 4}));
        port.DrawRect({0, 0, 20, 20}, &kBlack);
        const auto pixel = [&](int units) { return static_cast<LONG>(units * scale); };
        // The clip from 2 to 6 starts 6 units from the origin at -4, and that distance is scaled;
        // down it is 2 - -2 = 4.
        EXPECT_EQ(port.GetInk(), (CRectI{{pixel(6), pixel(4), pixel(10), pixel(6)}}));
    }
}

// What draws itself takes the font and the ground from whoever hands it over.
TEST(PortState, LendToolsToGraphics)
{
    struct CLabel : CGraphic {
        void Draw(CSystemPort& port) const override
        {
            // Wipes the letter of the previous drawing, so that the counts below belong to one
            // font each.
            port.DrawRect({0, 0, 30, 20}, nullptr, nullptr, &port.GetBackBrush());
            port.DrawText("M", {2, 2}, port.GetFont(), TextAlign::Left, TextLine::Ascent);
            port.MoveTo({0, 22});
            // Each step starts where the last one ended, which gives a zigzag from (0, 22) to (12,
            // 24).
            for (const double step : {1.0, -1.0, 1.0})
                port.Line({4, 2 * step});
        }
    } const label;
    MemoryPort port;
    port.SelectBackBrush(CBrush(0xFFFF00));
    port.SelectPen(CPen(1, 1));
    port.SelectFont(CFont("Tahoma", 10, kFontStyle_Plain));
    port.DrawGraphic(label);
    const std::string small = port.Show(0, 0, 30, 20);
    EXPECT_EQ(port.GetPixel(29, 19), 0xFFFF00u);
    EXPECT_EQ(port.Show(0, 22, 14, 25), "##.....###....|..##.##...##..|....#.......#.|");
    port.SelectFont(CFont("Tahoma", 18, kFontStyle_Plain));
    port.DrawGraphic(label);
    const auto countInk = [](const std::string& picture) { return std::ranges::count(picture, '#'); };
    EXPECT_GT(countInk(port.Show(0, 0, 30, 20)), countInk(small));
}

TEST(PortState, PutStateBack)
{
    MemoryPort port;
    const CBRVRegion clip(CRectD{0, 0, 5, 5});
    port.ApplyState({1, 2}, clip);
    {
        // Remembers origin and clip region, and puts them back when the block ends.
        const CPortState state(port);
        port.ResetDrawingState();
        EXPECT_EQ(port.GetClipRegion(), CBRVRegion(CRectD{0, 0, 64, 64}));
    }
    EXPECT_EQ(port.GetOrigin(), (CPointD{1, 2}));
    EXPECT_EQ(port.GetClipRegion(), clip);
}

TEST(PortFrames, FillEdgesAndCorners)
{
    const CBrush red(0xFF0000);
    MemoryPort port;
    const CRectD rect{0, 0, 5, 4};
    const CRectD edges{1, 1, 1, 1};
    // The edges go left, top, right, bottom. With true the top and left ones own the two corners
    // that both colours claim, with false the right and bottom ones.
    port.DrawFrameEdges(rect, edges, {&kBlack, &kBlack, &red, &red}, true);
    EXPECT_EQ(port.Show(0, 0, 6, 5), "#####.|#...?.|#...?.|#????.|......|");
    port.DrawFrameEdges(rect, edges, {&kBlack, &kBlack, &red, &red}, false);
    EXPECT_EQ(port.Show(0, 0, 6, 5), "####?.|#...?.|#...?.|?????.|......|");
    port.Clear();
    // A piece without a brush stays as it was. The corners follow the edges, starting at the top
    // left and ending at the bottom left.
    port.DrawFramePieces(rect, edges, {{nullptr, &kBlack, &red, nullptr}, &red, nullptr, nullptr, &kBlack});
    EXPECT_EQ(port.Show(0, 0, 6, 5), "?###..|....?.|....?.|#.....|......|");
}

TEST(PortFrames, FillABandUpToTheContent)
{
    MemoryPort port(1.5);
    // The content runs from 1.5 to 7.5 pixels across, rounded to 2 and 8, and the frame ends at 9.
    // So the same edge of one unit is two pixels wide at the left and one at the right, and no gap
    // opens towards the content.
    port.DrawFrameBand({0, 0, 6, 4}, {1, 1, 1, 1}, kBlack, true);
    EXPECT_EQ(port.Show(0, 0, 10, 7),
              "#########.|#########.|##......#.|##......#.|##......#.|#########.|..........|");
}

}  // namespace

}  // namespace Velmar
