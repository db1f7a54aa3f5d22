#pragma once

#include "drawing/paint/moving_stripes.h"
#include "windows/track/tracker.h"

namespace Velmar {

class CZoomPane;

// Drags a band of marching ants over a zoom pane, which then zooms to it.
class CZoomTracker : public CCoalescedTracker {
public:
    CZoomTracker(CZoomPane& pane, const CMouseEvent& startEvent);

    void DrawContent(const CViewRegion& request) override;

protected:
    bool OnStep(bool moved, bool modifiersChanged) override;
    bool OnIdle(double time) override;
    void OnEnd(bool cancelled) override;
    void PointsShifted(int32_t dx, int32_t dy) override;

private:
    void SetBand(const CRectD& band);
    void DrawBand(CSystemPort& port) const;

    CRectD m_band;  // empty until the pointer moves
    CMovingStripes m_stripes;
};

}  // namespace Velmar
