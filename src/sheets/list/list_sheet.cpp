#include "sheets/list/list_sheet.h"

#include "drawing/cursor/cursor.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

// Has no row of its own.
class CListSheet::CRoot : public CListSheetNode {
public:
    explicit CRoot(CListSheet& sheet)
        : CListSheetNode(nullptr)
        , m_sheet(sheet)
    {
    }
    ~CRoot() override { RemoveAllChildren(); }  // while it still knows the sheet

    CListSheet* GetSheet() const override { return &m_sheet; }
    bool IsExposed() const override { return true; }

protected:
    CPointD ComputeSize() override { return {}; }
    void Populate(Slots& children) override { m_sheet.PopulateRoot(*this, children); }

private:
    std::optional<double> GetTop() override { return m_sheet.GetLayoutRect().top; }
    void NotifyParent() override { m_sheet.m_isLaidOut = false; }

    CListSheet& m_sheet;
};

CListSheet::CListSheet(CView& enclosingView, const ViewPlacement& placement)
    : CSheet(enclosingView, placement)
{
}

CListSheet::~CListSheet() = default;

void CListSheet::Dispose()
{
    m_root.reset();
    CSheet::Dispose();
}

void CListSheet::Initialize()
{
    CSheet::Initialize();
    GetRoot().SetExpanded(true);
    UpdateLayout();
}

CListSheetNode& CListSheet::GetRoot()
{
    if (!m_root)
        m_root = std::make_unique<CRoot>(*this);
    return *m_root;
}

void CListSheet::UpdateLayout()
{
    if (m_isLaidOut)
        return;
    const CPointD size = GetRoot().GetChildrenSize();
    SetContentRect({0, 0, size.y > 0 ? size.x : 0, size.y}, true);
    m_isLaidOut = true;
    Invalidate();
}

void CListSheet::SlotRemoved(const CListSheetSlot& slot)
{
    for (CListSheetSlot** each : {&m_selection, &m_hotSlot, &m_currentSlot, &m_lastClicked}) {
        if (*each == &slot)
            *each = nullptr;
    }
    if (!m_hotSlot)
        m_hotPart = 0;
}

// ---- selecting and expanding -----------------------------------------------------------------------------

bool CListSheet::SetSelection(CListSheetSlot* slot, bool notify)
{
    if (slot == m_selection)
        return false;
    CListSheetSlot* const old = std::exchange(m_selection, slot);
    for (CListSheetSlot* each : {old, slot}) {
        if (!each)
            continue;
        each->SetSelected(each == slot);
        // A node may have selected the rows below it, too.
        if (const auto rect = each->IsExposed() ? each->GetSubtreeRect() : std::nullopt)
            RedrawVisiblePart(CBRVRegion(IntersectRects(*rect, GetBounds())), false);
    }
    SelectionChanged(notify);
    return true;
}

void CListSheet::Select(CListSheetSlot& slot, bool notify)
{
    if (!slot.IsExposed())
        slot.Expose();
    UpdateLayout();
    const CMessengerWatch self(*this);
    ScrollRowIntoView(slot);
    if (self.IsThere())
        SetSelection(&slot, notify);
}

void CListSheet::SetNodeExpanded(CListSheetNode& node, bool expanded)
{
    if (node.IsExpanded() == expanded)
        return;
    node.SetExpanded(expanded);
    UpdateLayout();
    if (const auto rect = node.IsExposed() ? node.GetSubtreeRect() : std::nullopt)
        CenterRectInView(*rect, true, false);
}

void CListSheet::SetChildrenExpanded(CListSheetNode& node, bool expanded)
{
    node.EnsureChildren();
    for (size_t index = 0; index < node.GetChildCount(); ++index) {
        if (CListSheetNode* child = node.GetChild(index).AsNode())
            child->SetExpanded(expanded);
    }
    UpdateLayout();
}

void CListSheet::RebuildNode(CListSheetNode& node)
{
    if (m_selection && m_selection->IsDescendantOf(node))
        SetSelection(nullptr, false);
    node.RefreshChildren();
    UpdateLayout();
}

// ---- the rows on the screen ------------------------------------------------------------------------------

void CListSheet::ScrollRowIntoView(CListSheetSlot& slot)
{
    if (const auto rect = slot.IsExposed() ? slot.GetRowRect() : std::nullopt)
        ScrollRectIntoView(*rect, true, true, false);
}

void CListSheet::InvalidateRow(CListSheetSlot& slot)
{
    if (const auto rect = IsVisible() ? slot.GetRowRect() : std::nullopt)
        RedrawVisiblePart(CBRVRegion(IntersectRects(*rect, GetBounds())), false);
}

void CListSheet::Draw(const CViewRegion& request)
{
    CViewRegion rest = request;
    if (m_root && m_root->IsExpanded()) {
        const CRectD area = request.region.GetBounds();
        static_cast<CListSheetNode&>(*m_root).DrawChildren(rest, area.top, area.bottom, GetLayoutRect().top,
                                                           0);
    }
    CSheet::Draw(rest);
}

void CListSheet::DrawSlot(CListSheetSlot&, const SlotDrawing& drawing)
{
    const CBrush background = GetBackgroundBrush();
    drawing.port.DrawRect(drawing.row, &background);
}

// ---- the pointer -----------------------------------------------------------------------------------------

CListSheetSlot* CListSheet::FindSlotAt(const CPointD& point, double* top)
{
    double y = GetLayoutRect().top;
    CListSheetSlot* slot = nullptr;
    if (m_root && m_root->IsExpanded())
        slot = static_cast<CListSheetNode&>(*m_root).FindChildAt(point.y, y);
    if (top)
        *top = y;
    return slot;
}

CPointD CListSheet::GetPointInRow(const CPointD& point, double top) const
{
    return {point.x - GetLayoutRect().left, point.y - top};
}

void CListSheet::SetHot(CListSheetSlot* slot, uint32_t part)
{
    if (slot == m_hotSlot && part == m_hotPart)
        return;
    CListSheetSlot* const old = std::exchange(m_hotSlot, slot);
    m_hotPart = part;
    if (old && old != slot)
        old->InvalidateRow();
    if (slot)
        slot->InvalidateRow();
}

void CListSheet::UpdateHot(const CPointD& point)
{
    double top = 0;
    CListSheetSlot* slot = IsEnabled() && IsActive() ? FindSlotAt(point, &top) : nullptr;
    const auto part = slot ? slot->GetHotPart(GetPointInRow(point, top)) : std::nullopt;
    SetHot(part ? slot : nullptr, part.value_or(0));
}

void CListSheet::UpdateCursor(const CEventRecord& event)
{
    if (CListSheetSlot* slot = FindSlotAt(event.position))
        slot->AdjustCursor();
    else
        CIconCursor::Get(GetContextMenu() ? kPointer_ContextMenu : kPointer_Arrow).Set();
}

void CListSheet::PrimaryMouseDown(const CMouseEvent& event)
{
    m_lastClicked = nullptr;
    if (!IsEnabled() || !IsActive())
        return;
    double top = 0;
    m_lastClicked = FindSlotAt(event.position, &top);
    if (m_lastClicked)
        m_lastClicked->MouseDown(event, GetPointInRow(event.position, top));
    else
        ClickOutside(event);
}

bool CListSheet::PrimaryMultiClick(const CMouseEvent& event, uint32_t count)
{
    if (!IsEnabled() || !IsActive())
        return false;
    double top = 0;
    CListSheetSlot* slot = FindSlotAt(event.position, &top);
    if (std::exchange(m_lastClicked, slot) != slot) {
        ResetClickCount();
        return false;
    }
    return slot && slot->DoubleClick(event, count, GetPointInRow(event.position, top));
}

void CListSheet::ContextMouseDown(const CMouseEvent& event)
{
    m_lastClicked = nullptr;
    if (!IsEnabled() || !IsActive())
        return;
    double top = 0;
    if (CListSheetSlot* slot = FindSlotAt(event.position, &top))
        slot->RightMouseDown(event, GetPointInRow(event.position, top));
    else
        RightClickOutside(event);
}

void CListSheet::ClickOutside(const CMouseEvent&)
{
    SetSelection(nullptr, true);
}

void CListSheet::RightClickOutside(const CMouseEvent& event)
{
    if (CMenu* menu = GetContextMenu())
        ShowContextMenu(event, *menu, nullptr);
    else
        ClickOutside(event);
}

void CListSheet::SlotRightMouseDown(CListSheetSlot& slot, const CMouseEvent& event, const CPointD& point)
{
    bool selectsFirst = false;
    CMenu* menu = slot.GetContextMenu(selectsFirst);
    if (!menu)
        return slot.MouseDown(event, point);
    if (selectsFirst) {
        const CMessengerWatch self(*this);
        SetSelection(&slot, true);
        if (!self.IsThere() || m_selection != &slot)  // whoever heard of it has taken them away
            return;
    }
    ShowContextMenu(event, *menu, &slot);
}

void CListSheet::ShowContextMenu(const CMouseEvent& event, CMenu& menu, CListSheetSlot* slot)
{
    m_currentSlot = slot;
    if (slot)
        slot->InvalidateRow();
    const CMessengerWatch self(*this);
    PopupMenu(menu, event, slot ? slot->GetMenuPlacement(event.position) : GetMenuPlacement(event.position));
    if (!self.IsThere())
        return;
    // A command may have removed the row.
    if (CListSheetSlot* current = std::exchange(m_currentSlot, nullptr))
        current->InvalidateRow();
}

// ---- messages and keys -----------------------------------------------------------------------------------

template <class Message>
bool CListSheet::OfferToSlots(bool (CListSheetSlot::*handler)(Message&), Message& message)
{
    return (m_currentSlot && (m_currentSlot->*handler)(message)) ||
           (m_selection && (m_selection->*handler)(message));
}

bool CListSheet::HandleMenuMessage(CMenuMessage& message)
{
    return OfferToSlots(&CListSheetSlot::HandleMenuMessage, message) || CSheet::HandleMenuMessage(message);
}

bool CListSheet::HandleCommand(CCommandMessage& message)
{
    return OfferToSlots(&CListSheetSlot::HandleCommand, message) || CSheet::HandleCommand(message);
}

bool CListSheet::HandleValueMessage(CValueMessage& message)
{
    return OfferToSlots(&CListSheetSlot::HandleValueMessage, message) || CSheet::HandleValueMessage(message);
}

bool CListSheet::HandleKey(CKeyboardMessage& message)
{
    const bool takesKeys = IsVisible() && IsActive() && IsEnabled();
    return (takesKeys && OfferToSlots(&CListSheetSlot::HandleKey, message)) || CSheet::HandleKey(message);
}

CListSheetSlot* CListSheet::GetLastRowIn(CListSheetSlot* slot)
{
    for (CListSheetNode* node = slot->AsNode(); node && node->IsExpanded() && node->HasChildren();
         node = slot->AsNode())
        slot = &node->GetChild(node->GetChildCount() - 1);
    return slot;
}

CListSheetSlot* CListSheet::GetNextRow()
{
    if (m_selection)
        return m_selection->GetNext(true, true);
    return GetRoot().HasChildren() ? &GetRoot().GetChild(0) : nullptr;
}

CListSheetSlot* CListSheet::GetPreviousRow()
{
    return m_selection ? m_selection->GetPrevious(true, true) : GetLastRowIn(&GetRoot());
}

bool CListSheet::HandleSheetKey(CKeyboardMessage& message)
{
    if (GetActiveEditor() || message.GetWhat() != kMessage_KeyDown)
        return CSheet::HandleSheetKey(message);
    const uint32_t key = message.GetKeyStroke().virtualKey;
    if (key == VK_DOWN || key == VK_UP) {
        CListSheetSlot* slot = key == VK_DOWN ? GetNextRow() : GetPreviousRow();
        if (slot && slot != m_root.get())
            Select(*slot, true);
        return true;
    }
    const bool isCommand = SameModifierKeys(message.GetModifiers(), kModifier_Command);
    if ((key == VK_RIGHT || key == VK_LEFT) && isCommand && !message.IsRepeating()) {
        CListSheetNode* node = m_selection ? m_selection->AsNode() : nullptr;
        if (node && (key == VK_LEFT || node->HasChildren()))
            SetNodeExpanded(*node, key == VK_RIGHT);
        return true;
    }
    return CSheet::HandleSheetKey(message);
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CListSheet> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CListSheet")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CListSheet>(parent, GetLayoutSheetPlacement(context, parent));
    }
};
static CPaneBuilder<CListSheet> s_listSheetBuilder;

}  // namespace Velmar
