/*
 * Runs a drag from the press to the drop. Until the pointer has passed the threshold nothing
 * happens; then each step either moves the outline and tells the view below, or hands the whole
 * drag to the system. The outline is drawn by inverting pixels, so each showing needs one matching
 * removal at the same place, which ShowFeedback keeps track of.
 */
#include "windows/drag/drag.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/error/reporter.h"
#include "windows/drag/drag_object.h"

#include <utility>

namespace Velmar {

// Takes the outline off for as long as it lives, so that views can draw without spoiling the
// inverted pixels.
class CDrag::CHiddenFeedback {
public:
    explicit CHiddenFeedback(CDrag& drag)
        : m_drag(drag)
    {
        m_drag.ShowFeedback(false);
    }
    ~CHiddenFeedback()
    {
        // An exception must not leave a destructor, so it is reported here.
        ReportExceptions([this] { m_drag.ShowFeedback(true); });
    }

private:
    CDrag& m_drag;
};

CDrag::CDrag(CView& view, const CMouseEvent& startEvent, uint32_t options)
    : CCoalescedTracker(view, startEvent, options)
{
}

CDrag::~CDrag()
{
    // Others may hold references to the data object for longer than the drag lives.
    if (m_data)
        m_data->ForgetDrag();
}

void CDrag::OnPrepare()
{
    // A drag by the system gets no port, which turns ShowFeedback into a no-op.
    if (IsInternal())
        m_screen = std::make_unique<CDesktopPort>();
}

bool CDrag::OnBegin()
{
    if (m_outline.IsEmpty()) {
        const CPointD center{Floor(GetStartEvent().position.x), Floor(GetStartEvent().position.y)};
        // A press at 100 gives a square from 84 to 117, less the inner one from 86 to 115: a ring
        // two wide.
        const CRectD square{center.x - 16, center.y - 16, center.x + 17, center.y + 17};
        m_outline.SetRectMinusRect(square,
                                   {square.left + 2, square.top + 2, square.right - 2, square.bottom - 2});
    }
    CView::SetDropTargetView(nullptr);
    m_hasStarted = m_threshold.x <= 0 || m_threshold.y <= 0;
    return !m_hasStarted || Proceed();
}

bool CDrag::OnStep(bool, bool)
{
    const CPointD& from = GetStartEvent().position;
    const CPointD& to = GetCurrentEvent().position;
    // Either axis suffices: with a threshold of 4 by 4, a move by (3, 3) waits and one by (4, 0)
    // starts. Once started, going back doesn't undo it.
    m_hasStarted = m_hasStarted || Abs(to.x - from.x) >= m_threshold.x || Abs(to.y - from.y) >= m_threshold.y;
    return !m_hasStarted || Proceed();
}

// Answers whether the drag goes on. The system's is over then.
bool CDrag::Proceed()
{
    if (IsInternal())
        Track();
    else
        DoOLEDrag();
    return IsInternal();
}

void CDrag::Track()
{
    // Off and on again moves the outline, since only showing it takes a new distance.
    ShowFeedback(false);
    ShowFeedback(true);
    // shared_from_this needs the drag to be owned by a shared_ptr.
    CDrop drop(shared_from_this(), GetScreenEvent());
    CView* view = CView::FindViewAtScreenPoint(drop.GetEvent().position);
    CView* target = view ? view->GetDropTarget(drop) : nullptr;
    // An earlier target must still hear that the pointer has left it, so only without either is
    // there nothing to do.
    if (!target && !CView::GetDropTargetView())
        return;
    const CHiddenFeedback hidden(*this);
    CView::DragOverView(target, drop);
}

void CDrag::OnEnd(bool cancelled)
{
    ShowFeedback(false);
    if (!m_hasStarted || !IsInternal())
        return;
    CDrop drop(shared_from_this(), GetScreenEvent());
    CView* target = CView::GetDropTargetView();
    // Cleared before the view is called, so whatever the view does then finds no drag target set.
    CView::SetDropTargetView(nullptr);
    if (target && cancelled)
        target->DragLeave(drop);
    else if (target)
        target->Drop(drop);
    else if (!cancelled)
        DroppedOutside(drop.GetEvent());
}

void CDrag::OnFinish()
{
    m_screen = nullptr;
}

CEventRecord CDrag::GetScreenEvent() const
{
    CEventRecord event = GetCurrentEvent();
    event.position = GetView()->ViewToPortPoint(event.position);
    return event;
}

// ---- what goes along with the pointer ------------------------------------------------------------------

void CDrag::SetOutline(const CBRVRegion& outline)
{
    const bool wasShown = m_isFeedbackShown;
    // The old outline must be removed before it is replaced, or inverting the new one would leave
    // its traces.
    ShowFeedback(false);
    m_outline = outline;
    ShowFeedback(wasShown);
}

void CDrag::ShowFeedback(bool show)
{
    if (!m_screen || std::exchange(m_isFeedbackShown, show) == show)
        return;
    if (show) {
        const CPointD& from = GetStartEvent().position;
        const CPointD& to = GetCurrentEvent().position;
        // Kept until the next showing, so that removal inverts the same pixels even if the pointer
        // has moved on.
        m_feedbackDistance = {Floor(to.x - from.x), Floor(to.y - from.y)};
    }
    if (!GetView())
        return;
    DrawFeedback(*m_screen, m_feedbackDistance, show);
    // GDI may hold drawing calls back in a batch; this brings them to the screen now.
    GdiFlush();
}

void CDrag::DrawFeedback(CSystemPort& screen, const CPointD& distance, bool)
{
    CBRVRegion outline = m_outline;
    outline.Offset(distance);
    const CRectD bounds = outline.GetBounds();
    const CRectD onScreen = RectFromCorners(GetView()->ViewToPortPoint({bounds.left, bounds.top}),
                                            GetView()->ViewToPortPoint({bounds.right, bounds.bottom}));
    // Mapping the bounds brings the outline to screen position and size. The border is cut
    // afterwards, so its width of one isn't scaled.
    outline.Transform(bounds, onScreen);
    CBRVRegion inside = outline;
    inside.Shrink(1, 1);
    outline.Subtract(inside);
    screen.DrawRegion(outline, &CDrawTools::Get().GetBrush(kBrush_InvertCheckered));
}

}  // namespace Velmar
