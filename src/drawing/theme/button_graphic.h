#pragma once
// The faces of styled buttons and the arrow of flyouts. The button says how it is doing, then it lets the
// graphic draw and puts its label or icon into the content rectangle.

#include "drawing/port/system_port.h"
#include "imaging/picture/state_icon.h"

#include <optional>

namespace Velmar {

// A picture for every state that a button can be in; these are the pictures of state icons.
CStateIcon::State GetButtonDrawState(bool enabled, bool active, bool pressed, bool rollover);

enum class ButtonStyle { Plain, Bevel, Disclosure, Tool, None };

// What layout texts give as "button_style" and as "button_style_class". An unknown one is plain.
ButtonStyle GetButtonStyle(int32_t number);
ButtonStyle GetButtonStyle(const CString& className);

class CButtonGraphic : public CGraphic {
public:
    explicit CButtonGraphic(ButtonStyle style = ButtonStyle::Plain)
        : m_style(style)
    {
    }

    ButtonStyle GetStyle() const { return m_style; }

    void SetRect(const CRectD& rect) { m_rect = rect; }
    void SetState(bool enabled, bool active, bool pressed, bool rollover, bool isDefault);
    void SetValue(int32_t value) { m_value = value; }                  // 0 off, 1 on, 2 mixed
    void SetShiftOnClick(bool shift) { m_shiftOnClick = shift; }       // the content moves while pressed
    void SetBackground(const CBrush& brush) { m_background = brush; }  // of the view that it is drawn in

    void Draw(CSystemPort& port) const override;
    // Whether the button has to draw its whole background before. Else only what lies outside the rectangle.
    bool NeedsBackground() const;

    CRectD GetContentRect() const;
    CRectD GetContentInsets() const;  // on each side
    CPointD GetMinimumContentSize() const;

private:
    ButtonStyle m_style;
    CRectD m_rect;
    CStateIcon::State m_state = CStateIcon::kNormal;
    int32_t m_value = 0;
    bool m_isDefault = false;
    bool m_shiftOnClick = false;
    std::optional<CBrush> m_background;
};

class CFlyoutGraphic : public CGraphic {
public:
    CFlyoutGraphic(const CRectD& rect, CStateIcon::State state, bool isSmall)
        : m_rect(rect)
        , m_state(state)
        , m_isSmall(isSmall)
    {
    }

    void Draw(CSystemPort& port) const override;
    static CPointD GetSize(bool isSmall);

private:
    CRectD m_rect;
    CStateIcon::State m_state;
    bool m_isSmall;
};

}  // namespace Velmar
