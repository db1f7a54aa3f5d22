#pragma once
// The small control under a preview: a button to zoom out and one to zoom in, and the zoom in percent, which
// pops up a menu. It changes no zoom itself: its owner hears of the buttons and of the menu's commands, and
// sets what is shown.

#include "windows/pane/pane.h"

namespace Velmar {

class CMenu;

class CZoomPanel : public CPane {
public:
    // In a scroll gap it is as high as the scroll bar beside it.
    CZoomPanel(CView& enclosingView, const ViewPlacement& placement, bool inScrollGap = false);

    double GetZoom() const { return m_zoom; }
    void SetZoom(double zoom);  // 1 shows 100.0%
    CMenu* GetMenu() const { return m_menu; }
    void SetMenu(CMenu* menu);  // not owned; null takes it away

    // Of panels made from then on, and in layouts.
    static void SetDefaultWidth(double width) { s_defaultWidth = width; }
    static CPointD GetDefaultSize(bool inScrollGap);

    CPointD GetMinimumSize() const override { return GetDefaultSize(m_isInScrollGap); }
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

protected:
    void Draw(const CViewRegion& request) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;

private:
    void MakeButton(CObjID id, double left, const char* icon, double iconOffset);
    CRectD GetWellRect() const;
    void InvalidateWell();

    static double s_defaultWidth;

    double m_zoom = 1;
    CMenu* m_menu = nullptr;
    bool m_isInScrollGap;
    bool m_isPressed = false;  // while the menu is up
};

}  // namespace Velmar
