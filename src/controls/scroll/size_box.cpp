/*
 * Draws the resize grip of a window and starts live resizing when it is pressed. CanResize decides
 * on each use whether the grip works, and drawing, cursor and mouse press all ask it, so a filler
 * or a box in a full-screen window shows no grip and ignores the press. The box's shape leaves out
 * its upper left, and a layout builder makes boxes from layout texts.
 */
#include "controls/scroll/size_box.h"

#include "controls/scroll/live_resizer.h"
#include "drawing/cursor/cursor.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/theme/ux_theme.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/window/window.h"

#include <vssym32.h>

namespace Velmar {

CSizeBox::CSizeBox(CView& enclosingView, const ViewPlacement& placement, bool isFiller)
    : CPane(enclosingView, placement)
    , m_isFiller(isFiller)
{
    // CanResize depends on IsActive, so the grip has to be redrawn whenever activation changes.
    SetOption(kView_InvalidOnActivate, true);
}

CPane& MakeSizeBox(CWindow& window, const CRectD& frame)
{
    auto& sizeBox = MakePane<CSizeBox>(
        window, ViewPlacement{.frame = frame, .binding = kBind_Right | kBind_Bottom, .id = kWindow_SizeBox});
    window.InsertSubview(0, &sizeBox);  // nothing lies over it
    return sizeBox;
}

// The grip's dots fill a triangle. What reaches into the window's corner shows beside it.
CBRVRegion CSizeBox::GetShapeRegion() const
{
    CBRVRegion region(GetBounds());
    if (m_isFiller)
        return region;
    // The two cuts overlap and leave a stair: of 16 by 16 units 144 remain, with (9, 9) inside and
    // (10, 7) outside.
    const auto [left, top] = TopLeft(GetBounds());
    region.Subtract(CBRVRegion({left, top, left + 8, top + 11}));
    region.Subtract(CBRVRegion({left, top, left + 11, top + 8}));
    return region;
}

bool CSizeBox::CanResize() const
{
    // True also guarantees a window, which is why Draw uses GetWindow() without a check of its
    // own.
    const CWindow* window = GetWindow();
    return !m_isFiller && window && !window->IsFullScreen() && IsActive() && IsEnabled() &&
           GetMode() == Mode::None;
}

void CSizeBox::Draw(const CViewRegion& request)
{
    CPane::Draw(request);
    if (!CanResize())
        return;
    const CUxTheme theme(GetWindow()->GetHWND(), L"SCROLLBAR");
    CRectI pixels = ToIntRect(ScaleRoundRect(GetBounds(), request.port.GetScaleFactor()));
    const HDC dc = request.port.PrepareDC();
    // The rectangle is already scaled to pixels, so a scale left in the device context would
    // enlarge it twice.
    const stSetTemporaryGDIMatrix inPixels(dc);
    if (theme.IsThemed())
        theme.DrawBackground(dc, SBP_SIZEBOX, SZB_RIGHTALIGN, pixels);
    else
        DrawFrameControl(dc, &pixels, DFC_SCROLL, DFCS_SCROLLSIZEGRIP);
}

void CSizeBox::UpdateCursor(const CEventRecord&)
{
    CIconCursor::Get(CanResize() ? kPointer_SizeCorner : kPointer_Arrow).Set();
}

void CSizeBox::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!CanResize())
        return;
    CCommandMessage message(this, kMessage_SizeBoxBegin);
    // A handler of the message may destroy this box, and the tracker must not be started on a dead
    // one.
    const CMessengerWatch self(*this);
    PassCommandUp(message);
    if (self.IsThere())
        CTracker::Start(std::make_shared<CLiveResizer>(*this, event));
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CSizeBox> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CSizeBox")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        // Only a side that the layout leaves open gets the default.
        context.geometry.width = context.geometry.width.value_or(CSizeBox::kSide);
        context.geometry.height = context.geometry.height.value_or(CSizeBox::kSide);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CSizeBox>(parent, GetLayoutPlacement(context, parent),
                                   context.GetFlag("size_filler"));
    }
};
static CPaneBuilder<CSizeBox> s_sizeBoxBuilder;

}  // namespace Velmar
