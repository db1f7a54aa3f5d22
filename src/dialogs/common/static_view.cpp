#include "dialogs/common/static_view.h"

#include "dialogs/common/dialog.h"
#include "layout/build/layout_properties.h"

namespace Project {

using namespace Velmar;

// The figure fills all that the frame leaves, so there is no background to see.
void PStaticView::DrawFrameBackground(const CViewRegion&) {}

void PStaticView::Draw(const CViewRegion& request)
{
    CFramePane::Draw(request);
    CBRVRegion inside(GetInteriorRect(0));
    auto* dialog = dynamic_cast<PDialog*>(GetWindow());
    if (!dialog || !inside.Intersect(request.region))
        return;
    const CPortState state(request.port);
    request.port.SetClipRegion(inside);
    dialog->DrawFigure({request.port, inside});
}

void PStaticView::PrimaryMouseDown(const CMouseEvent& event)
{
    if (auto* dialog = dynamic_cast<PDialog*>(GetWindow()))
        dialog->FigureMouseDown(event);
}

}  // namespace Project

namespace Velmar {

template <>
class CPaneBuilder<Project::PStaticView> : public CPaneBuilder<CFramePane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CFramePane>("PStaticView")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<Project::PStaticView>(parent, GetLayoutPlacement(context, parent),
                                               static_cast<uint32_t>(context.GetInteger("frame_style")),
                                               GetLayoutSides(context, "frame_size"));
    }
};

static CPaneBuilder<Project::PStaticView> s_staticViewBuilder;

}  // namespace Velmar
