#include "controls/choice/combo_box.h"

#include "controls/choice/combo_popdown.h"
#include "controls/value_message.h"
#include "drawing/cursor/cursor.h"
#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/event.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_properties.h"
#include "windows/desktop/desktop.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr int32_t kDefaultRows = 32;
constexpr double kTextInset = 3;
// Beside and above the widest text.
constexpr double kTextRoomX = 38;
constexpr double kTextRoomY = 8;
constexpr double kFieldRoomY = 6;  // of an editable one
constexpr double kListRoomX = 16;  // more in the list, for its scroll bar
constexpr double kScreenMargin = 50;

ViewPlacement ForCombo(ViewPlacement placement, const ComboStyle& style)
{
    // The field of an editable one gets the keys.
    placement.options |= style.options & kCombo_Editable ? kView_Target : kView_TabStop;
    return placement;
}

double GetHeightFor(CSystemPort& port, const CFont& font, uint32_t options)
{
    return port.GetFontMetrics(font).GetLineHeight() + (options & kCombo_Editable ? kFieldRoomY : kTextRoomY);
}

}  // namespace

// ---- the field -------------------------------------------------------------------------------------------

// Whoever uses the combo box hears of the field under the combo box's own identifier.
class CComboBox::CComboEdit : public CEditString {
public:
    CComboEdit(CView& enclosingView, CComboBox& combo)
        : CEditString(enclosingView,
                      ViewPlacement{.frame = combo.GetTextRect(),
                                    .options = kView_TabStop,
                                    .binding = kBind_Sizeable,
                                    .id = kComboBox_Edit},
                      combo.m_font,
                      {.options = kEdit_NoFrame | kEdit_PassVerticalArrows,
                       .maximumCharacters = combo.m_style.maximumCharacters})
        , m_combo(combo)
    {
    }

protected:
    void EndEditing() override
    {
        if (!IsQuiet() && IsValid())
            m_combo.TakeTypedText(kValue_Committed);
    }
    void SendValue(uint32_t kind) override
    {
        kind == kValue_EditEnd ? m_combo.TakeTypedText(kind) : m_combo.SendValue(kind);
    }
    bool SendCommand() override
    {
        if (!m_combo.GetId())
            return false;
        CCommandMessage message(&m_combo, m_combo.GetId());
        return m_combo.PassCommandUp(message);
    }

private:
    CComboBox& m_combo;
};

CComboBox::CComboBox(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                     const ComboStyle& style)
    : CPane(enclosingView, ForCombo(placement, style))
    , m_font(font)
    , m_style(style)
{
    if (m_style.maximumRows < 1)
        m_style.maximumRows = kDefaultRows;
    if (m_style.options & kCombo_Editable)
        m_field = &MakePane<CComboEdit>(*this, *this);
}

CComboBox::~CComboBox() = default;

void CComboBox::Dispose()
{
    m_popdown.reset();
    m_field = nullptr;
    CPane::Dispose();
}

CString CComboBox::GetText() const
{
    if (m_field)
        return m_field->GetText();
    const auto* item = m_list.Get(GetSelectedIndex());
    return item ? item->text : CString();
}

void CComboBox::SetFont(const CFont& font)
{
    m_font = font;
    if (m_field)
        m_field->SetFont(font);
    InvalidateVisible();
}

void CComboBox::SetText(const CString& text)
{
    if (m_field)
        m_field->SetText(text);
}

CEditString* CComboBox::GetField() const
{
    return m_field;
}

void CComboBox::SetSelection(int32_t start, int32_t end)
{
    if (m_field)
        m_field->SetSelection(start, end);
}

uint32_t CComboBox::FindItemByText(const CString& text) const
{
    for (const bool isCaseSensitive : {true, false}) {
        for (uint32_t index = 1; const auto* item = m_list.Get(index); ++index) {
            if (item->IsSelectable() && item->text.Compare(text, isCaseSensitive, true, true) == 0)
                return index;
        }
    }
    return 0;
}

void CComboBox::TakeTypedText(uint32_t kind)
{
    const uint32_t previous = GetSelectedIndex();
    m_list.SetChoice(FindItemByText(GetText()));
    const CMessengerWatch self(*this);
    SendValue(kind);
    if (self.IsThere())
        ReportSelection(kValue_Committed, previous, previous);
}

// ---- the items -------------------------------------------------------------------------------------------

void CComboBox::AppendItem(const CString& text, uint64_t data, bool enabled)
{
    InsertItem(m_list.Count() + 1, {.text = text, .data = data, .isEnabled = enabled});
}

void CComboBox::AppendSeparator()
{
    InsertItem(m_list.Count() + 1, {.isEnabled = false, .isSeparator = true});
}

void CComboBox::InsertItem(uint32_t index, const CComboItem& item)
{
    m_list.Insert(index, item);
    ShowSelection();
}

void CComboBox::ReplaceItem(uint32_t index, const CComboItem& item)
{
    if (!m_list.Get(index))
        return;
    m_list.Replace(index, item);
    ShowSelection();
}

void CComboBox::RemoveItem(uint32_t index)
{
    if (m_list.Remove(index))
        ShowSelection();
}

void CComboBox::RemoveAllItems()
{
    m_list.RemoveAll();
    ShowSelection();
}

// ---- the choice ------------------------------------------------------------------------------------------

void CComboBox::SetSelectedIndex(uint32_t index)
{
    if (m_list.SetChoice(index))
        ShowSelection();
}

void CComboBox::ShowSelection()
{
    const auto* item = m_list.Get(GetSelectedIndex());
    if (m_field && item)
        m_field->SetText(item->text);
    InvalidateVisible();
}

void CComboBox::SendValue(uint32_t kind)
{
    if (!GetId())
        return;
    CValueMessage message(this, GetId(), kind);
    PassValueUp(message);
}

CValMsg<uint32_t> CComboBox::MakeReport(uint32_t kind, uint32_t previous, uint32_t start)
{
    return {this, GetId(), kind, GetSelectedIndex(), previous, start};
}

void CComboBox::ReportSelection(uint32_t kind, uint32_t previous, uint32_t start)
{
    if (!GetId() || previous == GetSelectedIndex())
        return;
    auto message = MakeReport(kind, previous, start);
    PassValueUp(message);
}

bool CComboBox::HandleKey(CKeyboardMessage& message)
{
    if (message.GetWhat() != kMessage_KeyDown || !message.GetKeyStroke().IsVerticalArrow() || !CanRespond() ||
        IsOpen())
        return CPane::HandleKey(message);
    const uint32_t previous = GetSelectedIndex();
    const bool isUp = message.GetKeyStroke().virtualKey == VK_UP;
    if (const uint32_t index = m_list.FindNext(isUp)) {
        SetSelectedIndex(index);
        ReportSelection(kValue_Committed, previous, previous);
    }
    return true;
}

CMessenger* CComboBox::GetSelfIfTargetable()
{
    return m_field ? m_field->GetSelfIfTargetable() : CPane::GetSelfIfTargetable();
}

bool CComboBox::TakeTarget()
{
    return m_field ? m_field->TakeTarget() : CPane::TakeTarget();
}

// ---- the list --------------------------------------------------------------------------------------------

bool CComboBox::IsOpen() const
{
    return m_popdown && m_popdown->IsEntered();
}

CPointD CComboBox::GetListSize() const
{
    double width = RectWidth(GetLayoutRect());
    for (uint32_t index = 1; const auto* item = m_list.Get(index); ++index)
        width = std::max(width, GetContext()->MeasureText(item->text, m_font) + kTextRoomX +
                                    item->GetIconWidth() + kListRoomX);
    const double rows =
        std::min(static_cast<double>(m_style.maximumRows), static_cast<double>(m_list.Count()));
    const double screen = RectHeight(CDesktop::Instance()->GetMonitorsBounds()) / GetScaleFactor();
    return {width, std::min(rows * RectHeight(GetTextRect()), screen - kScreenMargin)};
}

void CComboBox::PrimaryMouseDown(const CMouseEvent& event)
{
    const bool isOnButton = !m_field || CBRVRegion(GetButtonRect()).ContainsPoint(event.position);
    if (!CanRespond() || m_list.Count() == 0 || !isOnButton) {
        CPopup::CloseNewerThan(dynamic_cast<const CPopup*>(GetWindow()));
    } else if (IsOpen()) {
        CPopup::CloseFrom(*m_popdown);
    } else {
        if (!m_popdown)
            m_popdown = std::make_unique<CComboPopdown>(*this);
        m_choiceAtOpening = GetSelectedIndex();
        CMouseEvent press = event;
        press.position = ViewToPortPoint(event.position);
        InvalidateVisible();
        m_popdown->Popup(ViewToPortPoint({GetLayoutRect().left, GetLayoutRect().bottom + 1}), 0, 0, press);
    }
}

bool CComboBox::HandleCommand(CCommandMessage& message)
{
    if (message.GetWhat() != kMessage_PopupClosed || !m_popdown || message.GetSender() != m_popdown.get())
        return CPane::HandleCommand(message);
    InvalidateVisible();
    // However the list was closed, what it showed last is the user's choice. The window is still going.
    if (GetSupervisor() && GetId() && m_choiceAtOpening != GetSelectedIndex())
        CMessageEvent::Post(MakeReport(kValue_Committed, m_choiceAtOpening, m_choiceAtOpening),
                            GetSupervisor());
    return true;
}

// ---- look ------------------------------------------------------------------------------------------------

CRectD CComboBox::GetButtonRect() const
{
    CRectD rect = GetLayoutRect();
    rect.left = rect.right - (RectHeight(rect) < 22 ? 18 : 22);
    return rect;
}

CRectD CComboBox::GetTextRect() const
{
    CRectD rect = GetLayoutRect();
    rect.right = GetButtonRect().left;
    return GrowRect(rect, -kTextInset);
}

void CComboBox::Draw(const CViewRegion& request)
{
    const bool isLive = IsActive() && IsEnabled();
    DrawEnclosingBackground(request);
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawRadioOrCombo(GetBounds(),
                          {.enabled = isLive, .pressed = IsOpen(), .focused = IsInTargetChain()});
    const auto* item = m_list.Get(GetSelectedIndex());
    if (!m_field && item)
        DrawChoiceLabel(request.port, GetTextRect(), {.text = item->text, .painter = item->painter},
                        CDrawTools::Get().GetColour(isLive ? kColour_LabelText : kColour_DisabledText),
                        {m_font, isLive, IsActive()});
}

// The keys go to it or to its field.
void CComboBox::TargetChainEntered()
{
    CPane::TargetChainEntered();
    InvalidateVisible();
}

void CComboBox::TargetChainLeft()
{
    CPane::TargetChainLeft();
    InvalidateVisible();
}

void CComboBox::UpdateCursor(const CEventRecord& event)
{
    const bool isOnText =
        m_field && IsActive() && IsEnabled() && CBRVRegion(GetTextRect()).ContainsPoint(event.position);
    CIconCursor::Get(isOnText ? kPointer_Text : kPointer_Arrow).Set();
}

CPointD CComboBox::GetMinimumSize() const
{
    auto* context = GetContext();
    if (!context)
        return {};
    double width = 0;
    for (uint32_t index = 1; const auto* item = m_list.Get(index); ++index)
        width = std::max(width, context->MeasureText(item->text, m_font));
    return {width + kTextRoomX, GetHeightFor(*context, m_font, m_style.options)};
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CComboBox> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CComboBox")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        auto& geometry = context.geometry;
        if (!geometry.width)
            geometry.width = 70 + context.GetInteger("pad_width");
        if (!geometry.height)
            geometry.height =
                GetHeightFor(context.GetMeasuringContext(), GetLayoutFont(context, "control_font"),
                             GetLayoutComboOptions(context)) +
                context.GetInteger("pad_height");
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CComboBox>(parent, GetLayoutPlacement(context, parent),
                                    GetLayoutFont(context, "control_font"),
                                    ComboStyle{.options = GetLayoutComboOptions(context),
                                               .maximumRows = context.GetInteger("max_items"),
                                               .maximumCharacters = context.GetInteger("max_characters")});
    }
};
static CPaneBuilder<CComboBox> s_comboBoxBuilder;

}  // namespace Velmar
