/*
 * Exercises images, pixmaps, pictures, bitmaps and icons by drawing them into images in memory and
 * reading single pixels back. Most expectations come in pairs, a pixel just inside the target and
 * one just outside, so that a shift or a wrong size shows up. Scales are set as a matrix on the
 * device context, while pixels are read from the memory behind it, so expected positions have to
 * be multiplied by the scale. The last tests cover scrolling and copies, including an image that
 * is copied onto itself.
 */
#include "drawing/paint/icon_holder.h"
#include "drawing/port/image_port.h"
#include "drawing/port/memory_port.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/theme/scratch_images.h"
#include "imaging/picture/picture.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace Velmar;

namespace {

constexpr uint32_t kRed = 0xFF0000, kGreen = 0x00FF00, kBlue = 0x0000FF;

// An image that starts out white, so that whatever leaves a pixel alone can be told from what
// paints it.
struct TestImage : CImage {
    TestImage(int32_t width, int32_t height)
        : CImage(ImageColours::Display, width, height)
    {
        Fill({0, 0, double(width), double(height)}, kColour_White);
    }

    void Fill(const CRectD& rect, uint32_t colour)
    {
        const CBrush brush(colour);
        DrawRect(rect, &brush);
    }
    // Without alpha, which the system's drawing leaves undefined.
    uint32_t GetColour(int32_t x, int32_t y)
    {
        // The pixmap has an origin that follows the image's, while its buffer counts from zero.
        // The matrix of the device context plays no part here: with a scale of 2, callers have to
        // pass doubled positions.
        const CPointI origin = GetPixmap().GetOrigin();
        return *GetPixmap().GetPixelBuffer(x - origin.x, y - origin.y).GetRow<uint32_t>(0, 0) & 0xFFFFFF;
    }
};

// An image of 2 x 2 pixels: red and green above, blue and a see-through black below.
CMemoryPixmap MakeQuarters()
{
    CMemoryPixmap pixmap(8, 2, 2, 4, 1);
    // One row per plane: red, green, blue, alpha. Each lists the pixels from left to right and top
    // to bottom, so i / 2 is the row and i % 2 the column. The last pixel is zero in all four,
    // black with no opacity.
    constexpr uint8_t planes[4][4] = {{255, 0, 0, 0}, {0, 255, 0, 0}, {0, 0, 255, 0}, {255, 255, 255, 0}};
    for (int plane = 0; plane < 4; ++plane)
        for (int i = 0; i < 4; ++i)
            pixmap.GetWholePixelBuffer().GetRow(plane, i / 2)[i % 2] = planes[plane][i];
    return pixmap;
}

}  // namespace

TEST(PortImages, ImageFollowsItsOrigin)
{
    TestImage image(20, 10);
    image.SetOrigin({100.6, 50.2});
    // Fractions are cut off, not rounded: 100.6 gives 100. The size remains 20 x 10.
    EXPECT_EQ(image.GetBounds(), (CRectD{100, 50, 120, 60}));
    image.SetOrigin({100, 50});
    EXPECT_EQ(image.GetContentBounds(), (CRectD{0, 0, 20, 10}));
    image.Fill({105, 52, 107, 54}, kRed);
    EXPECT_EQ(image.GetColour(105, 52), kRed);
    EXPECT_EQ(image.GetColour(104, 52), kColour_White);

    // Growing keeps the origin, so 130 to 140 now lies inside the image, which ends at 140.
    image.SetSize(40, 40);
    image.Fill({130, 80, 140, 90}, kBlue);
    EXPECT_EQ(image.GetColour(139, 89), kBlue);
}

TEST(PortImages, HaveAsManyBitsAsOneWants)
{
    // The grey images store black as the highest value: four pixels of 1 bit are 0xF0, of 4 bits
    // 0xFFFF. In 16 bits red has the five bits 0x7C00, and two pixels fill the four bytes. In 24
    // bits the order is blue, green, red, then the blue of the next pixel, which reads as 0xFF0000
    // with the lowest byte first.
    constexpr struct {
        ImageColours colours;
        uint32_t bytes;  // that begin a row of four black or red pixels
    } cases[] = {
        {{1, true}, 0xF0}, {{4, true}, 0xFFFF}, {{8, true}, 0xFFFFFFFF}, {{16}, 0x7C007C00}, {{24}, 0xFF0000},
    };
    for (const auto& c : cases) {
        CImage image(c.colours, 4, 2);
        const CBrush brush(c.colours.isGrey ? kColour_Black : kRed);
        // Fills the second row alone, so that reading one row further on also checks the length of
        // a row.
        image.DrawRect({0, 1, 4, 2}, &brush);
        const CBasicPixmap& pixmap = image.GetPixmap();
        uint32_t bytes = 0;
        std::memcpy(&bytes, pixmap.GetBaseAddress() + pixmap.GetRowBytes(), sizeof(bytes));
        EXPECT_EQ(bytes, c.bytes) << c.colours.bits;
    }
}

TEST(PortImages, ShowIndexedPixelsInTheirColours)
{
    CImage indexed({8}, 2, 1);
    // Writes an index, not a colour; what it looks like depends on entry 7 of the colour table,
    // which is set further down.
    indexed.GetPixmap().GetBaseAddress()[1] = 7;
    TestImage image(2, 1);
    const CRectD all = {0, 0, 2, 1};
    image.CopyFromPort(indexed, all, all);
    EXPECT_EQ(image.GetColour(1, 0), kColour_Black) << "nobody has said otherwise";
    // RGBQUAD begins with blue, so the second value is green.
    const RGBQUAD green = {0, 255, 0, 0};
    SetDIBColorTable(indexed.GetDC(), 7, 1, &green);
    image.CopyFromPort(indexed, all, all);
    EXPECT_EQ(image.GetColour(0, 0), kColour_Black);
    EXPECT_EQ(image.GetColour(1, 0), kGreen);
}

TEST(PortImages, PixmapsOfEveryKind)
{
    TestImage image(60, 40);
    image.SetOrigin({-10, -10});
    image.DrawPixmap(MakeQuarters(), {0, 0, 2, 2});
    EXPECT_EQ(image.GetColour(0, 0), kRed);
    EXPECT_EQ(image.GetColour(1, 0), kGreen);
    EXPECT_EQ(image.GetColour(0, 1), kBlue);
    EXPECT_EQ(image.GetColour(1, 1), kColour_White);

    // One plane is grey, and two are grey and alpha: 255 - (255 - 10) * 20 / 255 is about 236, or
    // 0xEC, over white. Three are red, green and blue, and a fourth with 255 changes nothing.
    constexpr struct {
        int32_t planeCount;
        uint32_t colour;  // of planes with the samples 10, 20, 30, 255
    } cases[] = {{1, 0x0A0A0A}, {2, 0xECECEC}, {3, 0x0A141E}, {4, 0x0A141E}};
    for (const auto& c : cases) {
        CMemoryPixmap pixmap(8, 4, 4, c.planeCount);
        constexpr uint8_t samples[] = {10, 20, 30, 255};
        for (int32_t plane = 0; plane < c.planeCount; ++plane)
            for (int32_t y = 0; y < 4; ++y)
                std::fill_n(pixmap.GetWholePixelBuffer().GetRow(plane, y), 4, samples[plane]);
        // Ten units per plane count keep the cases apart. The target is as wide as the pixmap but
        // twice as high, so row 7 exists only if it is stretched.
        const double left = 10.0 * c.planeCount;
        image.DrawPixmap(pixmap, {left, 0, left + 4, 8});
        EXPECT_EQ(image.GetColour(int32_t(left) + 3, 7), c.colour) << c.planeCount << " planes";
        EXPECT_EQ(image.GetColour(int32_t(left) + 4, 7), kColour_White);
    }
}

TEST(PortImages, OnlyWhatShowsOfPixmaps)
{
    const CMemoryPixmap quarters = MakeQuarters();
    for (const CRectD& rect : {CRectD{3, 2, 40, 29}, CRectD{-50, -70, 90, 55}}) {
        TestImage whole(40, 30), parts(40, 30);
        whole.DrawPixmap(quarters, rect);
        // Three parts that cover the image without gap or overlap. Drawn one by one they have to
        // match the whole exactly, so the enlargement must be reckoned from the full rectangle and
        // not from the part that shows. The second rectangle reaches beyond the image on all
        // sides.
        for (const CRectD& part : {CRectD{0, 0, 17, 30}, CRectD{17, 0, 40, 11}, CRectD{17, 11, 40, 30}}) {
            parts.SetClipRegion(CBRVRegion(part));
            parts.DrawPixmap(quarters, rect);
        }
        for (int32_t y = 0; y < 30; ++y)
            for (int32_t x = 0; x < 40; ++x)
                ASSERT_EQ(parts.GetColour(x, y), whole.GetColour(x, y)) << x << ", " << y;
    }
    // More than there is memory for.
    TestImage image(40, 30);
    // At four bytes a pixel, 200020 x 200000 would take some 160 GB, so only the visible part can
    // be worked out. The middle lies near -99990, hence all that shows in the top row is the green
    // right half.
    image.DrawPixmap(quarters, {-200000, 0, 20, 200000});
    EXPECT_EQ(image.GetColour(19, 0), kGreen);
    EXPECT_EQ(image.GetColour(20, 0), kColour_White);
}

TEST(PortImages, PicturesAtTwoScales)
{
    // Its pixels are those of the image that belongs to the scale, over white.
    const CPicture picture("PICn", "ZoomPlus.png");
    for (const int32_t scale : {1, 2}) {
        TestImage image(40, 40);
        {
            const stSetTemporaryGDIMatrix scaled(image.GetDC(), scale);
            // The two halves place the picture's centre at the point, which puts its corner at 3
            // units.
            image.DrawPictureAt(picture, {10, 10}, 0.5, 0.5);
        }
        const CBasicPixmap& pixmap = *picture.GetPixmap(scale == 2 ? CPicture::kDouble : CPicture::kNormal);
        const int32_t corner = 3 * scale;
        for (int32_t y = 0; y < pixmap.GetHeight(); ++y)
            for (int32_t x = 0; x < pixmap.GetWidth(); ++x) {
                const auto sample = [&](int32_t plane) {
                    return pixmap.GetWholePixelBuffer().GetRow(plane, y)[x];
                };
                // What the sample and its alpha give over white: a sample of 0 with alpha 51
                // leaves 204. The tolerance of 2 allows for different rounding.
                const double expected = 255 - (255 - sample(0)) * sample(3) / 255.0;
                ASSERT_NEAR(image.GetColour(corner + x, corner + y) & 0xFF, expected, 2) << x << ", " << y;
            }
    }
}

TEST(PortImages, BrushWhereAPictureIs)
{
    TestImage image(50, 30);
    image.SetOrigin({-5, -5});
    // The picture serves as a stencil here: the brush shows where it is opaque, and (1, 1) near
    // its corner stays white.
    image.DrawPictureMask(CPicture("PICn", "Tb2FlyoutShapeFill.png"), {0, 0, 37, 15}, CBrush(kGreen));
    EXPECT_EQ(image.GetColour(30, 7), kGreen);
    EXPECT_EQ(image.GetColour(1, 1), kColour_White);
    EXPECT_EQ(image.GetColour(37, 7), kColour_White);

    // The see-through quarter at the bottom right, in twice the size.
    image.DrawPixmapScaled(MakeQuarters(), {1, 1, 2, 2}, {0, 0, 2, 2}, CBrush(kRed));
    EXPECT_EQ(image.GetColour(1, 1), kColour_White);
    // The last argument turns the stencil round, so the same see-through pixel that kept the brush
    // out now lets it in.
    image.DrawPixmapScaled(MakeQuarters(), {1, 1, 2, 2}, {0, 0, 2, 2}, CBrush(kRed), true);
    EXPECT_EQ(image.GetColour(1, 1), kRed);
    EXPECT_EQ(image.GetColour(2, 2), kColour_White);
}

TEST(PortImages, BitmapsAndIconsOfTheSystem)
{
    // The top bytes are zero, which as alpha would mean invisible; the colours have to show all
    // the same.
    const uint32_t pixels[] = {kRed, kGreen, kBlue, kColour_Black};
    const CBitmapHandle bitmap(CGdiBitmap(CreateBitmap(2, 2, 1, 32, pixels)));
    // Zero bits in an icon's mask mean that the image is shown. Rows are padded to 16 bits, so two
    // rows take four bytes.
    const uint8_t nothingMasked[] = {0, 0, 0, 0};
    const CGdiBitmap mask(CreateBitmap(2, 2, 1, 1, nothingMasked));
    ICONINFO info{TRUE, 0, 0, mask.get(), bitmap.Get()};
    const CIconHolder icon(CreateIconIndirect(&info));
    EXPECT_EQ(icon.GetSize(), (CPointI{2, 2}));
    EXPECT_EQ(CIconHolder().GetSize(), (CPointI{0, 0}));

    for (const int32_t scale : {1, 2}) {
        TestImage image(80, 40);
        // Declared after the image, so it is gone before the device context that it was given.
        const stSetTemporaryGDIMatrix scaled(image.GetDC(), scale);
        image.DrawBitmapAt(bitmap, {10, 10}, 0.5, 0.5);
        image.DrawIconAt(icon, {20, 10}, 1, 0);
        image.DrawBitmap(bitmap.Get(), {30, 10, 34, 12});
        // No bitmap and an empty icon have to leave the image as it is, which the white pixel at
        // the origin confirms.
        image.DrawBitmap(nullptr, {0, 0, 5, 5});
        image.DrawIconAt(CIconHolder(), {0, 0}, 0, 0);
        EXPECT_EQ(image.GetColour(0, 0), kColour_White);
        // Where the corner comes from the alignment: the bitmap of 2 x 2 is centred on (10, 10)
        // and starts at (9, 9), the icon has its right edge at 20 and starts at (18, 10).
        for (const CPointI& corner : {CPointI{9, 9}, CPointI{18, 10}}) {
            EXPECT_EQ(image.GetColour(corner.x * scale, corner.y * scale), kRed) << scale;
            EXPECT_EQ(image.GetColour(corner.x * scale + 2 * scale - 1, corner.y * scale), kGreen) << scale;
            EXPECT_EQ(image.GetColour(corner.x * scale, corner.y * scale + 2 * scale - 1), kBlue) << scale;
            EXPECT_EQ(image.GetColour(corner.x * scale + 2 * scale, corner.y * scale), kColour_White);
        }
        EXPECT_EQ(image.GetColour(30 * scale, 10 * scale), kRed);
        EXPECT_EQ(image.GetColour(34 * scale - 1, 10 * scale), kGreen);
    }
}

TEST(PortImages, ScratchImagesOnlyGrow)
{
    const auto getSize = [](const CRectI& rect) {
        CImage& image = GetScratchImage(ScratchImage::Views, rect);
        EXPECT_EQ(image.GetOrigin(), PointFromIntPoint({rect.left, rect.top}));
        EXPECT_EQ(image.GetClipRegion().GetBounds(), ToDoubleRect(rect));
        return image.GetPixmap().GetSize();
    };
    // The size is measured first instead of being assumed, since the scratch image may already
    // have grown.
    const CPointI before = getSize({5, 5, 15, 15});
    EXPECT_GE(before.x, 128);
    // As wide as the image is now, but starting at -3, which costs another 4 pixels. The smaller
    // request after it has to leave the size alone.
    const CPointI wide = getSize({-3, 10, -3 + before.x, 30});
    EXPECT_EQ(wide, (CPointI{before.x + 4, before.y}));
    EXPECT_EQ(getSize({0, 0, 50, 50}), wide);
}

TEST(PortImages, ScrollingTellsWhatIsToBeDrawn)
{
    TestImage image(30, 30);
    image.SetOrigin({100, 100});
    image.Fill({110, 110, 112, 112}, kRed);
    CBRVRegion exposed;
    image.Scroll({100, 100, 120, 120}, 5, -3, exposed);
    // The red square moves from (110, 110) to (115, 107) and ends before (117, 109).
    EXPECT_EQ(image.GetColour(115, 107), kRed);
    EXPECT_EQ(image.GetColour(117, 109), kColour_White);
    CBRVRegion expected;
    // What the moved content doesn't cover: a strip of 5 at the left and one of 3 at the bottom.
    expected.SetRectMinusRect({100, 100, 120, 120}, {105, 100, 120, 117});
    EXPECT_EQ(exposed, expected);
}

TEST(PortImages, ScrollingMovesWholePixelsOrNothing)
{
    // A move counts only if distance * scale is a whole number of pixels: 1.25 * 4 is 5, but 1.5 *
    // 1 is not whole, so nothing moves and the entire rectangle is exposed. 2 / 1.5 can't be held
    // exactly, yet its product has to pass for 2.
    struct {
        double scale;
        double distance;
        int32_t pixels;  // 0: all is to be drawn anew
    } cases[] = {{1, 0.5, 0}, {1.25, 1, 0}, {1.25, 4, 5}, {1.5, 1, 0}, {1.5, 2 / 1.5, 2}, {1.75, 4, 7}};
    const CRectD all{0, 0, 20, 20};
    for (const auto& c : cases) {
        MemoryPort port(c.scale);
        const CBrush black(kColour_Black);
        port.DrawRect({4, 4, 8, 8}, &black);
        const CRectI before = port.GetInk();
        CBRVRegion exposed;
        port.Scroll(all, 0, c.distance, exposed);
        EXPECT_EQ(port.GetInk(), MoveRect(before, 0, c.pixels)) << c.scale << ", " << c.distance;
        EXPECT_EQ(exposed == CBRVRegion(all), c.pixels == 0) << c.scale << ", " << c.distance;
    }
}

TEST(PortImages, LooksTheSameWhereverItIsScrolledTo)
{
    // The origin passes zero in steps of a pixel, from a place between two.
    const CBrush black(kColour_Black);
    const CPen pen(kColour_Black, 1, 1);
    for (const double scale : {1.25, 1.5, 1.75}) {
        std::string first;
        for (int step = -3; step <= 3; ++step) {
            MemoryPort port(scale);
            // In pixels the origin is step + 0.4 and passes from -0.6 to 0.4. Cutting both towards
            // zero would give 0 twice, and the content would stand still for one step.
            port.SetOrigin({(step + 0.4) / scale, (step + 0.4) / scale});
            port.DrawRect({10, 10, 13, 13}, &black);
            port.DrawLine({15, 10}, {15, 14}, pen);
            port.DrawText("x", {18, 10}, CFont("Tahoma", 11, 0), TextAlign::Left, TextLine::Top);
            port.DrawPixmap(MakeQuarters(), {26, 10, 28, 12});
            // Moves against the origin, one pixel per step, so the same picture is expected in
            // each window. It starts between 6 and 17 and is 32 wide, which stays inside the 64
            // pixels; GetPixel doesn't check that.
            const int corner = static_cast<int>(10 * scale) - step - 3;
            const std::string picture = port.Show(corner, corner, corner + 32, corner + 20);
            if (first.empty())
                first = picture;
            EXPECT_EQ(picture, first) << scale << ", " << step;
        }
    }
}

TEST(PortImages, CopiesOntoItself)
{
    for (const int32_t scale : {1, 2}) {
        TestImage image(40, 40);
        image.SetOrigin({5, 5});
        image.Fill({5, 5, 15, 15}, kGreen);
        image.Fill({15, 5, 25, 15}, kBlue);
        image.SetOrigin({0, 0});
        const stSetTemporaryGDIMatrix scaled(image.GetDC(), scale);
        // Twice as wide, over the place that it comes from.
        image.CopyFromPortBuffered(image, {0, 0, 20.0 / scale, 5}, {0, 0, 40.0 / scale, 5});
        EXPECT_EQ(image.GetColour(1, 2), kGreen);
        EXPECT_EQ(image.GetColour(18, 2), kGreen);
        EXPECT_EQ(image.GetColour(22, 2), kBlue);
        EXPECT_EQ(image.GetColour(38, 2), kBlue);
    }
}

TEST(PortImages, CopiesBetweenScales)
{
    TestImage source(40, 40), image(20, 20);
    // Filled before the matrix is set, so these are pixels.
    source.Fill({20, 0, 40, 40}, kGreen);
    const stSetTemporaryGDIMatrix twice(source.GetDC(), 2);
    image.SetOrigin({50, 50});
    // The source covers the pixels 10 to 30 and shrinks to half. Green starts at pixel 20, which
    // is 5 units in, so 52 + 5 = 57 in the target.
    image.CopyFromPort(source, {5, 0, 15, 10}, {52, 52, 62, 62});
    EXPECT_EQ(image.GetColour(51, 52), kColour_White);
    EXPECT_EQ(image.GetColour(56, 56), kColour_White);
    EXPECT_EQ(image.GetColour(57, 56), kGreen);
    EXPECT_EQ(image.GetColour(61, 61), kGreen);
    EXPECT_EQ(image.GetColour(62, 61), kColour_White);
}
