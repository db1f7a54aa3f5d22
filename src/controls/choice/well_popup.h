#pragma once
// A well that shows a sample, such as a colour, with an arrow beside it that pops up a menu. The well is a
// push button.

#include "controls/buttons/custom_button.h"
#include "controls/menu/menu.h"

namespace Velmar {

class CWellPopup : public CCustomButton {
public:
    CWellPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& menuAnchor = {});

    void SetMenu(CMenu* menu) { m_menu = menu; }  // not owned
    void SetPlacement(const MenuAnchor& menuAnchor) { m_menuAnchor = menuAnchor; }

protected:
    virtual void DrawSample(CSystemPort& port, const CRectD& rect);

    void Draw(const CViewRegion& request) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;

private:
    CRectD GetWellRect() const;
    bool IsInWell(const CPointD& point) const;

    CMenu* m_menu = nullptr;
    MenuAnchor m_menuAnchor;
};

}  // namespace Velmar
