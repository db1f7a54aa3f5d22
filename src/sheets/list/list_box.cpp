#include "sheets/list/list_box.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr double kGap = 2;  // before an icon and a text, and behind the last of them

// The check box, its mark, and the room that they take at the start of a row.
constexpr double kCheckBoxSize = 8;
constexpr double kCheckMarkSize = 4;
constexpr double kCheckBoxRoom = 11;

CellLayout MakeListLayout(uint32_t options)
{
    CellLayout layout = {.options = kCellSheet_OneDimension};
    if (options & kListBox_MultiSelect)
        layout.options |= kCellSheet_MultiSelect;
    if (options & kListBox_ContiguousSelect)
        layout.options |= kCellSheet_ContiguousSelect;
    if (options & kListBox_DeselectOutside)
        layout.options |= kCellSheet_DeselectOutside;
    return layout;
}

}  // namespace

// ---- a row -----------------------------------------------------------------------------------------------

CListBoxItem::CListBoxItem(CListBox& list, const CString& text, Kind kind, double indent, int64_t data)
    : CCellSheetItem(list)
    , m_text(CString(text).Localize())
    , m_indent(indent)
    , m_data(data)
    , m_kind(kind)
{
}

CListBox& CListBoxItem::GetList() const
{
    return static_cast<CListBox&>(GetSheet());
}

void CListBoxItem::SetText(const CString& text)
{
    m_text = CString(text).Localize();
    LooksChanged();
}

void CListBoxItem::SetIcon(const CStateIcon& icon, double width)
{
    m_icon = icon;
    m_iconWidth = width < 1 ? icon.GetWidth() : width;
    LooksChanged();
}

void CListBoxItem::SetIndent(double indent)
{
    m_indent = indent;
    LooksChanged();
}

void CListBoxItem::SetEnabled(bool enabled)
{
    if (m_kind == kSeparator)
        return;
    m_kind = enabled ? kOrdinary : kDisabled;
    if (!enabled)
        SetSelected(false);
    Invalidate();
}

void CListBoxItem::SetCheckBox(std::optional<bool> isChecked)
{
    const bool hadBox = m_isChecked.has_value();
    m_isChecked = isChecked;
    hadBox == isChecked.has_value() ? Invalidate() : LooksChanged();
}

bool CListBoxItem::ToggleCheckBox()
{
    if (!m_isChecked)
        return false;
    SetCheckBox(!*m_isChecked);
    const EButtonValue now = IsChecked() ? kOn : kOff;
    const EButtonValue before = IsChecked() ? kOff : kOn;
    CValMsg<EButtonValue> message(&GetList(), GetList().GetId(), kValue_Committed, now, before, before);
    GetList().PassValueUp(message);
    return true;
}

void CListBoxItem::MouseDown(const CMouseEvent& event, int32_t index, const CPointD& point)
{
    const bool isOnBox = m_kind == kOrdinary && point.x < kCheckBoxRoom;
    const CListBox& list = GetList();
    const CMessengerWatch watch(list);
    CCellSheetItem::MouseDown(event, index, point);
    // Whoever hears of the selection may remove the row.
    if (isOnBox && watch.IsThere() && list.GetItem(index) == this)
        ToggleCheckBox();
}

void CListBoxItem::LooksChanged()
{
    InvalidateSize();
    if (GetList().IndexOfItem(*this) == CListBox::kNoCell)  // not yet in it
        return;
    GetList().UpdateCellSize();
    Invalidate();
}

CPointD CListBoxItem::ComputeSize(const CPointD&)
{
    const CListBox& list = GetList();
    if (m_kind == kSeparator)
        return {list.GetCellLayout().cellSize.x, list.GetRowHeight()};
    double width = m_indent + kGap + (m_isChecked ? kCheckBoxRoom : 0);
    if (m_iconWidth > 0)
        width += kGap + m_iconWidth;
    if (!m_text.IsEmpty())
        width += kGap + list.GetPort()->MeasureText(m_text, list.GetFont());
    return {width, list.GetRowHeight()};
}

void CListBoxItem::Draw(const CellDrawing& drawing)
{
    const CListBox& list = GetList();
    CDrawTools& tools = CDrawTools::Get();
    CSystemPort& port = drawing.port;
    const CRectD& cell = drawing.cell;
    const bool isEnabled = list.IsEnabled() && m_kind == kOrdinary;
    const bool isHighlighted = isEnabled && list.IsActive() && IsSelected();
    const CBrush background = isHighlighted ? tools.GetBrush(kBrush_LightEdge) : list.GetBackgroundBrush();
    port.DrawRect(cell, &background);

    const double middle = GetCentre(cell).y;
    if (m_kind == kSeparator) {
        port.DrawRect({cell.left, middle, cell.right, middle + 1}, &tools.GetBrush(kBrush_DimFrame));
    } else {
        double x = cell.left + m_indent;
        if (m_isChecked) {
            const CPointD centre = {cell.left + 1 + kCheckBoxSize / 2, middle};
            const auto drawSquare = [&](double size, ThemeBrush brush) {
                port.DrawRect(AnchoredRect(centre, size, size, 0.5, 0.5), &tools.GetBrush(brush));
            };
            drawSquare(kCheckBoxSize, kBrush_DimFrame);
            drawSquare(kCheckBoxSize - 2, kBrush_Highlight);
            if (*m_isChecked)
                drawSquare(kCheckMarkSize, kBrush_Black);
            x += kCheckBoxRoom;
        }
        if (m_iconWidth > 0) {
            x += kGap;
            port.DrawPictureAt(m_icon.GetPictureFor(isEnabled, list.IsActive(), isHighlighted, false),
                               {x, middle}, 0, 0.5);
            x += m_iconWidth;
        }
        const bool isDimmed = !isEnabled || !list.IsActive();
        CFont font = list.GetFont();
        font.SetTextColor(tools.GetColour(isDimmed        ? kColour_DisabledText
                                          : isHighlighted ? kColour_LabelText
                                                          : kColour_Text));
        port.DrawText(m_text, {x + kGap, middle}, font, TextAlign::Left, TextLine::Centre);
    }
    drawing.rest.Subtract(CBRVRegion(cell));
    drawing.gaps.UnionWith(CBRVRegion(drawing.outer));
}

// ---- the list --------------------------------------------------------------------------------------------

CListBox::CListBox(CView& enclosingView, const ViewPlacement& placement, uint32_t options, const CFont& font)
    : CCellSheet(enclosingView, placement, MakeListLayout(options))
    , m_font(font)
{
    UpdateCellSize();
}

CListBoxItem* CListBox::GetItemAtPosition(int32_t position) const
{
    return static_cast<CListBoxItem*>(GetItem(position - 1));
}

void CListBox::SelectPosition(int32_t position)
{
    if (position >= 1 && position <= GetItemCount())
        SelectCell(position - 1, false, false, 0);
    else
        SelectNone(0);
}

void CListBox::InsertItemAt(std::unique_ptr<CListBoxItem> item, int32_t position, bool refresh)
{
    InsertItem(std::clamp(position - 1, 0, GetItemCount()), std::move(item));
    if (refresh)
        Refresh();
}

void CListBox::RemoveItemAt(int32_t position, bool refresh)
{
    if (GetItems().empty())
        return;
    RemoveItem(std::clamp(position - 1, 0, GetItemCount() - 1));
    if (refresh)
        Refresh();
}

void CListBox::Refresh()
{
    SetCellCount(GetItemCount());
    UpdateCellSize();
}

bool CListBox::HandleSheetKey(CKeyboardMessage& message)
{
    if (GetActiveEditor() || message.GetWhat() != kMessage_KeyDown || message.IsRepeating() ||
        message.GetKeyStroke().virtualKey != VK_SPACE)
        return CCellSheet::HandleSheetKey(message);
    bool hasToggled = false;
    const CMessengerWatch self(*this);
    for (int32_t position = 1; self.IsThere() && position <= GetItemCount(); ++position) {
        CListBoxItem* item = GetItemAtPosition(position);
        hasToggled |= item->IsSelected() && item->ToggleCheckBox();
    }
    return hasToggled || CCellSheet::HandleSheetKey(message);
}

void CListBox::SetFont(const CFont& font)
{
    m_font = font;
    InvalidateItemSizes();
    UpdateCellSize();
    Invalidate();
}

void CListBox::UpdateCellSize()
{
    double height = GetPort()->GetFontMetrics(m_font).GetLineHeight();
    for (int32_t position = 1; position <= GetItemCount(); ++position)
        height = std::max<double>(height, GetItemAtPosition(position)->GetIcon().GetHeight());
    m_rowHeight = height + 2;

    double width = 0;
    for (int32_t position = 1; position <= GetItemCount(); ++position)
        width = std::max(width, GetItemAtPosition(position)->GetSize().x);
    SetCellSize({width, m_rowHeight});
}

// ---- the layout ------------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CListBox> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CListBox")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        constexpr uint32_t kBinding = kBind_YSizeable | kBind_YScrollable | kBind_LimitLeft | kBind_LimitTop;
        const auto placement =
            GetLayoutPlacement(context, parent, {.fallback = kView_ContextClick}, {.fallback = kBinding});
        return &MakePane<CListBox>(parent, placement, GetLayoutListOptions(context),
                                   GetLayoutFont(context, "control_font"));
    }
};
static CPaneBuilder<CListBox> s_listBoxBuilder;

}  // namespace Velmar
