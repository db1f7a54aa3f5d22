#pragma once
// A framed figure in a dialog, drawn with smooth black lines on white: the grid that a filter distorts, a
// centre, a curve. The dialog draws it anew whenever it is painted, and may take the clicks into it:
//
//     figure->SetHooks([](PStaticView& view) { view.MoveTo({0, 0}); view.LineTo({127, 127}); });

#include "layout/build/pane_builder.h"
#include "windows/pane/frame_pane.h"

#include <functional>

namespace Project {

class PStaticView : public Velmar::CFramePane {
public:
    using CFramePane::CFramePane;

    using DrawHook = std::function<void(PStaticView& view)>;
    using MouseDownHook = std::function<void(PStaticView& view, const Velmar::CMouseEvent& event)>;
    void SetHooks(DrawHook draw, MouseDownHook mouseDown = {});

    // For the draw hook, in the view's units. A line darkens what is there, so crossing lines stand out.
    void MoveTo(const Velmar::CPointD& point);
    void LineTo(const Velmar::CPointD& point);

protected:
    void Draw(const Velmar::CViewRegion& request) override;
    void PrimaryMouseDown(const Velmar::CMouseEvent& event) override;

private:
    DrawHook m_draw;
    MouseDownHook m_mouseDown;
};

}  // namespace Project
