#include "sheets/list/list_slot.h"

#include "drawing/cursor/cursor.h"
#include "foundation/math/rectangles.h"
#include "sheets/list/list_sheet.h"

#include <algorithm>
#include <cmath>

namespace Velmar {

// ---- where a row stands in the tree ----------------------------------------------------------------------

CListSheet* CListSheetSlot::GetSheet() const
{
    return m_parent ? m_parent->GetSheet() : nullptr;
}

int32_t CListSheetSlot::GetDepth() const
{
    int32_t depth = -1;
    for (const CListSheetNode* node = m_parent; node; node = node->m_parent)
        ++depth;
    return depth;
}

bool CListSheetSlot::IsDescendantOf(const CListSheetNode& node) const
{
    const CListSheetNode* ancestor = m_parent;
    while (ancestor && ancestor != &node)
        ancestor = ancestor->m_parent;
    return ancestor;
}

CListSheetSlot* CListSheetSlot::GetNext(bool intoChildren, bool climb)
{
    const CListSheetNode* node = AsNode();
    if (intoChildren && node && node->IsExpanded() && !node->m_children.empty())
        return node->m_children.front().get();
    if (!m_parent)
        return nullptr;
    const size_t next = m_parent->IndexOfChild(*this) + 1;
    if (next < m_parent->m_children.size())
        return m_parent->m_children[next].get();
    return climb ? m_parent->GetNext(false, true) : nullptr;
}

CListSheetSlot* CListSheetSlot::GetPrevious(bool deep, bool toParent)
{
    if (!m_parent)
        return nullptr;
    const size_t index = m_parent->IndexOfChild(*this);
    if (index == 0)
        return toParent ? m_parent : nullptr;
    CListSheetSlot* previous = m_parent->m_children[index - 1].get();
    return deep ? CListSheet::GetLastRowIn(previous) : previous;
}

bool CListSheetSlot::IsExposed() const
{
    return m_parent && m_parent->IsExpanded() && m_parent->IsExposed();
}

void CListSheetSlot::Expose()
{
    for (CListSheetNode* node = m_parent; node; node = node->m_parent)
        node->SetExpanded(true);
}

// ---- its place in the sheet ------------------------------------------------------------------------------

void CListSheetSlot::InvalidateSize()
{
    m_size.reset();
    if (m_parent)
        m_parent->ChildChanged();
}

CPointD CListSheetSlot::GetSize()
{
    if (!m_size) {
        const CPointD size = ComputeSize();
        m_size = {std::trunc(size.x), std::trunc(size.y)};
    }
    return *m_size;
}

std::optional<double> CListSheetSlot::GetTop()
{
    return m_parent ? m_parent->GetChildTop(*this) : std::nullopt;
}

std::optional<CRectD> CListSheetSlot::GetRowRect()
{
    const CListSheet* sheet = GetSheet();
    const auto top = GetTop();
    if (!sheet || !top)
        return {};
    return CRectD{sheet->GetLayoutRect().left, *top, sheet->GetImageRect().right, *top + GetSize().y};
}

std::optional<CRectD> CListSheetSlot::GetSubtreeRect()
{
    auto rect = GetRowRect();
    if (rect)
        rect->bottom = rect->top + std::trunc(GetTotalSize().y);
    return rect;
}

void CListSheetSlot::InvalidateRow()
{
    CListSheet* sheet = GetSheet();
    if (sheet && IsExposed())
        sheet->InvalidateRow(*this);
}

void CListSheetSlot::DrawRows(CViewRegion& request, double, double, double y, int32_t depth)
{
    const CListSheet& sheet = *GetSheet();
    const CRectD row = {sheet.GetLayoutRect().left, y, sheet.GetImageRect().right, y + GetSize().y};
    Draw({request.port, row, depth});
    request.region.Subtract(CBRVRegion(row));
}

CListSheetSlot* CListSheetSlot::FindAt(double height, double& y)
{
    return height >= y && height < y + GetSize().y ? this : nullptr;
}

// ---- what the sheet does for rows without a behaviour of their own ---------------------------------------

void CListSheetSlot::Draw(const SlotDrawing& drawing)
{
    GetSheet()->DrawSlot(*this, drawing);
}

CMenu* CListSheetSlot::GetContextMenu(bool&)
{
    return GetSheet()->GetContextMenu();
}

MenuPlacement CListSheetSlot::GetMenuPlacement(const CPointD& click)
{
    return GetSheet()->GetMenuPlacement(click);
}

void CListSheetSlot::AdjustCursor()
{
    bool selectsFirst = false;
    CIconCursor::Get(GetContextMenu(selectsFirst) ? kPointer_ContextMenu : kPointer_Arrow).Set();
}

void CListSheetSlot::MouseDown(const CMouseEvent&, const CPointD&)
{
    GetSheet()->SetSelection(this, true);
}

void CListSheetSlot::RightMouseDown(const CMouseEvent& event, const CPointD& point)
{
    GetSheet()->SlotRightMouseDown(*this, event, point);
}

bool CListSheetSlot::DoubleClick(const CMouseEvent&, uint32_t, const CPointD&)
{
    CListSheetNode* node = AsNode();
    if (node)
        GetSheet()->SetNodeExpanded(*node, !node->IsExpanded());
    return node;
}

// ---- children --------------------------------------------------------------------------------------------

bool CListSheetNode::EnsureChildren()
{
    if (m_isPopulated)
        return false;
    m_isPopulated = true;
    try {
        DeleteChildren();
        Populate(m_children);
    } catch (...) {
        m_isPopulated = false;
        throw;
    }
    InvalidateRow();
    return true;
}

bool CListSheetNode::RefreshChildren()
{
    m_isPopulated = false;
    ChildChanged();
    return EnsureChildren();
}

void CListSheetNode::DiscardChildren()
{
    DeleteChildren();
    m_isPopulated = false;
    ChildChanged();
}

size_t CListSheetNode::GetChildCount()
{
    EnsureChildren();
    return m_children.size();
}

size_t CListSheetNode::IndexOfChild(const CListSheetSlot& child) const
{
    const auto found = std::ranges::find(m_children, &child, [](const auto& each) { return each.get(); });
    return found == m_children.end() ? 0 : found - m_children.begin();
}

void CListSheetNode::InsertChild(std::unique_ptr<CListSheetSlot> child, size_t index)
{
    const size_t place = std::min(index, GetChildCount());
    m_children.insert(m_children.begin() + place, std::move(child));
    ChildChanged();
}

void CListSheetNode::MoveChild(const CListSheetSlot& child, size_t index)
{
    const size_t count = GetChildCount();
    const size_t from = IndexOfChild(child);
    if (index >= count || from == index || m_children[from].get() != &child)
        return;
    auto moved = std::move(m_children[from]);
    m_children.erase(m_children.begin() + from);
    m_children.insert(m_children.begin() + index, std::move(moved));
    ChildChanged();
}

void CListSheetNode::RemoveChild(const CListSheetSlot& child)
{
    const size_t count = GetChildCount();
    const size_t index = IndexOfChild(child);
    if (index >= count || m_children[index].get() != &child)
        return;
    if (CListSheet* sheet = GetSheet())
        sheet->SlotRemoved(child);
    m_children.erase(m_children.begin() + index);
    ChildChanged();
}

void CListSheetNode::RemoveAllChildren()
{
    DeleteChildren();
    m_isPopulated = true;
    ChildChanged();
}

void CListSheetNode::DeleteChildren()
{
    if (CListSheet* sheet = GetSheet()) {
        for (const auto& child : m_children)
            sheet->SlotRemoved(*child);
    }
    m_children.clear();
}

void CListSheetNode::SetSelected(bool selected)
{
    CListSheetSlot::SetSelected(selected);
    if (SelectsChildren()) {
        for (const auto& child : m_children)
            child->SetSelected(selected);
    }
}

void CListSheetNode::SetExpanded(bool expanded)
{
    if (expanded == m_isExpanded)
        return;
    if (expanded)
        EnsureChildren();
    if (!(expanded ? CanExpand() : CanCollapse()))
        return;
    m_isExpanded = expanded;
    try {
        NotifyParent();
        expanded ? DidExpand() : DidCollapse();
    } catch (...) {
        m_isExpanded = !expanded;
        throw;
    }
}

// ---- sizes: a change climbs as far as its rows show ------------------------------------------------------

void CListSheetNode::ChildChanged()
{
    m_childrenSize.reset();
    if (m_isExpanded)
        NotifyParent();
}

void CListSheetNode::NotifyParent()
{
    if (m_parent)
        m_parent->ChildChanged();
}

CPointD CListSheetNode::GetChildrenSize()
{
    if (!m_childrenSize) {
        EnsureChildren();
        CPointD size;
        for (const auto& child : m_children) {
            const CPointD each = child->GetTotalSize();
            size = {std::max(size.x, each.x), size.y + each.y};
        }
        m_childrenSize = size;
    }
    return *m_childrenSize;
}

CPointD CListSheetNode::GetTotalSize()
{
    const CPointD own = GetSize();
    if (!m_isExpanded)
        return own;
    const CPointD children = GetChildrenSize();
    return {std::max(own.x, children.x), own.y + children.y};
}

std::optional<double> CListSheetNode::GetChildrenTop()
{
    const auto top = GetTop();
    return top ? std::optional(*top + GetSize().y) : std::nullopt;
}

std::optional<double> CListSheetNode::GetChildTop(const CListSheetSlot& child)
{
    auto top = m_isExpanded ? GetChildrenTop() : std::nullopt;
    if (!top)
        return {};
    for (const auto& each : m_children) {
        if (each.get() == &child)
            return top;
        *top += each->GetTotalSize().y;
    }
    return {};
}

// ---- drawing and finding skip what lies elsewhere --------------------------------------------------------

void CListSheetNode::DrawRows(CViewRegion& request, double top, double bottom, double y, int32_t depth)
{
    const double height = GetSize().y;
    if (height > 0 && bottom > y && y + height > top)
        CListSheetSlot::DrawRows(request, top, bottom, y, depth);
    if (m_isExpanded)
        DrawChildren(request, top, bottom, y + height, depth + 1);
}

void CListSheetNode::DrawChildren(CViewRegion& request, double top, double bottom, double y, int32_t depth)
{
    const double height = GetChildrenSize().y;
    if (height <= 0 || bottom <= y || y + height <= top)
        return;
    for (const auto& child : m_children) {
        if (y >= bottom)
            return;
        const double childHeight = child->GetTotalSize().y;
        if (childHeight > 0 && y + childHeight > top)
            child->DrawRows(request, top, bottom, y, depth);
        y += childHeight;
    }
}

CListSheetSlot* CListSheetNode::FindAt(double height, double& y)
{
    if (CListSheetSlot::FindAt(height, y))
        return this;
    double childrenTop = y + GetSize().y;
    CListSheetSlot* found = m_isExpanded ? FindChildAt(height, childrenTop) : nullptr;
    if (found)
        y = childrenTop;
    return found;
}

CListSheetSlot* CListSheetNode::FindChildAt(double height, double& y)
{
    if (height < y || height >= y + GetChildrenSize().y)
        return nullptr;
    for (const auto& child : m_children) {
        const double childHeight = child->GetTotalSize().y;
        if (height < y + childHeight)
            return child->FindAt(height, y);
        y += childHeight;
    }
    return nullptr;
}

}  // namespace Velmar
