/*
 * Resizes a window while its size box is dragged. Each step adds the whole distance since the
 * press to the size the window had then, so clamping at one step leaves no error in the next. The
 * end clears the resizing state and sends a command up from the size box if that still exists; the
 * size reached stays, whether or not the drag was cancelled.
 */
#include "controls/scroll/live_resizer.h"

#include "controls/scroll/panner.h"
#include "controls/scroll/size_box.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "windows/desktop/desktop.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

CLiveResizer::CLiveResizer(CSizeBox& sizeBox, const CMouseEvent& startEvent)
    : CCoalescedTracker(sizeBox, startEvent)
    , m_window(*sizeBox.GetWindow())
    , m_boxPosition(sizeBox.GetOriginInPort())
    , m_startSize(m_window.GetBoundsSize())
    , m_size(m_startSize)
{
}

bool CLiveResizer::OnBegin()
{
    CDesktop& desktop = *CDesktop::Instance();
    desktop.RefreshMonitors();
    m_monitor = desktop.GetMonitorForScaledRect(m_window.GetContentScreenRect());
    m_window.SetResizing(true);
    return true;
}

// On the window's monitor it gets no further than the system's bars.
CPointD CLiveResizer::GetPointer() const
{
    const CPointD position = GetCurrentEvent().position;
    const CPointD onScreen = m_window.PortToScreenPoint(position + m_boxPosition);
    const CRectD& screen = m_monitor.GetBounds();
    // A pointer on another monitor is taken as it is. On this one, with a work area ending at
    // 1040, a pointer at 1060 counts as 1039.
    if (onScreen.x < screen.left || onScreen.y < screen.top || onScreen.x > screen.right - 1 ||
        onScreen.y > screen.bottom - 1)
        return position;
    const CRectD& room = m_monitor.GetWorkArea();
    const CPointD inRoom = {std::clamp(onScreen.x, room.left, room.right - 1),
                            std::clamp(onScreen.y, room.top, room.bottom - 1)};
    return m_window.ScreenToPortPoint(inRoom) - m_boxPosition;
}

bool CLiveResizer::OnStep(bool, bool)
{
    const CPointD distance =
        LimitToAxis(GetPointer() - GetStartEvent().position, GetCurrentEvent().modifiers);
    const CPointD smallest = m_window.GetMinimumSize();
    const CPointD largest = m_window.GetMaximumSize();
    // The maximum is applied last and wins if the limits cross, a case std::clamp doesn't allow.
    const CPointD size = {std::min(std::max(m_startSize.x + distance.x, smallest.x), largest.x),
                          std::min(std::max(m_startSize.y + distance.y, smallest.y), largest.y)};
    // Spares the window a resize and redraw while the pointer moves beyond a limit.
    if (size == m_size)
        return true;
    m_size = size;
    m_window.SetSize(size.x, size.y);
    if (!GetView())  // whoever has heard of it has taken the size box away, or the window
        return false;
    m_window.Invalidate();
    CWindow::UpdateAllWindows();
    return true;
}

void CLiveResizer::OnEnd(bool)
{
    m_window.SetResizing(false);
    CView* sizeBox = GetView();
    if (!sizeBox)
        return;
    CCommandMessage message(sizeBox, kMessage_SizeBoxEnd);
    sizeBox->PassCommandUp(message);
}

}  // namespace Velmar
