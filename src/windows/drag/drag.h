#pragma once
// A drag from one view to another inside the application. It shows an outline at the pointer and asks the
// views there to take what is dragged (see GetDropTarget and its neighbours in view.h).

#include "windows/desktop/desktop_port.h"
#include "windows/drag/drop.h"
#include "windows/track/tracker.h"

namespace Velmar {

class CDrag : public CCoalescedTracker, public std::enable_shared_from_this<CDrag> {
public:
    using CCoalescedTracker::CCoalescedTracker;

    // How far the pointer must move, along either axis, before anything happens.
    void SetThreshold(const CPointD& threshold) { m_threshold = threshold; }
    // In the source view's coordinates; it moves along with the pointer. Without one a ring surrounds the
    // pointer.
    void SetOutline(const CBRVRegion& outline);
    bool HasStarted() const { return m_hasStarted; }

protected:
    void OnPrepare() override;
    bool OnBegin() override;
    bool OnStep(bool moved, bool modifiersChanged) override;
    void OnEnd(bool cancelled) override;
    void OnFinish() override;

    virtual void DroppedOutside(const CEventRecord& /*event*/) {}  // where no view takes it

private:
    // While a view draws itself the outline is off the screen.
    class CHiddenOutline;

    void Track();
    CEventRecord GetScreenEvent() const;
    void ShowOutline(bool show);
    void InvertOutline();

    CPointD m_threshold;
    CBRVRegion m_outline;
    CPointD m_outlineOffset;  // of the outline that is on the screen
    std::unique_ptr<CDesktopPort> m_screen;
    bool m_isOutlineShown = false;
    bool m_hasStarted = false;
};

}  // namespace Velmar
