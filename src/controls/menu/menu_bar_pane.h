#pragma once
// The menus of a menu bar inside a window's contents, in place of the system's bar.

#include "controls/menu/menu_bar.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CMenuBarPane : public CPane {
public:
    CMenuBarPane(CView& enclosingView, const ViewPlacement& placement, const CFont& font);

    void SetMenuBar(CMenuBar* menuBar);  // not owned; null takes it away

    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

protected:
    // Who is asked for the items' state and gets the commands.
    virtual CMessenger* GetCommandTarget() { return GetCurrentTarget(); }

    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override { MouseMoved(event); }
    void MouseMoved(const CEventRecord& event) override;
    void MouseExit() override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    void ContextMouseDown(const CMouseEvent& event) override { PrimaryMouseDown(event); }

private:
    static constexpr size_t kNone = SIZE_MAX;

    double GetGap() const;                      // on either side of a title
    std::vector<CRectD> GetTitleRects() const;  // with the gaps
    size_t FindTitleAt(const CPointD& point) const;
    void DrawTitle(CSystemPort& port, const CRectD& rect, size_t index) const;
    void SetHighlight(size_t hovered, size_t open);

    CMenuBar* m_menuBar = nullptr;
    CFont m_font;
    size_t m_hovered = kNone;  // the title under the pointer
    size_t m_open = kNone;     // the one whose menu is up
};

}  // namespace Velmar
