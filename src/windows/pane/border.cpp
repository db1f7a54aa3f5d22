/*
 * Draws a theme frame just outside a pane: OutsetFrameRect widens the bounds by the style, and the
 * regions and the drawing all use that same rectangle, so they agree.
 */
#include "windows/pane/border.h"

#include "drawing/theme/frame_graphic.h"
#include "windows/pane/pane.h"

namespace Velmar {

CBRVRegion CFrameBorder::GetOuterRegion(const CRectD& bounds) const
{
    return CBRVRegion(OutsetFrameRect(bounds, m_frameStyle));
}

CBRVRegion CFrameBorder::GetInteriorRegion(const CRectD& bounds) const
{
    return CBRVRegion(bounds);
}

CBRVRegion CFrameBorder::GetFrameRegion(const CRectD& bounds) const
{
    CBRVRegion region;
    region.SetRectMinusRect(OutsetFrameRect(bounds, m_frameStyle), bounds);
    return region;
}

void CFrameBorder::Draw(const CViewRegion& request)
{
    const CFrameGraphic frame(OutsetFrameRect(m_pane->GetBounds(), m_frameStyle), m_frameStyle);
    // The enclosing background must come first, or it would cover the frame.
    if (frame.NeedsBackground())
        m_pane->DrawEnclosingBackground(request);
    frame.Draw(request.port);
}

}  // namespace Velmar
