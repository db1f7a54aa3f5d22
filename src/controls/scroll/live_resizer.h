#pragma once

#include "windows/desktop/monitor.h"
#include "windows/track/tracker.h"

namespace Velmar {

class CSizeBox;

// Resizes a window while its size box is dragged, and draws it anew at every step.
class CLiveResizer : public CCoalescedTracker {
public:
    CLiveResizer(CSizeBox& sizeBox, const CMouseEvent& startEvent);

protected:
    bool OnBegin() override;
    bool OnStep(bool moved, bool modifiersChanged) override;
    void OnEnd(bool cancelled) override;

private:
    CPointD GetPointer() const;

    CWindow& m_window;
    CPointD m_boxPosition;  // in the window, when the drag began
    CPointD m_startSize;
    CPointD m_size;
    CMonitor m_monitor;
};

}  // namespace Velmar
