/*
 * Panes that open a menu when pressed, with builders that make them from layout texts. The base
 * pane keeps the menu, its anchor and the pressed and rollover state, but draws nothing here; the
 * flyout adds the arrow graphic and a size to match. Pointer events and the callback of the open
 * menu change the state through SetLook, which redraws when something differs.
 */
#include "controls/menu/menu_popup.h"

#include "controls/control_size.h"
#include "controls/interface_scale.h"
#include "drawing/theme/button_graphic.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

CMenuPopup::CMenuPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& anchor)
    : CPane(enclosingView, placement)
    , m_anchor(anchor)
{
}

void CMenuPopup::SetMenu(CMenu* menu)
{
    if (m_menu == menu)
        return;
    m_menu = menu;
    Redraw(false);
}

void CMenuPopup::SetLook(bool pressed, bool rollover)
{
    // Repeated events with the same state cause no redraw.
    if (m_isPressed == pressed && m_isRollover == rollover)
        return;
    m_isPressed = pressed;
    m_isRollover = rollover;
    Redraw(false);
}

void CMenuPopup::MouseEnter(const CEventRecord&)
{
    // Only the rollover changes here; whether the pane looks pressed is up to the menu's callback.
    SetLook(m_isPressed, true);
}

void CMenuPopup::MouseExit()
{
    SetLook(m_isPressed, false);
}

void CMenuPopup::PrimaryMouseDown(const CMouseEvent& event)
{
    // Without a menu a press does nothing, and the look stays as it is.
    if (!m_menu)
        return;
    // The pane looks pressed as long as the menu is up, not as long as the button is held. On
    // closing, both flags are cleared; the rollover returns with the next MouseEnter.
    m_menu->PopupFrom(*this, GetBounds(), m_anchor, event, [this](bool pressed) {
        // The pointer may have left while the menu was up.
        SetLook(pressed, pressed && m_isRollover);
    });
}

// ---- the flyout ------------------------------------------------------------------------------------------

CFlyoutPopup::CFlyoutPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& anchor,
                           bool isSmall)
    : CMenuPopup(enclosingView, placement, anchor)
    , m_isSmall(isSmall)
{
}

CPointD CFlyoutPopup::GetMinimumSize() const
{
    return CFlyoutGraphic::GetSize(m_isSmall);
}

void CFlyoutPopup::Draw(const CViewRegion& request)
{
    // The background goes first, as the graphic is drawn over it.
    DrawEnclosingBackground(request);
    // A flyout without a menu looks disabled even if the pane is enabled.
    const auto state = GetButtonDrawState(HasMenu() && IsEnabled(), IsActive(), IsPressed(), IsRollover());
    CFlyoutGraphic(GetBounds(), state, m_isSmall).Draw(request.port);
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CMenuPopup> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CMenuPopup")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CMenuPopup>(parent, GetLayoutPlacement(context, parent),
                                     GetLayoutMenuAnchor(context));
    }
};
static CPaneBuilder<CMenuPopup> s_menuPopupBuilder;

template <>
class CPaneBuilder<CFlyoutPopup> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CFlyoutPopup")
    {
    }
    // A length missing from the layout is taken from the arrow graphic, width and height
    // separately. Given and default lengths are then scaled alike, unless the view options forbid
    // it. This has to happen before the base class uses the geometry.
    void FindDefaultSize(CLayoutContext& context) override
    {
        const CPointD arrow = CFlyoutGraphic::GetSize(IsSmall(context));
        const bool isScaled = !(GetLayoutViewOptions(context) & kView_NoScaleUIForFont);
        auto& geometry = context.geometry;
        geometry.width = ScaleLength(geometry.width.value_or(arrow.x), isScaled);
        geometry.height = ScaleLength(geometry.height.value_or(arrow.y), isScaled);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CFlyoutPopup>(parent, GetLayoutPlacement(context, parent),
                                       GetLayoutMenuAnchor(context), IsSmall(context));
    }

private:
    // Used for the default size and for the pane itself, so that the space set aside fits the
    // arrow drawn in it.
    static bool IsSmall(const CLayoutContext& context)
    {
        return context.GetInteger("control_size") == kControlSize_Small;
    }
};
static CPaneBuilder<CFlyoutPopup> s_flyoutPopupBuilder;

}  // namespace Velmar
