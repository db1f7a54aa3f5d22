/*
 * Tells a click on a tab from a drag and carries out what the drag asks for. CTabDrag follows the
 * pointer and reports to its dock when it ends, but moves nothing itself. Moves are posted to the
 * process as a CTabEvent and run later, since taking a panel out can do away with the very dock
 * that is tracking the mouse. Pane or target may go while the event waits, so it listens for their
 * end and checks its pane again before it acts.
 */
#include "sheets/tabs/tab_drag.h"

#include "foundation/run/event.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"
#include "sheets/tabs/tab_stack.h"

namespace Velmar {

namespace {

constexpr double kThreshold = 4;

// A frame one unit wide around the dock without its grip, and the rim of the tab. For an area from
// 0, 0 to 200, 100 the bottom is 93, so the frame's outer edge runs from -1, -1 to 201, 94.
CBRVRegion GetOutlineOf(const CTabPane& pane)
{
    CTabDock& dock = *pane.GetDock();
    const CRectD area = dock.GetLayoutRect();
    const double bottom = area.bottom - CTabDock::kGripHeight;
    CBRVRegion outline;
    outline.SetRectMinusRect({area.left - 1, area.top - 1, area.right + 1, bottom + 1},
                             {area.left, area.top, area.right, bottom});

    // In the bar, the edge of the tab.
    CBRVRegion tab(dock.GetTabRect(pane));
    CBRVRegion inside = tab;
    inside.Shrink(1, 1);
    tab.Subtract(inside);
    outline.UnionWith(tab);
    return outline;
}

// ---- moving a panel --------------------------------------------------------------------------------------

class CTabEvent : public CProcessEvent {
public:
    // Into a dock, or next to it.
    CTabEvent(CTabPane& pane, CTabDock& target, TabDrop drop)
        : CProcessEvent(kPriority)
        , m_messengers{&pane, &target}
        , m_pane(&pane)
        , m_target(&target)
        , m_drop(drop)
    {
    }
    // Into an enclosure of its own.
    CTabEvent(CTabPane& pane, const CPointD& point)
        : CProcessEvent(kPriority)
        , m_messengers{&pane}
        , m_pane(&pane)
        , m_point(point)
    {
    }

    bool IsValid() const override { return m_pane; }
    void Forget(const CMessenger& messenger) override
    {
        // Compares addresses that were converted to the base class when the event was made, so
        // nothing is asked of an object that is just going. For a float the second one is null and
        // matches no messenger.
        if (&messenger == m_messengers[0] || &messenger == m_messengers[1])
            m_pane = nullptr;
    }
    void Process() override
    {
        // A pane that still exists may have left its dock or lost its client since the event was
        // posted, and the moves use both without asking.
        if (m_pane && m_pane->GetDock() && m_pane->GetClient())
            m_target ? MoveToTarget() : Float();
        m_pane = nullptr;
    }

private:
    static constexpr int8_t kPriority = 50;

    void MoveToTarget();
    void Float();
    bool IsInPlace() const;
    CTabPanelClient& TakeOut(bool keepPane);

    const CMessenger* m_messengers[2];  // these are known until the last moment
    CTabPane* m_pane;
    CTabDock* m_target = nullptr;
    TabDrop m_drop = TabDrop::None;
    CPointD m_point;
};

// Whether the drop would leave everything as it is.
bool CTabEvent::IsInPlace() const
{
    const CTabDock& dock = *m_pane->GetDock();
    if (&dock.GetStack() != &m_target->GetStack())
        return false;
    if (m_drop == TabDrop::Into)
        return m_target == &dock;
    // Where the new dock would go in the stack. For a lone panel in dock 2, places 2 (above itself
    // or below dock 1) and 3 (below itself or above dock 3) change nothing. With more panels the
    // drop splits the dock, so it does count.
    const uint32_t place = m_target->GetIndex() + (m_drop == TabDrop::Below);
    return dock.CountPanes() == 1 && (place == dock.GetIndex() || place == dock.GetIndex() + 1);
}

// Its dock goes with it when it was the only panel there. The last dock of an enclosure stays.
CTabPanelClient& CTabEvent::TakeOut(bool keepPane)
{
    // Fetched before RemovePane, because a pane that isn't kept can't be asked afterwards.
    CTabPanelClient& client = *m_pane->GetClient();
    CTabDock& dock = *m_pane->GetDock();
    CTabStack& stack = dock.GetStack();
    bool isSeen = dock.GetCurrentPane() == m_pane;
    dock.RemovePane(*m_pane, keepPane);
    if (dock.CountPanes() == 0 && stack.CountDocks() > 1) {
        stack.RemoveDock(dock);
        isSeen = true;
    }
    // Taking out a hidden panel leaves the docks as they were, so only a shown panel or a removed
    // dock needs the fitting.
    if (isSeen)
        stack.FitToDocks();
    return client;
}

void CTabEvent::Float()
{
    CTabEnclosure& enclosure = m_pane->GetDock()->GetStack().GetEnclosure();
    CTabOwner& owner = *enclosure.GetOwner();
    if (!owner.CanFloat())
        return;
    // The only panel of its enclosure takes the whole enclosure along instead of opening another.
    // Where MoveTo isn't overridden, nothing happens.
    if (m_pane->GetDock()->CountPanes() == 1 && enclosure.GetStack()->CountDocks() == 1)
        return enclosure.MoveTo(m_point);
    CTabPanelClient& client = TakeOut(false);
    // Written down before OpenFloating, which counts on the owner finding the panel under the new
    // enclosure's index.
    client.place = {owner.NewEnclosureIndex(), 0, 0};
    client.SetSelected(true);
    owner.OpenFloating(client.place.enclosure, m_point);
}

void CTabEvent::MoveToTarget()
{
    CTabEnclosure& source = m_pane->GetDock()->GetStack().GetEnclosure();
    CTabStack& stack = m_target->GetStack();
    CTabEnclosure& enclosure = stack.GetEnclosure();
    // Showing a panel or taking one out can resize a window and so end an enclosure or the target.
    // After each such step the watches tell whether the references still hold.
    const CMessengerWatch sourceView(source.GetView());
    const CMessengerWatch target(*m_target);
    if (IsInPlace()) {
        m_pane->Select();
        if (target.IsThere())
            enclosure.Invalidate();
        return;
    }

    // In another window the client has to build the panel anew.
    const bool staysInWindow = source.GetView().GetWindow() == enclosure.GetView().GetWindow();
    CTabPanelClient& client = TakeOut(staysInWindow);
    if (!target.IsThere())
        return;
    CTabDock* dock = m_target;
    // The index is read after TakeOut, which may have removed a dock above the target: what was 3
    // is then 2.
    if (m_drop != TabDrop::Into)
        dock = &stack.InsertDock(m_target->GetIndex() + (m_drop == TabDrop::Below));
    dock->ShowPane(dock->AppendPane(client));
    if (!sourceView.IsThere())
        return;
    // The last dock stays when its panel goes, so an empty enclosure is one dock without panes.
    const CTabStack& left = *source.GetStack();
    if (&source != &enclosure && left.CountDocks() == 1 && left.GetDock(0).CountPanes() == 0)
        source.BecameEmpty();
}

}  // namespace

void PostTabMove(CTabPane& pane, CTabDock& target, TabDrop drop)
{
    CProcess::Current()->PostEvent(std::make_unique<CTabEvent>(pane, target, drop));
}

void PostTabFloat(CTabPane& pane, const CPointD& topLeft)
{
    CProcess::Current()->PostEvent(std::make_unique<CTabEvent>(pane, topLeft));
}

// ---- the drag --------------------------------------------------------------------------------------------

CTabDrag::CTabDrag(CTabPane& pane, const CMouseEvent& event)
    : CDrag(*pane.GetDock(), event, kTrack_EscapeCancels)
    , m_pane(pane)
{
    const CTabDock& dock = *pane.GetDock();
    const CRectD& area = dock.GetLayoutRect();
    m_grabOffset = dock.ViewToPortPoint(event.position) - dock.ViewToPortPoint({area.left, area.top});
    SetThreshold({kThreshold, kThreshold});
    SetOutline(GetOutlineOf(pane));
}

void CTabDrag::DroppedOutside(const CEventRecord& event)
{
    // The new corner keeps its distance from the pointer: grabbed 30, 5 from the dock's corner and
    // dropped at 500, 300, the panel goes to 470, 295.
    PostTabFloat(m_pane, event.position - m_grabOffset);
}

void CTabDrag::OnEnd(bool cancelled)
{
    // A cancelled press is no click either. OnFinish hands the drag to the dock, which can then
    // ask WasClick.
    m_isClick = !cancelled && !HasStarted();
    CDrag::OnEnd(cancelled);
}

void CTabDrag::OnFinish()
{
    CDrag::OnFinish();
    if (auto* dock = dynamic_cast<CTabDock*>(GetView()))
        dock->DragFinished(*this);
}

}  // namespace Velmar
