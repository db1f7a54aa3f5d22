#pragma once
// The look of the widgets that the framework draws itself: flat shapes with smooth edges in the theme's
// colours. Each operation paints one widget, background included, at once, so that nothing flickers. A skin
// is made for one paint:
//     CWidgetSkin skin(port, GetBackgroundBrush().GetColour());
//     skin.DrawCheckBox(bounds, IsOn(), {.pressed = isPushed, .focused = hasFocus});

#include "drawing/port/system_port.h"

namespace Velmar {

struct WidgetState {
    bool enabled = true;
    bool pressed = false;
    bool focused = false;    // or under the pointer, for widgets that show that
    bool isDefault = false;  // the button that the Enter key presses
};

class CWidgetSkin {
public:
    explicit CWidgetSkin(CSystemPort& port);  // on the theme's panels
    CWidgetSkin(CSystemPort& port, uint32_t backgroundColour)
        : m_port(port)
        , m_background(backgroundColour)
    {
    }

    // Buttons that the framework draws, and those of the system.
    void DrawButtonFace(const CRectD& rect, const WidgetState& state);
    void DrawOwnerButton(const CRectD& rect, const WidgetState& state);

    // A box of 16 units at the left of the rectangle; the label is the caller's.
    void DrawCheckBox(const CRectD& rect, bool checked, const WidgetState& state);
    void DrawOwnerRadio(const CRectD& rect, bool checked, const WidgetState& state);

    void DrawRadioOrCombo(const CRectD& rect, const WidgetState& state);
    // The arrow stands in a well of its own at the right.
    void DrawPopupWell(const CRectD& rect, double wellWidth, const WidgetState& state);

    // The thumb lies over what is already there. It points up or to the left; a reversed one down or right.
    void DrawSliderTrack(const CRectD& rect);
    void DrawSliderThumb(const CRectD& rect, bool horizontal, bool isReversed);

    // The handle is in the coordinates of the rectangle.
    void DrawAngleDial(const CRectD& rect, const CPointD& handle);

private:
    CSystemPort& m_port;
    uint32_t m_background;  // 0x00RRGGBB
};

}  // namespace Velmar
