/*
 * Keeps the pressed and hovered state of the menu button and has it redrawn when that changes. The
 * button is no view and doesn't know its place, so the bar's view passes the rectangle with every
 * call that needs it.
 */
#include "sheets/tabs/tab_menu_button.h"

#include "controls/menu/menu.h"
#include "drawing/theme/draw_tools.h"

namespace Velmar {

void CTabMenuButton::SetState(const CRectD& rect, bool pressed, bool hovered)
{
    if (pressed == m_isPressed && hovered == m_isHovered)
        return;
    m_isPressed = pressed;
    m_isHovered = hovered;
    if (m_bar.IsVisible())
        m_bar.InvalidateRegion(CBRVRegion(rect));
}

void CTabMenuButton::PointerMoved(const CRectD& rect, const CMenu* menu, const CPointD& point)
{
    SetState(rect, m_isPressed, menu && CBRVRegion(rect).ContainsPoint(point));
}

bool CTabMenuButton::Press(const CRectD& rect, CMenu* menu, CMessenger& tab, const CMouseEvent& event)
{
    if (!menu || !CBRVRegion(rect).ContainsPoint(event.position))
        return false;
    CMessenger* target = tab.IsInTargetChain() ? CMessenger::GetCurrentTarget() : &tab;
    // The callback refers to this call's own arguments, so it must not be called after Press has
    // returned. It also clears the hover, which comes back with the next PointerMoved.
    menu->PopupFrom(
        m_bar, {rect.left + 1, rect.top, rect.right, rect.bottom}, {}, event,
        [&](bool pressed) { SetState(rect, pressed, false); }, target);
    return true;
}

const CPicture& CTabMenuButton::GetPictureOf(const CStateIcon& icon) const
{
    return icon.GetPictureFor(m_bar.IsEnabled(), m_bar.IsActive(), m_isPressed, m_isHovered);
}

void CTabMenuButton::Draw(CSystemPort& port, const CRectD& rect, const CBrush& brush) const
{
    CDrawTools& tools = CDrawTools::Get();
    // The shape reaches further left than the button: for a button from 182 to 200 it begins at
    // 163, and the icon in it at 185.
    const CRectD shape = {rect.right - kShapeWidth, rect.top + 3, rect.right, rect.bottom};
    port.DrawPictureMask(tools.GetIcon(kIcon_Tb2FlyoutShapeFill).GetPicture(CStateIcon::kNormal), shape,
                         brush);
    port.DrawPicture(tools.GetIcon(kIcon_Tb2FlyoutShape).GetPicture(CStateIcon::kNormal), shape);
    port.DrawPictureAt(GetPictureOf(tools.GetIcon(kIcon_Tb2OptionFlyout)), {shape.left + 22, shape.top + 2},
                       0, 0);
}

}  // namespace Velmar
