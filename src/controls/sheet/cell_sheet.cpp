/*
 * Lays out cells in a grid, a single row or a single column, and passes drawing, pointer and
 * messages on to the items in them. Relayout is the centre: from the layout and the room it
 * computes the grid, the starts of variable cells and the content rectangle, on which finding,
 * drawing and scrolling rely. A cell may lack an item, and the sheet then handles it by itself.
 * Items answer by calling back into the sheet by default. Pop-up menus and selection reports can
 * end the sheet's life, so code that goes on after them checks first.
 */
#include "controls/sheet/cell_sheet.h"

#include "drawing/cursor/cursor.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>
#include <cmath>

namespace Velmar {

// ---- the cells -------------------------------------------------------------------------------------------

CCellSheet::CCellSheet(CView& enclosingView, const ViewPlacement& placement, const CellLayout& layout)
    : CSheet(enclosingView, placement)
{
    // Places cells only; the items come later, when Initialize calls Rebuild.
    SetCellLayout(layout, false);
}

CCellSheet::~CCellSheet()
{
    m_items.clear();  // they may still ask the sheet
}

void CCellSheet::Dispose()
{
    // Before the base class lets go of its part, as items may still call the sheet while they are
    // destroyed.
    m_items.clear();
    CSheet::Dispose();
}

void CCellSheet::Initialize()
{
    CSheet::Initialize();
    Rebuild();
}

void CCellSheet::SetCellLayout(CellLayout layout, bool redraw)
{
    // Negative sizes, margins and counts become zero before the comparison, so the geometry never
    // meets them and a layout that differs only in such values causes no work.
    const auto atLeastZero = [](CPointD& size) { size = {std::max(size.x, 0.0), std::max(size.y, 0.0)}; };
    atLeastZero(layout.cellSize);
    atLeastZero(layout.spacing);
    layout.count = std::max(layout.count, 0);
    CRectD& frame = layout.frameSizes;
    frame = {std::max(frame.left, 0.0), std::max(frame.top, 0.0), std::max(frame.right, 0.0),
             std::max(frame.bottom, 0.0)};
    if (layout == m_layout)
        return;
    m_layout = layout;
    Relayout(redraw);
}

void CCellSheet::SetCellSize(const CPointD& size, bool redraw)
{
    CellLayout layout = m_layout;
    layout.cellSize = size;
    SetCellLayout(layout, redraw);
}

void CCellSheet::SetCellCount(int32_t count, bool redraw)
{
    m_layout.count = std::max(count, 0);
    // With a count of 0 the caret becomes -1. A caret within the remaining cells isn't moved.
    m_caret = std::min(m_caret, m_layout.count - 1);
    // Done even when the count is the same, because Rebuild may have put other items, with other
    // sizes, into as many cells.
    Relayout(redraw);
}

void CCellSheet::InvalidateItemSizes()
{
    // Drops only the sizes stored in the items. The starts of the cells keep the old ones until
    // the next Relayout.
    for (const auto& item : m_items) {
        if (item)
            item->InvalidateSize();
    }
}

CCellSheetItem* CCellSheet::GetItem(int32_t index) const
{
    // Null stands both for an index outside and for an empty place. The list of items may be
    // shorter than the cell count, so callers must expect null for a valid cell.
    return index >= 0 && index < std::ssize(m_items) ? m_items[index].get() : nullptr;
}

int32_t CCellSheet::IndexOfItem(const CCellSheetItem& item) const
{
    // A linear search, so its cost grows with the number of items.
    const auto found = std::ranges::find(m_items, &item, [](const auto& each) { return each.get(); });
    return found == m_items.end() ? kNoCell : static_cast<int32_t>(found - m_items.begin());
}

void CCellSheet::RemoveAll()
{
    ForgetPointer();
    // Deselects without a report while the items are still there to be changed. Only then are they
    // destroyed, and the new count lays the sheet out again.
    SelectNone(0);
    m_items.clear();
    SetCellCount(0);
}

void CCellSheet::Rebuild()
{
    ForgetPointer();
    SelectNone(0);
    m_items.clear();
    // MakeCells decides the count, so one that was set in the layout before is replaced here.
    SetCellCount(MakeCells());
}

// What was under the pointer may have moved.
void CCellSheet::ForgetPointer()
{
    // With no last clicked cell the next press begins a new click sequence.
    m_hotCell = m_lastClicked = kNoCell;
    m_hotPart = 0;
}

// ---- geometry --------------------------------------------------------------------------------------------

bool CCellSheet::IsOneColumn() const
{
    return m_layout.Has(kCellSheet_OneDimension) && !m_layout.Has(kCellSheet_FlowRight);
}

bool CCellSheet::IsOneRow() const
{
    return m_layout.Has(kCellSheet_OneDimension) && m_layout.Has(kCellSheet_FlowRight);
}

bool CCellSheet::HasVariableCells() const
{
    // In a grid with several rows and columns the cells keep one common size even if the option
    // for variable sizes is set.
    return m_layout.Has(kCellSheet_OneDimension) && m_layout.Has(kCellSheet_SizeVariable);
}

void CCellSheet::FrameChanged(const CRectD& delta)
{
    CSheet::FrameChanged(delta);
    // How many cells fit, and how far a single row or column stretches, depends on the room.
    Relayout(true);
}

void CCellSheet::Relayout(bool redraw)
{
    // The order matters. Stored sizes are dropped first, then the grid is computed, because an
    // item's default size is GetCellSize, which needs the rows and columns. The starts add up
    // those sizes, and the content rectangle is taken from the starts.
    if (m_layout.Has(kCellSheet_SizeVariable) && m_layout.Has(kCellSheet_VariableResizes))
        InvalidateItemSizes();
    ComputeGrid();
    PlaceVariableCells();
    SetContentRect(ComputeImageRect(), false);
    ForgetPointer();
    if (redraw && IsVisible())
        Invalidate();
}

// The room for cells, with the margin taken off the sheet.
CPointD CCellSheet::GetFreeArea() const
{
    const CRectD& frame = m_layout.frameSizes;
    const CPointD size = GetBoundsSize();
    return {std::max(size.x - frame.left - frame.right, 0.0),
            std::max(size.y - frame.top - frame.bottom, 0.0)};
}

void CCellSheet::ComputeGrid()
{
    // Between n cells there are only n - 1 gaps, so one gap is added to the room. With a room of
    // 100, cells of 30 and gaps of 5, 105 / 35 gives 3. At least one line is kept even when the
    // room is too small for a cell.
    const auto howManyFit = [](double room, double cell, double spacing) {
        return static_cast<int32_t>(std::max((room + spacing) / (cell + spacing), 1.0));
    };
    const CPointD area = GetFreeArea();
    const CPointD& spacing = m_layout.spacing;
    const int32_t count = m_layout.count;
    CPointD cell = m_layout.cellSize;
    m_columns = m_rows = 0;
    if (IsOneRow()) {
        m_columns = count;
        m_rows = 1;
        cell.y = std::max(area.y, cell.y);
    } else if (IsOneColumn()) {
        m_columns = 1;
        m_rows = count;
        cell.x = std::max(area.x, cell.x);
    } else if (m_layout.Has(kCellSheet_FlowRight) && cell.y > 0) {
        m_rows = howManyFit(area.y, cell.y, spacing.y);
        // Rounds up, so that a last line that isn't full counts: 10 cells in 4 rows give 13 / 4,
        // which is 3 columns. No cells give 0.
        m_columns = (count - 1 + m_rows) / m_rows;
    } else if (!m_layout.Has(kCellSheet_FlowRight) && cell.x > 0) {
        m_columns = howManyFit(area.x, cell.x, spacing.x);
        m_rows = (count - 1 + m_columns) / m_columns;
    }
    // When this holds there is at least one row and one column. The methods that divide by
    // m_columns or read m_starts check it first.
    m_hasGrid = count > 0 && cell.x > 0 && cell.y > 0;
}

CPointD CCellSheet::GetCellSize() const
{
    // The part of each cell in the room that is left over.
    const auto share = [](double room, double cell, double spacing, int32_t cells) {
        // With a room of 110 and 3 cells of 30 with gaps of 5, the cells take 100, and each gets a
        // third of the remaining 10. Cells that need more than the room aren't shrunk.
        return cells > 0 ? std::max(room - ((cell + spacing) * cells - spacing), 0.0) / cells : 0;
    };
    const CPointD area = GetFreeArea();
    CPointD size = m_layout.cellSize;
    if (IsOneRow())
        size.y = std::max(area.y, size.y);
    else if (IsOneColumn())
        size.x = std::max(area.x, size.x);
    else if (!m_layout.Has(kCellSheet_FillEmpty))
        return size;
    else if (m_layout.Has(kCellSheet_FlowRight))
        size.y += share(area.y, size.y, m_layout.spacing.y, m_rows);
    else
        size.x += share(area.x, size.x, m_layout.spacing.x, m_columns);
    return size;
}

void CCellSheet::PlaceVariableCells()
{
    m_starts.clear();
    if (!HasVariableCells())
        return;
    // One entry more than there are cells: widths of 20 and 30 with gaps of 5 give 0, 25 and 60.
    // The extra entry lets each cell be measured as the distance to the next start, less the gap.
    m_starts.push_back(0);
    for (int32_t index = 0; index < m_layout.count; ++index) {
        CCellSheetItem* item = GetItem(index);
        // A place without an item takes the size from the layout.
        const CPointD size = (item ? item->GetSize() : m_layout.cellSize) + m_layout.spacing;
        m_starts.push_back(m_starts.back() + (IsOneRow() ? size.x : size.y));
    }
}

CRectD CCellSheet::ComputeImageRect() const
{
    if (!m_hasGrid)
        return {};
    const CPointD cell = GetCellSize();
    const CPointD& spacing = m_layout.spacing;
    const CRectD& frame = m_layout.frameSizes;
    // No gap follows the last cell, so one is taken off: 3 columns of 30 with gaps of 5 give 35 *
    // 3 - 5 = 100, to which the margins are added.
    CPointD size = {(std::round(cell.x) + spacing.x) * m_columns - spacing.x,
                    (std::round(cell.y) + spacing.y) * m_rows - spacing.y};
    // Replaces the length along the line. The last start includes a gap after the last cell, which
    // is removed: 60 - 5 = 55 for the cells above.
    if (HasVariableCells())
        (IsOneRow() ? size.x : size.y) = m_starts.back() - (IsOneRow() ? spacing.x : spacing.y);
    return {0, 0, size.x + frame.left + frame.right, size.y + frame.top + frame.bottom};
}

CRectD CCellSheet::GetCellRect(int32_t index) const
{
    // An empty rectangle is the answer for a cell that doesn't exist, and callers such as
    // GetOuterCellRect test for it.
    if (!m_hasGrid || index < 0 || index >= m_layout.count)
        return {};
    const CPointD& spacing = m_layout.spacing;
    const CPointD corner =
        TopLeft(GetLayoutRect()) + CPointD{m_layout.frameSizes.left, m_layout.frameSizes.top};
    CPointD size = GetCellSize();
    // Cells are numbered along the rows, whichever way the sheet flows. With 4 columns, cell 5 is
    // in column 1 of row 1.
    CPointD distance = {(size.x + spacing.x) * (index % m_columns),
                        (size.y + spacing.y) * (index / m_columns)};
    if (HasVariableCells()) {
        // Along the line the starts replace the regular distance. Across it the common size stays.
        const double gap = IsOneRow() ? spacing.x : spacing.y;
        (IsOneRow() ? distance.x : distance.y) = m_starts[index];
        (IsOneRow() ? size.x : size.y) = m_starts[index + 1] - m_starts[index] - gap;
    }
    const CPointD start = corner + distance;
    return {start.x, start.y, start.x + size.x, start.y + size.y};
}

CRectD CCellSheet::GetOuterCellRect(int32_t index) const
{
    const CRectD cell = GetCellRect(index);
    const CPointD& spacing = m_layout.spacing;
    // Widened by the whole gap on each side, so the outer rectangles of neighbours overlap. An
    // empty one stays empty; otherwise a missing cell would get a rectangle as large as the gaps.
    return IsEmptyRect(cell) ? cell
                             : CRectD{cell.left - spacing.x, cell.top - spacing.y, cell.right + spacing.x,
                                      cell.bottom + spacing.y};
}

int32_t CCellSheet::FindCellAt(const CPointD& point) const
{
    if (!m_hasGrid)
        return kNoCell;
    if (HasVariableCells())
        return FindVariableCellAt(point);
    const auto find = [](double position, double cell, double spacing, int32_t cells) {
        // Half a gap counts for the cell on either side. With cells of 30 and gaps of 10, position
        // 34 gives 39 / 40 and so cell 0, while 36 gives 41 / 40 and so cell 1. The clamping
        // covers the outer gaps: -8 is still the first cell, and with 3 cells 119 is still the
        // last.
        if (position < -spacing || position >= cells * (cell + spacing))
            return kNoCell;
        const double line = std::clamp((position + spacing / 2) / (cell + spacing), 0.0, cells - 1.0);
        return static_cast<int32_t>(line);
    };
    const CPointD cell = GetCellSize();
    const CPointD corner =
        TopLeft(GetLayoutRect()) + CPointD{m_layout.frameSizes.left, m_layout.frameSizes.top};
    const int32_t column = find(point.x - corner.x, cell.x, m_layout.spacing.x, m_columns);
    const int32_t row = find(point.y - corner.y, cell.y, m_layout.spacing.y, m_rows);
    const int32_t index = row * m_columns + column;
    // The last line may have places without a cell, which the grid alone would count as hits.
    return column == kNoCell || row == kNoCell || index >= m_layout.count ? kNoCell : index;
}

int32_t CCellSheet::FindVariableCellAt(const CPointD& point) const
{
    const CRectD& frame = m_layout.frameSizes;
    const CRectD& layout = GetLayoutRect();
    // The margins belong to no cell.
    if (point.x < layout.left + frame.left || point.x > layout.right - frame.right - 1 ||
        point.y < layout.top + frame.top || point.y > layout.bottom - frame.bottom - 1)
        return kNoCell;
    return FindVariableCell(IsOneRow() ? point.x - layout.left - frame.left
                                       : point.y - layout.top - frame.top);
}

int32_t CCellSheet::FindVariableCell(double distance) const
{
    // Finds the first start beyond the distance; the cell is the one before it. With starts of 0,
    // 25 and 60, 24 is in cell 0 and 25 in cell 1, so a gap belongs to the cell before it. The
    // clamping keeps the closing entry from being taken for a cell.
    const auto next = std::ranges::upper_bound(m_starts, distance);
    return std::clamp(static_cast<int32_t>(next - m_starts.begin()) - 1, 0, m_layout.count - 1);
}

std::optional<CCellSheet::CellRange> CCellSheet::GetCellRange(const CRectD& rect) const
{
    // The range includes both ends. Its last row may reach past the last cell, which Draw checks
    // for itself.
    if (!m_hasGrid || IsEmptyRect(rect))
        return {};
    // From view coordinates to those of the cells, which start at 0 behind the margin.
    const CRectD inside = MoveRect(rect, -TopLeft(GetLayoutRect()) -
                                             CPointD{m_layout.frameSizes.left, m_layout.frameSizes.top});
    if (HasVariableCells() && IsOneRow())
        return CellRange{FindVariableCell(inside.left), FindVariableCell(inside.right), 0, 0};
    if (HasVariableCells())
        return CellRange{0, 0, FindVariableCell(inside.top), FindVariableCell(inside.bottom)};
    const auto lineAt = [](double position, double cell, int32_t cells) {
        return static_cast<int32_t>(std::clamp(position / cell, 0.0, cells - 1.0));
    };
    const CPointD& spacing = m_layout.spacing;
    const CPointD cell = GetCellSize() + spacing;
    // The right and bottom edges are pushed out by the gap, so that a cell whose outer rectangle
    // alone is touched is included. With cells of 30 and gaps of 10, a right edge at 71 gives 80 /
    // 40, which is column 2, whose outer rectangle starts at 70.
    return CellRange{
        lineAt(inside.left, cell.x, m_columns), lineAt(inside.right + spacing.x - 1, cell.x, m_columns),
        lineAt(inside.top, cell.y, m_rows), lineAt(inside.bottom + spacing.y - 1, cell.y, m_rows)};
}

// ---- scrolling -------------------------------------------------------------------------------------------

CScrollPane::Steps CCellSheet::GetScrollSteps() const
{
    Steps steps = {{16, 16}, {}};
    if (m_hasGrid) {
        // A line is one cell, except across a single row or column, where the default of 16 stays.
        const CPointD cell = GetCellSize();
        if (!IsOneColumn())
            steps.line.x = std::round(cell.x);
        if (!IsOneRow())
            steps.line.y = std::round(cell.y);
    }
    const CPointD size = GetBoundsSize();
    // A page leaves one line of the old view visible: with a height of 200 and cells of 30 it is
    // 170. It is never less than a line, so paging still moves in a very small sheet.
    steps.page = {std::max(size.x - steps.line.x, steps.line.x),
                  std::max(size.y - steps.line.y, steps.line.y)};
    return steps;
}

// A single row or column scrolls only along itself.
CPointD CCellSheet::GetEndPosition() const
{
    // With the end at the current position there is no way left to go in the other direction.
    CPointD end = CSheet::GetEndPosition();
    if (IsOneRow())
        end.y = GetScrollPosition().y;
    else if (IsOneColumn())
        end.x = GetScrollPosition().x;
    return end;
}

void CCellSheet::ScrollToCell(int32_t index, bool centre)
{
    if (index < 0 || index >= m_layout.count)
        return;
    // The outer rectangle brings the gap around the cell into view as well.
    const CRectD cell = GetOuterCellRect(index);
    if (centre)
        CenterRectInView(cell, true, false);
    else
        ScrollRectIntoView(cell, true, true, false);
}

// ---- drawing ---------------------------------------------------------------------------------------------

void CCellSheet::InvalidateCell(int32_t index)
{
    if (index >= 0 && index < m_layout.count && IsVisible())
        InvalidateInBounds(CBRVRegion(GetOuterCellRect(index)));
}

void CCellSheet::Draw(const CViewRegion& request)
{
    // Shared by the cells through the drawing record: each takes what it has painted out of the
    // rest and adds its outer rectangle to the gaps. What is in the gaps and still unpainted lies
    // between cells, and the remainder is background. An item that paints without doing so would
    // be painted over below.
    CBRVRegion rest = request.region;
    CBRVRegion gaps;
    if (const auto range = GetCellRange(rest.GetBounds())) {
        for (int32_t row = range->firstRow; row <= range->lastRow; ++row) {
            for (int32_t column = range->firstColumn; column <= range->lastColumn; ++column) {
                const int32_t index = row * m_columns + column;
                // Leaves only this row, whose remaining places have no cell.
                if (index >= m_layout.count)
                    break;
                const CellDrawing drawing = {request.port, index, GetCellRect(index), GetOuterCellRect(index),
                                             rest,         gaps};
                if (CCellSheetItem* item = GetItem(index))
                    item->Draw(drawing);
                else
                    DrawCell(drawing);
            }
        }
    }
    // The outer rectangles also cover the cells themselves, so the painted parts have to be taken
    // away.
    gaps.Intersect(rest);
    FillGaps({request.port, gaps});
    rest.Subtract(gaps);
    FillBackground({request.port, rest});
}

void CCellSheet::FillGaps(const CViewRegion& request)
{
    request.port.DrawRegion(request.region, &CDrawTools::Get().GetBrush(kBrush_Black));
}

void CCellSheet::FillBackground(const CViewRegion& request)
{
    const CBrush background = GetBackgroundBrush();
    request.port.DrawRegion(request.region, &background);
}

void CCellSheet::DrawBand(CSystemPort& port, const CRectD& band)
{
    port.DrawFrameBand(band, {1, 1, 1, 1}, CDrawTools::Get().GetBrush(kBrush_Black), true);
}

void CCellSheet::DrawCell(const CellDrawing& drawing)
{
    const CBrush background = GetBackgroundBrush();
    drawing.port.DrawRect(drawing.cell, &background);
    // An item that draws itself must keep these two steps as well, or Draw fills over its cell and
    // its gaps.
    drawing.rest.Subtract(CBRVRegion(drawing.cell));
    drawing.gaps.UnionWith(CBRVRegion(drawing.outer));
}

// ---- the pointer -----------------------------------------------------------------------------------------

void CCellSheet::SetHotCell(int32_t index, uint32_t part)
{
    // Stored even when the cell is the same. No redraw follows for another part of the same cell.
    m_hotPart = part;
    if (index == m_hotCell)
        return;
    // The cell that was hot is redrawn after the member has changed, so it is drawn without the
    // highlight. An index of no cell is ignored by InvalidateCell.
    InvalidateCell(std::exchange(m_hotCell, index));
    InvalidateCell(index);
}

std::optional<uint32_t> CCellSheet::GetHotPartAt(int32_t index, const CPointD& point) const
{
    CCellSheetItem* item = GetItem(index);
    // A cell without an item is hot as a whole, as part 0. No value from an item means that the
    // cell isn't hot at this point.
    return item ? item->GetHotPart(GetPointInCell(index, point)) : 0;
}

void CCellSheet::TrackHover(const CPointD& point)
{
    if (!IsEnabled() || !IsActive())
        return;
    const int32_t index = FindCellAt(point);
    const auto part = index == kNoCell ? std::nullopt : GetHotPartAt(index, point);
    SetHotCell(part ? index : kNoCell, part.value_or(0));
}

CPointD CCellSheet::GetPointInCell(int32_t index, const CPointD& point) const
{
    return point - TopLeft(GetCellRect(index));
}

void CCellSheet::UpdateCursor(const CEventRecord& event)
{
    const int32_t index = FindCellAt(event.position);
    // Outside the cells there is no item either, so the sheet's own menu decides on the pointer.
    if (CCellSheetItem* item = GetItem(index))
        item->AdjustCursor();
    else
        CIconCursor::Get(GetContextMenu() ? kPointer_ContextMenu : kPointer_Arrow).Set();
}

void CCellSheet::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!IsEnabled() || !IsActive())
        return;
    const int32_t index = FindCellAt(event.position);
    const bool isOther = std::exchange(m_lastClicked, index) != index;
    if (index == kNoCell)
        return ClickOutside(event);
    // Two quick presses on different cells must not add up to a double click.
    if (isOther)
        BeginClickSequence(event);
    const CPointD point = GetPointInCell(index, event.position);
    if (CCellSheetItem* item = GetItem(index))
        item->MouseDown(event, index, point);
    else
        CellMouseDown(event, index, point);
}

bool CCellSheet::PrimaryMultiClick(const CMouseEvent& event, uint32_t count)
{
    if (!IsEnabled() || !IsActive())
        return false;
    const int32_t index = FindCellAt(event.position);
    // The counterpart for repeated clicks: when the cell has changed since the last one, the count
    // starts again and the click isn't taken as a multiple one.
    if (std::exchange(m_lastClicked, index) != index) {
        ResetClickCount();
        return false;
    }
    if (index == kNoCell)
        return false;
    const CPointD point = GetPointInCell(index, event.position);
    CCellSheetItem* item = GetItem(index);
    return item ? item->DoubleClick(event, count, index, point) : CellDoubleClick(event, count, index, point);
}

void CCellSheet::ContextMouseDown(const CMouseEvent& event)
{
    // A press with the primary button after this one begins a new sequence, even on the same cell.
    m_lastClicked = kNoCell;
    if (!IsEnabled() || !IsActive())
        return;
    const int32_t index = FindCellAt(event.position);
    if (index == kNoCell) {
        // Beside the cells only the sheet's own menu can come up. Without one the press acts like
        // a primary press there.
        if (CMenu* menu = GetContextMenu())
            ShowContextMenu(event, *menu, kNoCell);
        else
            ClickOutside(event);
        return;
    }
    const CPointD point = GetPointInCell(index, event.position);
    if (CCellSheetItem* item = GetItem(index))
        item->RightMouseDown(event, index, point);
    else
        CellRightMouseDown(event, index, point);
}

void CCellSheet::ClickOutside(const CMouseEvent&)
{
    if (m_layout.Has(kCellSheet_DeselectOutside))
        SelectNone(kValue_Committed);
}

void CCellSheet::CellMouseDown(const CMouseEvent& event, int32_t index, const CPointD&)
{
    const bool isMulti = m_layout.Has(kCellSheet_MultiSelect);
    // Shift and Command work only with multiple selection. Where the selection has to be
    // contiguous Command is ignored, since flipping single cells could leave holes.
    SelectCell(index, isMulti && (event.modifiers & kModifier_Shift),
               isMulti && !m_layout.Has(kCellSheet_ContiguousSelect) && (event.modifiers & kModifier_Command),
               kValue_Committed);
}

void CCellSheet::CellRightMouseDown(const CMouseEvent& event, int32_t index, const CPointD& point)
{
    CCellSheetItem* item = GetItem(index);
    // An item may set this to have the cell selected before its menu appears. One that leaves it
    // alone gets the menu without a change of selection.
    bool selectsFirst = false;
    CMenu* menu = item ? item->GetContextMenu(selectsFirst) : GetContextMenu();
    if (menu) {
        // Selecting reports to others, who may delete the sheet. The menu may then no longer be
        // shown.
        const CMessengerWatch self(*this);
        if (selectsFirst)
            SelectCell(index, false, false, kValue_Committed);
        if (self.IsThere())
            ShowContextMenu(event, *menu, index);
    } else if (item) {
        item->MouseDown(event, index, point);
    } else {
        CellMouseDown(event, index, point);
    }
}

void CCellSheet::ShowContextMenu(const CMouseEvent& event, CMenu& menu, int32_t index)
{
    // Names the cell while its menu is up, so that messages reach its item first. It is redrawn
    // before and after, as it may look different meanwhile.
    m_currentCell = index;
    InvalidateCell(index);
    const CMessengerWatch self(*this);
    PopupMenu(menu, event);
    // A command from the menu may have deleted the sheet, and then the members below must not be
    // touched.
    if (!self.IsThere())
        return;
    m_currentCell = kNoCell;
    InvalidateCell(index);
}

// ---- messages go to the item whose context menu is up first ----------------------------------------------

bool CCellSheet::HandleCommand(CCommandMessage& message)
{
    CCellSheetItem* item = GetCurrentItem();
    // The sheet gets the message only if the item doesn't handle it. The three methods below
    // follow the same order.
    return (item && item->HandleCommand(message)) || CSheet::HandleCommand(message);
}

bool CCellSheet::HandleValueMessage(CValueMessage& message)
{
    CCellSheetItem* item = GetCurrentItem();
    return (item && item->HandleValueMessage(message)) || CSheet::HandleValueMessage(message);
}

bool CCellSheet::HandleMenuMessage(CMenuMessage& message)
{
    CCellSheetItem* item = GetCurrentItem();
    return (item && item->HandleMenuMessage(message)) || CSheet::HandleMenuMessage(message);
}

bool CCellSheet::HandleKey(CKeyboardMessage& message)
{
    CCellSheetItem* item = GetCurrentItem();
    return (item && item->HandleKey(message)) || CSheet::HandleKey(message);
}

// ---- items -----------------------------------------------------------------------------------------------

CPointD CCellSheetItem::GetSize()
{
    // Computed at the first request and kept until InvalidateSize. An item whose content changes
    // its size has to be invalidated and the sheet laid out again, or the cell stays as it was.
    if (!m_size) {
        const CRectD& frame = m_sheet.GetCellLayout().frameSizes;
        const CPointD size = m_sheet.GetBoundsSize();
        // The item is told the sheet's room without the margins, never below zero, so it can fit
        // itself to the width or height.
        m_size = ComputeSize({std::max(size.x - frame.left - frame.right, 0.0),
                              std::max(size.y - frame.top - frame.bottom, 0.0)});
    }
    return *m_size;
}

CPointD CCellSheetItem::ComputeSize(const CPointD&)
{
    // By default a variable cell is as large as a regular one. The grid must have been computed by
    // then, which Relayout sees to.
    return m_sheet.GetCellSize();
}

void CCellSheetItem::Invalidate()
{
    // An item that isn't in the sheet has no cell, and the call then has no effect.
    m_sheet.InvalidateCell(m_sheet.IndexOfItem(*this));
}

void CCellSheetItem::Draw(const CellDrawing& drawing)
{
    // Like the other defaults below it hands back to the sheet, so a derived item overrides just
    // what it does differently and can call the default for the rest.
    m_sheet.DrawCell(drawing);
}

CMenu* CCellSheetItem::GetContextMenu(bool&)
{
    return m_sheet.GetContextMenu();
}

void CCellSheetItem::AdjustCursor()
{
    // Needed only for the call; showing the pointer selects nothing.
    bool selectsFirst = false;
    CIconCursor::Get(GetContextMenu(selectsFirst) ? kPointer_ContextMenu : kPointer_Arrow).Set();
}

void CCellSheetItem::MouseDown(const CMouseEvent& event, int32_t index, const CPointD& point)
{
    m_sheet.CellMouseDown(event, index, point);
}

void CCellSheetItem::RightMouseDown(const CMouseEvent& event, int32_t index, const CPointD& point)
{
    // Ends in the sheet's choice between menu and selection, which asks this item for its menu
    // again.
    m_sheet.CellRightMouseDown(event, index, point);
}

bool CCellSheetItem::DoubleClick(const CMouseEvent& event, uint32_t count, int32_t index,
                                 const CPointD& point)
{
    return m_sheet.CellDoubleClick(event, count, index, point);
}

// ---- the layout ------------------------------------------------------------------------------------------

CellLayout GetLayoutCells(const CLayoutContext& context)
{
    // The values are taken as the layout has them. Negative ones are corrected later by
    // SetCellLayout.
    return {.options = GetLayoutCellOptions(context),
            .frameSizes = GetLayoutSides(context, "frame_size"),
            .cellSize = GetLayoutPair(context, "cell_size"),
            .spacing = GetLayoutPair(context, "cell_spacing"),
            .count = context.GetInteger("cell_count")};
}

// Builds a sheet from a layout description. The count given there holds only until Initialize,
// which replaces it with what MakeCells returns.
template <>
class CPaneBuilder<CCellSheet> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CCellSheet")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CCellSheet>(parent, GetLayoutSheetPlacement(context, parent),
                                     GetLayoutCells(context));
    }
};
static CPaneBuilder<CCellSheet> s_cellSheetBuilder;

}  // namespace Velmar
