#include "drawing/cursor/cursor.h"

#include "drawing/port/gdi_object.h"
#include "drawing/scale/scale_factor.h"
#include "imaging/kernels/copy.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

struct CursorLook {
    CPointI hotSpot;
    CPointI size;
    friend bool operator==(const CursorLook&, const CursorLook&) = default;
};

CursorLook GetCurrentLook()
{
    ICONINFO info{};
    if (!GetIconInfo(GetCursor(), &info))
        return {};
    const CGdiBitmap mask(info.hbmMask), colour(info.hbmColor);
    BITMAP bitmap{};
    GetObjectW(colour.get(), sizeof bitmap, &bitmap);
    return {{LONG(info.xHotspot), LONG(info.yHotspot)}, {bitmap.bmWidth, bitmap.bmHeight}};
}

}  // namespace

TEST(Cursor, ShowsItsPictureAtTheScreensScale)
{
    const auto scale = static_cast<int32_t>(VelmarSDKWrapper::Get().GetScreenScaleFactor() + 0.51);
    CIconCursor::Get(kPointer_OpenHand).Set();
    EXPECT_EQ(GetCurrentLook(), (CursorLook{{11 * scale, 11 * scale}, {32 * scale, 32 * scale}}));

    // One without a picture leaves the pointer as it is.
    const HCURSOR before = GetCursor();
    CIconCursor::Get(kPointer_ContextMenu).Set();
    EXPECT_EQ(GetCursor(), before);

    CCustomCursor dial(CPicture("PICn", "Dial.png"), {8, 8});
    dial.Set();
    EXPECT_EQ(GetCurrentLook(), (CursorLook{{8 * scale, 8 * scale}, {17 * scale, 17 * scale}}));
    SetCursor(nullptr);
}

TEST(Cursor, WaitCursorTurns)
{
    CWaitCursor wait;
    wait.Set();
    const HCURSOR first = GetCursor();
    for (int frame = 1; frame < 8; ++frame) {
        wait.Set();
        EXPECT_NE(GetCursor(), first) << frame;
    }
    wait.Set();
    EXPECT_EQ(GetCursor(), first);
    wait.Set();
    wait.Reset();
    EXPECT_EQ(GetCursor(), first);
    SetCursor(nullptr);
}

TEST(Cursor, IsMadeOfComputedPictures)
{
    const auto scale = static_cast<int32_t>(VelmarSDKWrapper::Get().GetScreenScaleFactor() + 0.51);
    const auto makeSquare = [](int32_t side) {
        auto pixmap = std::make_unique<CMemoryPixmap>(8, side, side, 4);
        const uint8_t values[] = {255, 0, 0, 255};
        PixFillPixmap(*pixmap, values);
        return pixmap;
    };
    CCustomCursor brush;
    brush.SetPicture(makeSquare(20), {10, 9});
    brush.Set();
    EXPECT_EQ(GetCurrentLook(), (CursorLook{{10 * scale, 9 * scale}, {20 * scale, 20 * scale}}));
    brush.SetPicturePair(makeSquare(12), makeSquare(24), {6, 6});
    brush.Set();
    EXPECT_EQ(GetCurrentLook(), (CursorLook{{6 * scale, 6 * scale}, {12 * scale, 12 * scale}}));
    SetCursor(nullptr);
}

TEST(Cursor, IsMaskedWhereItIsSeeThrough)
{
    const auto isMasked = [](Pointer pointer, int x, int y) {
        CIconCursor::Get(pointer).Set();
        const CGdiDeviceContext screen(CreateCompatibleDC(nullptr));
        ICONINFO info{};
        GetIconInfo(GetCursor(), &info);
        const CGdiBitmap mask(info.hbmMask), colour(info.hbmColor);
        const HGDIOBJ former = SelectObject(screen.get(), mask.get());
        const COLORREF pixel = GetPixel(screen.get(), x, y);
        SelectObject(screen.get(), former);
        return pixel == RGB(255, 255, 255);
    };
    EXPECT_FALSE(isMasked(kPointer_Arrow, 3, 8));
    EXPECT_TRUE(isMasked(kPointer_Arrow, 30, 2));
    EXPECT_TRUE(isMasked(kPointer_Nothing, 16, 16));
    SetCursor(nullptr);
}

TEST(Cursor, EveryPointerHasAPicture)
{
    for (uint16_t number = 26000; number <= 26072; ++number) {
        const CPicture picture(number);
        const bool isMissing =
            number == 26013 || number == kPointer_ContextMenu || number == kPointer_Unchanged;
        EXPECT_EQ(picture.GetSize(), (isMissing ? CPointI{0, 0} : CPointI{32, 32})) << number;
    }
}
