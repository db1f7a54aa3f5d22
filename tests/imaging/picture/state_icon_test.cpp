#include "imaging/picture/state_icon.h"

#include "foundation/run/process.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

struct TestProcess : CProcess {
    int32_t brightness = 0;
    int32_t GetUiBrightness() const override { return brightness; }
};

// The sample that shows most in a plane.
int GetPeak(const CPicture& picture, CPicture::Resolution resolution, int32_t plane)
{
    const CBasicPixmap& pixmap = *picture.GetPixmap(resolution);
    int peak = 0;
    for (int32_t y = 0; y < pixmap.GetHeight(); ++y) {
        const uint8_t* row = pixmap.GetWholePixelBuffer().GetRow(plane, y);
        peak = std::max<int>(peak, *std::max_element(row, row + pixmap.GetWidth()));
    }
    return peak;
}

constexpr int32_t kAlphaPlane = 3;

}  // namespace

TEST(Picture, HasTwoResolutions)
{
    const CPicture picture("ZoomPlus.png");
    EXPECT_EQ(picture.GetWidth(), 14);
    EXPECT_EQ(picture.GetPixmap(CPicture::kNormal)->GetWidth(), 14);
    EXPECT_EQ(picture.GetPixmap(CPicture::kDouble)->GetWidth(), 28);
    EXPECT_EQ(CPicture(26005).GetHotSpot(), (CPointI{11, 11}));

    const CPicture missing("NoSuchPicture.png");
    EXPECT_EQ(missing.GetSize(), (CPointI{0, 0}));
    EXPECT_EQ(missing.GetPixmap(CPicture::kDouble), nullptr);
}

TEST(Picture, FadesWithoutItsCopies)
{
    const CPicture picture("ZoomPlus.png");
    CPicture copy = picture;
    EXPECT_EQ(copy.GetPixmap(CPicture::kNormal), picture.GetPixmap(CPicture::kNormal));
    copy.MakeFaded(0.4);
    for (const auto resolution : {CPicture::kNormal, CPicture::kDouble}) {
        EXPECT_EQ(GetPeak(copy, resolution, kAlphaPlane), 102);
        EXPECT_EQ(GetPeak(picture, resolution, kAlphaPlane), 255);
    }
}

TEST(StateIcon, DerivesWhatIsMissing)
{
    const TestProcess process;
    const auto getAlpha = [](const CPicture& picture) {
        return GetPeak(picture, CPicture::kNormal, kAlphaPlane);
    };
    const CStateIcon icon("ZoomPlus.png");
    const auto normal = icon.GetPicture(CStateIcon::kNormal).GetPixmap(CPicture::kNormal);
    EXPECT_EQ(icon.GetPictureFor(true, true, true, true).GetPixmap(CPicture::kNormal), normal);
    EXPECT_EQ(icon.GetPictureFor(true, true, false, true).GetPixmap(CPicture::kNormal), normal);
    EXPECT_EQ(getAlpha(icon.GetPicture(CStateIcon::kNormal)), 255);
    EXPECT_EQ(getAlpha(icon.GetPictureFor(true, false, true, true)), 102);
    EXPECT_EQ(getAlpha(icon.GetPictureFor(false, true, true, true)), 102);
    EXPECT_EQ(getAlpha(icon.GetPictureFor(false, false, false, false)), 102);

    const CStateIcon box("IconTabBox.png");
    EXPECT_NE(box.GetPictureFor(true, true, true, false).GetPixmap(CPicture::kNormal),
              box.GetPicture(CStateIcon::kNormal).GetPixmap(CPicture::kNormal));
    EXPECT_EQ(CStateIcon().GetWidth(), 0);
}

TEST(StateIcon, IsLightOnADarkInterface)
{
    TestProcess process;
    constexpr int32_t redPlane = 0;
    for (const int32_t brightness : {0, 1, 2, 3}) {
        process.brightness = brightness;
        const CStateIcon icon("ZoomPlus.png");
        const int red = GetPeak(icon.GetPicture(CStateIcon::kNormal), CPicture::kNormal, redPlane);
        EXPECT_EQ(red > 128, brightness >= 2) << brightness;
    }
}
