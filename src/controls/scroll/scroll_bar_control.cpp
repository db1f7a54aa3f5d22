/*
 * Holds what scroll bars share whichever way they are drawn: thickness, direction, default size in
 * layouts, and a page and increments beside the slider's values. New values pass through
 * SetValuesAndPage, which clamps and stores them and then has the derived bar show them through
 * ValuesChanged.
 */
#include "controls/scroll/scroll_bar_control.h"

#include "foundation/math/rectangles.h"
#include "layout/build/layout_context.h"

namespace Velmar {

double GetScrollbarThickness(uint32_t style)
{
    switch (style) {
    case kScrollbarStyle_Flat:
        return 15;
    case kScrollbarStyle_FlatMini:
        return 11;
    default:
        return 16;
    }
}

bool IsVerticalBar(uint32_t orientation, const CRectD& frame)
{
    if (orientation == kControlOrient_Horizontal || orientation == kControlOrient_Vertical)
        return orientation == kControlOrient_Vertical;
    // A square frame makes a horizontal bar.
    return RectHeight(frame) > RectWidth(frame);
}

// Fills in only what the layout left open. A horizontal bar 16 thick becomes 64 by 16; without an
// orientation both sides get the thickness.
void SetDefaultBarSize(CLayoutContext& context, double thickness)
{
    const int32_t orientation = context.GetInteger("slider_orientation");
    auto& geometry = context.geometry;
    if (!geometry.width)
        geometry.width = orientation == kControlOrient_Horizontal ? kScrollbarMinimumLength : thickness;
    if (!geometry.height)
        geometry.height = orientation == kControlOrient_Vertical ? kScrollbarMinimumLength : thickness;
}

ScrollbarValues GetLayoutScrollbarValues(const CLayoutContext& context)
{
    const ScrollbarValues usual;
    return {.slider = GetLayoutSliderValues(context),
            .page = context.GetDouble("scroll_page", usual.page),
            .buttonIncrement = context.GetDouble("scroll_button_increment", usual.buttonIncrement),
            .pageIncrement = context.GetDouble("scroll_page_increment", usual.pageIncrement)};
}

// ValuesChanged can't be called yet, so a derived bar has to show its first values itself.
CScrollbarControl::CScrollbarControl(const ScrollbarValues& values)
    : CSliderControl(values.slider.Clamped())
    , m_page(values.page)
    , m_buttonIncrement(values.buttonIncrement)
    , m_pageIncrement(values.pageIncrement)
{
}

void CScrollbarControl::SetValuesAndPage(const SliderValues& values, double page)
{
    const SliderValues clamped = values.Clamped();
    // Compared after clamping, so that values which come to the same don't cause a repaint.
    if (clamped == m_values && page == m_page)
        return;
    m_values = clamped;
    m_page = page;
    ValuesChanged();
}

}  // namespace Velmar
