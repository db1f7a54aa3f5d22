#include "sheets/group/frame_insert.h"

#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/pane/frame_pane.h"

#include <algorithm>

namespace Velmar {

// Between the frame and the title.
static constexpr double kTitleGap = 2;

static ViewPlacement ForInsert(ViewPlacement placement)
{
    placement.options |= kView_Target;
    return placement;
}

CFrameInsert::CFrameInsert(CView& enclosingView, const ViewPlacement& placement, Side side)
    : CPane(enclosingView, ForInsert(placement))
{
    ReserveParentFrame(side);
}

void CFrameInsert::ReserveParentFrame(Side side)
{
    auto* frame = dynamic_cast<CFramePane*>(GetEnclosingView());
    if (!frame)
        return;
    const auto [width, height] = RectSize(GetLayoutRect());
    CRectD size = frame->GetFrameSize();
    switch (side) {
    case Side::Left:
        size.left = std::max(size.left, width);
        break;
    case Side::Top:
        size.top = std::max(size.top, height);
        break;
    case Side::Right:
        size.right = std::max(size.right, width);
        break;
    case Side::Bottom:
        size.bottom = std::max(size.bottom, height);
        break;
    }
    frame->SetFrameSize(size);
}

// What lies in the insert, and a little more.
CBRVRegion CFrameInsert::GetTitleRegion() const
{
    CBRVRegion title;
    for (size_t i = 0; i < CountSubviews(); ++i) {
        const CPane& pane = *GetSubview(i);
        if (!pane.IsVisible())
            continue;
        const CRectD box = MoveRect(pane.GetShapeRegion().GetBounds(), pane.GetOriginInParent());
        title.UnionWith(CBRVRegion(GrowRect(box, kTitleGap)));
    }
    title.Intersect(CBRVRegion(GetBounds()));
    return title;
}

// Around the title shows what lies behind the frame pane, everywhere else the frame pane itself.
void CFrameInsert::Draw(const CViewRegion& request)
{
    CBRVRegion title = GetTitleRegion();
    CBRVRegion rest = request.region;
    rest.Subtract(title);
    if (!rest.IsEmpty())
        DrawEnclosingBackground({request.port, rest});

    auto* frame = dynamic_cast<CPane*>(GetEnclosingView());
    if (!title.Intersect(request.region) || !frame)
        return;
    title.Offset(GetOriginInParent());
    const CPortState state(request.port);
    request.port.ApplyState(state.GetOrigin() + GetOriginInParent(), title);
    frame->DrawEnclosingBackground({request.port, title});
}

CBrush CFrameInsert::GetBackgroundBrush(CPointD* origin) const
{
    const CView* frame = GetEnclosingView();
    const CView* behind = frame ? frame->GetEnclosingView() : nullptr;
    if (!behind)
        return CPane::GetBackgroundBrush(origin);
    const CBrush brush = behind->GetBackgroundBrush(origin);
    if (origin)
        *origin = *origin - frame->GetOriginInParent() - GetOriginInParent();
    return brush;
}

// ---- in layout texts -------------------------------------------------------------------------------------

static CFrameInsert::Side GetLayoutSide(const LayoutGeometry& geometry)
{
    using Side = CFrameInsert::Side;
    if (geometry.vertical == LayoutAlign::Start)
        return Side::Top;
    if (geometry.vertical == LayoutAlign::End)
        return Side::Bottom;
    if (geometry.horizontal == LayoutAlign::Start)
        return Side::Left;
    return geometry.horizontal == LayoutAlign::End ? Side::Right : Side::Top;
}

template <>
class CPaneBuilder<CFrameInsert> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CFrameInsert")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CFrameInsert>(parent, GetLayoutPlacement(context, parent),
                                       GetLayoutSide(context.geometry));
    }
};

static CPaneBuilder<CFrameInsert> s_frameInsertBuilder;

}  // namespace Velmar
