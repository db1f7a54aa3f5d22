/*
 * Lays out and draws a strip with two icon buttons at the left and a well that takes the rest of
 * the width. The buttons are subviews made once in the constructor, while the well is no view of
 * its own: GetWellRect derives it anew for drawing, for redrawing and for the hit test. Whatever
 * changes its look, be it the zoom, the menu or the pressed state, ends in InvalidateWell, and
 * Draw then shows it.
 */
#include "controls/scroll/zoom_panel.h"

#include "controls/buttons/icon_button.h"
#include "controls/menu/menu.h"
#include "controls/scroll/scroll_bar_control.h"
#include "controls/scroll/zoom_builder.h"
#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"

namespace Velmar {

namespace {

// The well starts after two of these, so a panel 112 wide has 38 for the buttons and 74 for the
// well.
constexpr double kButtonWidth = 19;
constexpr double kArrowWidth = 17;
constexpr double kTextInset = 2;

}  // namespace

double CZoomPanel::s_defaultWidth = 112;

CZoomPanel::CZoomPanel(CView& enclosingView, const ViewPlacement& placement, bool inScrollGap)
    : CPane(enclosingView, placement)
    , m_isInScrollGap(inScrollGap)
{
    MakeButton(kZoomPanel_DecButton, 0, "ZoomMinus.png", 2);
    MakeButton(kZoomPanel_IncButton, kButtonWidth, "ZoomPlus.png", 0);
}

void CZoomPanel::MakeButton(CObjID id, double left, const char* icon, double iconOffset)
{
    // The frame is cut from the layout rectangle, so the height is that of the panel. The binding
    // lets it grow in height with the panel while the width stays at 19, on which GetWellRect
    // relies.
    CRectD frame = GetLayoutRect();
    frame.left += left;
    frame.right = frame.left + kButtonWidth;
    MakePane<CIconButton>(
        *this, ViewPlacement{.frame = frame, .binding = kBind_Left | kBind_YSizeable, .id = id},
        std::make_unique<CButtonGraphic>(ButtonStyle::None), CStateIcon(icon), CPointD{iconOffset, 0});
}

CPointD CZoomPanel::GetDefaultSize(bool inScrollGap)
{
    return inScrollGap ? CPointD{s_defaultWidth, GetScrollbarThickness()} : CPointD{s_defaultWidth + 1, 18};
}

void CZoomPanel::SetZoom(double zoom)
{
    // An owner may set the zoom as often as it likes; the same value costs no redraw.
    if (zoom == m_zoom)
        return;
    m_zoom = zoom;
    InvalidateWell();
}

void CZoomPanel::SetMenu(CMenu* menu)
{
    m_menu = menu;
    InvalidateWell();
}

CRectD CZoomPanel::GetWellRect() const
{
    CRectD well = GetLayoutRect();
    well.left += 2 * kButtonWidth;
    return well;
}

void CZoomPanel::InvalidateWell()
{
    if (IsVisible())
        InvalidateRegion(CBRVRegion(GetWellRect()));
}

CBrush CZoomPanel::GetBackgroundBrush(CPointD* origin) const
{
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_Window);
}

void CZoomPanel::Draw(const CViewRegion& request)
{
    const CRectD well = GetWellRect();
    // The enclosing background goes only around the well, which the skin paints itself.
    CBRVRegion aroundButtons = request.region;
    if (aroundButtons.Subtract(CBRVRegion(well)))
        DrawEnclosingBackground({request.port, aroundButtons});
    if (!request.region.IntersectsRect(well))
        return;

    // A panel that is enabled but not active is drawn as disabled too.
    const bool isEnabled = IsEnabled() && IsActive();
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawPopupWell(well, kArrowWidth, {.enabled = isEnabled, .pressed = m_isPressed});

    // The percent sign belongs to the localized pattern, so a language can place it differently;
    // only ^0 is replaced. A zoom of 0.5 is passed on as 50.
    CString text = CString("$$$/Velmar/ZoomPanel/ZoomStr=^0%").Localize();
    text.ReplaceArgument(0, CString::FromDouble(m_zoom * 100, 1, true));
    auto& tools = CDrawTools::Get();
    request.port.SelectPen(tools.GetPen(kPen_Text));
    // The text keeps clear of the arrow. With a well from 38 to 112 it is centred between 40 and
    // 93, not in the whole well.
    request.port.DrawTextInRect(text,
                                {well.left + kTextInset, well.top + kTextInset,
                                 well.right - kArrowWidth - kTextInset, well.bottom - kTextInset},
                                tools.GetFont(kFont_UISmall), TextAlign::Centre, TextLine::Centre,
                                isEnabled ? kText_PenColour : kText_ThemeColour);
}

void CZoomPanel::PrimaryMouseDown(const CMouseEvent& event)
{
    const CRectD well = GetWellRect();
    // Without a menu, or beside the well, a press does nothing here. The callback redraws the well
    // as the menu reports its pressed state.
    if (m_menu && CBRVRegion(well).ContainsPoint(event.position))
        m_menu->PopupFrom(*this, well, {.ofControl = {0, 0}, .ofMenu = {0, 1}}, event, [this](bool pressed) {
            m_isPressed = pressed;
            InvalidateWell();
        });
}

static CZoomBuilder<CZoomPanel> s_zoomPanelBuilder("CZoomPanel", "kZoomPanel_DefaultWidth");

}  // namespace Velmar
