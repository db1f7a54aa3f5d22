/*
 * Shows one panel at a time under a bar of tabs, with a grip along the bottom for resizing. A
 * press on the bar goes to the menu button first, then to a tab, where it starts a drag that
 * selects the panel if it ends as a click; a second click collapses or expands the dock. ShowPane,
 * Collapse and Expand set the dock's size and then have the stack fit itself to its docks. The tab
 * positions are cached, so PlaceTabs has to run before they are read. Messenger watches guard the
 * steps after calls that can end the dock.
 */
#include "sheets/tabs/tab_dock.h"

#include "controls/menu/menu.h"
#include "drawing/cursor/cursor.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/error/exception.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "sheets/tabs/tab_bar_tracker.h"
#include "sheets/tabs/tab_drag.h"
#include "sheets/tabs/tab_stack.h"

#include <algorithm>
#include <limits>

namespace Velmar {

namespace {

constexpr double kUnlimited = std::numeric_limits<double>::max();
constexpr double kEmptyWidth = 206;

// The ends of a tab and the room of its title.
constexpr double kTabStart = 17;
// With kTabStart, this cuts a tab into three pictures: one from 100 to 180 has its left part up to
// 117, its centre up to 152 and its right part from there on.
constexpr double kTabEnd = 28;
constexpr double kTitleStart = 12;
constexpr double kTitleBaseline = 4;
constexpr double kTitleRoom = 20;  // around it, so that a tab of its full width shows all of the title

constexpr double kDropFrame = 6;

// A tab is drawn in two layers: the fill pictures serve as masks for the ground colour, and the
// edge pictures go over them.
struct TabPictures {
    ThemeIcon left, centre, right;
};

constexpr TabPictures kFrontTab = {kIcon_Tb2FrontLeftNoGrip, kIcon_Tb2FrontCenter, kIcon_Tb2FrontRight};
constexpr TabPictures kFrontTabFill = {kIcon_Tb2FrontLeftFill, kIcon_Tb2FrontCenterFill,
                                       kIcon_Tb2FrontRightFill};
constexpr TabPictures kBackTab = {kIcon_Tb2BackLeft, kIcon_Tb2BackCenter, kIcon_Tb2BackRight};
constexpr TabPictures kBackTabFill = {kIcon_Tb2BackLeftFill, kIcon_Tb2BackCenterFill, kIcon_Tb2BackRightFill};

}  // namespace

// Starts as wide as the stack and only kChrome high. The body gets its height later, for instance
// when SetCurrentPane sets the content size.
CTabDock::CTabDock(CTabStack& stack, size_t index)
    : CPane(stack, index,
            {.frame = {stack.GetLayoutRect().left, stack.GetLayoutRect().top, stack.GetLayoutRect().right,
                       stack.GetLayoutRect().top + kChrome},
             .options = kView_Target | kView_InvalidOnActivate | kView_DrawBuffer,
             .binding = kBind_XSizeable | kBind_Top})
    , m_stack(stack)
    , m_menuButton(*this)
{
}

// Looked up among the stack's subviews on each call, so it follows when docks are inserted, moved
// or removed. Don't keep it across such changes.
uint32_t CTabDock::GetIndex() const
{
    return static_cast<uint32_t>(m_stack.IndexOfSubview(this));
}

// Numbers the dock and its panes from the place in the stack. It has to be called again when
// either order changes, as the ids and places are stored and not derived.
void CTabDock::SetPlace(const TabPanelPlace& place)
{
    SetId(kTab_DockBase + place.dock);
    for (uint32_t index = 0; index < CountPanes(); ++index)
        GetPane(index).SetPlace({place.enclosure, place.dock, index});
}

CRectD CTabDock::GetBarRect() const
{
    const CRectD& area = GetLayoutRect();
    return {area.left, area.top, area.right, area.top + kBarHeight};
}

CRectD CTabDock::GetBodyRect() const
{
    const CRectD& area = GetLayoutRect();
    return {area.left, area.top + kBarHeight, area.right, area.bottom - kGripHeight};
}

CRectD CTabDock::GetGripRect() const
{
    const CRectD& area = GetLayoutRect();
    return {area.left, area.bottom - kGripHeight, area.right, area.bottom};
}

CRectD CTabDock::GetMenuButtonRect() const
{
    CRectD button = GetBarRect();
    button.left = button.right - CTabMenuButton::kWidth;
    return button;
}

CRectD CTabDock::GetInteriorRect(uint32_t) const
{
    return GetBodyRect();
}

CMenu* CTabDock::GetCurrentMenu() const
{
    return m_currentPane ? m_currentPane->GetMenu() : nullptr;
}

// ---- panels ----------------------------------------------------------------------------------------------

void CTabDock::Fill()
{
    // Asks the owner for panels by position until it has no more. Each appended pane raises
    // CountPanes, which moves the question on to the next position. The first panel marked as
    // selected wins; SetCurrentPane then clears the mark of any other.
    CTabEnclosure& enclosure = m_stack.GetEnclosure();
    CTabPane* selected = nullptr;
    for (;;) {
        auto* client = enclosure.GetOwner()->GetPanel({enclosure.GetIndex(), GetIndex(), CountPanes()});
        if (!client)
            break;
        // Read before the pane is appended, so that nothing done on insertion can alter the
        // answer.
        const bool isSelected = client->isSelected;
        CTabPane& pane = AppendPane(*client);
        if (isSelected && !selected)
            selected = &pane;
    }
    SetCurrentPane(selected);
}

CTabPane& CTabDock::CreatePaneOf(CTabPanelClient& client)
{
    // A layout may create several views before it fails. Whatever lies beyond this count was added
    // by the attempt and is deleted again; the missing pane is thrown inside the block so that it
    // takes the same way out.
    const size_t count = CountSubviews();
    try {
        CTabPane* pane = client.CreatePane(*this);
        if (!pane)
            throw CError(CString("$$$/Velmar/TabDock/NoPane=The layout of the panel ^0 has no tab pane.")
                             .Localize()
                             .ReplaceArgument(0, client.GetTitle()));
        return *pane;
    } catch (...) {
        while (CountSubviews() > count)
            delete GetSubview(count);
        throw;
    }
}

// Takes the client's spare pane if there is one and builds a new one otherwise. The dock owns the
// pane from then on. The pane doesn't become the current one here; that is left to the caller.
CTabPane& CTabDock::InsertPane(uint32_t index, CTabPanelClient& client)
{
    index = std::min(index, CountPanes());
    CTabPane* pane = client.sparePane.release();
    if (!pane)
        pane = &CreatePaneOf(client);  // behind the others
    // A spare pane isn't a subview yet, while a new one already stands at the end. With 3 panes
    // and index 3, the spare one is inserted because the index equals the count, which also keeps
    // GetPane within range; the new one is found at 3 and stays there.
    if (index == CountPanes() || &GetPane(index) != pane)
        InsertSubview(index, pane);
    if (client.sizes.maximum == CPointD())  // made without it: the pane is as large as it is to be
        client.sizes = pane->GetSizes();
    pane->SetClient(&client);
    client.SetPane(pane);
    m_stack.PanelsChanged();
    // A pane that arrives after the dock was initialized has to be initialized here. A spare pane
    // may have been through it before.
    if (IsInitialized() && !pane->IsInitialized())
        pane->InitializeTree();
    Invalidate();
    return *pane;
}

// With keep, the pane is handed to its client as the spare one for a later InsertPane. Without it,
// or when the pane has no client, the pane is deleted and the reference is dead on return.
void CTabDock::RemovePane(CTabPane& pane, bool keep)
{
    // A running drag holds on to the pane, so it has to end before the pane leaves.
    CancelDragOf(pane);
    const size_t index = IndexOfSubview(&pane);
    if (&pane == m_currentPane) {
        // The pane to the right follows, or the one to the left of the last. For the only pane, 0
        // - 1 wraps round to the largest size_t, which fails the test below and leaves no current
        // pane. This happens while the pane is still a subview, so the indexes hold.
        const size_t next = index + 1 < CountPanes() ? index + 1 : index - 1;
        SetCurrentPane(next < CountPanes() ? &GetPane(static_cast<uint32_t>(next)) : nullptr);
    }
    if (auto* client = keep ? pane.GetClient() : nullptr) {
        RemoveSubview(&pane);
        client->SetPane(nullptr);
        client->sparePane.reset(&pane);
    } else {
        delete &pane;
    }
    m_stack.PanelsChanged();
    Invalidate();
    ForgetClick();
}

// Swaps the visible panel and sizes the dock for it, but doesn't fit the stack; ShowPane does that
// afterwards. Null leaves the dock without a current pane and with an empty body.
void CTabDock::SetCurrentPane(CTabPane* pane)
{
    if (pane == m_currentPane)
        return;
    // The next panel takes the place of the last one as it is.
    const bool keepsSize = m_currentPane && pane && !m_stack.GetEnclosure().IsSizedByStack();
    CPointD size = pane ? pane->GetSizes().size : CPointD{kEmptyWidth, 0};
    // The old pane stores its size first, so that the value read back is the present one. It is
    // then held within the new pane's limits: a height of 300 becomes 200 for a panel that allows
    // 100 to 200.
    if (keepsSize) {
        m_currentPane->StoreSize();
        const CPointD last = m_currentPane->GetSizes().size;
        const TabPanelSizes limits = pane->GetSizes();
        size = {std::clamp(last.x, limits.minimum.x, limits.maximum.x),
                std::clamp(last.y, limits.minimum.y, limits.maximum.y)};
    }

    m_currentPane = pane;
    for (uint32_t index = 0; index < CountPanes(); ++index) {
        CTabPane& other = GetPane(index);
        if (auto* client = other.GetClient())
            client->SetSelected(&other == pane);
        // All panes are hidden and pinned to the top left before the dock changes its size, as
        // their frames would otherwise be stretched along with it.
        other.Hide();
        other.SetBinding(kBind_FixedTopLeft);
    }
    if (pane) {
        pane->SetFrame(GetPaneFrame(size));
        pane->StoreSize();
    }
    // A collapsed dock gets no content height, but the pane's frame keeps its full one. Expand
    // reads the height back from there.
    SetContentSize({size.x, m_isCollapsed ? 0 : size.y});
    if (pane) {
        // Bound only now that dock and pane fit each other. While collapsed, the pane follows the
        // width alone, so that its height survives.
        pane->SetBinding(m_isCollapsed ? kBind_XSizeable | kBind_Top : kBind_Sizeable);
        pane->SetShown(!m_isCollapsed);
    }
    Invalidate();
}

// ---- sizes -----------------------------------------------------------------------------------------------

CRectD CTabDock::GetPaneFrame(const CPointD& size) const
{
    const CRectD body = GetBodyRect();
    return {body.left, body.top, body.left + size.x, body.top + size.y};
}

CPointD CTabDock::GetContentSize() const
{
    return RectSize(GetBodyRect());
}

void CTabDock::SetContentSize(const CPointD& size)
{
    SetSize(size.x, size.y + kChrome);
}

// Limits of the whole dock, chrome included. A collapsed dock with a current pane has equal
// minimum and maximum heights and so can't be resized. Without a current pane the content height
// is fixed at 0, except that a lone dock with no panes may grow without limit.
TabPanelSizes CTabDock::GetSizes() const
{
    TabPanelSizes sizes = {.maximum = {kUnlimited, 0}};
    if (m_currentPane)
        sizes = m_currentPane->GetSizes();
    else if (m_stack.CountDocks() == 1 && CountPanes() == 0)
        sizes.maximum.y = kUnlimited;
    for (CPointD* size : {&sizes.size, &sizes.minimum, &sizes.maximum})
        size->y = (m_isCollapsed && m_currentPane ? 0 : size->y) + kChrome;
    return sizes;
}

// Whether the height can change at all: there has to be a visible panel whose limits leave some
// play.
bool CTabDock::IsFlexible() const
{
    if (!m_currentPane || m_isCollapsed)
        return false;
    const TabPanelSizes sizes = m_currentPane->GetSizes();
    return sizes.maximum.y > sizes.minimum.y;
}

// False for a collapsed dock too, even when all the others are collapsed.
bool CTabDock::IsOnlyExpandedDock() const
{
    for (uint32_t index = 0; index < m_stack.CountDocks(); ++index) {
        const CTabDock& other = m_stack.GetDock(index);
        if (&other != this && !other.m_isCollapsed)
            return false;
    }
    return !m_isCollapsed;
}

void CTabDock::Collapse()
{
    if (m_isCollapsed)
        return;
    // The size is stored and the bottom edge unbound before the dock shrinks. In the other order
    // the pane would be squeezed to nothing and Expand would have no height to return to.
    if (m_currentPane) {
        m_currentPane->StoreSize();
        m_currentPane->SetBinding(kBind_XSizeable | kBind_Top);
        m_currentPane->Hide();
    }
    SetContentSize({GetContentSize().x, 0});
    m_isCollapsed = true;
    Invalidate();
    ForgetClick();
    m_stack.FitToDocks();
}

void CTabDock::Expand()
{
    if (!m_isCollapsed)
        return;
    // The flag for expanding stays set while the stack fits itself, which marks this dock as the
    // one that has just asked for room.
    m_isCollapsed = false;
    m_isExpanding = true;
    // The pane is still bound to the top only, so the dock grows round it to the height of its
    // frame. Binding it to all sides first would add the growth to the pane as well.
    SetContentSize({GetContentSize().x, m_currentPane ? RectHeight(m_currentPane->GetFrame()) : 0});
    if (m_currentPane) {
        m_currentPane->SetBinding(kBind_Sizeable);
        m_currentPane->Show();
    }
    Invalidate();
    ForgetClick();
    // Fitting the stack can end this dock, so the member is touched afterwards only if the dock is
    // still there.
    const CMessengerWatch self(*this);
    m_stack.FitToDocks();
    if (self.IsThere())
        m_isExpanding = false;
}

void CTabDock::ShowPane(CTabPane& pane)
{
    // The pane is exchanged first, so that Expand takes its height from the new one. Expand fits
    // the stack itself.
    SetCurrentPane(&pane);
    if (m_isCollapsed)
        Expand();
    else
        m_stack.FitToDocks();
}

// A size box in a panel changes the height of that panel.
bool CTabDock::HandleCommand(CCommandMessage& message)
{
    // While the size box is dragged, this dock is the one that stretches, so the change of height
    // goes to its panel. Afterwards the stack chooses for itself again.
    if (message.GetWhat() == kMessage_SizeBoxBegin)
        m_stack.SetStretchDock(GetIndex());
    else if (message.GetWhat() == kMessage_SizeBoxEnd)
        m_stack.ChooseStretchDock();
    else
        return CPane::HandleCommand(message);
    return true;
}

// ---- the pointer -----------------------------------------------------------------------------------------

bool CTabDock::CanResize() const
{
    // Something at or above the grip has to give way, and so does the other side: either the
    // enclosure, when the stack sizes it, or the docks below.
    const uint32_t index = GetIndex();
    return m_stack.CanResizeAbove(index) &&
           (m_stack.GetEnclosure().IsSizedByStack() || m_stack.CanResizeBelow(index));
}

void CTabDock::UpdateCursor(const CEventRecord& event)
{
    Pointer pointer = kPointer_Arrow;
    if (CBRVRegion(GetGripRect()).ContainsPoint(event.position) && CanResize())
        pointer = event.modifiers & kModifier_Alt ? kPointer_SizeDock : kPointer_SizeBarDown;
    CIconCursor::Get(pointer).Set();
}

void CTabDock::MouseMoved(const CEventRecord& event)
{
    m_menuButton.PointerMoved(GetMenuButtonRect(), GetCurrentMenu(), event.position);
}

void CTabDock::MouseExit()
{
    m_menuButton.PointerLeft(GetMenuButtonRect());
}

bool CTabDock::PrimaryMultiClick(const CMouseEvent& event, uint32_t count)
{
    // Further clicks take the same path as the first, with the count telling them apart.
    HandleMouseDown(event, count);
    return true;
}

void CTabDock::HandleMouseDown(const CMouseEvent& event, uint32_t count)
{
    const bool isUsable = IsEnabled() && IsActive();
    if (isUsable && CBRVRegion(GetBarRect()).ContainsPoint(event.position)) {
        ClickTabBar(event, count);
    } else if (isUsable && CBRVRegion(GetGripRect()).ContainsPoint(event.position) && CanResize()) {
        // An enclosure that is sized by the stack keeps its height only with the Alt key.
        const bool keepsTotal = !m_stack.GetEnclosure().IsSizedByStack() || (event.modifiers & kModifier_Alt);
        CTracker::Start(std::make_shared<CTabBarTracker>(*this, event, keepsTotal));
    } else {
        ForgetClick();
    }
}

void CTabDock::ForgetClick()
{
    // Both go together: without a pressed pane, the next click on a tab can't count as a second
    // one, whatever its count.
    m_pressedPane = nullptr;
    ResetClickCount();
}

// The last dock that shows its panel goes on showing it, unless the enclosure can shrink.
bool CTabDock::CanToggleByClick() const
{
    return m_isCollapsed || m_stack.GetEnclosure().IsSizedByStack() || !IsOnlyExpandedDock();
}

void CTabDock::ClickTabBar(const CMouseEvent& event, uint32_t count)
{
    // The click is compared with the tab positions, so these have to match the present titles and
    // size.
    PlaceTabs();
    const CMessengerWatch self(*this);  // the menu may have a command that closes the panel
    if (m_currentPane && m_menuButton.Press(GetMenuButtonRect(), GetCurrentMenu(), *m_currentPane, event)) {
        if (self.IsThere())
            ForgetClick();
        return;
    }
    // Tabs can overlap, so the current one is passed along to settle which tab is meant.
    const size_t index = FindTabAt(m_tabs, IndexOfSubview(m_currentPane), event.position);
    if (index == kNoTab)
        return ForgetClick();
    CTabPane& pane = GetPane(static_cast<uint32_t>(index));
    // The count alone isn't enough: quick clicks on two different tabs reach 2 as well, but the
    // second is then a new press. Collapse and Expand forget the click, so a third one doesn't
    // toggle the dock back.
    if (count > 1 && &pane == m_pressedPane && CanToggleByClick())
        return m_isCollapsed ? Expand() : Collapse();
    m_pressedPane = &pane;
    BeginClickSequence(event);
    // Set before the tracker starts, as drawing puts this tab in front and CancelDragOf recognizes
    // the drag by it.
    m_draggedPane = &pane;
    Invalidate();
    CTracker::Start(std::make_shared<CTabDrag>(pane, event));
}

void CTabDock::DragFinished(const CTabDrag& drag)
{
    // Cleared before anything else, so that the tab is drawn in its normal order again and
    // selecting the pane finds no drag under way.
    CTabPane* pane = std::exchange(m_draggedPane, nullptr);
    Invalidate();
    if (!pane || !drag.WasClick())
        return;
    // Selecting a panel can end this dock, and m_stack is reached through it.
    const CMessengerWatch self(*this);
    pane->Select();
    if (self.IsThere())
        m_stack.GetEnclosure().Invalidate();
}

void CTabDock::CancelDragOf(const CTabPane& pane)
{
    // Only a drag of this very pane is cancelled; one of another pane goes on.
    const auto tracker = &pane == m_draggedPane ? CTracker::Of(*this) : nullptr;
    if (tracker)
        tracker->Cancel();
}

// ---- panels that are dropped here ------------------------------------------------------------------------

CView* CTabDock::GetDropTarget(const CDrop& drop)
{
    // Takes only tabs whose dock belongs to an enclosure of the same owner. Other drags, and panes
    // that have no dock, go to the base class.
    const auto* drag = dynamic_cast<const CTabDrag*>(drop.GetDrag());
    const auto* source = drag ? drag->GetPane().GetDock() : nullptr;
    const bool isOurs =
        source && source->m_stack.GetEnclosure().GetOwner() == m_stack.GetEnclosure().GetOwner();
    return isOurs ? this : CPane::GetDropTarget(drop);
}

// Into puts the panel in this dock; the strips at the edges stand for a place above or below it.
// Only the first dock has a strip on top, as the bottom strip of the dock before serves the
// others. DrawSubviews marks the same strips, so change both together.
TabDrop CTabDock::FindDrop(const CPointD& point) const
{
    const uint32_t index = GetIndex();
    const uint32_t count = m_stack.CountDocks();
    if (count == 1 && CountPanes() == 0)
        return TabDrop::Into;
    if (index == 0 && point.y < GetLayoutRect().top + kGripHeight)
        return TabDrop::Above;
    // The stack is one grip shorter than its docks, so the last dock needs a strip of twice the
    // height to keep one grip's height of it within the stack.
    const double strip = index + 1 == count ? 2 * kGripHeight : kGripHeight;
    return point.y >= GetLayoutRect().bottom - strip ? TabDrop::Below : TabDrop::Into;
}

void CTabDock::SetDrop(TabDrop drop)
{
    // DragOver calls this for each movement; without the test the dock would be redrawn each time.
    if (m_drop == drop)
        return;
    m_drop = drop;
    RedrawBounds(true);
}

void CTabDock::DragOver(CDrop& drop)
{
    SetDrop(FindDrop(PortToViewPoint(drop.GetEvent().position)));
}

void CTabDock::Drop(CDrop& drop)
{
    // Kept before the mark is cleared, as SetDrop overwrites it.
    const TabDrop where = m_drop;
    SetDrop(TabDrop::None);
    const auto* drag = dynamic_cast<const CTabDrag*>(drop.GetDrag());
    if (drag && where != TabDrop::None)
        PostTabMove(drag->GetPane(), *this, where);
}

// ---- look ------------------------------------------------------------------------------------------------

CBrush CTabDock::GetBackgroundBrush(CPointD* origin) const
{
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_FrontTab);
}

CFont CTabDock::GetFont() const
{
    return CDrawTools::Get().GetFont(kFont_UISmall);
}

CFont CTabDock::GetBoldFont() const
{
    return CDrawTools::Get().GetFont(kFont_UISmallBold);
}

// Brings m_tabs and m_placedTitles up to date, and returns at once when neither the titles nor the
// layout rectangle have changed. Both vectors follow the order of the panes, so one index serves
// all three.
void CTabDock::PlaceTabs()
{
    std::vector<CString> titles;
    for (uint32_t index = 0; index < CountPanes(); ++index)
        titles.push_back(GetPane(index).GetTitle());
    if (titles == m_placedTitles && GetLayoutRect() == m_placedIn)
        return;
    m_placedTitles = std::move(titles);
    m_placedIn = GetLayoutRect();

    std::vector<double> widths;
    // The room added here has to be at least kTitleRoom, which DrawTab takes off again; with less,
    // a title would be cut even in a tab of full width.
    for (const CString& title : m_placedTitles)
        widths.push_back(GetContext()->MeasureText(title, GetFont()) + kBarHeight + 5);
    const CRectD bar = GetBarRect();
    // Qualified because the member of the same name would be found first.
    m_tabs = Velmar::PlaceTabs(bar, widths,
                               {.minimumWidth = 24,
                                .sliver = 8,
                                .reach = {-1, 0, -6, 0},
                                .band = {bar.left, bar.bottom - 1, bar.right, GetBodyRect().bottom}});
}

// The pane has to be in this dock, since its index goes straight into m_tabs.
CRectD CTabDock::GetTabRect(const CTabPane& pane)
{
    PlaceTabs();
    return m_tabs[IndexOfSubview(&pane)].rect;
}

void CTabDock::Draw(const CViewRegion& request)
{
    // DrawTab reads the cached rectangles and titles without checking them, so they are renewed
    // before the bar is drawn.
    PlaceTabs();
    DrawBar(request.port);
    DrawBody(request.port);
    DrawGrip(request.port);
}

void CTabDock::DrawBar(CSystemPort& port)
{
    CDrawTools& tools = CDrawTools::Get();
    const CRectD bar = GetBarRect();
    port.DrawRect(bar, &tools.GetBrush(kBrush_EmptyTabBar));
    const size_t current = IndexOfSubview(m_currentPane);
    // Tabs overlap, so later ones cover earlier ones. The current and the dragged one are passed
    // to give them their place in the order.
    for (const size_t index : GetTabDrawingOrder(m_tabs.size(), current, IndexOfSubview(m_draggedPane)))
        DrawTab(port, static_cast<uint32_t>(index));
    if (!m_currentPane && CountPanes() > 0)
        port.DrawRect({bar.left, bar.bottom - 1, bar.right, bar.bottom}, &tools.GetBrush(kBrush_FrontTab));
    // Comes after the tabs so that it covers any that reach below it.
    if (GetCurrentMenu())
        m_menuButton.Draw(port, GetMenuButtonRect(), tools.GetBrush(kBrush_FrontTab));
}

void CTabDock::DrawTab(CSystemPort& port, uint32_t index)
{
    CDrawTools& tools = CDrawTools::Get();
    const CTabPane& pane = GetPane(index);
    const CRectD& tab = m_tabs[index].rect;
    const bool isCurrent = &pane == m_currentPane;
    const bool isInFront = isCurrent || &pane == m_draggedPane;
    // A tab at the back stops one unit short and leaves the bottom row free for the line.
    const double bottom = isInFront ? tab.bottom : tab.bottom - 1;
    const CRectD left = {tab.left, tab.top, tab.left + kTabStart, bottom};
    const CRectD centre = {left.right, tab.top, tab.right - kTabEnd, bottom};
    const CRectD right = {centre.right, tab.top, tab.right, bottom};

    const auto getPicture = [&](ThemeIcon icon) -> const CPicture& {
        return tools.GetIcon(icon).GetPicture(CStateIcon::kNormal);
    };
    const CBrush& ground = tools.GetBrush(isInFront ? kBrush_FrontTab : kBrush_TabBar);
    const TabPictures& fill = isInFront ? kFrontTabFill : kBackTabFill;
    port.DrawPictureMask(getPicture(fill.left), left, ground);
    port.DrawPictureMask(getPicture(fill.centre), centre, ground);
    port.DrawPictureMask(getPicture(fill.right), right, ground);
    const TabPictures& edge = isInFront ? kFrontTab : kBackTab;
    port.DrawPicture(getPicture(edge.left), left);
    port.DrawPicture(getPicture(edge.centre), centre);
    port.DrawPicture(getPicture(edge.right), right);

    if (isCurrent) {
        // The line below the bar is open under the current tab.
        const CBrush line(tools.GetColour(kColour_TabLine));
        const CRectD bar = GetBarRect();
        // The line ends where the menu button's shape begins, if there is a menu.
        const double end = bar.right - (GetCurrentMenu() ? CTabMenuButton::kShapeWidth : 0);
        port.DrawRect({bar.left, tab.bottom - 1, tab.left, tab.bottom}, &line);
        port.DrawRect({tab.right, tab.bottom - 1, end, tab.bottom}, &line);
    }

    // A copy, because TruncateText shortens it in place. PlaceTabs compares the full titles with
    // the stored ones and would otherwise see a change each time.
    CString title = m_placedTitles[index];
    port.TruncateText(title, GetFont(), RectWidth(tab) - kTitleRoom, TextTrim::End);
    port.SelectBrush(tools.GetBrush(isInFront ? kBrush_FrontTabText : kBrush_BackTabText));
    port.DrawText(title, {tab.left + kTitleStart, tab.bottom - kTitleBaseline}, GetFont(), TextAlign::Left,
                  TextLine::Baseline, kText_BrushColour);
}

void CTabDock::DrawBody(CSystemPort& port)
{
    // Three states: the front colour continues the current tab, the bar's colour stands for panes
    // of which none is current, and the empty one for a dock without panes.
    ThemeBrush brush = kBrush_FrontTab;
    if (!m_currentPane)
        brush = CountPanes() > 0 ? kBrush_TabBar : kBrush_EmptyTabBar;
    port.DrawRect(GetBodyRect(), &CDrawTools::Get().GetBrush(brush));
}

void CTabDock::DrawGrip(CSystemPort& port)
{
    CDrawTools& tools = CDrawTools::Get();
    const CRectD grip = GetGripRect();
    port.DrawRect(grip, &tools.GetBrush(kBrush_FrontTab));
    const CBrush line(tools.GetColour(kColour_TabLine));
    for (const double top : {grip.top, grip.bottom - 1})
        port.DrawRect({grip.left, top, grip.right, top + 1}, &line);
    if (!CanResize())
        return;
    // The two short lines show that the grip can be dragged. For a centre at 103.5 they lie at 102
    // and 104, with one row between them.
    const CPointD centre = GetCentre(grip);
    for (const double top : {Floor(centre.y) - 1, Floor(centre.y) + 1})
        port.DrawRect({centre.x - 5, top, centre.x + 6, top + 1}, &tools.GetBrush(kBrush_Shadow));
}

void CTabDock::DrawSubviews(const CViewRegion& request)
{
    // The panes come first, so that the drop mark lies over them.
    CPane::DrawSubviews(request);
    if (m_drop == TabDrop::None)
        return;
    const CRectD& area = GetLayoutRect();
    const bool isLast = GetIndex() + 1 == m_stack.CountDocks();
    const double above = GetIndex() == 0 ? kGripHeight : 0;
    const double below = isLast ? 2 * kGripHeight : kGripHeight;
    const CRectD inside = {area.left, area.top + above, area.right, area.bottom - below};
    CBRVRegion marked;
    if (m_drop == TabDrop::Into)
        marked.SetRectMinusRect(inside, GrowRect(inside, -kDropFrame));
    else if (m_drop == TabDrop::Above)
        marked.SetRect({area.left, area.top, area.right, inside.top});
    else
        marked.SetRect({area.left, inside.bottom, area.right, area.bottom - (isLast ? kGripHeight : 0)});
    CDrawTools& tools = CDrawTools::Get();
    request.port.SetClipRegion(request.region);
    request.port.DrawRegion(marked, &tools.GetBrush(kBrush_Selection), &tools.GetPen(kPen_Black));
}

}  // namespace Velmar
