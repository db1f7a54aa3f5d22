#include "controls/choice/well_popup.h"

#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/track/view_tracker.h"

namespace Velmar {

namespace {

constexpr double kArrowWidth = 19;
constexpr double kWellEnd = 17;  // from the right edge: well and arrow share their border
constexpr double kFrame = 2;
constexpr DWORD kPressTime = 200;  // in milliseconds, for a press without the mouse

}  // namespace

CWellPopup::CWellPopup(CView& enclosingView, const ViewPlacement& placement, const MenuAnchor& menuAnchor)
    : CPane(enclosingView, placement)
    , m_menuAnchor(menuAnchor)
{
}

CRectD CWellPopup::GetWellRect() const
{
    CRectD well = GetBounds();
    well.right -= kWellEnd;
    return well;
}

// ---- look ------------------------------------------------------------------------------------------------

void CWellPopup::SetPressed(bool pressed)
{
    if (m_isPressed == pressed)
        return;
    m_isPressed = pressed;
    InvalidateVisible();
}

void CWellPopup::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawPopupWell(GetBounds(), kArrowWidth,
                       {.enabled = IsEnabled() && IsActive(), .pressed = m_isPressed});
    DrawSample(request.port, GrowRect(GetWellRect(), -kFrame));
}

void CWellPopup::DrawSample(CSystemPort& port, const CRectD& rect)
{
    port.DrawRect(rect, &CDrawTools::Get().GetBrush(kBrush_White));
}

// ---- the mouse -------------------------------------------------------------------------------------------

void CWellPopup::PrimaryMouseDown(const CMouseEvent& event)
{
    const CRectD well = GetWellRect();
    if (CBRVRegion(well).ContainsPoint(event.position)) {
        if (IsActive() && IsEnabled())
            CViewTracker::Start(*this, event);
    } else if (m_menu) {
        m_menu->PopupFrom(*this, well, m_menuAnchor, event, [this](bool pressed) { SetPressed(pressed); });
    }
}

bool CWellPopup::TrackBegin(CViewTracker&)
{
    SetPressed(true);
    return true;
}

bool CWellPopup::TrackStep(CViewTracker& tracker, bool, bool)
{
    SetPressed(CBRVRegion(GetWellRect()).ContainsPoint(tracker.GetCurrentEvent().position));
    return true;
}

void CWellPopup::TrackEnd(CViewTracker& tracker, bool cancelled)
{
    const bool isClick = m_isPressed && !cancelled;
    SetPressed(false);
    if (isClick)
        SendCommand(tracker.GetCurrentEvent().modifiers, tracker.GetCurrentEvent().time);
}

bool CWellPopup::Press()
{
    if (!IsVisible() || !IsActive() || !IsEnabled())
        return false;
    m_isPressed = true;
    RedrawVisible(true);
    Sleep(kPressTime);
    SetPressed(false);
    SendCommand(GetModifierState(true), CProcess::Current()->GetLastMessageTime());
    return true;
}

void CWellPopup::SendCommand(uint32_t modifiers, double time)
{
    CCommandMessage message(this, modifiers, time, GetId());
    PassCommandUp(message);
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
