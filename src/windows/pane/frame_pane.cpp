#include "windows/pane/frame_pane.h"

#include "drawing/theme/frame_graphic.h"

#include <algorithm>

namespace Velmar {
namespace {

CRectD MoveEdgesIn(const CRectD& rect, const CRectD& widths)
{
    return {rect.left + widths.left, rect.top + widths.top, rect.right - widths.right,
            rect.bottom - widths.bottom};
}

// What lies in the frame can be the target.
ViewPlacement ForFrame(ViewPlacement placement)
{
    placement.options |= kView_Target;
    return placement;
}

// The frame runs along the middle of its band.
CRectD FindOuterRect(const CRectD& rect, const CRectD& thickness, const CRectD& insets)
{
    const auto margin = [](double band, double frame) { return (band - frame) / 2; };
    return MoveEdgesIn(rect,
                       {margin(thickness.left, insets.left), margin(thickness.top, insets.top),
                        margin(thickness.right, insets.right), margin(thickness.bottom, insets.bottom)});
}

}  // namespace

CFramePane::CFramePane(CView& enclosingView, const ViewPlacement& placement, uint32_t frameStyle,
                       const CRectD& frameSize)
    : CPane(enclosingView, ForFrame(placement))
    , m_frameStyle(frameStyle)
    , m_frameSize(frameSize)
{
}

void CFramePane::SetFrameSize(const CRectD& size)
{
    m_frameSize = size;
    if (IsVisible())
        Invalidate();
}

CRectD CFramePane::GetFrameThickness(uint32_t frameStyle, const CRectD& frameSize)
{
    const CRectD insets = CFrameGraphic::GetInsetsFor(frameStyle);
    return {std::max(frameSize.left, insets.left), std::max(frameSize.top, insets.top),
            std::max(frameSize.right, insets.right), std::max(frameSize.bottom, insets.bottom)};
}

CRectD CFramePane::GetInteriorRect(uint32_t part) const
{
    const CRectD& outer = GetLayoutRect();
    const CRectD content = MoveEdgesIn(outer, GetContentInsets());
    switch (part) {
    case kTopBand:
        return {outer.left, outer.top, outer.right, content.top};
    case kLeftBand:
        return {outer.left, outer.top, content.left, outer.bottom};
    case kBottomBand:
        return {outer.left, content.bottom, outer.right, outer.bottom};
    case kRightBand:
        return {content.right, outer.top, outer.right, outer.bottom};
    default:
        return content;
    }
}

CBrush CFramePane::GetBackgroundBrush(CPointD* origin) const
{
    const auto own = CFrameGraphic::GetBrushFor(m_frameStyle);
    if (!own)
        return CPane::GetBackgroundBrush(origin);
    if (origin)
        *origin = {};
    return *own;
}

void CFramePane::Draw(const CViewRegion& request)
{
    if (m_frameStyle == kFrameEmpty)
        return DrawFrameBackground(request);

    const CFrameGraphic frame(
        FindOuterRect(GetLayoutRect(), GetContentInsets(), CFrameGraphic::GetInsetsFor(m_frameStyle)),
        m_frameStyle);
    CBRVRegion background = request.region;
    if (!frame.NeedsBackground()) {
        CBRVRegion band;
        band.SetRectMinusRect(frame.GetRect(), InsetFrameRect(frame.GetRect(), m_frameStyle));
        background.Subtract(band);
    }
    if (!background.IsEmpty())
        DrawFrameBackground({request.port, background});
    request.port.SetClipRegion(request.region);
    frame.Draw(request.port);
}

}  // namespace Velmar
