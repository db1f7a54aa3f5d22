#pragma once
// A dial: the user drags a handle around a circle, and the angle stands for the value. Angles are in degrees,
// from the start of the dial's arc.

#include "controls/slider/custom_slider.h"

namespace Velmar {

enum AngleSliderOption : uint32_t {
    kAngleSlider_CCW = 0,
    kAngleSlider_CW = 1,        // angles grow clockwise
    kAngleSlider_PinValue = 4,  // a value out of range becomes the closest one; else it goes around
};

struct AngleRange {
    uint32_t options = kAngleSlider_CCW;
    double offset = 0;   // where the arc starts: 0 is at the right
    double range = 360;  // how far it goes
};

class CAngleSlider : public CCustomSlider {
public:
    CAngleSlider(CView& enclosingView, const ViewPlacement& placement, const AngleRange& arc,
                 const SliderValues& values);

    CPointD GetMinimumSize() const override { return {kDialSize, kDialSize}; }

    static constexpr double kDialSize = 36;

protected:
    SliderValues Normalize(const SliderValues& values) const override;
    bool IsOnTrack(const CPointD& point) const override;
    double GetValueAt(const CPointD& point, double startValue) const override;
    void Draw(const CViewRegion& request) override;

private:
    AngleRange m_arc;
};

}  // namespace Velmar
