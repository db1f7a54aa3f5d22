#pragma once
// One of several choices, in a list that drops down. Choices count from 1, separators included; 0 is none.
// When the user has made another choice, the supervisors get a CValMsg<uint32_t> of the kind kValue_Committed
// once the present window message is done with. What the program itself chooses is reported to nobody.

#include "controls/choice/choice_list.h"
#include "controls/native/system_control.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

enum RadioOption : uint32_t {
    kRadio_NoOptions = 0,
    kRadio_CustomItems = 1,  // letters typed into the open list find their choice
    kRadio_ReportAll = 2,    // also when the user has made the same choice again
};

using CRadioPopupItem = ChoiceItem;

struct RadioStyle {
    uint32_t options = kRadio_NoOptions;
    int32_t maximumRows = 0;  // of the open list; below 1 there are 32
    double minimumDropWidth = 0;
    bool isTabStop = true;
};

class CRadioPopup : public CSystemControl {
public:
    CRadioPopup(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                const RadioStyle& style = {});

    uint32_t GetChoice() const { return m_list.GetChoice(); }
    void SetChoice(uint32_t index);  // the last one when there are fewer

    uint32_t CountItems() const { return m_list.Count(); }
    // Null when there is none of that index.
    const CRadioPopupItem* GetItem(uint32_t index) const { return m_list.Get(index); }
    const CRadioPopupItem* GetChosenItem() const { return GetItem(GetChoice()); }

    // The same item stays chosen when others come and go before it.
    void AppendItem(const CString& text, uint64_t data = 0, bool enabled = true);
    void AppendSeparator();
    void InsertItem(uint32_t index, const CRadioPopupItem& item);
    void ReplaceItem(uint32_t index, const CRadioPopupItem& item);
    void RemoveItem(uint32_t index);
    void RemoveAllItems();

    bool IsDropped() const;
    void SetMinimumDropWidth(double width);

    CPointD GetMinimumSize() const override;

    bool DrawItem(const DRAWITEMSTRUCT& request) override;
    bool HandleNotification(uint16_t code) override;

protected:
    // The user has chosen; the choice is the new one already.
    virtual void ReportChoice(uint32_t previous);

    LRESULT OnKey(const MSG& message) override;
    LRESULT OnPaint(const MSG& message) override;
    void TargetFocused() override { InvalidateVisible(); }
    void TargetUnfocused() override { InvalidateVisible(); }
    LRESULT OnOtherMessage(const MSG& message) override;
    void SetWorldScale(float oldScale, float newScale) override;
    void Draw(const CViewRegion& request) override;

private:
    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    void InsertNative(uint32_t index, const CRadioPopupItem& item);
    uint32_t GetNativeChoice() const;
    void SetNativeChoice(uint32_t index) const;
    void SyncChoice();
    void SetRowHeights() const;
    double GetRowHeight() const;

    uint32_t SkipToSelectable(uint32_t index, uint32_t from) const;
    void Choose(uint32_t index);
    void EndSelection();
    void KeepListOnMonitor(HWND list) const;

    void PaintClosed(HDC dc);
    void PaintRow(const DRAWITEMSTRUCT& request) const;

    CChoiceList m_list;
    RadioStyle m_style;
    uint32_t m_choiceAtDrop = 0;
    uint32_t m_highlighted = 0;  // in the open list
    bool m_isCancelled = false;
    bool m_wasDroppedAtKey = false;
};

// The builder of switch popups derives from this one.
template <>
class CPaneBuilder<CRadioPopup> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CRadioPopup")
        : CPaneBuilder<CPane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

RadioStyle GetLayoutRadioStyle(const CLayoutContext& context);

}  // namespace Velmar
