/*
 * Checks how a window's type and the features asked for turn into Win32 styles. Each row of one
 * table goes through GetWindowStyles, and the style, the extended style and the features that
 * remain must all match exactly, so a bit too many fails as well as one too few. The rows need no
 * window and don't depend on each other.
 */
#include "windows/window/window_styles.h"

#include "windows/window/window.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(WindowStyles, FollowTypeAndFeatures)
{
    constexpr uint32_t closeAndMove = kWin_CanClose | kWin_CanMove;
    // Kept together because the last two mean nothing without the first: the row that leaves out
    // kWin_CanSize loses them both.
    constexpr uint32_t sizeable = kWin_CanSize | kWin_HasSizeBox | kWin_LiveResize;
    const struct {
        const char* what;
        uint32_t type, features;
        DWORD style, extendedStyle;
        // What is left once the type has had its say. A document asked for nothing gets closing
        // and moving, while a popup asked for those two loses them and keeps kWin_DropFiles.
        uint32_t effective;
    } cases[] = {
        {"a document always closes and moves", kWin_Document, 0, WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN,
         WS_EX_WINDOWEDGE, closeAndMove},
        {"a document with everything", kWin_Document, sizeable | kWin_CanZoom | kWin_CanCollapse,
         WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, 0, closeAndMove | sizeable | kWin_CanZoom | kWin_CanCollapse},
        {"no size box without sizing", kWin_Document, kWin_HasSizeBox | kWin_LiveResize,
         WS_CAPTION | WS_SYSMENU | WS_CLIPCHILDREN, WS_EX_WINDOWEDGE, closeAndMove},
        {"a dialog that moves", kWin_Dialog, closeAndMove, WS_CAPTION | WS_SYSMENU, WS_EX_DLGMODALFRAME,
         closeAndMove | kWin_DisableOwner},
        {"a dialog that can be sized", kWin_Dialog, kWin_CanMove | sizeable, WS_CAPTION | WS_THICKFRAME, 0,
         kWin_CanMove | sizeable | kWin_DisableOwner},
        {"a dialog that stays can do nothing", kWin_Dialog, kWin_CanClose | sizeable, WS_POPUP | WS_DLGFRAME,
         0, kWin_DisableOwner},
        {"an alert has no close box", kWin_Alert, closeAndMove | sizeable, WS_CAPTION,
         WS_EX_DLGMODALFRAME | WS_EX_TOPMOST, kWin_CanMove | kWin_DisableOwner},
        {"a popup", kWin_Popup, closeAndMove | kWin_DisableOwner | kWin_DropFiles, WS_POPUP, WS_EX_TOPMOST,
         kWin_DropFiles},
        {"a palette", kWin_Palette, kWin_CanClose, WS_CAPTION | WS_SYSMENU, WS_EX_TOOLWINDOW, closeAndMove},
        {"a child window", kWin_Child, closeAndMove | sizeable | kWin_DropFiles, WS_CHILD | WS_CLIPSIBLINGS,
         WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, 0},
    };
    for (const auto& c : cases) {
        // Puts the row's description into the message of each check that fails below.
        SCOPED_TRACE(c.what);
        // The order counts: all three are plain unsigned numbers, so swapped names would still
        // compile.
        const auto [style, extendedStyle, features] = GetWindowStyles(c.type, c.features);
        EXPECT_EQ(style, c.style);
        EXPECT_EQ(extendedStyle, c.extendedStyle);
        EXPECT_EQ(features, c.effective);
    }
}
