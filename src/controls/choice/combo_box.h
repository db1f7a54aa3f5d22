#pragma once
// One of several choices in a list that drops down, drawn by the framework. An editable one has a field: what
// is typed there chooses the item of that text, if there is one. The choice counts from 1; 0 is none.
//
// The supervisors hear of the user's choices by CValMsg<uint32_t>: of the kind kValue_TrackLive while he
// moves through the list, and kValue_Committed when he has decided. What happens in the field comes as plain
// value messages. What the program itself chooses is reported to nobody.

#include "controls/choice/choice_list.h"
#include "controls/text/edit_string.h"
#include "controls/value_message.h"

#include <memory>

namespace Velmar {

class CComboPopdown;

using CComboItem = ChoiceItem;

enum ComboOption : uint32_t { kCombo_NoOptions = 0, kCombo_Editable = 1 };

struct ComboStyle {
    uint32_t options = kCombo_NoOptions;
    int32_t maximumRows = 0;        // of the open list; below 1 there are 32
    int32_t maximumCharacters = 0;  // in the field; below 1 there is no limit
};

class CComboBox : public CPane {
public:
    CComboBox(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
              const ComboStyle& style = {});
    ~CComboBox() override;
    void Dispose() override;

    uint32_t GetSelectedIndex() const { return m_list.GetChoice(); }
    void SetSelectedIndex(uint32_t index);               // the last one when there are fewer
    uint32_t FindItemByText(const CString& text) const;  // one that can be chosen, or 0
    // Of an editable one, else null.
    CEditString* GetField() const;
    // What stands in the field, else the chosen item's text.
    CString GetText() const;
    void SetText(const CString& text);  // into the field
    TextRange GetSelection() const { return m_field ? GetField()->GetSelection() : TextRange(); }
    void SetSelection(int32_t start, int32_t end);
    void SelectAllText() { SetSelection(0, -1); }

    void SetFont(const CFont& font);

    const CChoiceList& GetItems() const { return m_list; }
    // The same item stays chosen when others come and go before it.
    void AppendItem(const CString& text, uint64_t data = 0, bool enabled = true);
    void AppendSeparator();
    void InsertItem(uint32_t index, const CComboItem& item);
    void ReplaceItem(uint32_t index, const CComboItem& item);
    void RemoveItem(uint32_t index);
    void RemoveAllItems();

    bool IsOpen() const;

    CPointD GetMinimumSize() const override;

    CMessenger* GetSelfIfTargetable() override;
    bool TakeTarget() override;
    bool HandleCommand(CCommandMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;  // the vertical arrows choose

protected:
    void Draw(const CViewRegion& request) override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void TargetChainEntered() override;
    void TargetChainLeft() override;

private:
    class CComboEdit;
    friend class CComboPopdown;
    friend class CComboSheet;

    bool CanRespond() const { return IsVisible() && IsActive() && IsEnabled(); }
    CRectD GetButtonRect() const;
    CRectD GetTextRect() const;
    CPointD GetListSize() const;
    void ShowSelection();
    // What was typed stands, for the moment or for good.
    void TakeTypedText(uint32_t kind);
    void SendValue(uint32_t kind);
    CValMsg<uint32_t> MakeReport(uint32_t kind, uint32_t previous, uint32_t start);
    void ReportSelection(uint32_t kind, uint32_t previous, uint32_t start);

    CChoiceList m_list;
    CFont m_font;
    ComboStyle m_style;
    CComboEdit* m_field = nullptr;             // a subview of an editable one
    std::unique_ptr<CComboPopdown> m_popdown;  // from the first press on
    uint32_t m_choiceAtOpening = 0;
};

}  // namespace Velmar
