/*
 * Lays out tool buttons in cells of a fixed size and draws a divider along one side if asked to.
 * GetGrid turns the columns, rows and frame into the grid's measures; both the constructor and the
 * layout builder go through it, so a pane of default size is computed from the same cells that it
 * will arrange.
 */
#include "controls/tool/tool_grid.h"

#include "controls/interface_scale.h"
#include "drawing/theme/frame_graphic.h"
#include "layout/build/layout_properties.h"

namespace Velmar {

// The side with the divider takes 4 at the left or top but 3 at the right or bottom, the opposite
// side nothing and the other two 1 each. Without a divider there is no frame at all.
static CRectD GetFrameSize(ToolFrame frame)
{
    switch (frame) {
    case kToolFrame_LDiv:
        return {4, 1, 0, 1};
    case kToolFrame_TDiv:
        return {1, 4, 1, 0};
    case kToolFrame_RDiv:
        return {0, 1, 3, 1};
    case kToolFrame_BDiv:
        return {1, 0, 1, 3};
    default:
        return {};
    }
}

// Static because it is needed before there is a grid pane: for the base class's constructor and
// for the default size. An unscaled cell is 3 wider and 3 higher than the 26 by 22 of a tool
// button.
PaneGrid CToolGrid::GetGrid(int32_t columns, int32_t rows, ToolFrame frame, bool isScaled)
{
    constexpr CPointD kCell = {29, 25};
    return {.frameSize = GetFrameSize(frame),
            .columns = columns,
            .rows = rows,
            .cellSize =
                isScaled ? CPointD{ScaleLength(kCell.x, true, 0), ScaleLength(kCell.y, true, 0)} : kCell,
            .cellSpacing = {1, 1}};
}

CToolGrid::CToolGrid(CView& enclosingView, const ViewPlacement& placement, int32_t columns, int32_t rows,
                     ToolFrame frame)
    : CGridPane(enclosingView, placement,
                GetGrid(columns, rows, frame, !(placement.options & kView_NoScaleUIForFont)))
    , m_frame(frame)
{
}

void CToolGrid::Draw(const CViewRegion& request)
{
    CGridPane::Draw(request);
    // The divider graphics have to follow one another in the order of ToolFrame: kToolFrame_LDiv
    // gives kDividerLeft + 0, kToolFrame_BDiv gives kDividerLeft + 3.
    if (m_frame != kToolFrame_Normal)
        CFrameGraphic(GetBounds(), kDividerLeft + static_cast<uint32_t>(m_frame - kToolFrame_LDiv))
            .Draw(request.port);
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CToolGrid> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CToolGrid")
    {
    }

    void DefineConstants(CLayoutProperties& layout) override
    {
        layout.SetInteger("kToolFrame_Normal", kToolFrame_Normal);
        layout.SetInteger("kToolFrame_LDiv", kToolFrame_LDiv);
        layout.SetInteger("kToolFrame_TDiv", kToolFrame_TDiv);
        layout.SetInteger("kToolFrame_RDiv", kToolFrame_RDiv);
        layout.SetInteger("kToolFrame_BDiv", kToolFrame_BDiv);
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const PaneGrid cells = GetLayoutGrid(context);
        const bool isScaled = !(GetLayoutViewOptions(context) & kView_NoScaleUIForFont);
        // Takes the same scaling option into account as the constructor does; otherwise the
        // default size would be that of other cells.
        const CPointD size =
            CToolGrid::GetGrid(cells.columns, cells.rows, GetFrame(context), isScaled).GetPaneSize();
        context.geometry.width = context.geometry.width.value_or(Floor(size.x));
        context.geometry.height = context.geometry.height.value_or(Floor(size.y));
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        const PaneGrid cells = GetLayoutGrid(context);
        return &MakePane<CToolGrid>(parent, GetLayoutPlacement(context, parent), cells.columns, cells.rows,
                                    GetFrame(context));
    }

private:
    static ToolFrame GetFrame(const CLayoutContext& context)
    {
        return static_cast<ToolFrame>(context.GetInteger("tool_frame"));
    }
};
static CPaneBuilder<CToolGrid> s_toolGridBuilder;

}  // namespace Velmar
