#include "controls/slider/custom_slider.h"

#include "foundation/run/messenger_watch.h"
#include "windows/popup/popup.h"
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
        CViewTracker::Start(*this, event, IsTagged() ? kTrack_Idle : kTrack_NoOptions);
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
    const bool begins = !m_isDragging && IsOnTrack(event.position) && !CPopup::IsOpeningClick(tracker);
    if (!m_isDragging && !begins)
        return true;
    m_isDragging = true;
    if (begins)
        InvalidateVisible();
    const double start = m_startValue;
    const double previous = GetValue();
    SetValue(IsNearTrack(event.position) ? GetValueAt(event.position + m_grabDistance, start) : start);
    const double value = GetValue();
    const CMessengerWatch self(*this);
    if (begins)
        ReportValue(kValue_TrackBegin, start, start, start, &event);
    if (self.IsThere() && (value != previous || modifiersChanged))
        ReportValue(kValue_TrackLive, value, previous, start, &event);
    return true;
}

bool CCustomSlider::TrackIdle(CViewTracker&, double)
{
    CValueMessage message(this, GetId(), kValue_TrackIdle);
    PassValueUp(message);
    return true;
}

void CCustomSlider::TrackEnd(CViewTracker& tracker, bool cancelled)
{
    if (!std::exchange(m_isDragging, false))
        return;
    InvalidateVisible();
    const CEventRecord& event = tracker.GetCurrentEvent();
    const double start = m_startValue;
    const double previous = GetValue();
    if (cancelled)
        SetValue(start);
    const double value = GetValue();
    const CMessengerWatch self(*this);
    if (value != previous)
        ReportValue(kValue_TrackLive, value, previous, start, &event);
    if (self.IsThere() && value != start)
        ReportValue(kValue_Committed, value, start, start, &event);
    if (self.IsThere())
        ReportValue(kValue_TrackEnd, value, start, start, &event);
}

}  // namespace Velmar
