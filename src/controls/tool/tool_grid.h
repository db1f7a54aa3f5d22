#pragma once

#include "controls/grid/grid_pane.h"

namespace Velmar {

enum ToolFrame : int32_t {
    kToolFrame_Normal = 0,
    kToolFrame_LDiv = 1,  // a divider at the left, and so on
    kToolFrame_TDiv = 2,
    kToolFrame_RDiv = 3,
    kToolFrame_BDiv = 4,
};

// Arranges tool buttons, with a divider at one side.
class CToolGrid : public CGridPane {
public:
    CToolGrid(CView& enclosingView, const ViewPlacement& placement, int32_t columns, int32_t rows,
              ToolFrame frame = kToolFrame_Normal);

    static PaneGrid GetGrid(int32_t columns, int32_t rows, ToolFrame frame, bool isScaled);
    bool ScalesIconsWithFont() const override { return true; }

protected:
    void Draw(const CViewRegion& request) override;

private:
    ToolFrame m_frame;
};

}  // namespace Velmar
