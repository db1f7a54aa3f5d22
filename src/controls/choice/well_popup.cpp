/*
 * Draws a well with an arrow beside it and splits presses between the two. A press in the well
 * goes on to the button code of the base class, and one elsewhere pops up the menu, if one is set.
 * GetWellRect serves the sample, the mouse test and the menu's place alike, so these can't drift
 * apart.
 */
#include "controls/choice/well_popup.h"

#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "windows/track/view_tracker.h"

namespace Velmar {

namespace {

constexpr double kArrowWidth = 19;
constexpr double kWellEnd = 17;  // from the right edge: well and arrow share their border
// The shared border is this wide, 19 - 17 = 2, so the three values have to change together.
constexpr double kFrame = 2;

}  // namespace

CWellPopup::CWellPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& menuAnchor)
    : CCustomButton(enclosingView, placement)
    , m_menuAnchor(menuAnchor)
{
}

CRectD CWellPopup::GetWellRect() const
{
    CRectD well = GetBounds();
    well.right -= kWellEnd;
    return well;
}

bool CWellPopup::IsInWell(const CPointD& point) const
{
    return CBRVRegion(GetWellRect()).ContainsPoint(point);
}

void CWellPopup::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawPopupWell(GetBounds(), kArrowWidth,
                       {.enabled = IsEnabled() && IsActive(), .pressed = IsPressed()});
    // After the skin, which would otherwise cover it. Of bounds 60 wide the well takes 43, and the
    // sample 43 - 2 * 2 = 39.
    DrawSample(request.port, GrowRect(GetWellRect(), -kFrame));
}

void CWellPopup::DrawSample(CSystemPort& port, const CRectD& rect)
{
    port.DrawRect(rect, &CDrawTools::Get().GetBrush(kBrush_White));
}

void CWellPopup::PrimaryMouseDown(const CMouseEvent& event)
{
    if (IsInWell(event.position))
        CCustomButton::PrimaryMouseDown(event);
    else if (m_menu)
        m_menu->PopupFrom(*this, GetWellRect(), m_menuAnchor, event,
                          [this](bool pressed) { SetPressed(pressed); });
}

bool CWellPopup::TrackStep(CViewTracker& tracker, bool, bool)
{
    // While the button is held, it looks pressed only with the mouse in the well: over the arrow
    // it comes up again, though that is still within the control.
    SetPressed(IsInWell(tracker.GetCurrentEvent().position));
    return true;
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CWellPopup> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CWellPopup")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CWellPopup>(parent, GetLayoutPlacement(context, parent),
                                     GetLayoutMenuAnchor(context));
    }
};
static CPaneBuilder<CWellPopup> s_wellPopupBuilder;

}  // namespace Velmar
