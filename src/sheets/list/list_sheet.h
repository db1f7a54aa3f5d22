#pragma once
// A tree as a list of rows: the rows below a node show while it is expanded. One row may be selected. Rows
// are slots of classes that derive from CListSheetSlot; a derived sheet makes those of the top level
// (PopulateRoot) and may draw all of them (DrawSlot).

#include "controls/sheet/sheet.h"
#include "sheets/list/list_slot.h"

namespace Velmar {

class CListSheet : public CSheet {
public:
    CListSheet(CView& enclosingView, const ViewPlacement& placement);
    ~CListSheet() override;

    // Its children are the rows of the top level. It collapses when it has none, and has to be expanded
    // again.
    CListSheetNode& GetRoot();
    // After changes of the tree: the sheet has room for all rows, and draws them.
    void UpdateLayout();

    CListSheetSlot* GetSelection() const { return m_selection; }
    // Null selects nothing. Answers whether that is a change. The flag is what SelectionChanged gets: whether
    // others are to hear of it, as they are when the user selects.
    bool SetSelection(CListSheetSlot* slot, bool notify);
    void Select(CListSheetSlot& slot, bool notify = false);  // exposes it and scrolls it into view

    void SetNodeExpanded(CListSheetNode& node, bool expanded);
    void SetChildrenExpanded(CListSheetNode& node, bool expanded);
    void RebuildNode(CListSheetNode& node);  // makes its children anew

    void ScrollRowIntoView(CListSheetSlot& slot);
    void InvalidateRow(CListSheetSlot& slot);
    CListSheetSlot* FindSlotAt(const CPointD& point, double* top = nullptr);

    CListSheetSlot* GetHotSlot() const { return m_hotSlot; }
    uint32_t GetHotPart() const { return m_hotPart; }

    CPointD GetEndPosition() const override { return {GetScrollPosition().x, GetScrollRange().y}; }

    // The last row that shows in this one, or itself.
    static CListSheetSlot* GetLastRowIn(CListSheetSlot* slot);

    void Dispose() override;
    bool HandleMenuMessage(CMenuMessage& message) override;
    bool HandleCommand(CCommandMessage& message) override;
    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    using Slots = std::vector<std::unique_ptr<CListSheetSlot>>;

    virtual void PopulateRoot(CListSheetNode& /*root*/, Slots& /*slots*/) {}
    virtual void SelectionChanged(bool /*notify*/) {}
    virtual void ClickOutside(const CMouseEvent& event);
    virtual void RightClickOutside(const CMouseEvent& event);
    // Here the row's area is only filled with the background.
    virtual void DrawSlot(CListSheetSlot& slot, const SlotDrawing& drawing);

    void Initialize() override;
    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override { UpdateHot(event.position); }
    void MouseMoved(const CEventRecord& event) override { UpdateHot(event.position); }
    void MouseExit() override { SetHot(nullptr, 0); }
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override;
    void ContextMouseDown(const CMouseEvent& event) override;
    bool HandleSheetKey(CKeyboardMessage& message) override;

private:
    class CRoot;
    friend class CListSheetSlot;
    friend class CListSheetNode;

    void SlotRemoved(const CListSheetSlot& slot);
    void SlotRightMouseDown(CListSheetSlot& slot, const CMouseEvent& event, const CPointD& point);
    void ShowContextMenu(const CMouseEvent& event, CMenu& menu, CListSheetSlot* slot);
    void SetHot(CListSheetSlot* slot, uint32_t part);
    void UpdateHot(const CPointD& point);
    CPointD GetPointInRow(const CPointD& point, double top) const;
    CListSheetSlot* GetNextRow();
    CListSheetSlot* GetPreviousRow();
    // Offers a message to the row whose context menu is up, then to the selected one.
    template <class Message>
    bool OfferToSlots(bool (CListSheetSlot::*handler)(Message&), Message& message);

    std::unique_ptr<CRoot> m_root;
    bool m_isLaidOut = false;
    CListSheetSlot* m_selection = nullptr;
    CListSheetSlot* m_hotSlot = nullptr;
    uint32_t m_hotPart = 0;
    CListSheetSlot* m_currentSlot = nullptr;  // whose context menu is up
    CListSheetSlot* m_lastClicked = nullptr;
};

}  // namespace Velmar
