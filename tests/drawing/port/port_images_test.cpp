#include "drawing/port/image_port.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/theme/scratch_images.h"
#include "imaging/picture/picture.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

constexpr uint32_t kRed = 0xFF0000, kGreen = 0x00FF00, kBlue = 0x0000FF;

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
        const CPointI origin = GetPixmap().GetOrigin();
        return *GetPixmap().GetPixelBuffer(x - origin.x, y - origin.y).GetRow<uint32_t>(0, 0) & 0xFFFFFF;
    }
};

// An image of 2 x 2 pixels: red and green above, blue and a see-through black below.
CMemoryPixmap MakeQuarters()
{
    CMemoryPixmap pixmap(8, 2, 2, 4, 1);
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
    EXPECT_EQ(image.GetBounds(), (CRectD{100, 50, 120, 60}));
    image.SetOrigin({100, 50});
    EXPECT_EQ(image.GetContentBounds(), (CRectD{0, 0, 20, 10}));
    image.Fill({105, 52, 107, 54}, kRed);
    EXPECT_EQ(image.GetColour(105, 52), kRed);
    EXPECT_EQ(image.GetColour(104, 52), kColour_White);

    image.SetSize(40, 40);
    image.Fill({130, 80, 140, 90}, kBlue);
    EXPECT_EQ(image.GetColour(139, 89), kBlue);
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
        const double left = 10.0 * c.planeCount;
        image.DrawPixmap(pixmap, {left, 0, left + 4, 8});
        EXPECT_EQ(image.GetColour(int32_t(left) + 3, 7), c.colour) << c.planeCount << " planes";
        EXPECT_EQ(image.GetColour(int32_t(left) + 4, 7), kColour_White);
    }
}

TEST(PortImages, PicturesAtTwoScales)
{
    // Its pixels are those of the image that belongs to the scale, over white.
    const CPicture picture("PICn", "ZoomPlus.png");
    for (const int32_t scale : {1, 2}) {
        TestImage image(40, 40);
        {
            const stSetTemporaryGDIMatrix scaled(image.GetDC(), scale);
            image.DrawPictureAt(picture, {10, 10}, 0.5, 0.5);
        }
        const CBasicPixmap& pixmap = *picture.GetPixmap(scale == 2 ? CPicture::kDouble : CPicture::kNormal);
        const int32_t corner = 3 * scale;
        for (int32_t y = 0; y < pixmap.GetHeight(); ++y)
            for (int32_t x = 0; x < pixmap.GetWidth(); ++x) {
                const auto sample = [&](int32_t plane) {
                    return pixmap.GetWholePixelBuffer().GetRow(plane, y)[x];
                };
                const double expected = 255 - (255 - sample(0)) * sample(3) / 255.0;
                ASSERT_NEAR(image.GetColour(corner + x, corner + y) & 0xFF, expected, 2) << x << ", " << y;
            }
    }
}

TEST(PortImages, BrushWhereAPictureIs)
{
    TestImage image(50, 30);
    image.SetOrigin({-5, -5});
    image.DrawPictureMask(CPicture("PICn", "Tb2FlyoutShapeFill.png"), {0, 0, 37, 15}, CBrush(kGreen));
    EXPECT_EQ(image.GetColour(30, 7), kGreen);
    EXPECT_EQ(image.GetColour(1, 1), kColour_White);
    EXPECT_EQ(image.GetColour(37, 7), kColour_White);
}

TEST(PortImages, ScratchImagesOnlyGrow)
{
    const auto getSize = [](const CRectI& rect) {
        CImage& image = GetScratchImage(ScratchImage::Views, rect);
        EXPECT_EQ(image.GetOrigin(), PointFromIntPoint({rect.left, rect.top}));
        EXPECT_EQ(image.GetClipRegion().GetBounds(), ToDoubleRect(rect));
        return image.GetPixmap().GetSize();
    };
    const CPointI before = getSize({5, 5, 15, 15});
    EXPECT_GE(before.x, 128);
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
    EXPECT_EQ(image.GetColour(115, 107), kRed);
    EXPECT_EQ(image.GetColour(117, 109), kColour_White);
    CBRVRegion expected;
    expected.SetRectMinusRect({100, 100, 120, 120}, {105, 100, 120, 117});
    EXPECT_EQ(exposed, expected);
}

TEST(PortImages, CopiesBetweenScales)
{
    TestImage source(40, 40), image(20, 20);
    source.Fill({20, 0, 40, 40}, kGreen);
    const stSetTemporaryGDIMatrix twice(source.GetDC(), 2);
    image.SetOrigin({50, 50});
    image.CopyFromPort(source, {5, 0, 15, 10}, {52, 52, 62, 62});
    EXPECT_EQ(image.GetColour(51, 52), kColour_White);
    EXPECT_EQ(image.GetColour(56, 56), kColour_White);
    EXPECT_EQ(image.GetColour(57, 56), kGreen);
    EXPECT_EQ(image.GetColour(61, 61), kGreen);
    EXPECT_EQ(image.GetColour(62, 61), kColour_White);
}
