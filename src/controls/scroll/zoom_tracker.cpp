/*
 * Follows a drag over a zoom pane with a striped band and hands the final rectangle to the pane.
 * Each step takes the band from the base class into m_band, which is what is on the screen, and
 * redraws just the outlines that differ. Idle time moves the stripes, and the end wipes the band
 * before the pane zooms.
 */
#include "controls/scroll/zoom_tracker.h"

#include "controls/scroll/zoom_pane.h"
#include "foundation/math/rectangles.h"

namespace Velmar {

namespace {

// A ring one unit wide inside the band's edge, so that the content within isn't redrawn at each
// step.
CBRVRegion GetOutline(const CRectD& band)
{
    CBRVRegion outline;
    outline.SetRectMinusRect(band, GrowRect(band, -1));
    return outline;
}

}  // namespace

CZoomTracker::CZoomTracker(CZoomPane& pane, const CMouseEvent& startEvent)
    : CCoalescedTracker(pane, startEvent, kTrack_ScrollX | kTrack_ScrollY | kTrack_Idle | kTrack_KeepInside)
{
}

void CZoomTracker::SetBand(const CRectD& band)
{
    if (band == m_band)
        return;
    // The old outline has to be redrawn to vanish and the new one to appear, so both are joined
    // before m_band is overwritten.
    CBRVRegion changed = GetOutline(m_band);
    changed.UnionWith(GetOutline(band));
    m_band = band;
    GetView()->InvalidateRegion(changed);
}

bool CZoomTracker::OnStep(bool, bool)
{
    SetBand(GetBand());
    return true;
}

bool CZoomTracker::OnIdle(double time)
{
    // Painted straight into the port, without invalidating: the band is in the same place and only
    // its pattern has moved.
    if (m_stripes.Move(time))
        DrawBand(*GetView()->GetPort());
    return true;
}

void CZoomTracker::OnEnd(bool cancelled)
{
    // This clears only the band that is shown. GetBand below still has the dragged rectangle.
    SetBand({});
    if (cancelled)
        return;
    static_cast<CZoomPane*>(GetView())->ZoomRectOrPoint(GetCurrentEvent().position, GetBand());
}

void CZoomTracker::PointsShifted(int32_t dx, int32_t dy)
{
    // Keeps the shown band in step when the points are shifted, so that the next SetBand
    // invalidates the outline where it now is.
    m_band = MoveRect(m_band, {static_cast<double>(dx), static_cast<double>(dy)});
}

// ---- drawing ---------------------------------------------------------------------------------------------

void CZoomTracker::DrawContent(const CViewRegion& request)
{
    CCoalescedTracker::DrawContent(request);
    DrawBand(request.port);
}

void CZoomTracker::DrawBand(CSystemPort& port) const
{
    if (IsEmptyRect(m_band))
        return;
    port.DrawFrameBand(m_band, {1, 1, 1, 1}, CBrush(m_stripes.GetPattern(), kColour_Black, kColour_White),
                       true);
}

}  // namespace Velmar
