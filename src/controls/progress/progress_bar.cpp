/*
 * Shows progress as a bar filled from the left, or as moving stripes while the value is negative.
 * SetValue limits the value, decides whether anything visible has changed and invalidates just
 * that; Draw then paints from m_value. The stripes have no timer here: they move on when SetValue
 * is called again with a negative value. CSystemProgress adds a frame, and the builders make both
 * kinds from layout texts.
 */
#include "controls/progress/progress_bar.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/time.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Velmar {

constexpr double kFrame = 2;

CProgressBar::CProgressBar(CView& enclosingView, const ViewPlacement& placement, bool hidesWhenComplete)
    : CPane(enclosingView, placement)
    , m_hidesWhenComplete(hidesWhenComplete)
{
    SetOption(kView_InvalidOnActivate, true);
}

void CProgressBar::SetValue(double value)
{
    // Only the upper end is limited: 1.5 becomes 1, while -3 stays and means that the extent is
    // unknown. NaN, as from 0 divided by 0, becomes 0.
    value = std::isnan(value) ? 0 : std::min(value, 1.0);  // nothing of nothing is done
    // The stripes are moved only if the value was negative before as well. Repeating -1 therefore
    // redraws just when Move reports a change, while going from 0.5 to -1 redraws because the
    // values differ.
    const bool hasMoved = value < 0 && m_value < 0 && m_stripes.Move(GetTimeSeconds());
    const double previous = std::exchange(m_value, value);
    if (value == previous && !hasMoved)
        return;
    // A bar that appears or disappears changes the whole pane, since the background is drawn in
    // its stead; otherwise the bar's own rectangle is enough.
    if (IsHidden(value) || IsHidden(previous))
        InvalidateVisible();
    else
        InvalidateRegion(CBRVRegion(GetBarRect()));
}

void CProgressBar::Draw(const CViewRegion& request)
{
    if (IsHidden(m_value))
        DrawEnclosingBackground(request);
    else
        DrawBar(request.port);
}

void CProgressBar::DrawBar(CSystemPort& port) const
{
    const CRectD rect = GetBarRect();
    auto& tools = CDrawTools::Get();
    if (m_value < 0) {
        const CBrush stripes(m_stripes.GetPattern(), tools.GetColour(kColour_Selection), kColour_White);
        port.DrawRect(rect, &stripes);
        return;
    }
    // With the bar from 2 to 202 and a value of 0.25, the filled part ends at 52. At 0 only the
    // rest is drawn, at 1 only the filled part.
    const double end = rect.left + RectWidth(rect) * m_value;
    const CBrush rest = GetRestBrush();
    if (end > rect.left)
        port.DrawRect({rect.left, rect.top, end, rect.bottom}, &tools.GetBrush(kBrush_Selection));
    if (rect.right > end)
        port.DrawRect({end, rect.top, rect.right, rect.bottom}, &rest);
}

CBrush CProgressBar::GetRestBrush() const
{
    return CDrawTools::Get().GetBrush(kBrush_ProgressBar);
}

CRectD CSystemProgress::GetBarRect() const
{
    // A negative growth shrinks: bounds from 0 to 100 leave the bar 2 to 98, inside the frame that
    // Draw paints.
    return GrowRect(GetBounds(), -kFrame);
}

void CSystemProgress::Draw(const CViewRegion& request)
{
    // Painted before the base decides whether the bar is hidden.
    request.port.DrawFrameBand(GetBounds(), {kFrame, kFrame, kFrame, kFrame}, GetBackgroundBrush(), true);
    CProgressBar::Draw(request);
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CProgressBar> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CProgressBar")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CProgressBar>(parent, GetLayoutPlacement(context, parent),
                                       context.GetFlag("progress_auto_hide"));
    }
};

template <>
class CPaneBuilder<CSystemProgress> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CSystemProgress")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        auto& geometry = context.geometry;
        // A size given in the layout wins, and each missing side is filled in on its own. This has
        // to precede the base's call, which works on the same geometry.
        geometry.width = geometry.width.value_or(CSystemProgress::kDefaultSize.x);
        geometry.height = geometry.height.value_or(CSystemProgress::kDefaultSize.y);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CSystemProgress>(parent, GetLayoutPlacement(context, parent),
                                          context.GetFlag("progress_auto_hide"));
    }
};

static CPaneBuilder<CProgressBar> s_progressBarBuilder;
static CPaneBuilder<CSystemProgress> s_systemProgressBuilder;

}  // namespace Velmar
