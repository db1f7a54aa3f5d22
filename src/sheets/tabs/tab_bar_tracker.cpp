/*
 * Shares the dragged distance out among the docks of a stack. The start records each dock's height
 * and limits, each step works out the heights anew from these and the distance to the start event,
 * and the end has the stack choose its stretch dock and weights again. As steps don't build on
 * each other, dragging back brings the start heights back.
 */
#include "sheets/tabs/tab_bar_tracker.h"

#include "foundation/math/rectangles.h"
#include "sheets/tabs/tab_stack.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

CTabBarTracker::CTabBarTracker(CTabDock& dock, const CMouseEvent& event, bool keepsTotal)
    : CCoalescedTracker(dock, event, kTrack_EscapeCancels)
    , m_dock(dock)
    , m_stack(dock.GetStack())
    , m_keepsTotal(keepsTotal)
{
}

bool CTabBarTracker::OnBegin()
{
    // Without a current pane both limits are the present height, so the change passes such a dock
    // by.
    for (uint32_t index = 0; index < m_stack.CountDocks(); ++index) {
        const CTabDock& dock = m_stack.GetDock(index);
        const double height = RectHeight(dock.GetFrame());
        const TabPanelSizes sizes = dock.GetSizes();
        const bool hasPanel = dock.GetCurrentPane();
        m_heights.push_back({.start = height,
                             .minimum = hasPanel ? sizes.minimum.y : height,
                             .maximum = hasPanel ? sizes.maximum.y : height,
                             .now = height});
    }
    m_belowCanResize = m_stack.CanResizeBelow(m_dock.GetIndex());
    if (auto* window = m_dock.GetWindow())
        window->SetResizing(true);
    return true;
}

double CTabBarTracker::ChangeOne(Height& height, double change)
{
    height.now = std::clamp(height.start + change, height.minimum, height.maximum);
    return height.now - height.start;
}

// As far as the docks below can give or take it.
double CTabBarTracker::LimitBelow(double change) const
{
    // Dragging down counts what the docks below can lose, dragging up what they can gain. With one
    // dock of 120 and a minimum of 90 below, a change of 50 becomes 30.
    double room = 0;
    for (size_t i = m_dock.GetIndex() + 1; i < m_heights.size(); ++i)
        room += change < 0 ? m_heights[i].maximum - m_heights[i].start
                           : m_heights[i].start - m_heights[i].minimum;
    return std::clamp(change, -room, room);
}

bool CTabBarTracker::OnStep(bool, bool)
{
    if (m_stack.CountDocks() != m_heights.size())  // others than at the start
        return false;
    double change = GetCurrentEvent().position.y - GetStartEvent().position.y;
    if (m_keepsTotal && m_belowCanResize)
        change = LimitBelow(change);

    const size_t next = m_dock.GetIndex() + 1;
    double changeAbove = 0;
    // Goes on when nothing is left, since a change of 0 returns a dock to its start height after
    // an earlier step.
    for (size_t i = next; i-- > 0;) {
        const double done = ChangeOne(m_heights[i], change);
        change -= done;
        changeAbove += done;
    }
    // If the docks above gained 30 and the next one can lose only 20, 10 is left for the one after
    // it.
    for (size_t i = next; i < m_heights.size() && (!m_keepsTotal || m_belowCanResize); ++i)
        changeAbove += ChangeOne(m_heights[i], -changeAbove);

    std::vector<double> heights;
    // The stack is one grip shorter than its docks together.
    double total = -CTabDock::kGripHeight;
    for (const Height& height : m_heights) {
        heights.push_back(height.now);
        total += height.now;
    }
    const CPointD before = RectSize(m_stack.GetFrame());
    m_stack.PlaceDocks(before.x, heights);
    CTabEnclosure& enclosure = m_stack.GetEnclosure();
    if (total != before.y) {
        const CTabStack::KeptSize size(m_stack);
        enclosure.ResizeBy({0, total - before.y});
    }
    if (!GetView())
        return false;
    enclosure.Invalidate();
    if (total != before.y)
        CWindow::UpdateAllWindows();
    return true;
}

void CTabBarTracker::OnEnd(bool)
{
    m_stack.ChooseStretchDock();
    m_stack.UpdateWeights();
    m_dock.ForgetClick();
    if (auto* window = m_dock.GetWindow())
        window->SetResizing(false);
}

}  // namespace Velmar
