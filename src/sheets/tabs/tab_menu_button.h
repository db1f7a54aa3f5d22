#pragma once
// The button at the right end of a tab bar, which opens the menu of the current tab. It is a part of the view
// that has the bar.

#include "windows/view/view.h"

namespace Velmar {

class CMenu;
class CStateIcon;

class CTabMenuButton {
public:
    static constexpr double kWidth = 18;
    // What its shape covers of the bar.
    static constexpr double kShapeWidth = 37;

    explicit CTabMenuButton(CView& bar)
        : m_bar(bar)
    {
    }

    // The rectangle is the button's in the view. Where there is no menu, there is no button.
    void PointerMoved(const CRectD& rect, const CMenu* menu, const CPointD& point);
    void PointerLeft(const CRectD& rect) { SetState(rect, m_isPressed, false); }
    // False when the press isn't for it. The tab gets the menu's commands, or what in it has the keys.
    bool Press(const CRectD& rect, CMenu* menu, CMessenger& tab, const CMouseEvent& event);

    void Draw(CSystemPort& port, const CRectD& rect, const CBrush& brush) const;
    const CPicture& GetPictureOf(const CStateIcon& icon) const;

private:
    void SetState(const CRectD& rect, bool pressed, bool hovered);

    CView& m_bar;
    bool m_isPressed = false;  // while the menu is open
    bool m_isHovered = false;
};

}  // namespace Velmar
