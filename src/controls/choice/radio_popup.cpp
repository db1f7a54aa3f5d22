#include "controls/choice/radio_popup.h"

#include "controls/native/control_painting.h"
#include "controls/value_message.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/scale/temporary_matrix.h"
#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/error/exception.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/event.h"
#include "foundation/run/input_state.h"
#include "layout/build/layout_properties.h"
#include "windows/desktop/desktop.h"
#include "windows/window/window.h"

#include <commctrl.h>

#include <algorithm>

namespace Velmar {

namespace {

constexpr int32_t kDefaultRows = 32;
constexpr double kRowFrame = 6;  // by which a row is lower than the closed control

// Around the widest text and the line of text.
constexpr double kTextRoomX = 22;
constexpr double kTextRoomY = 8;

// Inside the closed control: the frame, and the arrow at the right.
constexpr CRectD kFieldInsets = {2, 2, 16, 2};

ViewPlacement ForPopup(ViewPlacement placement, const RadioStyle& style)
{
    placement.options |= kView_Target | kView_Bullseye;
    SetFlagBit(placement.options, kView_TabStop, style.isTabStop);
    return placement;
}

CFont GetPopupFont(CFont font)
{
    font.SetTextColor(CDrawTools::Get().GetColour(kColour_Text));
    return font;
}

}  // namespace

CRadioPopup::CRadioPopup(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                         const RadioStyle& style)
    : CSystemControl(enclosingView, ForPopup(placement, style), GetPopupFont(font))
    , m_style(style)
{
    if (m_style.maximumRows < 1)
        m_style.maximumRows = kDefaultRows;
    DWORD bits = WS_BORDER | WS_VSCROLL | CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED;
    if (m_style.options & kRadio_CustomItems)
        bits |= CBS_HASSTRINGS;
    CreateNative(L"COMBOBOX", bits, WS_EX_NOPARENTNOTIFY | WS_EX_CLIENTEDGE,
                 m_style.maximumRows * GetRowHeight());
    Send(CB_SETEXTENDEDUI, FALSE);
    Send(CB_SETMINVISIBLE, m_style.maximumRows);
    SetRowHeights();
    if (m_style.minimumDropWidth > 0)
        SetMinimumDropWidth(m_style.minimumDropWidth);
}

LRESULT CRadioPopup::Send(UINT message, WPARAM wParam, LPARAM lParam) const
{
    return SendMessageW(GetControlWindow(), message, wParam, lParam);
}

double CRadioPopup::GetRowHeight() const
{
    const CRectD rect = GetNativeRect();
    return std::max(rect.bottom - rect.top - kRowFrame, 1.0);
}

void CRadioPopup::SetRowHeights() const
{
    const float scale = GetScaleFactor();
    // The system's frame around the closed control is as wide at any scale.
    const double closed = std::max(RectHeight(GetNativeRect()) * scale - kRowFrame, 1.0);
    Send(CB_SETITEMHEIGHT, static_cast<WPARAM>(-1), static_cast<LPARAM>(closed));
    Send(CB_SETITEMHEIGHT, 0, static_cast<LPARAM>(GetRowHeight() * scale));
}

void CRadioPopup::SetMinimumDropWidth(double width)
{
    m_style.minimumDropWidth = width;
    Send(CB_SETDROPPEDWIDTH, static_cast<WPARAM>(width * GetScaleFactor()));
}

void CRadioPopup::SetWorldScale(float oldScale, float newScale)
{
    CSystemControl::SetWorldScale(oldScale, newScale);
    SetRowHeights();
    if (m_style.minimumDropWidth > 0)
        SetMinimumDropWidth(m_style.minimumDropWidth);
    SyncChoice();
}

// ---- the items, here and in the native list --------------------------------------------------------------

void CRadioPopup::AppendItem(const CString& text, uint64_t data, bool enabled)
{
    InsertItem(CountItems() + 1, {.text = text, .data = data, .isEnabled = enabled});
}

void CRadioPopup::AppendSeparator()
{
    InsertItem(CountItems() + 1, {.isEnabled = false, .isSeparator = true});
}

// The native list goes first: it may have no memory for one more.
void CRadioPopup::InsertItem(uint32_t index, const CRadioPopupItem& item)
{
    InsertNative(std::clamp(index, 1u, CountItems() + 1), item);
    m_list.Insert(index, item);
    SyncChoice();
}

void CRadioPopup::InsertNative(uint32_t index, const CRadioPopupItem& item)
{
    // Without texts the list would keep the address.
    const std::wstring text = item.GetShownText().GetWString();
    const auto* native = m_style.options & kRadio_CustomItems ? text.c_str() : nullptr;
    if (Send(CB_INSERTSTRING, index - 1, reinterpret_cast<LPARAM>(native)) < 0)
        throw CSystemError(ERROR_NOT_ENOUGH_MEMORY);
}

void CRadioPopup::ReplaceItem(uint32_t index, const CRadioPopupItem& item)
{
    if (!GetItem(index))
        return;
    InsertNative(index, item);
    Send(CB_DELETESTRING, index);
    m_list.Replace(index, item);
    SyncChoice();
}

void CRadioPopup::RemoveItem(uint32_t index)
{
    if (const uint32_t removed = m_list.Remove(index)) {
        Send(CB_DELETESTRING, removed - 1);
        SyncChoice();
    }
}

void CRadioPopup::RemoveAllItems()
{
    m_list.RemoveAll();
    Send(CB_RESETCONTENT);
    SyncChoice();
}

// ---- the choice ------------------------------------------------------------------------------------------

void CRadioPopup::SetChoice(uint32_t index)
{
    if (m_list.SetChoice(index))
        SyncChoice();
}

uint32_t CRadioPopup::GetNativeChoice() const
{
    return static_cast<uint32_t>(Send(CB_GETCURSEL) + 1);  // -1 is none
}

void CRadioPopup::SetNativeChoice(uint32_t index) const
{
    if (GetNativeChoice() != index)
        Send(CB_SETCURSEL, static_cast<WPARAM>(static_cast<intptr_t>(index) - 1));
}

void CRadioPopup::SyncChoice()
{
    SetNativeChoice(GetChoice());
    if (IsVisible())
        InvalidateVisible();
}

bool CRadioPopup::IsDropped() const
{
    return Send(CB_GETDROPPEDSTATE) != 0;
}

// Separators and disabled items are passed over in the direction that the user went.
uint32_t CRadioPopup::SkipToSelectable(uint32_t index, uint32_t from) const
{
    const uint32_t found = m_list.FindSelectable(index, index <= from);
    return found ? found : from;
}

bool CRadioPopup::HandleNotification(uint16_t code)
{
    switch (code) {
    case CBN_SETFOCUS:
        BecomeTarget(false);
        break;
    case CBN_DROPDOWN:
        m_choiceAtDrop = m_highlighted = GetChoice();
        m_isCancelled = false;
        break;
    case CBN_SELCHANGE:
        if (IsDropped()) {
            m_highlighted = SkipToSelectable(GetNativeChoice(), m_highlighted);
            SetNativeChoice(m_highlighted);
        }
        break;
    case CBN_SELENDOK:
        EndSelection();
        break;
    case CBN_SELENDCANCEL:
        SetNativeChoice(GetChoice());
        m_isCancelled = true;
        break;
    case CBN_CLOSEUP:
        if (m_isCancelled)
            Choose(m_choiceAtDrop);
        break;
    }
    return true;
}

void CRadioPopup::EndSelection()
{
    uint32_t index = GetNativeChoice();
    const auto* item = GetItem(index);
    if (item && !item->IsSelectable())
        index = IsDropped() ? GetChoice() : SkipToSelectable(index, GetChoice());
    Choose(index);
}

void CRadioPopup::Choose(uint32_t index)
{
    SetNativeChoice(index);
    const uint32_t previous = GetChoice();
    m_list.SetChoice(index);
    if (previous != index || (m_style.options & kRadio_ReportAll))
        ReportChoice(previous);
    InvalidateVisible();
}

void CRadioPopup::ReportChoice(uint32_t previous)
{
    if (GetSupervisor() && GetId())
        CMessageEvent::Post(
            CValMsg<uint32_t>(this, GetId(), kValue_Committed, GetChoice(), previous, previous),
            GetSupervisor());
}

// ---- messages of the native window -----------------------------------------------------------------------

LRESULT CRadioPopup::OnKey(const MSG& message)
{
    const bool isCommand = GetModifierState(true) & kModifier_Command;
    const bool isDropped = IsDropped();
    if (message.message == WM_KEYDOWN) {
        m_wasDroppedAtKey = isDropped;
        if (isCommand)
            return CSystemControl::OnKey(message);
    }
    // The window's buttons get Enter and Escape, unless the key has just closed the list.
    if (message.message == WM_CHAR && !isCommand && !isDropped && !m_wasDroppedAtKey) {
        const CKeyStroke key(message.message, message.wParam, message.lParam);
        if (key.IsPrintable() || key.IsEnter() || key.IsEscape() || key.character == VK_TAB)
            return CSystemControl::OnKey(message);
    }
    const LRESULT result = CallDefault(message);
    CWindow::ResetKeyRepeat();
    return result;
}

LRESULT CRadioPopup::OnOtherMessage(const MSG& message)
{
    switch (message.message) {
    case WM_CTLCOLORLISTBOX:  // it is about to be seen
        KeepListOnMonitor(reinterpret_cast<HWND>(message.lParam));
        break;
    case WM_ERASEBKGND:
        return TRUE;
    }
    return CallDefault(message);
}

void CRadioPopup::KeepListOnMonitor(HWND list) const
{
    RECT rect;
    RECT control;
    if (!GetWindowRect(list, &rect) || !GetWindowRect(GetControlWindow(), &control))
        return;
    const CRectI area =
        ToIntRect(CDesktop::Instance()->GetMonitorForRect(ToDoubleRect(control)).GetWorkArea());
    LONG left = rect.left;
    if (rect.right > area.right)
        left = area.right - (rect.right - rect.left);
    left = std::max<LONG>(left, area.left);
    if (left != rect.left)
        SetWindowPos(list, nullptr, left, rect.top, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

// ---- look ------------------------------------------------------------------------------------------------

void CRadioPopup::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);
    RedrawNative();
}

LRESULT CRadioPopup::OnPaint(const MSG& message)
{
    const CPaintRequest request(message.hwnd);
    PaintClosed(request.GetDC());
    return 0;
}

bool CRadioPopup::DrawItem(const DRAWITEMSTRUCT& request)
{
    if ((request.itemState & ODS_COMBOBOXEDIT) || !GetItem(request.itemID + 1))
        PaintClosed(request.hDC);
    else
        PaintRow(request);
    return true;
}

void CRadioPopup::PaintClosed(HDC dc)
{
    const bool isEnabled = IsNativeEnabled();
    PaintWindowBuffered(GetControlWindow(), dc, GetScaleFactor(), [&](CSystemPort& port, const CRectD& rect) {
        CWidgetSkin(port, GetBackgroundBrush().GetColour())
            .DrawRadioOrCombo(
                rect,
                {.enabled = isEnabled, .pressed = IsDropped(), .focused = GetFocus() == GetControlWindow()});
        const auto* item = GetItem(GetNativeChoice());  // it follows the keys in the open list
        if (!item)
            return;
        const CRectD field = {rect.left + kFieldInsets.left, rect.top + kFieldInsets.top,
                              rect.right - kFieldInsets.right, rect.bottom - kFieldInsets.bottom};
        DrawChoiceLabel(port, field, *item,
                        CDrawTools::Get().GetColour(isEnabled ? kColour_LabelText : kColour_DisabledText),
                        {GetControlFont(), IsEnabled() && item->isEnabled, IsActive()});
    });
}

void CRadioPopup::PaintRow(const DRAWITEMSTRUCT& request) const
{
    const auto& item = *GetItem(request.itemID + 1);
    const bool isEnabled = IsEnabled() && item.IsSelectable();
    const float scale = GetScaleFactor();
    CRectD rect = ToDoubleRect(request.rcItem);
    rect = {rect.left / scale, rect.top / scale, rect.right / scale, rect.bottom / scale};

    const bool isHighlighted = isEnabled && (request.itemState & ODS_SELECTED);
    {
        CWrapperPort port(request.hDC);
        const stSetTemporaryGDIMatrix matrix(port, scale);
        DrawChoiceRow(port, rect, item, {GetControlFont(), isEnabled, IsActive(), isHighlighted});
    }
    if (isHighlighted && (request.itemState & ODS_FOCUS))
        DrawFocusRect(request.hDC, &request.rcItem);
}

CPointD CRadioPopup::GetMinimumSize() const
{
    auto* context = GetContext();
    if (!context)
        return {kTextRoomX, 0};
    double width = 0;
    for (uint32_t index = 1; const auto* item = GetItem(index); ++index)
        width = std::max(width, context->MeasureText(item->text, GetControlFont()));
    return {width + kTextRoomX, context->GetFontMetrics(GetControlFont()).GetLineHeight() + kTextRoomY};
}

// ---- in layout texts -------------------------------------------------------------------------------------

RadioStyle GetLayoutRadioStyle(const CLayoutContext& context)
{
    return {
        .options = GetLayoutRadioOptions(context),
        .maximumRows = context.GetInteger("max_items"),
        .minimumDropWidth = context.GetDouble("min_dropdown_width"),
        .isTabStop = (GetLayoutViewOptions(context, {.fallback = kView_TabStop}) & kView_TabStop) != 0,
    };
}

void CPaneBuilder<CRadioPopup>::FindDefaultSize(CLayoutContext& context)
{
    auto& geometry = context.geometry;
    if (!geometry.width)
        geometry.width = context.GetInteger("pad_width") + 54;
    if (!geometry.height)
        geometry.height = context.GetInteger("pad_height") + kTextRoomY +
                          context.GetMeasuringContext()
                              .GetFontMetrics(GetLayoutFont(context, "control_font"))
                              .GetLineHeight();
    CPaneBuilder<CPane>::FindDefaultSize(context);
}

CPane* CPaneBuilder<CRadioPopup>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CRadioPopup>(parent, GetLayoutPlacement(context, parent),
                                  GetLayoutFont(context, "control_font"), GetLayoutRadioStyle(context));
}

static CPaneBuilder<CRadioPopup> s_radioPopupBuilder;

}  // namespace Velmar
