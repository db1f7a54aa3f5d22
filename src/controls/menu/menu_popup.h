#pragma once
// An area of a dialog or tool bar that pops up a menu when it is pressed. What shows there is up to the views
// in it or around it; the flyout shows the theme's small arrow.

#include "controls/menu/menu.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CMenuPopup : public CPane {
public:
    CMenuPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& anchor = {});

    void SetMenu(CMenu* menu);  // not owned; null takes it away
    void SetMenuPlacement(const MenuAnchor& anchor) { m_anchor = anchor; }

protected:
    bool HasMenu() const { return m_menu; }
    bool IsPressed() const { return m_isPressed; }    // while the menu is up
    bool IsRollover() const { return m_isRollover; }  // the pointer is over it

    void MouseEnter(const CEventRecord& event) override;
    void MouseMoved(const CEventRecord& event) override { MouseEnter(event); }
    void MouseExit() override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent& event) override { PrimaryMouseDown(event); }

private:
    void SetLook(bool pressed, bool rollover);

    CMenu* m_menu = nullptr;
    MenuAnchor m_anchor;
    bool m_isPressed = false;
    bool m_isRollover = false;
};

class CFlyoutPopup : public CMenuPopup {
public:
    CFlyoutPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& anchor = {},
                 bool isSmall = false);

    CPointD GetMinimumSize() const override;
    bool ScalesIconsWithFont() const override { return true; }

protected:
    void Draw(const CViewRegion& request) override;

private:
    bool m_isSmall;
};

}  // namespace Velmar
