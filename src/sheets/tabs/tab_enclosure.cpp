/*
 * Sets up a stack of docks in a part of a window and fills it with the owner's panels. The
 * constructor inserts the docks, lets each fetch its own panels and fits them once at the end;
 * later changes of the frame only lay the stack out again.
 */
#include "sheets/tabs/tab_enclosure.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "sheets/tabs/tab_stack.h"

#include <algorithm>

namespace Velmar {

CTabEnclosurePane::CTabEnclosurePane(CView& enclosingView, const ViewPlacement& placement, uint32_t index,
                                     CTabOwner* owner)
    : CPane(enclosingView, placement)
    , m_owner(owner)
    , m_index(index)
{
    SetTargetOptions(true, HasOption(kView_Bullseye), HasOption(kView_TabStop));
    if (!owner)
        return;
    m_stack = &MakePane<CTabStack>(*this, *this, GetLayoutRect());
    // An owner that counts no docks still gets an empty one, so there is a place to drop panels
    // on.
    for (uint32_t count = std::max(owner->CountDocks(index), 1u); count > 0; --count)
        m_stack->InsertDock(m_stack->CountDocks()).Fill();
    m_stack->FitToDocks();
}

void CTabEnclosurePane::FrameChanged(const CRectD& delta)
{
    CPane::FrameChanged(delta);
    // There is no stack without an owner, nor until the constructor has made it. A stack that sets
    // the enclosure's size itself isn't laid out again in answer to that.
    if (m_stack && !IsSizedByStack())
        m_stack->Layout();
}

void CTabEnclosurePane::Draw(const CViewRegion& request)
{
    request.port.DrawRegion(request.region, &CDrawTools::Get().GetBrush(kBrush_Workspace));
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CTabEnclosurePane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CTabEnclosurePane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        // No owner is passed, so a pane from a layout text has no stack.
        return &MakePane<CTabEnclosurePane>(parent, GetLayoutPlacement(context, parent),
                                            static_cast<uint32_t>(context.GetInteger("enclosure_index")));
    }
};

static CPaneBuilder<CTabEnclosurePane> s_tabEnclosurePaneBuilder;

}  // namespace Velmar
