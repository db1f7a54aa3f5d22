#pragma once

#include "layout/build/pane_builder.h"
#include "windows/pane/frame_pane.h"

namespace Project {

// A framed figure in a plug-in's dialog: the grid that a filter distorts, a centre, a curve. The dialog draws
// it and takes the clicks into it (PDialog::DrawFigure and FigureMouseDown).
class PStaticView : public Velmar::CFramePane {
public:
    using CFramePane::CFramePane;

protected:
    void Draw(const Velmar::CViewRegion& request) override;
    void DrawFrameBackground(const Velmar::CViewRegion& request) override;
    void PrimaryMouseDown(const Velmar::CMouseEvent& event) override;
};

}  // namespace Project
