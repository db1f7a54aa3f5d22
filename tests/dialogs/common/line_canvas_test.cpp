/*
 * Draws lines on a LineCanvas and reads single pixels back, where 255 is blank and 0 is fully
 * covered. The tests cover how a line shades the pixels beside it, how the scale applies and what
 * remains of lines that leave the canvas.
 */
#include "dialogs/common/line_canvas.h"

#include <gtest/gtest.h>

using namespace Project;

namespace {

int SampleAt(const LineCanvas& canvas, int x, int y)
{
    const auto& pixels = canvas.GetPixmap();
    // Rows are addressed by their stride, which may be larger than the width.
    return pixels.GetBaseAddress()[y * pixels.GetRowBytes() + x];
}

bool IsBlank(const LineCanvas& canvas)
{
    const auto& pixels = canvas.GetPixmap();
    for (int y = 0; y < pixels.GetHeight(); ++y) {
        for (int x = 0; x < pixels.GetWidth(); ++x) {
            if (SampleAt(canvas, x, y) != 255)
                return false;
        }
    }
    return true;
}

}  // namespace

TEST(LineCanvas, LinesCoverTheirNeighboursByTheirDistance)
{
    LineCanvas canvas({32, 32}, 1);
    canvas.MoveTo(2, 4);
    canvas.LineTo(20, 4);
    EXPECT_EQ(SampleAt(canvas, 10, 4), 0);
    EXPECT_EQ(SampleAt(canvas, 10, 3), 255);
    EXPECT_EQ(SampleAt(canvas, 10, 5), 255);

    // Both diagonals pass through (16, 16). The pixel above is sqrt(2) / 2 away, so 255 * 0.7071 =
    // 180 is left of its white.
    for (const int start : {4, 28}) {
        LineCanvas diagonal({32, 32}, 1);
        diagonal.MoveTo(4, start);
        diagonal.LineTo(28, 32 - start);
        EXPECT_EQ(SampleAt(diagonal, 16, 16), 0);
        EXPECT_EQ(SampleAt(diagonal, 16, 15), 180);  // 1 - sqrt(2) / 2 darker
        EXPECT_EQ(SampleAt(diagonal, 16, 17), 180);
    }
}

TEST(LineCanvas, ShowsWhatLiesInside)
{
    LineCanvas canvas({16, 16}, 2);
    EXPECT_EQ(canvas.GetPixmap().GetWidth(), 32);
    canvas.MoveTo(-9, 2);
    canvas.LineTo(-3, 12);
    EXPECT_TRUE(IsBlank(canvas));

    // At a scale of 2, y = 8 becomes row 16, and the visible part runs from the first to the last
    // column.
    canvas.MoveTo(-5, 8);
    canvas.LineTo(40, 8);
    EXPECT_EQ(SampleAt(canvas, 0, 16), 0);
    EXPECT_EQ(SampleAt(canvas, 31, 16), 0);
}
