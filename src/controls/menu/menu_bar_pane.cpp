/*
 * Draws the titles of a menu bar as a row inside a pane and opens their menus on a press. No
 * rectangles are stored: drawing, hit testing and opening all compute them anew from the menus'
 * current texts, so they agree with each other. Two indices, for the hovered and the open title,
 * decide the look; pointer events and the callback of an open menu change them through
 * SetHighlight, which repaints.
 */
#include "controls/menu/menu_bar_pane.h"

#include "drawing/theme/draw_tools.h"
#include "drawing/theme/frame_graphic.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

namespace {

ViewPlacement ForBar(ViewPlacement placement)
{
    // DrawTitle depends on whether the pane is active, so a change of activation has to repaint
    // it.
    placement.options |= kView_InvalidOnActivate;
    return placement;
}

}  // namespace

CMenuBarPane::CMenuBarPane(CView& enclosingView, const ViewPlacement& placement, const CFont& font)
    : CPane(enclosingView, ForBar(placement))
    , m_font(font)
{
    m_font.SetTextColor(CDrawTools::Get().GetColour(kColour_Text));
}

void CMenuBarPane::SetMenuBar(CMenuBar* menuBar)
{
    if (m_menuBar == menuBar)
        return;
    m_menuBar = menuBar;
    // The index counted the titles of the previous bar and means nothing for the new one.
    m_hovered = kNone;
    InvalidateVisible();
}

// ---- the titles ------------------------------------------------------------------------------------------

double CMenuBarPane::GetGap() const
{
    // The width of a digit serves as the unit of spacing, so the gaps grow with the font.
    return GetContext()->MeasureText("0", m_font);
}

// Starts one gap in from the left edge; each title then takes its text plus a gap on both sides
// and begins where the last one ended. With a gap of 7 and texts 30 and 40 wide in bounds from 0,
// the titles span 7 to 51 and 51 to 105. Without a menu bar the list is empty.
std::vector<CRectD> CMenuBarPane::GetTitleRects() const
{
    std::vector<CRectD> rects;
    const double gap = GetGap();
    CRectD rect = GetBounds();
    rect.right = rect.left + gap;
    for (size_t index = 0; m_menuBar && index < m_menuBar->CountMenus(); ++index) {
        rect.left = rect.right;
        rect.right += 2 * gap + GetContext()->MeasureText(m_menuBar->GetMenu(index).GetText(), m_font);
        rects.push_back(rect);
    }
    return rects;
}

size_t CMenuBarPane::FindTitleAt(const CPointD& point) const
{
    const auto rects = GetTitleRects();
    const auto title = std::ranges::find_if(
        rects, [&](const CRectD& rect) { return CBRVRegion(rect).ContainsPoint(point); });
    return title == rects.end() ? kNone : title - rects.begin();
}

void CMenuBarPane::SetHighlight(size_t hovered, size_t open)
{
    // Pointer moves within one title arrive here often; they cause no repaint.
    if (m_hovered == hovered && m_open == open)
        return;
    m_hovered = hovered;
    m_open = open;
    InvalidateVisible();
}

// ---- look ------------------------------------------------------------------------------------------------

CBrush CMenuBarPane::GetBackgroundBrush(CPointD* origin) const
{
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_Window);
}

void CMenuBarPane::Draw(const CViewRegion& request)
{
    const CBrush background = GetBackgroundBrush();
    request.port.DrawRegion(request.region, &background);
    const auto rects = GetTitleRects();
    for (size_t index = 0; index < rects.size(); ++index)
        DrawTitle(request.port, rects[index], index);
}

void CMenuBarPane::DrawTitle(CSystemPort& port, const CRectD& rect, size_t index) const
{
    // There is a menu bar here, since without one there are no rectangles to draw.
    const CMenu& menu = m_menuBar->GetMenu(index);
    const bool isLive = IsActive() && IsEnabled();
    // In an inactive or disabled pane no title gets a frame, whatever the indices say.
    const bool isOpen = isLive && index == m_open;
    if (isOpen || (isLive && index == m_hovered)) {
        const CRectD frame = {rect.left, rect.top + 1, rect.right, rect.bottom - 1};
        port.DrawGraphic(CFrameGraphic(frame, isOpen ? kFrameIn3D : kFrameOut3D));
    }
    // The text of an open title moves right and down by 1, along with the sunken frame. In a row
    // 23 high with a font height of 15 it starts at 4, or at 5 while open.
    const double shift = isOpen ? 1 : 0;
    const double top = (rect.top + rect.bottom - port.GetFontMetrics(m_font).GetHeight()) / 2;
    // A title whose menu is up is drawn plainly even if that menu is disabled.
    const bool looksEnabled = isOpen || (isLive && menu.IsEnabled());
    port.DrawText(menu.GetText(), {rect.left + GetGap() + shift, top + shift}, m_font, TextAlign::Left,
                  TextLine::Top, looksEnabled ? kText_Plain : kText_ThemeColour);
}

// ---- the pointer -----------------------------------------------------------------------------------------

void CMenuBarPane::MouseMoved(const CEventRecord& event)
{
    SetHighlight(FindTitleAt(event.position), m_open);
}

void CMenuBarPane::MouseExit()
{
    SetHighlight(kNone, m_open);
}

void CMenuBarPane::PrimaryMouseDown(const CMouseEvent& event)
{
    const size_t index = FindTitleAt(event.position);
    if (index == kNone)
        return;
    CRectD title = GetTitleRects()[index];
    title.bottom += 1;
    // The callback tells when the menu goes up and down. The index is captured by value because
    // the pointer may be over another title by then. On closing, the hover is cleared too, and the
    // next pointer move finds it again.
    m_menuBar->GetMenu(index).PopupFrom(
        *this, title, {}, event,
        [this, index](bool isOpen) {
            if (isOpen)
                SetHighlight(m_hovered, index);
            else
                SetHighlight(kNone, kNone);
        },
        GetCommandTarget());
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CMenuBarPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CMenuBarPane")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        // These sizes hold only where the layout gives none, and must be filled in before the base
        // class works with the geometry.
        context.geometry.width = context.geometry.width.value_or(100);
        context.geometry.height = context.geometry.height.value_or(23);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        // A font set for menu bars takes precedence over the general one for controls.
        const char* font = context.HasProperty("menu_bar_font") ? "menu_bar_font" : "control_font";
        return &MakePane<CMenuBarPane>(parent, GetLayoutPlacement(context, parent),
                                       GetLayoutFont(context, font));
    }
};
static CPaneBuilder<CMenuBarPane> s_menuBarPaneBuilder;

}  // namespace Velmar
