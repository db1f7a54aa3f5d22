/*
 * Ties a scrollable pane to the scroller around it. On construction the pane gives its id to the
 * nearest scroller; later it has the bars updated when its content rectangle is set, and sends a
 * CScrollMessage up when it has scrolled. The wheel is turned into a new scroll position here.
 */
#include "controls/scroll/scroll_pane.h"

#include "controls/scroll/scroll_message.h"
#include "controls/scroll/scroller.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

CScrollPane::CScrollPane(CView& enclosingView, const ViewPlacement& placement)
    : CPane(enclosingView, placement)
{
    // While this constructor runs, virtual calls stop at this class: a derived pane's own
    // GetScrollSteps takes effect only at a later update of the bars.
    AttachToScroller();
}

CScroller* CScrollPane::FindScroller() const
{
    CView* view = GetEnclosingView();
    while (view && !dynamic_cast<CScroller*>(view))
        view = view->GetEnclosingView();
    // The loop ends at a scroller or at null, so the static_cast holds for both.
    return static_cast<CScroller*>(view);
}

void CScrollPane::AttachToScroller()
{
    if (CScroller* scroller = FindScroller())
        scroller->SetScrolledPaneId(GetId());
}

// ---- scrolling -------------------------------------------------------------------------------------------

CScrollPane::Steps CScrollPane::GetScrollSteps() const
{
    constexpr double kLine = 16;
    const CPointD size = GetBoundsSize();
    // A page is one line less than the pane, so that 16 units stay in sight: 184 in a pane of 200.
    // It never gets smaller than a line; a pane of 20 still steps by 16.
    return {{kLine, kLine}, {std::max(size.x - kLine, kLine), std::max(size.y - kLine, kLine)}};
}

void CScrollPane::SetContentRectAt(const CRectD& rect, const CPointD& point, double anchorX, double anchorY,
                                   bool invalidate)
{
    // The content has to be set first, as the bars take their range from it.
    CPane::SetContentRectAt(rect, point, anchorX, anchorY, invalidate);
    if (CScroller* scroller = FindScroller())
        scroller->UpdateScrollBars();
}

void CScrollPane::ScrollChanged(const CPointD& delta)
{
    CScrollMessage message(this, GetId(), delta, GetScrollPosition(), GetScrollRange(), GetBoundsSize());
    PassOtherUp(message);
}

// Returns false when the pane can't scroll at all, so that the wheel is left to others. Otherwise
// it returns true, even if the position is already at an end.
bool CScrollPane::WheelHook(const CEventRecord& event, int32_t axis, int32_t amount)
{
    const CPointD range = GetScrollRange();
    if (!IsEnabled() || !IsActive() || (range.x <= 0 && range.y <= 0))
        return false;
    const Steps steps = GetScrollSteps();
    const CPointD step = event.modifiers & kModifier_Page ? steps.page : steps.line;
    CPointD distance = {step.x * amount, step.y * amount};
    // May change the axes as well as the distance, so the axes are looked at only afterwards.
    AdjustWheelScroll(distance, axis, event);
    CPointD position = GetScrollPosition();
    if (axis & kWheel_Horizontal)
        position.x += distance.x;
    if (axis & kWheel_Vertical)
        position.y += distance.y;
    ScrollTo(position, true, false);
    return true;
}

// ---- drawing ---------------------------------------------------------------------------------------------

CBrush CScrollPane::GetBackgroundBrush(CPointD* origin) const
{
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_Field);
}

void CScrollPane::Draw(const CViewRegion& request)
{
    const CBrush brush = GetBackgroundBrush();
    request.port.DrawRegion(request.region, &brush);
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CScrollPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CScrollPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CScrollPane>(parent, GetLayoutPlacement(context, parent));
    }
};
static CPaneBuilder<CScrollPane> s_scrollPaneBuilder;

}  // namespace Velmar
