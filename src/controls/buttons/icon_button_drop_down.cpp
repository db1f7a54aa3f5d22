/*
 * Makes an icon button that opens a menu instead of sending a command. Mouse and keyboard meet in
 * PrimaryMouseDown, which replaces the tracking of the base class, and the menu's callback keeps
 * the button pressed while the menu is up.
 */
#include "controls/buttons/icon_button_drop_down.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"

namespace Velmar {

static constexpr double kArrowWidth = 12;

void CIconButtonDropDown::DrawLabel(const CViewRegion& request, const CRectD& rect)
{
    CRectD arrowPlace = rect;
    // Only a face wider than it is high shows the icon: 30 by 20 gives it 18 and the arrow 12. A
    // square one has just the larger arrow.
    const bool hasRoomForIcon = RectHeight(rect) < RectWidth(rect);
    if (hasRoomForIcon) {
        arrowPlace.left = rect.right - kArrowWidth;
        CIconButton::DrawLabel(request, {rect.left, rect.top, arrowPlace.left, rect.bottom});
    }
    const CStateIcon& themeArrow =
        CDrawTools::Get().GetIcon(hasRoomForIcon ? kIcon_PopupDnArrowMd : kIcon_PopupDnArrowLg);
    const CPicture& picture = GetPictureOf(m_arrow.GetWidth() ? m_arrow : themeArrow);
    request.port.DrawPictureAt(picture, GetCentre(arrowPlace), 0.5, 0.5);
}

void CIconButtonDropDown::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!m_menu)
        return;
    // The callback uses this button, so the button has to outlive the menu's run.
    m_menu->PopupFrom(*this, GetBounds(), m_menuAnchor, event, [this](bool pressed) {
        SetPressed(pressed);
        if (!pressed)
            MouseExit();  // the pointer may have left while the menu was up
    });
}

bool CIconButtonDropDown::Press()
{
    if (!m_menu || !IsVisible() || !IsActive() || !IsEnabled())
        return false;
    // There is no real click here, so an event is made from the cursor.
    PrimaryMouseDown({CEventRecord::FromCursor(false), kMouseButton_Primary, kMessage_MouseDown});
    return true;
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CIconButtonDropDown> : public CPaneBuilder<CIconButton> {
public:
    CPaneBuilder()
        : CPaneBuilder<CIconButton>("CIconButtonDropDown")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        auto& button = MakeLayoutIconButton<CIconButtonDropDown>(parent, context);
        button.SetMenuPlacement(GetLayoutMenuAnchor(context));
        button.SetArrow(GetLayoutIcon(context, "arrow"));
        return &button;
    }
};

static CPaneBuilder<CIconButtonDropDown> s_iconButtonDropDownBuilder;

}  // namespace Velmar
