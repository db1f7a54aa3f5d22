/*
 * Turns a window type and the features asked for into the system's style bits and the features
 * that the window really gets. GetWindowStyles picks a row by the type, lets the row overrule the
 * features, and derives the frame's style bits from the outcome, so that styles and features
 * agree. WithImpliedFeatures is a separate step on feature bits alone.
 */
#include "windows/window/window_styles.h"

#include "windows/window/window.h"

#include <algorithm>
#include <iterator>

namespace Velmar {

namespace {

constexpr uint32_t kSizing = kWin_CanSize | kWin_HasSizeBox | kWin_LiveResize;
constexpr uint32_t kFrameParts = kSizing | kWin_CanClose | kWin_CanZoom | kWin_CanCollapse;

struct TypeStyles {
    uint32_t type;
    DWORD style;
    DWORD extendedStyle;
    DWORD fixedSizeStyle;  // one more extended style when the window can't be sized
    uint32_t forcedOn;
    uint32_t forcedOff;
};

constexpr DWORD kChild = WS_CHILD | WS_CLIPSIBLINGS;

constexpr TypeStyles kTypes[] = {
    {kWin_Document, WS_CAPTION | WS_CLIPCHILDREN, 0, WS_EX_WINDOWEDGE, kWin_CanClose | kWin_CanMove, 0},
    {kWin_DocumentSeamless, WS_CAPTION | WS_CLIPCHILDREN, 0, WS_EX_WINDOWEDGE, kWin_CanClose | kWin_CanMove,
     0},
    {kWin_Alert, WS_CAPTION, WS_EX_DLGMODALFRAME | WS_EX_TOPMOST, 0, kWin_DisableOwner, kFrameParts},
    {kWin_Dialog, WS_CAPTION, 0, WS_EX_DLGMODALFRAME, kWin_DisableOwner, 0},
    {kWin_Palette, WS_CAPTION, WS_EX_TOOLWINDOW, 0, kWin_CanMove, 0},
    {kWin_Toolbar, WS_POPUP | WS_BORDER, 0, 0, 0, kFrameParts | kWin_CanMove},
    {kWin_Popup, WS_POPUP, WS_EX_TOPMOST, 0, 0, kFrameParts | kWin_CanMove | kWin_DisableOwner},
    {kWin_MDIFrame, WS_CAPTION, 0, WS_EX_WINDOWEDGE, kWin_CanClose | kWin_CanMove, 0},
    {kWin_MDIDocument, WS_CAPTION | kChild, WS_EX_MDICHILD, WS_EX_WINDOWEDGE, kWin_CanClose | kWin_CanMove,
     0},
    {kWin_Layered, WS_POPUP, WS_EX_LAYERED | WS_EX_TOOLWINDOW, 0, 0, 0},
    {kWin_ToolPopup, WS_POPUP, WS_EX_TOOLWINDOW, 0, 0, 0},
    {kWin_TopmostTool, WS_CAPTION, WS_EX_TOOLWINDOW | WS_EX_TOPMOST, 0, kWin_CanMove, 0},
    {kWin_Child, kChild, WS_EX_NOACTIVATE | WS_EX_TOOLWINDOW, 0, 0,
     kFrameParts | kWin_CanMove | kWin_DisableOwner | kWin_DropFiles},
    {kWin_PlainPopup, WS_POPUP, 0, 0, 0, 0},
};

// Alerts and dialogs that can't be moved.
constexpr TypeStyles kFixedDialog = {0, WS_POPUP | WS_DLGFRAME, 0, 0, kWin_DisableOwner, kFrameParts};
// A type without a row gets no style bits, and its features pass with nothing forced.
constexpr TypeStyles kUnknownType = {};

const TypeStyles& FindType(uint32_t type, uint32_t features)
{
    // Decided before the table is searched, because the table's rows for these two types have a
    // caption to drag them by.
    if ((type == kWin_Alert || type == kWin_Dialog) && !(features & kWin_CanMove))
        return kFixedDialog;
    const auto* found = std::ranges::find(kTypes, type, &TypeStyles::type);
    return found != std::end(kTypes) ? *found : kUnknownType;
}

}  // namespace

WindowStyles GetWindowStyles(uint32_t type, uint32_t features)
{
    if (!(features & kWin_CanSize))
        features &= ~kSizing;
    const TypeStyles& row = FindType(type, features);
    // Off comes before on, so a bit in both masks would stay set. A movable alert that asks for
    // kWin_CanClose loses it here, gains kWin_DisableOwner and so gets no WS_SYSMENU below.
    WindowStyles result = {row.style, row.extendedStyle, (features & ~row.forcedOff) | row.forcedOn};
    const auto has = [&](uint32_t feature) { return (result.features & feature) != 0; };

    if (!has(kWin_CanSize))
        result.extendedStyle |= row.fixedSizeStyle;
    // WS_CAPTION is WS_BORDER and WS_DLGFRAME together, hence the comparison with the whole value.
    // Toolbars have just the one bit and fixed dialogs just the other, and neither may pass for a
    // window with a title bar.
    if ((row.style & WS_CAPTION) == WS_CAPTION) {
        result.style |= (has(kWin_CanClose) ? WS_SYSMENU : 0) | (has(kWin_CanSize) ? WS_THICKFRAME : 0) |
                        (has(kWin_CanZoom) ? WS_MAXIMIZEBOX : 0) |
                        (has(kWin_CanCollapse) ? WS_MINIMIZEBOX : 0);
    }
    return result;
}

uint32_t WithImpliedFeatures(uint32_t features)
{
    // The order matters: a tab stop first gains kWin_CanBullseye, and that then brings
    // kWin_CanTarget.
    if (features & kWin_CanTabStop)
        features |= kWin_CanBullseye;
    if (features & kWin_CanBullseye)
        features |= kWin_CanTarget;
    return features;
}

}  // namespace Velmar
