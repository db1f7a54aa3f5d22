#pragma once
// A sheet of cells: a grid of equal ones, or a single row or column, whose cells may differ in length. A cell
// may have an item, which draws it, is selected and takes clicks; the sheet owns the items. Cells are
// numbered row by row.
//
// The sheet's supervisors hear of a changed selection by value messages, when it has an identifier.

#include "controls/sheet/sheet.h"

#include <optional>

namespace Velmar {

class CCellSheet;

enum CellSheetOption : uint32_t {
    kCellSheet_NoOptions = 0,
    kCellSheet_FlowRight = 0x1,          // as many rows as fit, and the sheet grows to the right
    kCellSheet_OneDimension = 0x2,       // a single column, or a row with FlowRight; cells stretch across it
    kCellSheet_SizeVariable = 0x4,       // there each cell is as long as its item wants
    kCellSheet_VariableResizes = 0x8,    // and may want another length in another frame
    kCellSheet_FillEmpty = 0x10,         // cells of a grid share the room that is left
    kCellSheet_MultiSelect = 0x20,       // with Shift and Control
    kCellSheet_ContiguousSelect = 0x40,  // with Shift only
    kCellSheet_DeselectOutside = 0x200,  // by a click beside the cells
};

struct CellLayout {
    uint32_t options = kCellSheet_NoOptions;
    CRectD frameSizes = {};  // the margin around the cells
    CPointD cellSize = {};
    CPointD spacing = {};
    int32_t count = 0;

    bool Has(uint32_t option) const { return options & option; }
    friend bool operator==(const CellLayout&, const CellLayout&) = default;
};

// Where a cell is being drawn.
struct CellDrawing {
    CSystemPort& port;
    int32_t index;
    CRectD cell;
    CRectD outer;      // with the gaps around it
    CBRVRegion& rest;  // what nobody has drawn yet
    CBRVRegion& gaps;  // what is painted as gaps at the end
};

class CCellSheetItem {
public:
    explicit CCellSheetItem(CCellSheet& sheet)
        : m_sheet(sheet)
    {
    }
    CCellSheetItem(const CCellSheetItem&) = delete;
    CCellSheetItem& operator=(const CCellSheetItem&) = delete;
    virtual ~CCellSheetItem() = default;

    CCellSheet& GetSheet() const { return m_sheet; }

    virtual bool IsSelectable() const { return true; }  // clicks and keys pass over the others
    virtual bool IsSelected() const { return m_isSelected; }
    virtual void SetSelected(bool selected) { m_isSelected = selected; }

    CPointD GetSize();
    void InvalidateSize() { m_size.reset(); }
    void Invalidate();  // has the cell drawn anew

    virtual void Draw(const CellDrawing& drawing);
    // Whether the cell may become the hot one, and which part of it is under the pointer.
    virtual std::optional<uint32_t> GetHotPart(const CPointD& /*point*/) { return 0; }
    // Null when the cell has none. The other answer is whether the menu selects the cell first.
    virtual CMenu* GetContextMenu(bool& selectsFirst);
    virtual void AdjustCursor();

    // The point is relative to the cell.
    virtual void MouseDown(const CMouseEvent& event, int32_t index, const CPointD& point);
    virtual void RightMouseDown(const CMouseEvent& event, int32_t index, const CPointD& point);
    virtual bool DoubleClick(const CMouseEvent& event, uint32_t count, int32_t index, const CPointD& point);

    // What comes while the cell's context menu is up.
    virtual bool HandleMenuMessage(CMenuMessage&) { return false; }
    virtual bool HandleCommand(CCommandMessage&) { return false; }
    virtual bool HandleValueMessage(CValueMessage&) { return false; }
    virtual bool HandleKey(CKeyboardMessage&) { return false; }

protected:
    // The free area is the sheet without its margin.
    virtual CPointD ComputeSize(const CPointD& freeArea);

private:
    CCellSheet& m_sheet;
    std::optional<CPointD> m_size;
    bool m_isSelected = false;
};

class CCellSheet : public CSheet {
public:
    static constexpr int32_t kNoCell = -1;
    using Selection = std::vector<bool>;  // a flag for each cell

    CCellSheet(CView& enclosingView, const ViewPlacement& placement, const CellLayout& layout);
    ~CCellSheet() override;

    // ---- the cells ----

    const CellLayout& GetCellLayout() const { return m_layout; }
    void SetCellLayout(CellLayout layout, bool redraw = true);
    void SetCellSize(const CPointD& size, bool redraw = true);
    void SetCellCount(int32_t count, bool redraw = true);
    void InvalidateItemSizes();

    int32_t GetCellCount() const { return m_layout.count; }
    CCellSheetItem* GetItem(int32_t index) const;  // null for a cell that has none
    int32_t IndexOfItem(const CCellSheetItem& item) const;
    void RemoveAll();
    // Deselects everything without a message, and asks for the cells anew.
    void Rebuild();

    // ---- geometry ----

    int32_t GetColumnCount() const { return m_columns; }
    int32_t GetRowCount() const { return m_rows; }
    CPointD GetCellSize() const;  // with the room that is shared
    CRectD GetCellRect(int32_t index) const;
    CRectD GetOuterCellRect(int32_t index) const;  // with the gaps around it
    // Half of each gap belongs to each of the cells beside it.
    int32_t FindCellAt(const CPointD& point) const;

    Steps GetScrollSteps() const override;
    CPointD GetEndPosition() const override;

    // ---- selection. Kinds are those of value messages; without one nobody is told ----

    Selection GetSelection() const;
    int32_t GetFirstSelected() const;
    int32_t GetLastSelected() const;
    bool SetSelection(const Selection& selection, uint32_t kind);
    void SelectNone(uint32_t kind);
    void SelectAll(uint32_t kind);
    void SelectRange(int32_t first, int32_t last);
    void SelectCell(int32_t index, bool extend, bool toggle, uint32_t kind);
    void ScrollToCell(int32_t index, bool centre = false);
    void InvalidateCell(int32_t index);

    // ---- the cell under the pointer ----

    int32_t GetHotCell() const { return m_hotCell; }
    uint32_t GetHotPart() const { return m_hotPart; }
    void SetHotCell(int32_t index, uint32_t part = 0);

    // ---- what items without a behaviour of their own do ----

    virtual void DrawCell(const CellDrawing& drawing);
    // The band that chooses cells (see cell_band_selector.h).
    virtual void DrawBand(CSystemPort& port, const CRectD& band);
    virtual void CellMouseDown(const CMouseEvent& event, int32_t index, const CPointD& point);
    virtual void CellRightMouseDown(const CMouseEvent& event, int32_t index, const CPointD& point);
    virtual bool CellDoubleClick(const CMouseEvent&, uint32_t /*count*/, int32_t /*index*/,
                                 const CPointD& /*point*/)
    {
        return false;
    }

    void Dispose() override;
    bool HandleCommand(CCommandMessage& message) override;
    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleMenuMessage(CMenuMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    // How many cells there are after a rebuild. Sheets with items make them here.
    virtual int32_t MakeCells() { return 0; }
    virtual std::optional<uint32_t> GetHotPartAt(int32_t index, const CPointD& point) const;
    virtual void SelectionChanged(uint32_t kind);
    virtual void ClickOutside(const CMouseEvent& event);

    // What lies between the cells, black at first, and what is left of the sheet.
    virtual void FillGaps(const CViewRegion& request);
    virtual void FillBackground(const CViewRegion& request);

    // The selection stays with its items. The number of cells is set afterwards.
    void InsertItem(int32_t index, std::unique_ptr<CCellSheetItem> item);
    void RemoveItem(int32_t index);
    std::vector<std::unique_ptr<CCellSheetItem>>& GetItems() { return m_items; }
    const std::vector<std::unique_ptr<CCellSheetItem>>& GetItems() const { return m_items; }
    void ForgetPointer();

    void Initialize() override;
    void FrameChanged(const CRectD& delta) override;
    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override { TrackHover(event.position); }
    void MouseMoved(const CEventRecord& event) override { TrackHover(event.position); }
    void MouseExit() override { SetHotCell(kNoCell); }
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override;
    void ContextMouseDown(const CMouseEvent& event) override;
    bool HandleSheetKey(CKeyboardMessage& message) override;

private:
    friend class CCellBandSelector;

    struct CellRange {
        int32_t firstColumn, lastColumn, firstRow, lastRow;
    };

    bool IsOneColumn() const;
    bool IsOneRow() const;
    bool HasVariableCells() const;
    CPointD GetFreeArea() const;
    void Relayout(bool redraw);
    void ComputeGrid();
    void PlaceVariableCells();
    CRectD ComputeImageRect() const;
    int32_t FindVariableCellAt(const CPointD& point) const;
    int32_t FindVariableCell(double distance) const;  // along the flow; the nearest one
    std::optional<CellRange> GetCellRange(const CRectD& rect) const;

    void TrackHover(const CPointD& point);
    CPointD GetPointInCell(int32_t index, const CPointD& point) const;
    void ShowContextMenu(const CMouseEvent& event, CMenu& menu, int32_t index);
    CCellSheetItem* GetCurrentItem() const { return GetItem(m_currentCell); }

    void SelectEnd(bool first);
    void MoveSelection(int32_t distance, bool extend);
    void MoveSelectionByRow(int32_t direction, bool extend);
    int32_t GetCellInNextRow(int32_t index, int32_t direction) const;
    bool IsSelectable(int32_t index) const;
    // The next cell on the way that can be selected; the same one when there is none.
    template <class Step>
    int32_t FindSelectable(int32_t from, Step step) const;
    int32_t FindSelectableBeside(int32_t from, int32_t distance) const;
    void ExtendTo(int32_t index);
    void SelectOnly(int32_t index);

    CellLayout m_layout;
    std::vector<std::unique_ptr<CCellSheetItem>> m_items;  // may be fewer than the cells
    int32_t m_columns = 0;
    int32_t m_rows = 0;
    bool m_hasGrid = false;
    // Of cells that differ in length, along the flow: where each begins, and where another one would.
    std::vector<double> m_starts;
    int32_t m_caret = kNoCell;  // the end of the selection that moves
    int32_t m_hotCell = kNoCell;
    uint32_t m_hotPart = 0;
    int32_t m_currentCell = kNoCell;  // whose context menu is up
    int32_t m_lastClicked = kNoCell;
};

CellLayout GetLayoutCells(const CLayoutContext& context);

}  // namespace Velmar
