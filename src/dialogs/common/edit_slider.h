#pragma once
// The edit slider of most dialogs: behind its number stands the unit, a percent sign unless the layout gives
// another label.

#include "controls/slider/edit_slider.h"

namespace Velmar {

class PEditSlider : public CEditSlider {
public:
    PEditSlider(CView& enclosingView, const CLayoutContext& context);
};

}  // namespace Velmar
