/*
 * Checks colour conversion, brush copies that share a handle until one of them is changed, and
 * pens whose width follows the scale.
 */
#include "drawing/paint/brush.h"
#include "drawing/paint/pen.h"

#include <gtest/gtest.h>

namespace Velmar {

namespace {

TEST(Paint, TurnColoursForTheSystem)
{
    // A COLORREF keeps red in its lowest byte, so the three bytes change places; the 02 on top is
    // the mark that PALETTERGB sets.
    EXPECT_EQ(RgbToPaletteColorRef(0x112233), 0x02332211u);
    EXPECT_EQ(ColorRefToArgb(0x332211), 0xFF112233u);
}

TEST(Paint, KeepTheColoursOfCopies)
{
    const CBrush brush(0x112233);
    CBrush changed = brush;
    EXPECT_EQ(changed.GetHandle(), brush.GetHandle());
    changed.SetColour(0x445566);
    EXPECT_EQ(brush.GetColour(), 0x112233u);
    EXPECT_EQ(changed.GetColour(), 0x445566u);
    EXPECT_FALSE(changed == brush);
    changed.SetColour(0x112233);
    EXPECT_EQ(changed, brush);
}

TEST(Pen, GrowWithTheScale)
{
    const CPen pen(kColour_Black, 3, -1);
    EXPECT_EQ(pen.GetHeight(), 3);
    EXPECT_FALSE(pen.IsThin());
    EXPECT_TRUE(CPen(1, 5).IsThin());

    const auto getWidth = [&](float scale) {
        EXTLOGPEN description{};
        GetObjectW(pen.GetHandle(scale), sizeof description, &description);
        return description.elpWidth;
    };
    EXPECT_EQ(getWidth(1.1f), 3u);
    // 3 * 1.5 is 4.5 and has to come out as 4, not 5, just as 3.3 above comes out as 3.
    EXPECT_EQ(getWidth(1.5f), 4u);
    EXPECT_EQ(getWidth(2), 6u);
    const HPEN doubled = pen.GetHandle(2);
    EXPECT_NE(doubled, pen.GetHandle());
    EXPECT_EQ(doubled, pen.GetHandle(2));
}

}  // namespace

}  // namespace Velmar
