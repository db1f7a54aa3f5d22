/*
 * Scrolls a view by dragging its content, measuring each step from the press, so a pointer that
 * overshot an edge must come back before the content moves again.
 */
#include "controls/scroll/panner.h"

#include "foundation/run/input_state.h"

namespace Velmar {

CPointD LimitToAxis(const CPointD& distance, uint32_t modifiers)
{
    if (!(modifiers & kModifier_Shift))
        return distance;
    // Alt wins over the command key, and equal distances count as vertical: (5, 5) becomes (0, 5).
    const bool isHorizontal =
        modifiers & kModifier_Alt || (!(modifiers & kModifier_Command) && Abs(distance.x) > Abs(distance.y));
    return isHorizontal ? CPointD{distance.x, 0} : CPointD{0, distance.y};
}

CPanner::CPanner(CView& view, const CMouseEvent& startEvent, uint32_t options)
    : CCoalescedTracker(view, startEvent, options)
    , m_startPosition(view.GetScrollPosition())
    , m_position(m_startPosition)
{
}

CPointD CPanner::GetDistance() const
{
    // Start minus current, so dragging 10 to the right lowers the scroll position by 10.
    const CPointD distance = GetStartEvent().position - GetCurrentEvent().position;
    const bool isHorizontal = HasOption(kTrack_ScrollX);
    // True when exactly one axis is allowed; Shift then has no say.
    if (isHorizontal != HasOption(kTrack_ScrollY))
        return isHorizontal ? CPointD{distance.x, 0} : CPointD{0, distance.y};
    return LimitToAxis(distance, GetCurrentEvent().modifiers);
}

bool CPanner::OnStep(bool, bool)
{
    CView& view = *GetView();
    const CPointD wanted = view.ClampScrollPosition(m_startPosition + GetDistance());
    const CPointD delta = wanted - m_position;
    m_position = wanted;
    view.ScrollBy(delta.x, delta.y, true, false);
    return true;
}

}  // namespace Velmar
