#pragma once
// A slider that the framework draws: a track or a dial with a handle on it. The handle follows the pointer,
// and the supervisors hear of every drag and step by CValMsg<CNumber>. Subclasses give it a shape.
//
// A drag goes through the hooks of the view tracker, so that the press which has opened a popup goes on as a
// drag of the slider in it.

#include "controls/slider/slider_control.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CCustomSlider : public CPane, public CSliderControl {
public:
    void SetValues(const SliderValues& values) override;
    void StepBy(double delta);  // as the user does

    bool TrackBegin(CViewTracker& tracker) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
    bool TrackIdle(CViewTracker& tracker, double time) override;
    void TrackEnd(CViewTracker& tracker, bool cancelled) override;
    void TrackFinish(CViewTracker& tracker) override { GetEnclosingView()->TrackFinish(tracker); }

protected:
    CCustomSlider(CView& enclosingView, const ViewPlacement& placement, const SliderValues& values);

    virtual SliderValues Normalize(const SliderValues& values) const { return values.Clamped(); }
    virtual void ValueMoved(double /*previous*/) { InvalidateVisible(); }
    bool IsDragging() const { return m_isDragging; }

    // ---- where the pointer takes the handle ----

    // A drag begins here, be the button pressed before or now.
    virtual bool IsOnTrack(const CPointD& point) const = 0;
    // Further away the handle is back at its start.
    virtual bool IsNearTrack(const CPointD&) const { return true; }
    // From the pointer to the handle that it has grabbed.
    virtual CPointD GetGrabDistance(const CPointD& /*point*/) const { return {}; }
    // Several values may share a place. The start value is as good as any of them there.
    virtual double GetValueAt(const CPointD& handle, double startValue) const = 0;

    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent& event) override { PrimaryMouseDown(event); }

private:
    double m_startValue = 0;  // of the drag
    CPointD m_grabDistance;
    bool m_isDragging = false;
};

}  // namespace Velmar
