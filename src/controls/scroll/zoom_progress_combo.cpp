#include "controls/scroll/zoom_progress_combo.h"

#include "controls/progress/progress_bar.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

namespace Velmar {

double CZoomProgressCombo::s_defaultWidth = 120;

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
    const double middle = layout.left + CZoomPanel::GetDefaultSize(inScrollGap).x;
    const double top = layout.top + 2;
    m_zoomPanel =
        &MakePane<CZoomPanel>(*this,
                              ViewPlacement{.frame = {layout.left, layout.top, middle, layout.bottom},
                                            .binding = kBind_Left | kBind_YSizeable,
                                            .id = kZoomProgressCombo_Zoom},
                              inScrollGap);
    m_progress = &MakePane<CSystemProgress>(
        *this,
        ViewPlacement{.frame = {middle + 1, top, layout.right - 1, top + CSystemProgress::kDefaultSize.y},
                      .binding = kBind_Top | kBind_XSizeable,
                      .id = kZoomProgressCombo_Progress});
}

CPointD CZoomProgressCombo::GetDefaultSize(bool inScrollGap)
{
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
    CView::Draw(request);
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CZoomProgressCombo> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CZoomProgressCombo")
    {
    }
    void DefineConstants(CLayoutContext& context) override
    {
        context.DefineConstant("kZoomCombo_DefaultWidth",
                               static_cast<int32_t>(CZoomProgressCombo::GetDefaultSize(true).x));
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        const CPointD size = CZoomProgressCombo::GetDefaultSize(context.GetFlag("in_scroll_gap"));
        context.geometry.width = context.geometry.width.value_or(size.x);
        context.geometry.height = context.geometry.height.value_or(size.y);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CZoomProgressCombo>(parent, GetLayoutPlacement(context, parent),
                                             context.GetFlag("in_scroll_gap"));
    }
};
static CPaneBuilder<CZoomProgressCombo> s_zoomProgressComboBuilder;

}  // namespace Velmar
