#pragma once
// Chooses the cells that a band touches, which is drawn over the sheet from the press to the pointer. With
// Shift or Control they are added to the selection. A sheet starts it where a press is to begin a band:
//
//     void CThumbnails::ClickOutside(const CMouseEvent& event)
//     {
//         CTracker::Start(std::make_shared<CCellBandSelector>(*this, event));
//     }
//
// The sheet reports the kinds kValue_TrackBegin, kValue_TrackLive for every change, kValue_TrackEnd, and
// kValue_Committed when another selection has come of it.

#include "controls/sheet/cell_sheet.h"
#include "windows/track/tracker.h"

namespace Velmar {

class CCellBandSelector : public CCoalescedTracker {
public:
    CCellBandSelector(CCellSheet& sheet, const CMouseEvent& startEvent);

    void DrawSubviews(const CViewRegion& request) override;

protected:
    bool OnBegin() override;
    bool OnStep(bool moved, bool modifiersChanged) override;
    void OnEnd(bool cancelled) override;
    void PointsShifted(int32_t dx, int32_t dy) override;

private:
    bool FollowPointer();
    void SetBand(const CRectD& band);
    void SelectTouchedCells();

    CCellSheet& m_sheet;
    CCellSheet::Selection m_before;
    CCellSheet::Selection m_kept;  // whatever the band touches
    CRectD m_band = {};
};

}  // namespace Velmar
