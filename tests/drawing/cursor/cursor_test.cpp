#include "drawing/cursor/cursor.h"

#include "drawing/port/gdi_object.h"
#include "drawing/scale/scale_factor.h"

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

    CIconCursor dial(CPicture("PICn", "Dial.png"), {8, 8});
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

TEST(Cursor, EveryPointerHasAPicture)
{
    for (const Pointer pointer :
         {kPointer_Arrow, kPointer_Text, kPointer_Cross, kPointer_OpenHand, kPointer_ClosedHand,
          kPointer_ZoomIn, kPointer_ZoomOut, kPointer_Zoom, kPointer_SizeCorner, kPointer_SizeBarAcross,
          kPointer_SizeBarDown, kPointer_SizeDock, kPointer_ScrubNumber})
        EXPECT_NE(CPicture(pointer).GetPixmap(CPicture::kNormal), nullptr) << pointer;
}
