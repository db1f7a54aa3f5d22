#pragma once
// A list of texts in a single column, each with a check box, an icon, an indent, or as a separator. Positions
// count from 1; 0 stands for none.
//
// A click on a check box, or the space bar, changes it. The supervisors hear of it by a
// CValMsg<EButtonValue>, and of another selection by a plain value message.

#include "controls/sheet/cell_sheet.h"
#include "controls/value_message.h"
#include "imaging/picture/state_icon.h"

namespace Velmar {

enum ListBoxOption : uint32_t {
    kListBox_NoOptions = 0,
    kListBox_MultiSelect = 1,
    kListBox_ContiguousSelect = 2,
    kListBox_DeselectOutside = 16,
};

class CListBox;

class CListBoxItem : public CCellSheetItem {
public:
    enum Kind { kOrdinary, kDisabled, kSeparator };

    // The text may be a localisation key. The data is the owner's.
    CListBoxItem(CListBox& list, const CString& text, Kind kind = kOrdinary, double indent = 0,
                 int64_t data = 0);

    const CString& GetText() const { return m_text; }
    int64_t GetData() const { return m_data; }
    const CStateIcon& GetIcon() const { return m_icon; }

    void SetText(const CString& text);
    void SetIcon(const CStateIcon& icon, double width = 0);  // below 1 it is as wide as it is
    void SetIndent(double indent);
    void SetEnabled(bool enabled);
    void SetCheckBox(std::optional<bool> isChecked);  // nothing takes the box away
    bool IsChecked() const { return m_isChecked.value_or(false); }

    bool IsSelectable() const override { return m_kind == kOrdinary; }
    void Draw(const CellDrawing& drawing) override;
    void MouseDown(const CMouseEvent& event, int32_t index, const CPointD& point) override;

protected:
    CPointD ComputeSize(const CPointD& freeArea) override;

private:
    friend class CListBox;

    CListBox& GetList() const;
    void LooksChanged();
    bool ToggleCheckBox();  // as the user does; false without one

    CString m_text;
    CStateIcon m_icon;
    double m_iconWidth = 0;
    std::optional<bool> m_isChecked;  // with a check box
    double m_indent;
    int64_t m_data;
    Kind m_kind;
};

class CListBox : public CCellSheet {
public:
    CListBox(CView& enclosingView, const ViewPlacement& placement, uint32_t options, const CFont& font);

    int32_t GetItemCount() const { return static_cast<int32_t>(GetItems().size()); }
    CListBoxItem* GetItemAtPosition(int32_t position) const;
    int32_t GetSelectedPosition() const { return GetFirstSelected() + 1; }
    void SelectPosition(int32_t position);  // without a message

    // The list owns the item. Positions beyond the ends mean the ends. Who makes many changes refreshes the
    // list once, after the last one.
    void InsertItemAt(std::unique_ptr<CListBoxItem> item, int32_t position, bool refresh = true);
    void AppendItem(std::unique_ptr<CListBoxItem> item, bool refresh = true)
    {
        InsertItemAt(std::move(item), GetItemCount() + 1, refresh);
    }
    void RemoveItemAt(int32_t position, bool refresh = true);
    void RemoveAllItems() { RemoveAll(); }
    void Refresh();

    void SetFont(const CFont& font);
    CFont GetFont() const override { return m_font; }
    double GetRowHeight() const { return m_rowHeight; }
    void UpdateCellSize();

protected:
    // Rows don't change their look under the pointer.
    std::optional<uint32_t> GetHotPartAt(int32_t, const CPointD&) const override { return {}; }
    bool HandleSheetKey(CKeyboardMessage& message) override;

private:
    CFont m_font;
    double m_rowHeight = 0;  // of every row: that of the font, or of the highest icon
};

}  // namespace Velmar
