/*
 * Holds a value within its range and tells the supervisors about changes. Apply and RelayReport
 * both end in ReportValue, which sends the message up from the object itself.
 */
#include "controls/slider/slider_control.h"

#include "foundation/run/messenger.h"
#include "layout/build/layout_context.h"

#include <algorithm>

namespace Velmar {

SliderValues SliderValues::Clamped() const
{
    // With a minimum of 10 and a maximum of 2, a value of 5 becomes 10 in a range of 10 to 10.
    const SliderValues ordered{value, minimum, std::max(minimum, maximum)};
    return {ordered.Clamp(value), ordered.minimum, ordered.maximum};
}

double SliderValues::Clamp(double number) const
{
    // The test fails for NaN, which std::min would let through.
    return number >= minimum ? std::min(number, maximum) : minimum;
}

SliderValues GetLayoutSliderValues(const CLayoutContext& context)
{
    return {.value = context.GetDouble("slider_value", context.GetDouble("number_value")),
            .minimum = context.GetDouble("slider_minimum", context.GetDouble("number_minimum")),
            .maximum = context.GetDouble("slider_maximum", context.GetDouble("number_maximum"))};
}

void CSliderControl::Apply(double value, bool force)
{
    const double previous = GetValue();
    SetValue(value);
    // The value is read back because SetValues may have clamped it: 15 applied at a maximum of 10
    // is no change from 10.
    if (force || GetValue() != previous)
        ReportValue(kValue_Committed, GetValue(), previous, previous);
}

void CSliderControl::ReportValue(uint32_t kind, double value, double previous, double start,
                                 const CEventRecord* event)
{
    // The cast throws std::bad_cast unless the object is also a CMessenger.
    auto& messenger = dynamic_cast<CMessenger&>(*this);
    CValMsg<CNumber> message(&messenger, event ? event->modifiers : 0, event ? event->time : GetTimeSeconds(),
                             messenger.GetId(), kind, {value}, {previous}, {start});
    messenger.PassValueUp(message);
}

void CSliderControl::RelayReport(const CValMsg<CNumber>& report)
{
    m_values.value = report.value.value;
    CEventRecord event;
    event.modifiers = report.GetModifiers();
    event.time = report.GetTime();
    ReportValue(report.GetKind(), report.value.value, report.previous.value, report.start.value, &event);
}

}  // namespace Velmar
