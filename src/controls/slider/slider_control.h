#pragma once
// What every control with a number in a range has in common: sliders, scroll bars, and the fields that have
// a slider. It is mixed into a pane or a window.

#include "controls/control_size.h"
#include "controls/value_message.h"
#include "foundation/run/event_record.h"

namespace Velmar {

class CLayoutContext;

// Left to Down are the sides that the thumb points to.
enum ControlOrientation : uint32_t {
    kControlOrient_Default = 0,
    kControlOrient_Horizontal = 1,
    kControlOrient_Vertical = 2,
    kControlOrient_Left = 3,
    kControlOrient_Right = 4,
    kControlOrient_Up = 5,
    kControlOrient_Down = 6,
};

constexpr bool IsVerticalOrientation(uint32_t orientation)
{
    return orientation >= kControlOrient_Vertical && orientation <= kControlOrient_Right;
}

struct SliderValues {
    double value = 0;
    double minimum = 0;
    double maximum = 0;

    friend bool operator==(const SliderValues&, const SliderValues&) = default;

    // Raises the maximum to the minimum, then holds the value within them.
    SliderValues Clamped() const;
    double Clamp(double number) const;  // what is no number becomes the minimum
};

SliderValues GetLayoutSliderValues(const CLayoutContext& context);

class CSliderControl {
public:
    virtual ~CSliderControl() = default;

    double GetValue() const { return m_values.value; }
    double GetMinimum() const { return m_values.minimum; }
    double GetMaximum() const { return m_values.maximum; }

    // These show the values and report nothing.
    void SetValue(double value) { SetValues({value, GetMinimum(), GetMaximum()}); }
    void SetMinimum(double minimum) { SetValues({GetValue(), minimum, GetMaximum()}); }
    void SetMaximum(double maximum) { SetValues({GetValue(), GetMinimum(), maximum}); }
    void SetRange(double minimum, double maximum) { SetValues({GetValue(), minimum, maximum}); }
    virtual void SetValues(const SliderValues& values) = 0;
    // The same as the user does it: the supervisors hear of a new value; with force also of the old one.
    void Apply(double value, bool force = false);

protected:
    explicit CSliderControl(const SliderValues& values)
        : m_values(values)
    {
    }

    // To the supervisors, with the modifiers and the time of the event that did it.
    void ReportValue(uint32_t kind, double value, double previous, double start,
                     const CEventRecord* event = nullptr);
    // A part of the control has reported a value: it is the control's, which reports the same.
    void RelayReport(const CValMsg<CNumber>& report);

    SliderValues m_values;
};

}  // namespace Velmar
