/*
 * Sizes and creates plain, framed and MDI panes for layout texts. Three static objects enter
 * themselves in the table of builders while the module loads, so nothing here refers to them
 * again. FindDefaultSize changes the geometry in the context; Build only reads the context, makes
 * the pane in its parent and returns a pointer to it.
 */
#include "layout/build/pane_builder.h"

#include "layout/build/layout_properties.h"
#include "windows/mdi/mdi_pane.h"
#include "windows/pane/frame_pane.h"

namespace Velmar {

template <>
class CPaneBuilder<CMDIPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CMDIPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CMDIPane>(parent, GetLayoutPlacement(context, parent));
    }
};

static CPaneBuilder<CPane> s_paneBuilder;
static CPaneBuilder<CFramePane> s_framePaneBuilder;
static CPaneBuilder<CMDIPane> s_mdiPaneBuilder;

void CPaneBuilder<CPane>::FindDefaultSize(CLayoutContext& context)
{
    auto& geometry = context.geometry;
    const auto& cushion = geometry.cushion;
    if (geometry.width)
        *geometry.width += cushion.GetLeft() + cushion.GetRight();
    if (geometry.height)
        *geometry.height += cushion.GetTop() + cushion.GetBottom();
}

CPane* CPaneBuilder<CPane>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CPane>(parent, GetLayoutPlacement(context, parent));
}

void CPaneBuilder<CFramePane>::FindDefaultSize(CLayoutContext& context)
{
    const auto frameStyle = static_cast<uint32_t>(context.GetInteger("frame_style"));
    const auto band = CFramePane::GetFrameThickness(frameStyle, GetLayoutSides(context, "frame_size"));

    auto& geometry = context.geometry;
    // Without a width the pane is as wide as its frame alone: 2 on the left and 2 on the right
    // make 4, and cushions of 3 on each side then make it 10.
    geometry.width = geometry.width.value_or(band.left + band.right);
    geometry.height = geometry.height.value_or(band.top + band.bottom);

    auto& margin = geometry.margin;
    margin.left = margin.GetLeft(band.left);
    margin.top = margin.GetTop(band.top);
    margin.right = margin.GetRight(band.right);
    margin.bottom = margin.GetBottom(band.bottom);

    // Has to come last, as it adds cushions only to sizes that are set. Called first, it would
    // pass over a missing width.
    CPaneBuilder<CPane>::FindDefaultSize(context);
}

CPane* CPaneBuilder<CFramePane>::Build(CView& parent, const CLayoutContext& context)
{
    // The same two properties that FindDefaultSize measures, so that the room left matches the
    // frame.
    const auto frameStyle = static_cast<uint32_t>(context.GetInteger("frame_style"));
    return &MakePane<CFramePane>(parent, GetLayoutPlacement(context, parent), frameStyle,
                                 GetLayoutSides(context, "frame_size"));
}

}  // namespace Velmar
