#pragma once
// Panes behind tabs: the user chooses by a click which of them shows. The bar has a tab for each tabbed pane
// in it, either with its title, or with its icon and the title of the current one below. The supervisors get
// a value message of the kind kValue_Committed when another pane shows.
//
//     CTabbedFrame(placement: place_offscreen, case_id: 'Example/Colour') {  // so that they lie in one place
//         CTabbedPane(title: 'Colour', view_id: 'Example/Colour', margin: 8) { ... }
//         CTabbedPane(title: 'Shape', view_id: 'Example/Shape', margin: 8) { ... }
//     }

#include "controls/switch/switch_pane.h"
#include "imaging/picture/state_icon.h"
#include "sheets/tabs/tab_menu_button.h"
#include "sheets/tabs/tab_row.h"
#include "windows/tips/tip.h"

namespace Velmar {

class CTabbedPane : public CCasePane {
public:
    // The title may be a localisation key.
    CTabbedPane(CView& enclosingView, const ViewPlacement& placement, const CString& title,
                const CStateIcon& icon = {});
    ~CTabbedPane() override;

    void SetTitle(const CString& title) override;
    const CStateIcon& GetIcon() const { return m_icon; }
    void SetIcon(const CStateIcon& icon);
    CMenu* GetMenu() const { return m_menu; }
    void SetMenu(CMenu* menu) { m_menu = menu; }  // not owned; the bar has a button for it

    bool IsInBar() const { return m_isInBar; }

    const CTip& GetTabTip() const;  // its own, else the title
    void GetTipText(const CTip&, CString& text) const override { text = GetTitle(); }
    CRectD GetTipRect(const CTip& tip) const override;

protected:
    void ShowTip(const CEventRecord&) override { CTip::HideActive(); }  // tips are for the tab

private:
    friend class CTabbedFrame;

    void TabChanged();

    CStateIcon m_icon;
    CMenu* m_menu = nullptr;
    CTip m_titleTip;
    bool m_isInBar = true;
};

// The values of "tab_style".
enum class TabStyle : int32_t { Titles = 0, Icons = 1 };

struct TabFonts {
    CFont label;
    CFont selected;  // of the current tab; tabs are as wide as it needs
};

class CTabbedFrame : public CSwitchPane {
public:
    CTabbedFrame(CView& enclosingView, const ViewPlacement& placement, CObjID firstPane, TabStyle style,
                 const TabFonts& fonts);

    CTabbedPane* GetCurrentTab() const { return dynamic_cast<CTabbedPane*>(GetCurrentCase()); }
    void SelectTab(CObjID id);  // reports it
    // Takes a tab out of the bar or puts it back. In the place of the current one its neighbour shows.
    void SetTabInBar(CTabbedPane& tab, bool inBar);

    void SetFonts(const TabFonts& fonts);
    void InvalidateLayout();  // the tabs get other widths

    CRectD GetTabRect(const CTabbedPane& tab);  // empty when it isn't in the bar
    CRectD GetInteriorRect(uint32_t part) const override;
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

    static double GetBarHeight(TabStyle style, CSystemPort& port, const CFont& selectedFont);

protected:
    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override { MouseMoved(event); }
    void MouseMoved(const CEventRecord& event) override;
    void MouseExit() override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void TrackFinish(CViewTracker& tracker) override;
    void ShowTip(const CEventRecord& event) override;

private:
    std::vector<CTabbedPane*> GetTabs() const;  // in the bar
    void PlaceTabs();
    size_t FindCurrentTab() const;  // its place in the row
    CTabbedPane* FindTabUnder(const CPointD& point);
    void SetHotTab(const CTabbedPane* tab);

    CRectD GetFrameInside() const;
    CRectD GetBarRect() const;
    CRectD GetMenuButtonRect() const;
    CMenu* GetCurrentMenu() const;

    void DrawTitleBar(CSystemPort& port);
    void DrawTitleTab(CSystemPort& port, size_t index, bool isCurrent);
    void DrawIconBar(CSystemPort& port);
    void DrawIconTab(CSystemPort& port, size_t index, bool isCurrent);
    void DrawBody(CSystemPort& port, const CRectD& body);

    TabStyle m_style;
    TabFonts m_fonts;
    double m_barHeight;

    // The tabs as they were last placed, and where.
    std::vector<CTabbedPane*> m_tabs;
    std::vector<TabPlace> m_places;
    CRectD m_placedIn = {};

    const CTabbedPane* m_pressedTab = nullptr;  // only to compare, as the next one
    const CTabbedPane* m_hotTab = nullptr;
    CTabMenuButton m_menuButton;
};

}  // namespace Velmar
