#pragma once
// What a view is told at its construction. Layout texts use the same names.

#include <cstdint>

namespace Velmar {

enum ViewOption : uint32_t {
    kView_NoOptions = 0,
    kView_Invisible = 0x1,
    kView_Disabled = 0x2,
    kView_Target = 0x4,    // may stand in the target chain
    kView_Bullseye = 0x8,  // may be the target itself
    kView_TabStop = 0x10,
    kView_TargetRing = 0x20,
    kView_ContextClick = 0x40,
    kView_InvalidOnActivate = 0x80,
    kView_DrawBuffer = 0x100,
    kView_DrawParts = 0x200,
    kView_ChunkyScroll = 0x400,
    kView_EntireScroll = 0x800,
    kView_BigCoordinates = 0x1000,
    kView_IgnoreMouseEvents = 0x2000,
    kView_MultiOnMouseUp = 0x4000,
    kView_NoFocusOnClick = 0x8000,
    kView_NoTabNavigate = 0x10000,
    kView_SupressSurrenders = 0x20000,
    kView_NoScaleUIForFont = 0x40000,
};

// How a view follows its parent, along each axis.
enum ViewBinding : uint32_t {
    kBind_Fixed = 0,
    kBind_XSizeable = 0x1,
    kBind_YSizeable = 0x2,
    kBind_XCenter = 0x4,
    kBind_YCenter = 0x8,
    kBind_Left = 0x10,
    kBind_Top = 0x20,
    kBind_Right = 0x40,
    kBind_Bottom = 0x80,
    kBind_XScrollable = 0x100,
    kBind_YScrollable = 0x200,
    kBind_PinLeft = 0x400,  // the edge of the visible part that stays when the size changes
    kBind_PinTop = 0x800,
    kBind_PinRight = 0x1000,
    kBind_PinBottom = 0x2000,
    kBind_LimitLeft = 0x4000,  // where a content smaller than the view stands
    kBind_LimitTop = 0x8000,
    kBind_LimitRight = 0x10000,
    kBind_LimitBottom = 0x20000,
    kBind_PortCoordinates = 0x40000,  // the view's own coordinates are those of its port

    kBind_Sizeable = kBind_XSizeable | kBind_YSizeable,
    kBind_FixedTopLeft = kBind_Top | kBind_Left,
    kBind_Scrollable = kBind_XScrollable | kBind_YScrollable,
    kBind_PinTopLeft = kBind_PinTop | kBind_PinLeft,
    kBind_NoPin = kBind_PinTopLeft | kBind_PinRight | kBind_PinBottom,
};

}  // namespace Velmar
