#pragma once
// A bar of tabs, the panel of the current tab below it, and at the bottom a grip to change its height. A
// click on a tab shows its panel; dragging the tab takes the panel to another dock; a double click folds the
// panel away and brings it back.
//
// An enclosure that is a window reports its new size, and whoever hears of that may take the window away:
// what fits the stack to its docks comes last, or asks.

#include "sheets/tabs/tab_menu_button.h"
#include "sheets/tabs/tab_pane.h"
#include "sheets/tabs/tab_row.h"

namespace Velmar {

class CTabDrag;
class CTabStack;

// Where a panel that is dropped on a dock goes.
enum class TabDrop { None, Into, Above, Below };

class CTabDock : public CPane {
public:
    static constexpr double kBarHeight = 18;
    static constexpr double kGripHeight = 7;
    static constexpr double kChrome = kBarHeight + kGripHeight;

    CTabDock(CTabStack& stack, size_t index);

    CTabStack& GetStack() const { return m_stack; }
    uint32_t GetIndex() const;
    void SetPlace(const TabPanelPlace& place);  // of the dock, for its panels' clients

    // ---- its panels ----

    uint32_t CountPanes() const { return static_cast<uint32_t>(CountSubviews()); }
    CTabPane& GetPane(uint32_t index) const { return static_cast<CTabPane&>(*GetSubview(index)); }
    CTabPane* GetCurrentPane() const { return m_currentPane; }  // null when no panel shows
    void SetCurrentPane(CTabPane* pane);
    void ShowPane(CTabPane& pane);  // also while the dock is folded away

    // It doesn't show yet. An index that there isn't means the last place.
    CTabPane& InsertPane(uint32_t index, CTabPanelClient& client);
    CTabPane& AppendPane(CTabPanelClient& client) { return InsertPane(CountPanes(), client); }
    // All that the owner has for this dock; the selected one shows.
    void Fill();
    // The next panel shows in the place of the current one. The client may keep the pane to use it again.
    void RemovePane(CTabPane& pane, bool keep);

    // ---- its size ----

    CRectD GetPaneFrame(const CPointD& size) const;
    CPointD GetContentSize() const;
    TabPanelSizes GetSizes() const;
    bool IsFlexible() const;  // shows a panel that can have other heights

    bool IsCollapsed() const { return m_isCollapsed; }
    bool IsExpanding() const { return m_isExpanding; }
    bool IsOnlyExpandedDock() const;
    void Collapse();
    void Expand();

    double weight = 1;  // its share of the stack's height

    // ---- for the tracks that begin in it ----

    CRectD GetTabRect(const CTabPane& pane);
    void DragFinished(const CTabDrag& drag);
    void CancelDragOf(const CTabPane& pane);
    void ForgetClick();

    CRectD GetInteriorRect(uint32_t part) const override;
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;
    CFont GetFont() const override;
    CFont GetBoldFont() const override;
    bool HandleCommand(CCommandMessage& message) override;

    CView* GetDropTarget(const CDrop& drop) override;
    void DragEnter(CDrop&) override { SetDrop(TabDrop::None); }
    void DragOver(CDrop& drop) override;
    void DragLeave(CDrop&) override { SetDrop(TabDrop::None); }
    void Drop(CDrop& drop) override;

protected:
    void Draw(const CViewRegion& request) override;
    void DrawSubviews(const CViewRegion& request) override;
    void UpdateCursor(const CEventRecord& event) override;
    void MouseEnter(const CEventRecord& event) override { MouseMoved(event); }
    void MouseMoved(const CEventRecord& event) override;
    void MouseExit() override;
    void PrimaryMouseDown(const CMouseEvent& event) override { HandleMouseDown(event, 1); }
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override;

private:
    CTabPane& CreatePaneOf(CTabPanelClient& client);

    CRectD GetBarRect() const;
    CRectD GetBodyRect() const;
    CRectD GetGripRect() const;
    CRectD GetMenuButtonRect() const;
    CMenu* GetCurrentMenu() const;
    bool CanResize() const;
    void SetContentSize(const CPointD& size);

    void HandleMouseDown(const CMouseEvent& event, uint32_t count);
    void ClickTabBar(const CMouseEvent& event, uint32_t count);
    bool CanToggleByClick() const;

    TabDrop FindDrop(const CPointD& point) const;
    void SetDrop(TabDrop drop);

    void PlaceTabs();
    void DrawBar(CSystemPort& port);
    void DrawTab(CSystemPort& port, uint32_t index);
    void DrawBody(CSystemPort& port);
    void DrawGrip(CSystemPort& port);

    CTabStack& m_stack;
    bool m_isCollapsed = false;
    bool m_isExpanding = false;
    CTabPane* m_currentPane = nullptr;
    CTabPane* m_draggedPane = nullptr;
    const CTabPane* m_pressedPane = nullptr;  // only to compare

    // Of the panes in their order, and the dock's area and titles that they are for.
    std::vector<TabPlace> m_tabs;
    CRectD m_placedIn = {};
    std::vector<CString> m_placedTitles;

    TabDrop m_drop = TabDrop::None;
    CTabMenuButton m_menuButton;
};

}  // namespace Velmar
