#pragma once
// The open list of a combo box. The press that opens it may go on into the list and end on an item; a short
// click leaves it open for another one.

#include "controls/choice/combo_box.h"
#include "controls/sheet/cell_sheet.h"
#include "windows/popup/popup.h"

namespace Velmar {

class CComboSheet : public CCellSheet {
public:
    CComboSheet(CView& enclosingView, const ViewPlacement& placement, CComboBox& combo,
                CComboPopdown& popdown);

    void DrawCell(const CellDrawing& drawing) override;
    bool HandleKey(CKeyboardMessage& message) override;

    bool TrackBegin(CViewTracker& tracker) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
    void TrackEnd(CViewTracker& tracker, bool cancelled) override;

protected:
    int32_t MakeCells() override { return static_cast<int32_t>(m_combo.GetItems().Count()); }
    void Initialize() override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent&) override {}

private:
    void SelectItem(uint32_t index);
    void FollowPointer(const CViewTracker& tracker);

    CComboBox& m_combo;
    CComboPopdown& m_popdown;
    uint32_t m_trackStart = 0;  // when the button went down
    bool m_wasInside = false;   // the pointer, since then
};

class CComboPopdown : public CPopup {
public:
    explicit CComboPopdown(CComboBox& combo);

protected:
    CPointD GetPopupSize() override { return m_combo.GetListSize(); }
    CView* GetTrackingView(const CMouseEvent&) override { return m_sheet; }
    void DidCreateNativeWindow() override;
    void WillCloseNativeWindow() override { m_sheet = nullptr; }

private:
    CComboBox& m_combo;
    CComboSheet* m_sheet = nullptr;  // while the list is open
};

}  // namespace Velmar
