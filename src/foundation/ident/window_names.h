#pragma once
// Native windows are registered and marked under names that the application object may replace, so that
// several modules with this framework can live in one process.

#include "foundation/base/four_char.h"

namespace Velmar {

enum WindowKind : uint32_t {
    kWindowKind_Ordinary = 1,
    kWindowKind_Modal = 2,
    kWindowKind_Floating = 3,
    kWindowKind_Popup = 4,
    kWindowKind_Layered = 5,
    kWindowKind_MDIFrame = 6,
    kWindowKind_MDIChild = 7,
    kWindowKind_Child = 8,
};

// The name of the system's window class for windows of a kind.
const wchar_t* GetWindowClassName(uint32_t windowKind);
const wchar_t* GetDefaultWindowClassName(uint32_t windowKind);

// The mark that a native window carries: 0 windows, 1 static panes, 2 controls, 3 popups, 4 combo boxes.
FourCharCode GetWindowKindCode(uint32_t viewKind);
FourCharCode GetDefaultWindowKindCode(uint32_t viewKind);

}  // namespace Velmar
