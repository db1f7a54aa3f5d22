/*
 * Works out how large a pane of equal cells is and where each cell lies, and builds such panes
 * from layout texts. GetPaneSize and GetCellRect count frame, cells and spacing in the same way,
 * so a pane of default size just holds its grid. Subviews reach their cells by number through
 * GetInteriorRect.
 */
#include "controls/grid/grid_pane.h"

#include "layout/build/layout_properties.h"

namespace Velmar {

CPointD PaneGrid::GetPaneSize() const
{
    // Spacing lies between cells only, hence one less than there are cells: 3 columns of 20,
    // spaced by 4 in a frame of 2, need 2 + 2 + 60 + 8 = 72.
    return {frameSize.left + frameSize.right + cellSize.x * columns + cellSpacing.x * (columns - 1),
            frameSize.top + frameSize.bottom + cellSize.y * rows + cellSpacing.y * (rows - 1)};
}

CRectD CGridPane::GetCellRect(int32_t column, int32_t row) const
{
    const double left =
        GetLayoutRect().left + m_grid.frameSize.left + (m_grid.cellSize.x + m_grid.cellSpacing.x) * column;
    const double top =
        GetLayoutRect().top + m_grid.frameSize.top + (m_grid.cellSize.y + m_grid.cellSpacing.y) * row;
    return {left, top, left + m_grid.cellSize.x, top + m_grid.cellSize.y};
}

CRectD CGridPane::GetInteriorRect(uint32_t cell) const
{
    // Also keeps the division below from a zero. With 3 columns, cell 7 is in column 1 of row 2; a
    // number past the last row isn't refused but lands below the grid.
    if (m_grid.columns > 0 && m_grid.rows > 0) {
        const auto columns = static_cast<uint32_t>(m_grid.columns);
        return GetCellRect(static_cast<int32_t>(cell % columns), static_cast<int32_t>(cell / columns));
    }
    // Without cells, an empty rectangle where the first one would begin.
    const CRectD first = GetCellRect(0, 0);
    return {first.left, first.top, first.left, first.top};
}

// ---- in layout texts -------------------------------------------------------------------------------------

PaneGrid GetLayoutGrid(const CLayoutContext& context)
{
    const CPointD count = GetLayoutPair(context, "cell_count", {1, 1});
    return {.frameSize = GetLayoutSides(context, "frame_size"),
            .columns = TruncateToInt32(count.x),
            .rows = TruncateToInt32(count.y),
            .cellSize = GetLayoutPair(context, "cell_size", {1, 1}),
            .cellSpacing = GetLayoutPair(context, "cell_spacing")};
}

void CPaneBuilder<CGridPane>::FindDefaultSize(CLayoutContext& context)
{
    const CPointD size = GetLayoutGrid(context).GetPaneSize();
    context.geometry.width = context.geometry.width.value_or(size.x);
    context.geometry.height = context.geometry.height.value_or(size.y);
    CPaneBuilder<CPane>::FindDefaultSize(context);
}

CPane* CPaneBuilder<CGridPane>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CGridPane>(parent, GetLayoutPlacement(context, parent), GetLayoutGrid(context));
}

static CPaneBuilder<CGridPane> s_gridPaneBuilder;

}  // namespace Velmar
