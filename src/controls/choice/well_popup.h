#pragma once
// A well that shows a sample, such as a colour, with an arrow beside it that pops up a menu. A click on the
// well sends the pane's identifier as a command.

#include "controls/menu/menu.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CWellPopup : public CPane {
public:
    CWellPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& menuAnchor = {});

    void SetMenu(CMenu* menu) { m_menu = menu; }  // not owned
    bool Press();  // as a click on the well; false when it can't be pressed now

protected:
    virtual void DrawSample(CSystemPort& port, const CRectD& rect);

    void Draw(const CViewRegion& request) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent& event) override { PrimaryMouseDown(event); }
    bool TrackBegin(CViewTracker& tracker) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
    void TrackEnd(CViewTracker& tracker, bool cancelled) override;

private:
    CRectD GetWellRect() const;
    void SetPressed(bool pressed);
    void SendCommand(uint32_t modifiers, double time);

    CMenu* m_menu = nullptr;
    MenuAnchor m_menuAnchor;
    bool m_isPressed = false;
};

}  // namespace Velmar
