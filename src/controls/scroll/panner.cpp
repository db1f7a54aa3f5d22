#include "controls/scroll/panner.h"

#include "foundation/run/input_state.h"

namespace Velmar {

CPointD LimitToAxis(const CPointD& distance, uint32_t modifiers)
{
    if (!(modifiers & kModifier_Shift))
        return distance;
    const bool isHorizontal =
        modifiers & kModifier_Alt || (!(modifiers & kModifier_Command) && Abs(distance.x) > Abs(distance.y));
    return isHorizontal ? CPointD{distance.x, 0} : CPointD{0, distance.y};
}

CPanner::CPanner(CView& view, const CMouseEvent& startEvent)
    : CCoalescedTracker(view, startEvent)
    , m_startPosition(view.GetScrollPosition())
    , m_position(m_startPosition)
{
}

bool CPanner::OnStep(bool, bool)
{
    CView& view = *GetView();
    const CEventRecord& event = GetCurrentEvent();
    const CPointD distance = LimitToAxis(GetStartEvent().position - event.position, event.modifiers);
    const CPointD wanted = view.ClampScrollPosition(m_startPosition + distance);
    const CPointD delta = wanted - m_position;
    m_position = wanted;
    view.ScrollBy(delta.x, delta.y, true, false);
    return true;
}

}  // namespace Velmar
