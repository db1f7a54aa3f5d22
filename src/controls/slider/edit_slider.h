#pragma once
// A number field and a slider that show the same value. The supervisors hear of either by the control's own
// identifier. A label in it (at GetInteriorRect(0), before the field) serves the control by itself.

#include "controls/slider/tarvik_slider.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

class CEditNumber;
class CStaticText;

enum EditPosition : uint32_t {
    kPosEdit_Default = 0,
    kPosEdit_Above = 1,  // over the right end of the slider
    kPosEdit_Right = 2,
};

// The field of a control that has more than that, whose layout describes both. The control gets the vertical
// arrow keys.
CEditNumber& MakeValueField(CView& control, const ViewPlacement& placement, const CLayoutContext& context,
                            uint32_t editOptions, const SliderValues& values);

class CEditSlider : public CPane, public CSliderControl {
public:
    CEditSlider(CView& enclosingView, const CLayoutContext& context);

    CEditNumber& GetField() const { return m_field; }
    CTarvikSlider& GetSlider() const { return m_slider; }

    void SetValues(const SliderValues& values) override;
    void SetMinorIncrement(double increment);  // of the vertical arrow keys
    void SetMajorIncrement(double increment);  // with Shift

    void SetSliderFill(const SliderFill& fill) { m_slider.SetFill(fill); }
    void ResetSliderFill() { m_slider.ResetFill(); }
    void InvalidateSliderFill() { m_slider.InvalidateFill(); }
    void SetSliderTicks(std::optional<double> value) { m_slider.SetTicks(value); }

    void Tag() override;  // with all that changes the value by a drag

    CPointD GetMinimumSize() const override;
    CPointD GetPreferredSize() const override;
    // Beside the field, above the slider: 0 to its left, 2 to its right. 1 and 3 are as high as the field.
    CRectD GetInteriorRect(uint32_t part) const override;

    // The field has the keys for both.
    CMessenger* GetSelfIfTargetable() override;
    bool TakeTarget() override;
    bool CanScrub() const override { return IsVisible() && IsActive() && IsEnabled(); }
    void Scrub(const CEventRecord& event, double amount, uint32_t kind) override;

    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    void Initialize() override;

private:
    CStaticText* FindLabel() const;
    CTarvikSlider& MakeSlider(const CLayoutContext& context);

    double m_minorIncrement;
    double m_majorIncrement;
    CEditNumber& m_field;
    CTarvikSlider& m_slider;
};

// The builder of edit sliders with a unit derives from this one.
template <>
class CPaneBuilder<CEditSlider> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CEditSlider")
        : CPaneBuilder<CPane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override { SetDefaultSize(context, 0, 0); }
    CPane* Build(CView& parent, const CLayoutContext& context) override;

protected:
    // The indent holds when the layout gives none. The unit's width counts beside the slider.
    void SetDefaultSize(CLayoutContext& context, int32_t indent, double unitWidth);
};

}  // namespace Velmar
