#pragma once

#include "windows/track/tracker.h"

namespace Velmar {

// How far a drag goes: with Shift along one axis only, the one that Alt or the command key names, else the
// one along which the pointer is farther away.
CPointD LimitToAxis(const CPointD& distance, uint32_t modifiers);

// Drags the content of a view: it follows the pointer.
class CPanner : public CCoalescedTracker {
public:
    CPanner(CView& view, const CMouseEvent& startEvent);

protected:
    bool OnStep(bool moved, bool modifiersChanged) override;

private:
    CPointD m_startPosition;
    CPointD m_position;  // as it was scrolled last
};

}  // namespace Velmar
