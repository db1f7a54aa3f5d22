#pragma once
// A button with a slider that pops up.

#include "controls/menu/menu.h"
#include "controls/slider/slider_popup.h"
#include "drawing/theme/button_graphic.h"

namespace Velmar {

struct PopupSliderStyle {
    std::unique_ptr<CButtonGraphic> graphic;
    CStateIcon icon = {};
    CPointD iconOffset = {};  // from the middle of the button
    MenuAnchor anchor = {};   // of the popup
};

class CPopupSlider : public CSliderPopupOwner {
public:
    CPopupSlider(CView& enclosingView, const ViewPlacement& placement, PopupSliderStyle style,
                 const SliderPopupStyle& popup, const SliderValues& values);

    void SetPopupPosition(const MenuAnchor& anchor) { m_style.anchor = anchor; }

    CPointD GetMinimumSize() const override;

protected:
    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override;
    void MouseExit() override;
    void PrimaryMouseDown(const CMouseEvent& event) override;

private:
    PopupSliderStyle m_style;
    bool m_isRollover = false;
};

}  // namespace Velmar
