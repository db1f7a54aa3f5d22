/*
 * Puts a zoom panel and a progress bar side by side in one pane. The constructor makes both as
 * subviews: the zoom panel keeps its default width at the left, and the bar takes what is left and
 * stretches with the pane. The pane itself adds just a background and a default size that is built
 * on the zoom panel's.
 */
#include "controls/scroll/zoom_progress_combo.h"

#include "controls/progress/progress_bar.h"
#include "controls/scroll/zoom_builder.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"

namespace Velmar {

double CZoomProgressCombo::s_defaultWidth = 120;

// The base class gets the placement in the initializer list, so the option has to be added to a
// copy before that. Options the caller has set are kept.
static ViewPlacement ForTargets(ViewPlacement placement)
{
    placement.options |= kView_Target;
    return placement;
}

CZoomProgressCombo::CZoomProgressCombo(CView& enclosingView, const ViewPlacement& placement, bool inScrollGap)
    : CPane(enclosingView, ForTargets(placement))
    , m_isInScrollGap(inScrollGap)
{
    const CRectD& layout = GetLayoutRect();
    // Where the zoom panel ends and the bar begins. In a scroll gap with the default widths it is
    // 112 from the left, and the bar of a combo 232 wide runs from 113 to 231.
    const double middle = layout.left + CZoomPanel::GetDefaultSize(inScrollGap).x;
    const double top = layout.top + 2;
    m_zoomPanel =
        &MakePane<CZoomPanel>(*this,
                              ViewPlacement{.frame = {layout.left, layout.top, middle, layout.bottom},
                                            .binding = kBind_Left | kBind_YSizeable,
                                            .id = kZoomProgressCombo_Zoom},
                              inScrollGap);
    // The height is the bar's own default, and only the width follows the pane. The zoom panel
    // does the reverse, so extra width goes to the bar alone.
    m_progress = &MakePane<CSystemProgress>(
        *this,
        ViewPlacement{.frame = {middle + 1, top, layout.right - 1, top + CSystemProgress::kDefaultSize.y},
                      .binding = kBind_Top | kBind_XSizeable,
                      .id = kZoomProgressCombo_Progress});
}

CPointD CZoomProgressCombo::GetDefaultSize(bool inScrollGap)
{
    // Only the width is added. Outside a scroll gap the defaults give 113 + 120 = 233, with the
    // zoom panel's height of 18.
    return CZoomPanel::GetDefaultSize(inScrollGap) + CPointD{s_defaultWidth, 0};
}

CBrush CZoomProgressCombo::GetBackgroundBrush(CPointD* origin) const
{
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_Window);
}

void CZoomProgressCombo::Draw(const CViewRegion& request)
{
    // Calls CView directly and so passes over any drawing of CPane.
    CView::Draw(request);
}

static CZoomBuilder<CZoomProgressCombo> s_zoomProgressComboBuilder("CZoomProgressCombo",
                                                                   "kZoomCombo_DefaultWidth");

}  // namespace Velmar
