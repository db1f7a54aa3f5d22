#include "controls/scroll/zoom_tracker.h"

#include "controls/scroll/zoom_pane.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/time.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr double kAnimationStep = 0.05;  // in seconds
constexpr uint32_t kPhaseCount = 8;

// Diagonal stripes that move by one row a phase.
PaintPattern MakeStripes(uint32_t phase)
{
    constexpr uint8_t rows[kPhaseCount] = {0x87, 0xC3, 0xE1, 0xF0, 0x78, 0x3C, 0x1E, 0x0F};
    uint64_t pattern = 0;
    for (uint32_t row = 0; row < kPhaseCount; ++row)
        pattern = pattern << 8 | rows[(row + phase) % kPhaseCount];
    return {static_cast<uint32_t>(pattern >> 32), static_cast<uint32_t>(pattern)};
}

CRectD MakeBand(const CPointD& a, const CPointD& b)
{
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x) + 1, std::max(a.y, b.y) + 1};
}

CBRVRegion GetOutline(const CRectD& band)
{
    CBRVRegion outline;
    outline.SetRectMinusRect(band, GrowRect(band, -1));
    return outline;
}

}  // namespace

CZoomTracker::CZoomTracker(CZoomPane& pane, const CMouseEvent& startEvent)
    : CCoalescedTracker(pane, startEvent, kTrack_ScrollX | kTrack_ScrollY | kTrack_Idle | kTrack_KeepInside)
    , m_animationTime(GetTimeSeconds())
{
}

void CZoomTracker::SetBand(const CRectD& band)
{
    if (band == m_band)
        return;
    CBRVRegion changed = GetOutline(m_band);
    changed.UnionWith(GetOutline(band));
    m_band = band;
    GetView()->InvalidateRegion(changed);
}

bool CZoomTracker::OnStep(bool, bool)
{
    SetBand(MakeBand(GetStartEvent().position, GetCurrentEvent().position));
    return true;
}

bool CZoomTracker::OnIdle(double time)
{
    if (time - m_animationTime >= kAnimationStep) {
        m_phase = (m_phase + 1) % kPhaseCount;
        m_animationTime = time;
        DrawBand(*GetView()->GetPort());
    }
    return true;
}

void CZoomTracker::OnEnd(bool cancelled)
{
    SetBand({});
    if (cancelled)
        return;
    const CPointD point = GetCurrentEvent().position;
    static_cast<CZoomPane*>(GetView())->ZoomRectOrPoint(point, MakeBand(GetStartEvent().position, point));
}

void CZoomTracker::PointsShifted(int32_t dx, int32_t dy)
{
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
    const CBrush stripes(MakeStripes(m_phase), kColour_Black, kColour_White);
    port.DrawFrameBand(m_band, {1, 1, 1, 1}, stripes, true);
}

}  // namespace Velmar
