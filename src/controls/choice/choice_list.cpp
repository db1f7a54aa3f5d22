#include "controls/choice/choice_list.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Velmar {

// A name that the user has given may begin with dollar signs, too.
CString ChoiceItem::GetShownText() const
{
    CString shown = text;
    return text.GetBytes().starts_with("$$$/") ? shown.Localize() : shown;
}

const ChoiceItem* CChoiceList::Get(uint32_t index) const
{
    return index >= 1 && index <= Count() ? &m_items[index - 1] : nullptr;
}

uint32_t CChoiceList::FindSelectable(uint32_t index, bool backwards) const
{
    const ChoiceItem* item = Get(index);
    while (item && !item->IsSelectable())
        item = Get(backwards ? --index : ++index);
    return item ? index : 0;
}

uint32_t CChoiceList::FindNext(bool backwards) const
{
    if (m_choice == 0)
        return FindSelectable(1, false);
    return FindSelectable(backwards ? m_choice - 1 : m_choice + 1, backwards);
}

bool CChoiceList::SetChoice(uint32_t index)
{
    index = std::min(index, Count());
    return std::exchange(m_choice, index) != index;
}

uint32_t CChoiceList::Insert(uint32_t index, const ChoiceItem& item)
{
    index = std::clamp(index, 1u, Count() + 1);
    m_items.insert(m_items.begin() + (index - 1), item)->text = item.GetShownText();
    if (m_choice >= index)
        ++m_choice;
    return index;
}

uint32_t CChoiceList::Remove(uint32_t index)
{
    if (m_items.empty())
        return 0;
    index = std::clamp(index, 1u, Count());
    m_items.erase(m_items.begin() + (index - 1));
    if (m_choice >= index)
        --m_choice;
    return index;
}

void CChoiceList::Replace(uint32_t index, const ChoiceItem& item)
{
    m_items[index - 1] = item;
    m_items[index - 1].text = item.GetShownText();
}

void CChoiceList::RemoveAll()
{
    m_items.clear();
    m_choice = 0;
}

// ---- look ------------------------------------------------------------------------------------------------

void DrawChoiceLabel(CSystemPort& port, CRectD rect, const ChoiceItem& item, uint32_t colour,
                     const ChoiceLook& look)
{
    if (item.painter)
        return item.painter(port, rect, colour, look);
    constexpr double kGap = 2;  // before the icon and before the text
    const CPicture& picture =
        item.icon.GetPictureFor(look.isEnabled, look.isActive, look.isHighlighted, false);
    if (picture.GetWidth() > 0) {
        const double scale = std::min(1.0, RectHeight(rect) / picture.GetHeight());
        port.DrawPicture(picture,
                         AnchoredRect({rect.left + kGap, GetCentre(rect).y}, picture.GetWidth() * scale,
                                      picture.GetHeight() * scale, 0, 0.5));
        rect.left += item.GetIconWidth() + look.iconGap;
    }
    rect.left += kGap;
    CString text = item.text;
    port.TruncateText(text, look.font, rect.right - 1 - rect.left, TextTrim::End);
    port.SelectPen(CPen(colour, 1, 1));
    port.DrawTextInRect(text, rect, look.font, TextAlign::Left, TextLine::Centre, kText_PenColour);
}

void DrawChoiceRow(CSystemPort& port, CRectD row, const ChoiceItem& item, const ChoiceLook& look)
{
    auto& tools = CDrawTools::Get();
    port.DrawRect(row, &tools.GetBrush(look.isHighlighted ? kBrush_Selection : kBrush_White));
    if (item.isSeparator) {
        const double middle = std::floor((row.top + row.bottom) / 2);
        port.DrawRect({row.left, middle, row.right, middle + 1}, &tools.GetBrush(kBrush_DimFrame));
        return;
    }
    // The list is white whatever the theme is, so its texts are black and its icons dark.
    ChoiceItem shown = item;
    if (!look.isHighlighted)
        shown.icon = item.icon.OnWhite();
    uint32_t colour = kColour_Black;
    if (!look.isEnabled)
        colour = tools.GetColour(kColour_DisabledText);
    else if (look.isHighlighted)
        colour = tools.GetColour(kColour_SelectedText);
    row.left += item.indent;
    DrawChoiceLabel(port, row, shown, colour, look);
}

}  // namespace Velmar
