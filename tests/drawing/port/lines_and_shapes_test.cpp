/*
 * Draws rectangles, regions, ellipses and lines into a small picture in memory and compares the
 * pixels that come out, either as the bounds of all ink or as rows of text. Several tests walk
 * through a table of cases or scales and put one shape through different drawing calls, which have
 * to agree. The picture starts white and keeps what was drawn, so a test that wants a fresh start
 * has to clear it first.
 */
#include "drawing/port/memory_port.h"

#include <gtest/gtest.h>

namespace Velmar {

namespace {

const CBrush kBlack(kColour_Black);

TEST(PortShapes, RoundRectanglesFromTheOrigin)
{
    const struct {
        double scale;
        CPointD origin;
        CRectD rect;
        CRectI pixels;
    } cases[] = {
        {1, {0, 0}, {0.4, 0.4, 10.4, 10.4}, {{0, 0, 10, 10}}},
        {1.5, {0, 0}, {0.4, 0.4, 10.4, 10.4}, {{1, 1, 16, 16}}},
        {2, {0, 0}, {1, 2, 3, 4}, {{2, 4, 6, 8}}},
        {1, {-5, -3}, {0, 0, 4, 4}, {{5, 3, 9, 7}}},
        {1.5, {-3, 0}, {1, 1, 2, 2}, {{6, 2, 8, 3}}},
        {2, {0.5, 0.5}, {1, 1, 2, 2}, {{1, 1, 3, 3}}},
    };
    // An edge lands on (edge - origin) * scale, rounded to the nearest pixel. At 1.5 with the
    // origin at -3, the x edges 1 and 2 become 6 and 7.5, so 6 and 8, while the y edges become 1.5
    // and 3, so 2 and 3: the same length can take two pixels or one. Region and fourth argument
    // have to round just like the plain fill.
    for (const auto& c : cases) {
        MemoryPort port(c.scale);
        port.SetOrigin(c.origin);
        port.DrawRect(c.rect, &kBlack);
        EXPECT_EQ(port.GetInk(), c.pixels);
        port.Clear();
        port.DrawRegion(CBRVRegion(c.rect), &kBlack);
        EXPECT_EQ(port.GetInk(), c.pixels);
        port.Clear();
        port.DrawRect(c.rect, nullptr, nullptr, &kBlack);
        EXPECT_EQ(port.GetInk(), c.pixels);
    }
}

TEST(PortShapes, EndWhereTheirClipRegionDoes)
{
    // Views in views, each a few pixels further, as behind a text of that width, and as large as fits.
    for (const double scale : {1.25, 1.5, 1.75}) {
        for (int step = 0; step < 12; ++step) {
            MemoryPort clipped(scale), free(scale);
            // The width of a whole number of pixels, in units; at most scales it is a fraction
            // that binary numbers can't hold exactly.
            const double place = step / scale;
            CRectD bounds{0, 0, 33, 33};
            CBRVRegion visible(bounds);
            // Without rounding, the region would equal the bounds after each turn: it moves up and
            // left by the place, and the bounds cut off what sticks out. So a pixel that differs
            // below comes from errors that add up over the four levels. At 1.25 the last step
            // takes away 4 * 8.8 = 35.2 of 33, which leaves the bounds inside out.
            for (int depth = 0; depth < 4; ++depth) {
                visible.Offset(-place, -place);
                bounds.right = bounds.bottom -= place;
                visible.Intersect(CBRVRegion(bounds));
            }
            clipped.ApplyState({-4 * place, -4 * place}, visible);
            free.SetOrigin({-4 * place, -4 * place});
            clipped.DrawRect(bounds, &kBlack);
            free.DrawRect(bounds, &kBlack);
            EXPECT_EQ(clipped.GetInk(), free.GetInk()) << scale << ", " << step;
        }
    }
}

// LineTo of the system leaves out the last pixel, but here both ends count: from 2 to 12 the ink
// covers 2 up to and including 12, so its right bound is 13, in either direction. The dot of the
// thick pen lies around its point: at scale 2 the pen is 6 wide and the point is at 20, which
// gives 17 to 23.
TEST(PortLines, DrawBothEnds)
{
    const CPen pen(kColour_Black, 1, 1);
    const CPen thick(kColour_Black, 3, 3);
    const struct {
        double scale;
        CPointD from;
        CPointD to;
        const CPen& pen;
        CRectI pixels;
    } cases[] = {
        {1, {2, 2}, {12, 2}, pen, {{2, 2, 13, 3}}},
        {1, {12, 2}, {2, 2}, pen, {{2, 2, 13, 3}}},
        {1, {3, 20}, {3, 5}, pen, {{3, 5, 4, 21}}},
        {1, {0, 0}, {10, 20}, pen, {{0, 0, 11, 21}}},
        {1, {20, 4}, {10, 9}, pen, {{10, 4, 21, 10}}},
        {1.5, {2, 2}, {12, 2}, pen, {{3, 3, 19, 4}}},
        // Without a length: a dot of the pen's size.
        {1, {10, 10}, {10, 10}, thick, {{9, 9, 12, 12}}},
        {2, {10, 10}, {10, 10}, thick, {{17, 17, 23, 23}}},
    };
    for (const auto& c : cases) {
        MemoryPort port(c.scale);
        port.DrawLine(c.from, c.to, c.pen);
        EXPECT_EQ(port.GetInk(), c.pixels);
    }
}

TEST(PortLines, GoOnFromTheLastPoint)
{
    MemoryPort port;
    port.SelectPen(CPen(kColour_Black, 1, 1));
    port.MoveTo({1, 1});
    port.LineTo({3, 1});
    port.LineTo({3, 3});
    EXPECT_EQ(port.Show(0, 0, 5, 5), ".....|.###.|...#.|...#.|.....|");
}

TEST(PortShapes, OutlineWithPens)
{
    // The outline of a rectangle runs along its right and bottom coordinates and so covers the
    // pixels 4 and 3 as well. That of a region stays within the region, which therefore has to be
    // one unit larger for the same picture.
    const CPen pen(kColour_Black, 1, 1);
    MemoryPort port;
    port.DrawRect({1, 1, 4, 3}, nullptr, &pen);
    EXPECT_EQ(port.Show(0, 0, 6, 5), "......|.####.|.#..#.|.####.|......|");
    port.Clear();
    port.DrawRegion(CBRVRegion(CRectD{1, 1, 5, 4}), nullptr, &pen);
    EXPECT_EQ(port.Show(0, 0, 6, 5), "......|.####.|.#..#.|.####.|......|");
}

TEST(PortShapes, LeaveTheInsideOfAnOutlineEmpty)
{
    const CRectD shape{4, 4, 20, 20};
    for (const int32_t width : {1, 3}) {
        const CPen pen(kColour_Black, width, width);
        MemoryPort port;
        // Looks at the centre and at the middle of the left and top edges, where rounded shapes
        // touch their bounds too. Clearing at the end keeps one shape from vouching for the next.
        const auto expectOutline = [&](const char* name) {
            EXPECT_EQ(port.GetPixel(12, 12), kColour_White) << name;
            EXPECT_EQ(port.GetPixel(4, 12), kColour_Black) << name;
            EXPECT_EQ(port.GetPixel(12, 4), kColour_Black) << name;
            port.Clear();
        };
        port.DrawRect(shape, nullptr, &pen);
        expectOutline("rectangle");
        port.DrawEllipse(shape, nullptr, &pen);
        expectOutline("ellipse");
        port.DrawRoundRect(shape, nullptr, &pen, nullptr, 6, -1);
        expectOutline("rounded rectangle");
        port.DrawRegion(CBRVRegion(shape), nullptr, &pen);
        expectOutline("region");
    }
}

TEST(PortShapes, HaveAnEdgeAsWideAsThePen)
{
    const CPen pen(kColour_Black, 2, 2);
    // A fill that is neither black nor white, so that counting black pixels counts the edge alone.
    const CBrush green(0x00FF00);
    const CRectD shape{4, 4, 20, 20};
    for (const double scale : {1.0, 2.0, 3.0}) {
        MemoryPort port(scale);
        const auto expectEdge = [&](const char* name) {
            int width = 0;
            // The row through the middle crosses the left and the right edge, hence twice the
            // pen's 2 units: 4, 8 and 12 pixels. At scale 3 the right edge is around pixel 60,
            // still inside the 64 that can be read.
            for (int x = 0; x < MemoryPort::kSize; ++x)
                width += port.GetPixel(x, static_cast<int>(12 * scale)) == kColour_Black;
            EXPECT_EQ(width, 2 * 2 * scale) << name << " at " << scale;
            port.Clear();
        };
        port.DrawRect(shape, &green, &pen);
        expectEdge("rectangle");
        port.DrawEllipse(shape, &green, &pen);
        expectEdge("ellipse");
        port.DrawRoundRect(shape, &green, &pen, nullptr, 4, -1);
        expectEdge("rounded rectangle");
        port.DrawRegion(CBRVRegion(shape), &green, &pen);
        expectEdge("region");
    }
}

TEST(PortShapes, JoinThickEdgesAtTheCorners)
{
    const CPen thick(kColour_Black, 3, 3);
    MemoryPort port;
    port.DrawRect({2, 2, 8, 7}, nullptr, &thick);
    const CRectI ink = port.GetInk();
    // The outermost and innermost pixels of edges that are 3 wide. Combined across and down they
    // are the corners of the four squares where two edges meet, which a rounded or missing join
    // would leave white.
    for (const LONG x : {ink.left, ink.left + 2, ink.right - 3, ink.right - 1}) {
        for (const LONG y : {ink.top, ink.top + 2, ink.bottom - 3, ink.bottom - 1})
            EXPECT_EQ(port.GetPixel(x, y), kColour_Black) << x << ", " << y;
    }
}

TEST(PortShapes, RoundCorners)
{
    MemoryPort port;
    // A corner size of 6 leaves three pixels white at the top left, while -6 further down leaves
    // the corner square.
    port.DrawRoundRect({0, 0, 21, 21}, &kBlack, nullptr, nullptr, 6, -1);
    EXPECT_EQ(port.Show(0, 0, 6, 4), "..####|.#####|######|######|");
    port.Clear();
    port.DrawRoundRect({0, 0, 21, 21}, &kBlack, nullptr, nullptr, -6, -1);
    EXPECT_EQ(port.Show(0, 0, 2, 2), "##|##|");
}

TEST(PortShapes, InvertWhatIsThereAndBack)
{
    const CBrush invert(kColour_Black, kTransfer_Invert);
    // An L of the top row and the left column, each three pixels long. It crosses the black
    // rectangle at (2, 0) alone, so that pixel turns white and the rest of the L black; the second
    // pass undoes both.
    CBRVRegion corner(CRectD{0, 0, 3, 3});
    corner.Subtract(CBRVRegion(CRectD{1, 1, 3, 3}));
    MemoryPort port;
    port.DrawRect({2, 0, 4, 3}, &kBlack);
    port.DrawRegion(corner, &invert);
    EXPECT_EQ(port.Show(0, 0, 5, 4), "##.#.|#.##.|#.##.|.....|");
    port.DrawRegion(corner, &invert);
    port.DrawRect({2, 1, 5, 2}, &invert);
    EXPECT_EQ(port.Show(0, 0, 5, 4), "..##.|....#|..##.|.....|");
}

TEST(PortShapes, FillWithTheColourOrThePicture)
{
    MemoryPort port;
    const CBrush colour(0x112233);
    port.DrawRect({0, 0, 1, 1}, &colour);
    EXPECT_EQ(port.GetPixel(0, 0), 0x112233u);

    // Rows of a one-bit bitmap are padded to 16 bits and the low byte comes first, so each number
    // holds eight pixels, the leftmost in bit 7. Zero bits come out black: 0x0F begins with four
    // of them.
    const uint16_t rows[8] = {0x0F, 0xF0, 0x0F, 0xF0, 0x0F, 0xF0, 0x0F, 0xF0};
    const CBrush picture(CBitmapHandle(CGdiBitmap(CreateBitmap(8, 8, 1, 1, rows))), kTransfer_Copy);
    port.DrawRect({0, 0, 8, 2}, &picture);
    EXPECT_EQ(port.Show(0, 0, 8, 2), "####....|....####|");
}

TEST(PortShapes, DrawNothingInsideOut)
{
    MemoryPort port;
    // Inside out across here and down in the next call, each with a brush in a different place.
    port.DrawRect({10, 10, 5, 20}, &kBlack);
    port.DrawRect({10, 10, 20, 5}, nullptr, nullptr, &kBlack);
    EXPECT_EQ(port.GetInk(), CRectI());
}

TEST(PortShapes, MovePatternsWithWhatTheyFill)
{
    const CBrush columns({0xC0C0C0C0, 0xC0C0C0C0}, kColour_Black, kColour_White);
    // The missing pixel keeps the region from being a plain rectangle, whose bounds the other case
    // draws. It lies at (11, 1), outside the row that is compared.
    CBRVRegion notched(CRectD{0, 0, 12, 2});
    notched.Subtract(CBRVRegion(CRectD{11, 1, 12, 2}));
    // Each pattern row, 0xC0, is two black pixels and six white ones. They start at patternOrigin
    // - origin: with 3 and -1 at pixel 4, with 0 and 2 at -2 and so again at 6.
    struct {
        double origin;
        double patternOrigin;
        const char* picture;  // of the first pixels
    } cases[] = {{0, 0, "##......##"}, {-1, 0, ".##......#"}, {-1, 3, "....##...."}, {2, 0, "......##.."}};
    for (const auto& c : cases) {
        for (const bool isRegion : {false, true}) {
            MemoryPort port;
            port.SetOrigin({c.origin, 0});
            port.SetPatternOrigin({c.patternOrigin, 0});
            if (isRegion)
                port.DrawRegion(notched, &columns);
            else
                port.DrawRect(notched.GetBounds(), &columns);
            EXPECT_EQ(port.Show(0, 0, 10, 1), c.picture + std::string("|")) << c.origin << ", " << isRegion;
        }
    }
}

}  // namespace

}  // namespace Velmar
