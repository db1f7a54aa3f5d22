#pragma once

#include "windows/drag/drag.h"

namespace Velmar {

class CTabDock;
class CTabOwner;
class CTabPane;
enum class TabDrop;

// Takes a panel by its tab to another dock, or out of all docks. As long as the pointer stays near the press
// it is a click.
class CTabDrag : public CDrag {
public:
    CTabDrag(CTabPane& pane, const CMouseEvent& event);

    CTabPane& GetPane() const { return m_pane; }  // which ends the drag when it goes
    bool WasClick() const { return m_isClick; }

protected:
    void OnEnd(bool cancelled) override;
    void OnFinish() override;
    void DroppedOutside(const CEventRecord& event) override;

private:
    CTabPane& m_pane;
    CPointD m_grabOffset;  // of the press from the dock's corner, on the screen
    bool m_isClick = false;
};

// Move the panel once what happens now, such as a drag or a command of its menu, is done with.
void PostTabMove(CTabPane& pane, CTabDock& target, TabDrop drop);
// Into an enclosure of its own at that place on the screen, if its owner lets panels float.
void PostTabFloat(CTabPane& pane, const CPointD& topLeft);

}  // namespace Velmar
