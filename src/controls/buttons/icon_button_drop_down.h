#pragma once

#include "controls/buttons/icon_button.h"
#include "controls/menu/menu.h"

namespace Velmar {

// Shows an icon and an arrow, or only the arrow when there isn't room for both. Pressing it pops up a menu,
// be it with the mouse or with the space bar.
class CIconButtonDropDown : public CIconButton {
public:
    // The arguments are those of an icon button.
    using CIconButton::CIconButton;

    void SetMenu(CMenu* menu) { m_menu = menu; }  // not owned; null takes it away
    void SetMenuPlacement(const MenuAnchor& anchor) { m_menuAnchor = anchor; }
    void SetArrow(const CStateIcon& arrow) { m_arrow = arrow; }  // in place of the theme's

    bool Press() override;

protected:
    void DrawLabel(const CViewRegion& request, const CRectD& rect) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;

private:
    CMenu* m_menu = nullptr;
    MenuAnchor m_menuAnchor;
    CStateIcon m_arrow;
};

}  // namespace Velmar
