#include "controls/slider/custom_slider.h"

#include "windows/track/view_tracker.h"

#include <utility>

namespace Velmar {

CCustomSlider::CCustomSlider(CView& enclosingView, const ViewPlacement& placement, const SliderValues& values)
    : CPane(enclosingView, placement)
    , CSliderControl(values)
{
    SetOption(kView_InvalidOnActivate | kView_DrawBuffer, true);
}

void CCustomSlider::SetValues(const SliderValues& values)
{
    const SliderValues former = std::exchange(m_values, Normalize(values));
    if (m_values == former || !IsVisible())
        return;
    if (m_values.minimum == former.minimum && m_values.maximum == former.maximum)
        ValueMoved(former.value);
    else
        InvalidateVisible();
}

void CCustomSlider::StepBy(double delta)
{
    const double previous = GetValue();
    SetValue(previous + delta);
    if (GetValue() != previous)
        ReportValue(kValue_Step, GetValue(), previous, previous);
}

// ---- dragging --------------------------------------------------------------------------------------------

void CCustomSlider::PrimaryMouseDown(const CMouseEvent& event)
{
    if (IsActive() && IsEnabled())
        CViewTracker::Start(*this, event);
}

bool CCustomSlider::TrackBegin(CViewTracker& tracker)
{
    m_startValue = GetValue();
    m_grabDistance = GetGrabDistance(tracker.GetStartEvent().position);
    m_isDragging = false;
    return TrackStep(tracker, false, false);
}

bool CCustomSlider::TrackStep(CViewTracker& tracker, bool, bool modifiersChanged)
{
    const CEventRecord& event = tracker.GetCurrentEvent();
    const bool begins = !m_isDragging && IsOnTrack(event.position);
    if (!m_isDragging && !begins)
        return true;
    m_isDragging = true;
    const double previous = GetValue();
    SetValue(IsNearTrack(event.position) ? GetValueAt(event.position + m_grabDistance, m_startValue)
                                         : m_startValue);
    const double value = GetValue();
    if (begins)
        ReportValue(kValue_TrackBegin, m_startValue, m_startValue, m_startValue, &event);
    if (value != previous || modifiersChanged)
        ReportValue(kValue_TrackLive, value, previous, m_startValue, &event);
    return true;
}

void CCustomSlider::TrackEnd(CViewTracker& tracker, bool cancelled)
{
    if (!std::exchange(m_isDragging, false))
        return;
    const CEventRecord& event = tracker.GetCurrentEvent();
    const double previous = GetValue();
    if (cancelled)
        SetValue(m_startValue);
    const double value = GetValue();
    if (value != previous)
        ReportValue(kValue_TrackLive, value, previous, m_startValue, &event);
    if (value != m_startValue)
        ReportValue(kValue_Committed, value, m_startValue, m_startValue, &event);
    ReportValue(kValue_TrackEnd, value, m_startValue, m_startValue, &event);
}

}  // namespace Velmar
