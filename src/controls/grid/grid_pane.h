#pragma once
// A pane of equal cells, a row after the other. Layout texts put a subview into the cell that its
// "frame_interior" counts, from 0.

#include "layout/build/pane_builder.h"

namespace Velmar {

struct PaneGrid {
    CRectD frameSize = {};  // between the edges of the pane and its cells
    int32_t columns = 1;
    int32_t rows = 1;
    CPointD cellSize = {1, 1};
    CPointD cellSpacing = {};

    CPointD GetPaneSize() const;
};

PaneGrid GetLayoutGrid(const CLayoutContext& context);

class CGridPane : public CPane {
public:
    CGridPane(CView& enclosingView, const ViewPlacement& placement, const PaneGrid& grid)
        : CPane(enclosingView, placement)
        , m_grid(grid)
    {
    }

    CRectD GetCellRect(int32_t column, int32_t row) const;
    CRectD GetInteriorRect(uint32_t cell) const override;

private:
    PaneGrid m_grid;
};

// The builder of tool grids derives from this one.
template <>
class CPaneBuilder<CGridPane> : public CPaneBuilder<CPane> {
public:
    explicit CPaneBuilder(const char* className = "CGridPane")
        : CPaneBuilder<CPane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

}  // namespace Velmar
