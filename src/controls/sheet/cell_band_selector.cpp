/*
 * Selects cells while a band is dragged over the sheet. OnBegin remembers the selection and which
 * part of it is kept; each step then moves the band and builds the selection again from that part.
 * The end either restores the old selection or moves the caret. Since each report may lead to the
 * sheet being taken away, the view is asked for before going on.
 */
#include "controls/sheet/cell_band_selector.h"

#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"

namespace Velmar {

CCellBandSelector::CCellBandSelector(CCellSheet& sheet, const CMouseEvent& startEvent)
    : CCoalescedTracker(sheet, startEvent, kTrack_ScrollX | kTrack_ScrollY | kTrack_EscapeCancels)
    , m_sheet(sheet)
{
}

bool CCellBandSelector::OnBegin()
{
    m_before = m_sheet.GetSelection();
    const bool adds = GetStartEvent().modifiers & (kModifier_Shift | kModifier_Command);
    // A selection of the same size with nothing in it when the press replaces the old one, so
    // SelectTouchedCells needs no second case.
    m_kept = adds ? m_before : CCellSheet::Selection(m_before.size());
    m_sheet.SelectionChanged(kValue_TrackBegin);
    return FollowPointer();
}

bool CCellBandSelector::OnStep(bool, bool)
{
    return FollowPointer();
}

// Without a view, whoever heard of the selection has taken the sheet away.
bool CCellBandSelector::FollowPointer()
{
    if (!GetView())
        return false;
    SetBand(GetBand());
    SelectTouchedCells();
    return true;
}

void CCellBandSelector::OnEnd(bool cancelled)
{
    // The band must go before the reports below, after which the sheet may no longer be there.
    SetBand({});
    if (cancelled)
        m_sheet.SetSelection(m_before, kValue_TrackLive);
    else
        m_sheet.m_caret = m_sheet.GetLastSelected();
    // Asked again before the second report, because whoever heard the first may have removed the
    // sheet. After a cancel the selection equals m_before, so nothing is committed.
    if (GetView())
        m_sheet.SelectionChanged(kValue_TrackEnd);
    if (GetView() && m_sheet.GetSelection() != m_before)
        m_sheet.SelectionChanged(kValue_Committed);
}

void CCellBandSelector::PointsShifted(int32_t dx, int32_t dy)
{
    m_band = MoveRect(m_band, {static_cast<double>(dx), static_cast<double>(dy)});
}

void CCellBandSelector::SetBand(const CRectD& band)
{
    // Both whole rectangles are redrawn, the old one to wipe the band and the new one to show it.
    for (const CRectD& rect : {m_band, band})
        m_sheet.InvalidateInBounds(CBRVRegion(rect));
    m_band = band;
}

void CCellBandSelector::SelectTouchedCells()
{
    // Starting from m_kept and not from the current selection lets go of cells that the band has
    // left. If cell 0 is kept and the band reaches cells 2 and 3, then shrinks to 2, the result is
    // 0 and 2.
    CCellSheet::Selection selection = m_kept;
    for (size_t index = 0; index < selection.size(); ++index) {
        if (RectsOverlap(m_sheet.GetOuterCellRect(static_cast<int32_t>(index)), m_band))
            selection[index] = true;
    }
    m_sheet.SetSelection(selection, kValue_TrackLive);
}

void CCellBandSelector::DrawSubviews(const CViewRegion& request)
{
    CCoalescedTracker::DrawSubviews(request);
    // Drawn after the subviews, so the band lies on top of them.
    if (!IsEmptyRect(m_band))
        m_sheet.DrawBand(request.port, m_band);
}

}  // namespace Velmar
