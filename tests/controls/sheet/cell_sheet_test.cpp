/*
 * Checks where a cell sheet places its cells, how clicks and keys change the selection, and how a
 * text or number is edited on top of a sheet. The test sheets create their items in MakeCells, and
 * InitializeTree is called once the sheet is complete, before anything is measured. Selections are
 * compared as short strings, and the reports taken from the window show whether a change was
 * announced. Taking the reports also empties them, so the order of those calls matters.
 */
#include "controls/sheet/cell_sheet.h"

#include "controls/control_window.h"
#include "controls/text/edit_number.h"
#include "foundation/run/input_state.h"

using namespace Velmar;

namespace {

class CTestSheet : public CCellSheet {
public:
    using CCellSheet::CCellSheet;

    void Click(int32_t index, uint32_t modifiers = 0)
    {
        // One unit in from the corner is inside the cell whatever its size here, and clear of the
        // gaps between cells.
        const CRectD cell = GetCellRect(index);
        ClickAt({cell.left + 1, cell.top + 1}, modifiers);
    }
    void ClickAt(const CPointD& point, uint32_t modifiers = 0)
    {
        CMouseEvent event;
        event.position = point;
        event.modifiers = modifiers;
        PrimaryMouseDown(event);
    }
    void Press(WPARAM key)
    {
        CKeyboardMessage message(WM_KEYDOWN, key, 0, false);
        EXPECT_TRUE(HandleKey(message));
    }
    // "2-4" or "1 3", as the selection stands.
    std::string GetSelected() const
    {
        std::string text;
        const Selection selection = GetSelection();
        for (size_t i = 0; i < selection.size(); ++i)
            text += selection[i] ? static_cast<char>('0' + i) : '.';
        return text;
    }

protected:
    int32_t MakeCells() override
    {
        for (int32_t i = 0; i < 10; ++i)
            GetItems().push_back(std::make_unique<CCellSheetItem>(*this));
        return 10;
    }
};

// Each row is 10 higher than the one before, and knows whether it has been drawn.
class CGrowingSheet : public CCellSheet {
public:
    using CCellSheet::CCellSheet;

    std::string drawn;

protected:
    class CRow : public CCellSheetItem {
    public:
        // Numbers start at 1, so the row at index 4 has number 5 and is 50 high. All nine together
        // are 450.
        CRow(CGrowingSheet& sheet, int32_t number)
            : CCellSheetItem(sheet)
            , m_number(number)
        {
        }
        void Draw(const CellDrawing& drawing) override
        {
            // The row writes its number into the sheet before it draws. The cast holds because
            // these rows are made by CGrowingSheet alone.
            static_cast<CGrowingSheet&>(GetSheet()).drawn += static_cast<char>('0' + m_number);
            CCellSheetItem::Draw(drawing);
        }

    protected:
        // The width of 0 has no effect: in a column the rows are as wide as the sheet allows.
        CPointD ComputeSize(const CPointD&) override { return {0, 10.0 * m_number}; }

    private:
        int32_t m_number;
    };

    int32_t MakeCells() override
    {
        for (int32_t number = 1; number <= 9; ++number)
            GetItems().push_back(std::make_unique<CRow>(*this, number));
        return 9;
    }
};

class CellSheets : public Controls {
protected:
    CTestSheet& MakeSheet(const CellLayout& layout, double width = 100, double height = 60)
    {
        auto& sheet = MakePane<CTestSheet>(window,
                                           ViewPlacement{.frame = {0, 0, width, height},
                                                         .binding = kBind_Scrollable | kBind_LimitLeft,
                                                         .id = 7},
                                           layout);
        sheet.InitializeTree();
        return sheet;
    }
};

constexpr uint32_t kGrid = kCellSheet_MultiSelect | kCellSheet_DeselectOutside;

}  // namespace

TEST_F(CellSheets, PlaceAsManyCellsInARowAsFit)
{
    const auto& grid = MakeSheet({.cellSize = {20, 10}, .spacing = {4, 2}});
    // Four cells and three gaps take 4 * 20 + 3 * 4 = 92 of the 100, and a fifth would need 116.
    // Ten cells then make three rows, and cell 9 is second in the third row, at 24, 24.
    EXPECT_EQ(grid.GetColumnCount(), 4);
    EXPECT_EQ(grid.GetRowCount(), 3);
    EXPECT_EQ(grid.GetCellRect(9), (CRectD{24, 24, 44, 34}));
    // Each cell takes half of the gap.
    EXPECT_EQ(grid.FindCellAt({21.9, 0}), 0);
    EXPECT_EQ(grid.FindCellAt({22, 0}), 1);
    // This is the third place of the last row, where cell 10 would be if there were one.
    EXPECT_EQ(grid.FindCellAt({60, 25}), CCellSheet::kNoCell);

    const auto& filled =
        MakeSheet({.options = kCellSheet_FillEmpty, .cellSize = {20, 10}, .spacing = {4, 2}});
    // The room left over is shared out: (100 - 3 * 4) / 4 = 22. The height is left alone.
    EXPECT_EQ(filled.GetCellSize(), (CPointD{22, 10}));

    const auto& column =
        MakeSheet({.options = kCellSheet_OneDimension, .frameSizes = {1, 2, 3, 4}, .cellSize = {20, 10}});
    // In one dimension the cell takes the whole width between the frame sizes, from 1 to 100 - 3,
    // and its own width of 20 is ignored. The frame also counts for the range: 2 + 100 + 4 = 106.
    EXPECT_EQ(column.GetCellRect(1), (CRectD{1, 12, 97, 22}));
    EXPECT_EQ(column.GetScrollRange(), (CPointD{0, 106 - 60}));
}

TEST_F(CellSheets, CellsOfAColumnMayDiffer)
{
    auto& sheet = MakePane<CGrowingSheet>(
        window, ViewPlacement{.frame = {0, 0, 100, 60}, .binding = kBind_Scrollable | kBind_LimitLeft},
        CellLayout{.options = kCellSheet_OneDimension | kCellSheet_SizeVariable,
                   .frameSizes = {1, 2, 3, 4},
                   .cellSize = {20, 10},
                   .spacing = {0, 5}});
    sheet.InitializeTree();
    EXPECT_EQ(sheet.GetCellRect(0), (CRectD{1, 2, 97, 12}));
    // The rows before it push it down: 2 + 10 + 5 + 20 + 5 = 42, and it is 30 high.
    EXPECT_EQ(sheet.GetCellRect(2), (CRectD{1, 42, 97, 72}));
    EXPECT_EQ(sheet.GetScrollRange(), (CPointD{0, 2 + 450 + 8 * 5 + 4 - 60}));
    // With variable sizes the gap from 12 to 17 belongs entirely to the cell above it, unlike in
    // the grid, where it is halved.
    EXPECT_EQ(sheet.FindCellAt({5, 16.9}), 0);
    EXPECT_EQ(sheet.FindCellAt({5, 17}), 1);

    // Row 5 lies from 122 to 172. Bringing its lower edge into view shows 112 to 172, which still
    // holds the end of row 4, from 77 to 117. What the scrolling itself may have drawn is cleared
    // before the check.
    sheet.ScrollRectIntoView(sheet.GetCellRect(4), true, true, false);
    sheet.drawn.clear();
    sheet.DrawVisibleNow();
    EXPECT_EQ(sheet.drawn, "45") << "no more than what shows";
}

TEST_F(CellSheets, ClicksSelect)
{
    auto& sheet = MakeSheet({.options = kGrid, .cellSize = {20, 10}});
    // The steps build on each other. Shift extends the present run to the cell that was clicked,
    // to either side, Command toggles one cell, and a plain click replaces everything.
    const struct {
        int32_t cell;
        uint32_t modifiers;
        const char* selected;
    } steps[] = {
        {2, 0, "..2......."},
        {4, kModifier_Shift, "..234....."},
        {7, kModifier_Shift, "..234567.."},
        {1, kModifier_Shift, ".1234567.."},
        {3, kModifier_Command, ".12.4567.."},
        {9, kModifier_Command, ".12.4567.9"},
        {5, 0, ".....5...."},
    };
    for (const auto& step : steps) {
        sheet.Click(step.cell, step.modifiers);
        EXPECT_EQ(sheet.GetSelected(), step.selected);
        EXPECT_EQ(window.Take(), (Reports{{7, kValue_Committed}}));
    }
    sheet.Click(5);
    EXPECT_EQ(window.Take(), Reports()) << "nothing has changed";
    // Ten cells fill two rows down to 20, so this point is below them all and clears the
    // selection, which counts as a change.
    sheet.ClickAt({99, 59});
    EXPECT_EQ(sheet.GetSelected(), "..........");
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_Committed}}));
}

TEST_F(CellSheets, KeysMoveTheSelection)
{
    auto& sheet = MakeSheet({.options = kGrid, .cellSize = {25, 25}});  // rows of four
    // Without a selection the first key chooses cell 0. Down from 6 would be 10, which doesn't
    // exist, so it goes to the last cell. At either end a key leaves the selection where it is.
    const struct {
        WPARAM key;
        const char* selected;
    } steps[] = {
        {VK_RIGHT, "0........."}, {VK_DOWN, "....4....."}, {VK_RIGHT, ".....5...."},
        {VK_RIGHT, "......6..."}, {VK_DOWN, ".........9"},  // the last row is short
        {VK_DOWN, ".........9"},  {VK_UP, ".....5...."},   {VK_LEFT, "....4....."},
        {VK_HOME, "0........."},  {VK_UP, "0........."},   {VK_END, ".........9"},
    };
    for (const auto& step : steps) {
        sheet.Press(step.key);
        EXPECT_EQ(sheet.GetSelected(), step.selected);
    }
    // Three rows of 25 are 75 high, of which 60 show.
    EXPECT_EQ(sheet.GetScrollPosition(), (CPointD{0, 15})) << "the last cell is in view";
    window.Take();
    sheet.Rebuild();
    EXPECT_EQ(sheet.GetSelected(), "..........");
    EXPECT_EQ(window.Take(), Reports()) << "a rebuild reports nothing";
}

TEST_F(CellSheets, EditATextInItsPlace)
{
    auto& sheet = MakeSheet({.cellSize = {20, 10}});
    auto& field = sheet.BeginEdit({10, 10, 60, 24}, font, "Name", {}, true);
    EXPECT_EQ(sheet.GetActiveEditor(), &field);
    // The field is one wider than asked for on the left, on the right and below.
    EXPECT_EQ(field.GetFrame(), (CRectD{9, 10, 61, 25}));
    EXPECT_EQ(field.GetText(), "Name");
    sheet.SetSize(90, 60);
    EXPECT_FALSE(sheet.GetActiveEditor());
}

namespace {

// Escape takes back what was typed, and the dialog stays open.
class CPriceField : public CEditNumber {
public:
    CPriceField(CView& sheet, const ViewPlacement& placement, const CFont& font)
        : CEditNumber(sheet, placement, font, {.options = kEdit_KeepEscape}, {.minimum = 0, .maximum = 500},
                      0)
    {
    }

protected:
    void BeginEditing() override
    {
        // The value is kept before the base class begins, so that it is the one from before any
        // typing.
        m_before = GetValue();
        CEditNumber::BeginEditing();
    }
    KeyAnswer HandleEditKey(const CKeyboardMessage& message) override
    {
        if (!message.IsEscape())
            return CEditNumber::HandleEditKey(message);
        // The value has to be back before the editor is hidden, as the report at the end of
        // editing carries it. The field must stand directly in a CSheet, or the cast below gives
        // null.
        SetValue(m_before);
        dynamic_cast<CSheet*>(GetEnclosingView())->HideEditor();
        return KeyAnswer::Handled;
    }

private:
    double m_before = 0;
};

class CPriceSheet : public CSheet {
public:
    using CSheet::CSheet;

protected:
    CEditString& CreateEditor(const ViewPlacement& placement, const CFont& font, const EditStyle&) override
    {
        // The style passed in is dropped, since the field brings its own options and its range of
        // 0 to 500.
        return MakePane<CPriceField>(*this, placement, font);
    }
};

}  // namespace

TEST_F(CellSheets, ANumberMayBeEditedInItsPlace)
{
    auto& sheet = MakePane<CPriceSheet>(window, At({0, 0, 100, 60}, 7, kView_Target));
    auto& field = sheet.BeginEdit({10, 10, 60, 24}, font, "120", {}, true);
    const HWND native = field.GetControlWindow();
    SendMessageW(native, WM_KEYDOWN, VK_UP, 1);
    EXPECT_EQ(field.GetText(), "121");
    window.Take();
    SendMessageW(native, WM_KEYDOWN, VK_ESCAPE, 1);
    // A real Escape key sends a character after the key press. It must neither reopen the editor
    // nor cause a second report.
    SendMessageW(native, WM_CHAR, VK_ESCAPE, 1);
    EXPECT_FALSE(sheet.GetActiveEditor());
    // The end reports 120 and not the 121 that was showing, and it comes once.
    EXPECT_EQ(window.Take(), (Reports{{field.GetId(), kValue_EditEnd, 120, 120, 120}}));
}
