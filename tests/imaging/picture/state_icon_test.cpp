/*
 * Checks pictures, which hold a pixmap for each of two resolutions, and the icons that choose a
 * picture by state. Both come from named resources, from files or from pixmaps made here, and are
 * judged by their widths, by the identity of their pixmaps and by the peak of one plane. Copies of
 * a picture share pixmaps until one is changed, so equal pointers mean that nothing was altered.
 * Copies of an icon share pictures that are set later. The tests of derived icons need a
 * TestProcess alive before the icon is made.
 */
#include "imaging/picture/state_icon.h"

#include "foundation/files/file_container.h"
#include "foundation/files/test_folder.h"
#include "foundation/run/process.h"
#include "imaging/kernels/copy.h"
#include "imaging/resources/resource_loader.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

// Stands in for the running program and lets a test choose the brightness of the interface. It is
// never handed to an icon, which finds it by itself, so it has to exist first.
struct TestProcess : CProcess {
    int32_t brightness = 0;
    int32_t GetUiBrightness() const override { return brightness; }
};

// The sample that shows most in a plane.
int GetPeak(const CPicture& picture, CPicture::Resolution resolution, int32_t plane)
{
    // The picture must have a pixmap in this resolution, as GetPixmap gives null for a missing
    // one.
    const CBasicPixmap& pixmap = *picture.GetPixmap(resolution);
    int peak = 0;
    for (int32_t y = 0; y < pixmap.GetHeight(); ++y) {
        const uint8_t* row = pixmap.GetWholePixelBuffer().GetRow(plane, y);
        peak = std::max<int>(peak, *std::max_element(row, row + pixmap.GetWidth()));
    }
    return peak;
}

// Fits pictures with three colour planes. In those from MakeGrey the alpha is plane 1.
constexpr int32_t kAlphaPlane = 3;

// All of one grey, and opaque.
std::unique_ptr<CMemoryPixmap> MakeGrey(int32_t width, int32_t height)
{
    auto pixmap = std::make_unique<CMemoryPixmap>(8, width, height, 2);
    const uint8_t values[] = {100, 255};
    PixFillPixmap(*pixmap, values);
    return pixmap;
}

}  // namespace

TEST(Picture, HasTwoResolutions)
{
    for (const char* name : {"ZoomPlus.png", "ZoomBack.png"}) {
        const CPicture picture(name);
        EXPECT_EQ(picture.GetWidth(), 14) << name;
        ASSERT_TRUE(picture.GetPixmap(CPicture::kNormal)) << name;
        EXPECT_EQ(picture.GetPixmap(CPicture::kNormal)->GetWidth(), 14);
        // The double resolution has twice the pixels, while the size of the picture is that of the
        // normal one.
        EXPECT_EQ(picture.GetPixmap(CPicture::kDouble)->GetWidth(), 28);
    }
    EXPECT_EQ(CPicture(26005).GetHotSpot(), (CPointI{11, 11}));

    // The cast gives both elements of the list one type; with a bare nullptr the type of the list
    // could not be deduced.
    for (const char* name : {"NoSuchPicture.png", static_cast<const char*>(nullptr)}) {
        const CPicture missing(name);
        EXPECT_EQ(missing.GetSize(), (CPointI{0, 0}));
        EXPECT_EQ(missing.GetPixmap(CPicture::kDouble), nullptr);
    }
}

TEST(Picture, FadesWithoutItsCopies)
{
    const CPicture picture("ZoomPlus.png");
    CPicture copy = picture;
    EXPECT_EQ(copy.GetPixmap(CPicture::kNormal), picture.GetPixmap(CPicture::kNormal));
    copy.MakeFaded(0.4);
    for (const auto resolution : {CPicture::kNormal, CPicture::kDouble}) {
        // 0.4 * 255 = 102. The original keeps 255, so fading must first give the copy pixmaps of
        // its own, in both resolutions.
        EXPECT_EQ(GetPeak(copy, resolution, kAlphaPlane), 102);
        EXPECT_EQ(GetPeak(picture, resolution, kAlphaPlane), 255);
    }
}

TEST(Picture, IsMadeOfComputedImages)
{
    const CPicture picture(MakeGrey(10, 4), MakeGrey(20, 8));
    EXPECT_EQ(picture.GetSize(), (CPointI{10, 4}));
    EXPECT_EQ(picture.GetPixmap(CPicture::kDouble)->GetWidth(), 20);
    // Without a normal pixmap the size is half that of the double one, rounded down: 33 by 21
    // gives 16 by 10.
    EXPECT_EQ(CPicture(nullptr, MakeGrey(33, 21)).GetSize(), (CPointI{16, 10}));

    CPicture changed = picture;
    changed.ScaleColour(0.5);
    EXPECT_EQ(GetPeak(changed, CPicture::kDouble, 0), 50);
    EXPECT_EQ(GetPeak(changed, CPicture::kNormal, 1), 255);  // alpha stays
    EXPECT_EQ(GetPeak(picture, CPicture::kDouble, 0), 100);
    changed.ScaleColour(10);
    // Ten times the grey is past 255, so it has to stop there and not wrap.
    EXPECT_EQ(GetPeak(changed, CPicture::kNormal, 0), 255);
}

class PictureFiles : public TestFolder {};

TEST_F(PictureFiles, AreReadOrChangeNothing)
{
    const CFile file = MakeFile("thumbnail.png");
    CMemoryBlock data;
    // The bytes of a resource become the test file, so what is read back is a real picture 14
    // wide.
    ASSERT_TRUE(LoadResourceByName(GetResourceModule(), data, "PICn", "ZoomPlus.png"));
    CFileContainer(file, kOpen_ReadWrite).Write(data.GetData(), data.GetSize());

    CPicture picture;
    EXPECT_TRUE(picture.LoadFromFile(file));
    EXPECT_TRUE(picture.LoadFromPath(file.GetPath(), CPicture::kDouble));
    EXPECT_EQ(picture.GetPixmap(CPicture::kNormal)->GetWidth(), 14);
    // Loading fills one resolution and leaves the other alone. The file is not scaled, so the
    // double one is 14 wide too.
    EXPECT_EQ(picture.GetPixmap(CPicture::kDouble)->GetWidth(), 14);
    CStateIcon icon;
    EXPECT_TRUE(icon.SetFromFile(file));
    EXPECT_EQ(GetPeak(icon.GetPicture(CStateIcon::kDisabled), CPicture::kNormal, kAlphaPlane), 102);

    // 40 bytes still hold the signature and the whole header chunk, 8 + 25 = 33, so reading fails
    // after a good start.
    CFileContainer(file, kOpen_ReadWrite).SetSize(40);
    EXPECT_FALSE(picture.LoadFromFile(file));
    EXPECT_FALSE(picture.LoadFromPath(folder.GetPath()));
    // The failed attempts have left the earlier picture in place. An icon differs: after a failure
    // below, its width is 0.
    EXPECT_EQ(picture.GetWidth(), 14);
    EXPECT_FALSE(icon.SetFromPath("no such file"));
    EXPECT_EQ(icon.GetWidth(), 0);
}

TEST(StateIcon, TakesItsPicturesLaterForAllCopies)
{
    CStateIcon icon;
    // Copied while still empty, and const, so what it shows later can come only through what it
    // shares with icon.
    const CStateIcon copy = icon;
    // The widths tell the pictures apart. The pressed state, left empty, falls back to the first
    // picture, and the inactive and disabled states both show the last.
    icon.SetPictures({CPicture(MakeGrey(10, 4)), CPicture(), CPicture(), CPicture(MakeGrey(12, 4))});
    EXPECT_EQ(copy.GetWidth(), 10);
    EXPECT_EQ(copy.GetPicture(CStateIcon::kPressed).GetWidth(), 10);
    EXPECT_EQ(copy.GetPicture(CStateIcon::kInactive).GetWidth(), 12);
    EXPECT_EQ(copy.GetPicture(CStateIcon::kDisabled).GetWidth(), 12);
    icon.SetFromName("ZoomPlus.png");
    // Setting icon from a name does not reach the copy, which would otherwise be 14 wide.
    EXPECT_EQ(copy.GetWidth(), 10);
}

TEST(StateIcon, DerivesWhatIsMissing)
{
    const TestProcess process;
    const auto getAlpha = [](const CPicture& picture) {
        return GetPeak(picture, CPicture::kNormal, kAlphaPlane);
    };
    const CStateIcon icon("ZoomPlus.png");
    const auto normal = icon.GetPicture(CStateIcon::kNormal).GetPixmap(CPicture::kNormal);
    // The same pixmap shows that no derived picture was made. The third argument makes no
    // difference here, while a false first or second one gives the faded picture, with 0.4 * 255 =
    // 102.
    EXPECT_EQ(icon.GetPictureFor(true, true, true, true).GetPixmap(CPicture::kNormal), normal);
    EXPECT_EQ(icon.GetPictureFor(true, true, false, true).GetPixmap(CPicture::kNormal), normal);
    EXPECT_EQ(getAlpha(icon.GetPicture(CStateIcon::kNormal)), 255);
    EXPECT_EQ(getAlpha(icon.GetPictureFor(true, false, true, true)), 102);
    EXPECT_EQ(getAlpha(icon.GetPictureFor(false, true, true, true)), 102);
    EXPECT_EQ(getAlpha(icon.GetPictureFor(false, false, false, false)), 102);

    const CStateIcon box("IconTabBox.png");
    // For this icon a false last argument alone leads to a picture other than the normal one.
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
        // Made anew in each round, after the brightness is set. Levels 0 and 1 must give a dark
        // icon, 2 and 3 a light one.
        const CStateIcon icon("ZoomPlus.png");
        const int red = GetPeak(icon.GetPicture(CStateIcon::kNormal), CPicture::kNormal, redPlane);
        EXPECT_EQ(red > 128, brightness >= 2) << brightness;
    }
}
