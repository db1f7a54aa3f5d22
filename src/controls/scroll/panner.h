#pragma once

#include "windows/track/tracker.h"

namespace Velmar {

// Drags the content of a view: it follows the pointer, with Shift along one axis only.
class CPanner : public CCoalescedTracker {
public:
    CPanner(CView& view, const CMouseEvent& startEvent);

protected:
    bool OnStep(bool moved, bool modifiersChanged) override;

private:
    CPointD GetDistance() const;

    CPointD m_startPosition;
    CPointD m_position;  // as it was scrolled last
};

}  // namespace Velmar
