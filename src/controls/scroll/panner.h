#pragma once

#include "windows/track/tracker.h"

namespace Velmar {

// How far a drag goes: with Shift along one axis only, the one that Alt or the command key names, else the
// one along which the pointer is farther away.
CPointD LimitToAxis(const CPointD& distance, uint32_t modifiers);

// Drags the content of a view: it follows the pointer, in both directions unless one scroll option is left
// out.
class CPanner : public CCoalescedTracker {
public:
    CPanner(CView& view, const CMouseEvent& startEvent, uint32_t options = kTrack_ScrollX | kTrack_ScrollY);

protected:
    bool OnStep(bool moved, bool modifiersChanged) override;
    // The content follows the pointer out of the view, too.
    bool ShouldAutoScroll(const CPointD&) const override { return false; }

private:
    CPointD GetDistance() const;

    CPointD m_startPosition;
    CPointD m_position;  // as it was scrolled last
};

}  // namespace Velmar
