/*
 * Keeps and changes which cells are selected, by call, by click and by key. The state itself lives
 * in the items; a Selection is a snapshot with one flag for each cell, and SetSelection writes it
 * back, redraws what differs and reports. Beside it m_caret marks the cell from which extending
 * goes on. The keys first look for a selectable target cell, scroll to it and then select, and
 * they watch whether the sheet survives the scrolling.
 */
#include "controls/sheet/cell_sheet.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"

#include <algorithm>

namespace Velmar {

CCellSheet::Selection CCellSheet::GetSelection() const
{
    Selection selection(m_layout.count);
    for (int32_t index = 0; index < m_layout.count; ++index) {
        const CCellSheetItem* item = GetItem(index);
        // A cell without an item counts as not selected, as nothing holds its state.
        selection[index] = item && item->IsSelected();
    }
    return selection;
}

int32_t CCellSheet::GetFirstSelected() const
{
    const Selection selection = GetSelection();
    const auto found = std::ranges::find(selection, true);
    return found == selection.end() ? kNoCell : static_cast<int32_t>(found - selection.begin());
}

int32_t CCellSheet::GetLastSelected() const
{
    const Selection selection = GetSelection();
    const auto found = std::find(selection.rbegin(), selection.rend(), true);
    // Counted from the back: with cell 3 the last one selected, the distance to rend is 4 and the
    // result 3. With nothing selected it comes out as -1, which callers compare with kNoCell.
    return static_cast<int32_t>(selection.rend() - found) - 1;
}

void CCellSheet::InsertItem(int32_t index, std::unique_ptr<CCellSheetItem> item)
{
    // The index may be at most the number of items. Neither this nor RemoveItem changes the cell
    // count or the grid; that takes a call such as SetCellCount.
    m_items.insert(m_items.begin() + index, std::move(item));
    if (m_caret >= index)
        ++m_caret;
}

void CCellSheet::RemoveItem(int32_t index)
{
    // Has to be asked before the item is gone. With cells 2 to 4 selected and the caret on 4,
    // removing 4 puts the caret on 3; with the caret on 2, removing 2 leaves it on the cell that
    // moves up into its place.
    const bool movesLastEnd = m_caret == GetLastSelected();
    m_items.erase(m_items.begin() + index);
    if (m_caret == index)
        m_caret = movesLastEnd ? GetLastSelected() : GetFirstSelected();
    else if (m_caret > index)
        --m_caret;
}

// Without a kind nobody is told.
bool CCellSheet::SetSelection(const Selection& selection, uint32_t kind)
{
    // Flags missing at the end count as false, so an empty selection clears everything. A cell
    // that can't be selected ends up unselected whatever its flag says.
    CBRVRegion changed;
    bool hasChanged = false;
    for (int32_t index = 0; index < m_layout.count; ++index) {
        CCellSheetItem* item = GetItem(index);
        const bool selected = index < std::ssize(selection) && selection[index] && IsSelectable(index);
        if (!item || item->IsSelected() == selected)
            continue;
        item->SetSelected(selected);
        changed.UnionWith(CBRVRegion(GetOuterCellRect(index)));
        hasChanged = true;
    }
    if (!hasChanged)
        return false;
    if (IsVisible())
        InvalidateInBounds(changed);
    // The last step, because whoever hears of it may take the sheet away. No member is touched
    // after it.
    SelectionChanged(kind);
    return true;
}

void CCellSheet::SelectionChanged(uint32_t kind)
{
    // A sheet without an identifier is silent as well.
    if (!kind || !GetId())
        return;
    CValueMessage message(this, GetId(), kind);
    PassValueUp(message);
}

void CCellSheet::SelectNone(uint32_t kind)
{
    // Set before the report, so that listeners find the caret already cleared.
    m_caret = kNoCell;
    SetSelection({}, kind);
}

void CCellSheet::SelectAll(uint32_t kind)
{
    m_caret = FindSelectableBeside(m_layout.count, -1);
    SetSelection(Selection(m_layout.count, true), kind);
}

void CCellSheet::SelectRange(int32_t first, int32_t last)
{
    Selection selection(m_layout.count);
    // Ends outside the sheet are cut off, and a range with last below first selects nothing. The
    // caret stays as it is; ExtendTo sets it beforehand.
    for (int32_t index = std::max(first, 0); index <= std::min(last, m_layout.count - 1); ++index)
        selection[index] = true;
    SetSelection(selection, kValue_Committed);
}

void CCellSheet::SelectCell(int32_t index, bool extend, bool toggle, uint32_t kind)
{
    if (!IsSelectable(index))
        return;
    const int32_t first = GetFirstSelected();
    const int32_t last = GetLastSelected();
    Selection selection(m_layout.count);
    // Takes its ends in either order and includes both.
    const auto select = [&selection](int32_t from, int32_t to) {
        std::fill(selection.begin() + std::min(from, to), selection.begin() + std::max(from, to) + 1, true);
    };
    // The cell becomes the new caret, while the old one is still needed below as the start of a
    // range.
    const int32_t caret = std::exchange(m_caret, index);
    // Toggling keeps the rest of the selection. Together with extend it adds the cells from the
    // old caret to this one; without a caret it flips just this cell. A cell that is switched off
    // can't be the caret. When both are wanted but nothing is selected, the cell is simply
    // selected.
    if (toggle && !(extend && first == kNoCell)) {
        selection = GetSelection();
        if (extend && caret != kNoCell)
            select(caret, index);
        else if (!(selection[index] = !selection[index]))
            m_caret = kNoCell;
    } else if (extend && first != kNoCell) {
        // The far end of the old selection stays. With 3 to 5 selected, cell 8 gives 3 to 8, cell
        // 1 gives 1 to 5, and cell 4 gives 3 to 4.
        select(index >= first ? first : last, index);
    } else {
        selection[index] = true;
    }
    SetSelection(selection, kind);
}

// ---- keys ------------------------------------------------------------------------------------------------

bool CCellSheet::HandleSheetKey(CKeyboardMessage& message)
{
    const uint32_t modifiers = message.GetModifiers();
    // While a cell is being edited the keys aren't for the selection, and combinations with other
    // modifiers than Shift are left to the base class.
    if (GetActiveEditor() || message.GetWhat() != kMessage_KeyDown ||
        (modifiers & (kModifier_Control | kModifier_Alt | kModifier_Command)))
        return CSheet::HandleSheetKey(message);
    const bool hasShift = modifiers & kModifier_Shift;
    // Without multiple selection Shift is ignored for the arrows, which then move as usual.
    const bool extend = hasShift && m_layout.Has(kCellSheet_MultiSelect);
    switch (message.GetKeyStroke().virtualKey) {
    case VK_RIGHT:
        MoveSelection(1, extend);
        return true;
    case VK_LEFT:
        MoveSelection(-1, extend);
        return true;
    case VK_DOWN:
        MoveSelectionByRow(1, extend);
        return true;
    case VK_UP:
        MoveSelectionByRow(-1, extend);
        return true;
    case VK_HOME:
    case VK_END:
        if (hasShift)
            break;
        SelectEnd(message.GetKeyStroke().virtualKey == VK_HOME);
        return true;
    }
    return CSheet::HandleSheetKey(message);
}

bool CCellSheet::IsSelectable(int32_t index) const
{
    const CCellSheetItem* item = GetItem(index);
    return index >= 0 && index < m_layout.count && (!item || item->IsSelectable());
}

// Steps on until a cell can be selected. The step must return its own argument at the edge, since
// that is what ends the loop. If no cell is found the start comes back, so a caller that moves
// stays where it is.
template <class Step>
int32_t CCellSheet::FindSelectable(int32_t from, Step step) const
{
    int32_t index = from;
    for (int32_t next = step(index); next != index; next = step(index)) {
        index = next;
        if (IsSelectable(index))
            return index;
    }
    return from;
}

// The start may lie just outside the cells: with 5 cells, from 5 by -1 the first one tried is 4.
// The clamping makes the step stand still at either end, as FindSelectable needs it.
int32_t CCellSheet::FindSelectableBeside(int32_t from, int32_t distance) const
{
    return FindSelectable(from, [=, this](int32_t index) {
        return std::max(std::min(index + distance, m_layout.count - 1), 0);
    });
}

void CCellSheet::SelectEnd(bool first)
{
    SelectOnly(first ? FindSelectableBeside(kNoCell, 1) : FindSelectableBeside(m_layout.count, -1));
}

void CCellSheet::MoveSelection(int32_t distance, bool extend)
{
    // Moving forward goes on from the last selected cell and moving back from the first. With
    // nothing selected, forward begins at the first cell and back at the last one. Extending goes
    // from the caret instead, because that is the end that moves.
    const int32_t from = distance > 0 ? GetLastSelected() : GetFirstSelected();
    if (from == kNoCell)
        SelectEnd(distance > 0);
    else if (extend)
        ExtendTo(FindSelectableBeside(m_caret, distance));
    else
        SelectOnly(FindSelectableBeside(from, distance));
}

void CCellSheet::MoveSelectionByRow(int32_t direction, bool extend)
{
    // Cells that can't be selected are passed over within the column, row by row.
    const auto find = [=, this](int32_t from) {
        return FindSelectable(from, [=, this](int32_t index) { return GetCellInNextRow(index, direction); });
    };
    const int32_t from = direction > 0 ? GetLastSelected() : GetFirstSelected();
    if (from == kNoCell)
        SelectEnd(direction > 0);
    else if (extend)
        ExtendTo(find(m_caret));
    else
        SelectOnly(find(from));
}

// Where the last row is too short its last cell stands in. Beyond the first and the last row nothing moves.
int32_t CCellSheet::GetCellInNextRow(int32_t index, int32_t direction) const
{
    // With 10 cells in 4 columns, down from 7 gives 11, which is in the row of the last cell, so 9
    // is taken. Down from 9 gives 13, a row that doesn't exist, and 9 stays.
    const int32_t next = index + direction * m_columns;
    if (next < 0)
        return index;
    if (next < m_layout.count)
        return next;
    const int32_t last = m_layout.count - 1;
    return last / m_columns == next / m_columns ? last : index;
}

// The end of the selection opposite the caret stays; the caret may pass it.
void CCellSheet::ExtendTo(int32_t index)
{
    const int32_t first = GetFirstSelected();
    const int32_t last = GetLastSelected();
    // With the caret inside the selection, or nowhere, there is no opposite end to hold on to, so
    // nothing happens.
    if (m_caret != first && m_caret != last)
        return;
    // With 3 to 5 selected and the caret on 5, the anchor is 3. Going to 6 selects 3 to 6, and
    // going to 1 selects 1 to 3.
    const int32_t anchor = m_caret == last ? first : last;
    m_caret = index;
    const CMessengerWatch self(*this);
    ScrollToCell(index);
    if (self.IsThere())
        SelectRange(std::min(anchor, index), std::max(anchor, index));
}

void CCellSheet::SelectOnly(int32_t index)
{
    // Scrolling may have the effect that the sheet is deleted, and then no member may be used any
    // more.
    const CMessengerWatch self(*this);
    ScrollToCell(index);
    if (self.IsThere())
        SelectCell(index, false, false, kValue_Committed);
}

}  // namespace Velmar
