#pragma once
// What controls with a list that drops down have in common: its items, and which of them is chosen. Items
// count from 1, separators included; 0 is none.

#include "drawing/port/system_port.h"
#include "imaging/picture/state_icon.h"

#include <functional>
#include <vector>

namespace Velmar {

// How an item is painted. A highlighted one is enabled.
struct ChoiceLook {
    const CFont& font;
    bool isEnabled;
    bool isActive;  // the window
    bool isHighlighted = false;
    double iconGap = 0;  // behind an icon
};

struct ChoiceItem {
    // Draws in the place of icon and text, in the colour of texts: a line as thick as those that it stands
    // for, say.
    using Painter =
        std::function<void(CSystemPort& port, const CRectD& rect, uint32_t colour, const ChoiceLook& look)>;

    CString text = {};  // may be a localisation key
    CStateIcon icon = {};
    double iconWidth = 0;  // room for it; below 1 it is as wide as the icon
    double indent = 0;     // in the list
    uint64_t data = 0;     // the caller's
    bool isEnabled = true;
    bool isSeparator = false;
    Painter painter = {};  // may be empty

    bool IsSelectable() const { return isEnabled && !isSeparator; }
    double GetIconWidth() const { return iconWidth < 1 ? icon.GetWidth() : iconWidth; }
    CString GetShownText() const;
};

class CChoiceList {
public:
    uint32_t Count() const { return static_cast<uint32_t>(m_items.size()); }
    const ChoiceItem* Get(uint32_t index) const;  // null when there is none of that index
    // From that index on to the end, or back to the first one. 0 when there is none.
    uint32_t FindSelectable(uint32_t index, bool backwards) const;
    // Where an arrow key leads from the choice; without one, to the first item.
    uint32_t FindNext(bool backwards) const;

    uint32_t GetChoice() const { return m_choice; }
    // The last one when there are fewer. Answers whether it is another one than before.
    bool SetChoice(uint32_t index);

    // The same item stays chosen when others come and go before it. An index that there isn't means the first
    // or the last place; the answer is the real one.
    uint32_t Insert(uint32_t index, const ChoiceItem& item);
    uint32_t Remove(uint32_t index);  // 0 when the list is empty
    void Replace(uint32_t index, const ChoiceItem& item);
    void RemoveAll();

private:
    std::vector<ChoiceItem> m_items;
    uint32_t m_choice = 0;
};

// Its icon, made smaller where it is higher than the rectangle, and its text, shortened to it.
void DrawChoiceLabel(CSystemPort& port, CRectD rect, const ChoiceItem& item, uint32_t colour,
                     const ChoiceLook& look);
// A row of the open list.
void DrawChoiceRow(CSystemPort& port, CRectD row, const ChoiceItem& item, const ChoiceLook& look);

}  // namespace Velmar
