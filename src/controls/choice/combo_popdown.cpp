#include "controls/choice/combo_popdown.h"

#include "controls/scroll/scroller.h"
#include "controls/value_message.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "windows/track/view_tracker.h"

namespace Velmar {

// ---- the list --------------------------------------------------------------------------------------------

CComboSheet::CComboSheet(CView& enclosingView, const ViewPlacement& placement, CComboBox& combo,
                         CComboPopdown& popdown)
    : CCellSheet(enclosingView, placement,
                 {.options = kCellSheet_OneDimension, .cellSize = RectSize(combo.GetTextRect())})
    , m_combo(combo)
    , m_popdown(popdown)
{
}

void CComboSheet::Initialize()
{
    CCellSheet::Initialize();
    ScrollToCell(static_cast<int32_t>(m_combo.m_choiceAtOpening) - 1);
}

void CComboSheet::DrawCell(const CellDrawing& drawing)
{
    const uint32_t index = drawing.index + 1;
    // Whoever hears of the choice may take items away while the list is open: their rows are blank.
    const CComboItem blank;
    const CComboItem* found = m_combo.GetItems().Get(index);
    const CComboItem& item = found ? *found : blank;
    const bool isEnabled = IsEnabled() && item.IsSelectable();
    DrawChoiceRow(drawing.port, drawing.cell, item,
                  {.font = m_combo.m_font,
                   .isEnabled = isEnabled,
                   .isActive = IsActive(),
                   .isHighlighted = isEnabled && index == m_combo.GetSelectedIndex(),
                   .iconGap = 2});
    drawing.rest.Subtract(CBRVRegion(drawing.cell));
}

void CComboSheet::SelectItem(uint32_t index)
{
    const uint32_t previous = m_combo.GetSelectedIndex();
    if (previous == index)
        return;
    m_combo.SetSelectedIndex(index);
    Invalidate();
    m_combo.ReportSelection(kValue_TrackLive, previous, m_combo.m_choiceAtOpening);
}

// ---- the pointer -----------------------------------------------------------------------------------------

void CComboSheet::PrimaryMouseDown(const CMouseEvent& event)
{
    if (IsEnabled() && IsActive())
        CViewTracker::Start(*this, event, kTrack_ScrollY);
}

bool CComboSheet::TrackBegin(CViewTracker& tracker)
{
    m_trackStart = m_combo.GetSelectedIndex();
    m_wasInside = false;
    FollowPointer(tracker);
    return true;
}

bool CComboSheet::TrackStep(CViewTracker& tracker, bool, bool)
{
    FollowPointer(tracker);
    return true;
}

void CComboSheet::FollowPointer(const CViewTracker& tracker)
{
    const CPointD& point = tracker.GetCurrentEvent().position;
    // The list may have opened under the pointer.
    m_wasInside = m_wasInside || (GetBoundsRegion().ContainsPoint(point) && !CPopup::IsOpeningClick(tracker));
    if (!m_wasInside)
        return;
    const auto* item = m_combo.GetItems().Get(FindCellAt(point) + 1);
    SelectItem(item && item->IsSelectable() ? FindCellAt(point) + 1 : m_trackStart);
}

void CComboSheet::TrackEnd(CViewTracker& tracker, bool)
{
    const bool wasClick = GetTimeSeconds() - tracker.GetStartEvent().time <= GetDoubleClickSeconds();
    if (m_wasInside || !wasClick)
        m_popdown.Stop(true);
}

// ---- keys ------------------------------------------------------------------------------------------------

bool CComboSheet::HandleKey(CKeyboardMessage& message)
{
    if (!IsVisible() || !IsActive() || !IsEnabled())
        return CPane::HandleKey(message);
    if (message.IsEscape() || message.IsEnter()) {
        m_popdown.Stop(true);
        if (message.IsEscape())
            SelectItem(m_combo.m_choiceAtOpening);
        return true;
    }
    const CChoiceList& items = m_combo.GetItems();
    uint32_t index = 0;
    switch (message.GetWhat() == kMessage_KeyDown ? message.GetKeyStroke().virtualKey : 0) {
    case VK_UP:
        index = items.FindNext(true);
        break;
    case VK_DOWN:
        index = items.FindNext(false);
        break;
    case VK_HOME:
        index = items.FindSelectable(1, false);
        break;
    case VK_END:
        index = items.FindSelectable(items.Count(), true);
        break;
    default:
        return CPane::HandleKey(message);
    }
    if (index) {
        ScrollToCell(static_cast<int32_t>(index) - 1);
        SelectItem(index);
    }
    return true;
}

// ---- the window around it --------------------------------------------------------------------------------

CComboPopdown::CComboPopdown(CComboBox& combo)
    : CPopup(combo, kWin_CanBullseye, kComboBox_Popdown)
    , m_combo(combo)
{
}

void CComboPopdown::DidCreateNativeWindow()
{
    CPopup::DidCreateNativeWindow();
    auto& scroller =
        MakePane<CScroller>(*this,
                            ViewPlacement{.frame = GetLayoutRect(),
                                          .options = kView_Target,
                                          .binding = kBind_Sizeable,
                                          .id = kComboPopdown_Scroller},
                            ScrollerControls{.attributes = kScroller_YBar | kScroller_AutoHideScrollBars});
    m_sheet = &MakePane<CComboSheet>(
        scroller,
        ViewPlacement{.frame = scroller.GetInteriorRect(CScroller::kInterior),
                      .options = kView_Bullseye,
                      .binding = kBind_Sizeable | kBind_Scrollable | kBind_LimitLeft | kBind_LimitTop,
                      .id = kComboPopdown_Sheet},
        m_combo, *this);
}

}  // namespace Velmar
