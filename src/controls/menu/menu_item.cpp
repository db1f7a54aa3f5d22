/*
 * Implements menu entries as a tree that mirrors one flat column of native entries. Groups have no
 * entry of their own; positions are found by counting the entries of earlier siblings up the
 * parent chain, so nothing has to be renumbered when items come and go. An update asks the target
 * for each item's state, and the setters it calls write changes through to the native entry. A key
 * press or a choice ends in Invoke, which sends a command to the target.
 */
#include "controls/menu/menu_item.h"

#include "controls/menu/menu.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/messenger.h"

#include <algorithm>

namespace Velmar {

// ---- all items -------------------------------------------------------------------------------------------

CMenu* CMenuItem::GetMenu()
{
    // The question climbs from parent to parent. An item that hangs in no menu gets null, which
    // the methods below take as having no native entry to change.
    return m_parent ? m_parent->GetMenu() : nullptr;
}

CMessenger* CMenuItem::GetTarget(CMessenger* given)
{
    return m_parent ? m_parent->GetTarget(given) : given;
}

CMenuItem* CMenuItem::FindItem(CObjID id)
{
    // An id of 0 matches nothing, because separators and plain groups all carry it.
    return id && id == m_id ? this : nullptr;
}

uint32_t CMenuItem::GetPosition() const
{
    return m_parent ? m_parent->GetPositionOf(*this) : 0;
}

void CSeparatorItem::InsertEntries(HMENU menu, uint32_t position)
{
    InsertMenuW(menu, position, MF_BYPOSITION | MF_SEPARATOR, 0, nullptr);
}

// ---- items with a text -----------------------------------------------------------------------------------

CTextItem::CTextItem(const CString& text, CObjID id, const CKeyCommand& key, uint32_t options)
    : CMenuItem(id, options)
    , m_defaultText(CString(text).Localize())
    , m_text(m_defaultText)
    , m_key(key)
{
}

void CTextItem::SetState(uint32_t bit, bool on)
{
    // Noted even if the state stays the same: otherwise Update would take it for unanswered and
    // put the default in its place.
    m_answered |= bit;
    if (Has(bit) == on)
        return;
    SetOption(bit, on);
    UpdateEntry();
}

void CTextItem::SetEnabled(bool enabled)
{
    SetState(kMenuItem_Enabled, enabled);
}

void CTextItem::SetChecked(bool checked)
{
    SetState(kMenuItem_Checked, checked);
}

void CTextItem::SetText(const CString& text)
{
    // Set before the comparison for the same reason as the answered bits: a text equal to the
    // current one is an answer, too.
    m_hasOwnText = true;
    CString localized = CString(text).Localize();
    if (localized == m_text)
        return;
    m_text = std::move(localized);
    UpdateEntry();
}

void CTextItem::SetKeyCommand(const CKeyCommand& key)
{
    if (key == m_key)
        return;
    m_key = key;
    UpdateEntry();
}

// Forgets the old answers, lets the target call the setters on this item, then fills the gaps with
// defaults. If the target only sets the check mark, m_answered is 0x8, so the enabled state and
// the text return to their defaults. Without a target all three do. The defaults pass through the
// same setters, so the native entry is touched only where something differs.
void CTextItem::Update(CMessenger* target)
{
    if (Has(kMenuItem_DontAsk))
        return;
    m_answered = 0;
    m_hasOwnText = false;
    if (target) {
        CMenuMessage message(GetId(), this);
        target->DispatchMenuMessage(message);
    }
    if (Has(kMenuItem_KeepState))
        return;
    if (!(m_answered & kMenuItem_Enabled))
        SetEnabled(Has(kMenuItem_DefaultEnabled));
    if (!(m_answered & kMenuItem_Checked))
        SetChecked(Has(kMenuItem_DefaultChecked));
    if (!m_hasOwnText)
        SetText(m_defaultText);
}

bool CTextItem::HandleKey(const CKeyboardMessage& message)
{
    // A disabled item leaves the key to others. An enabled one uses it up, whatever Invoke
    // answers.
    if (!IsEnabled() || !m_key.Matches(message))
        return false;
    Invoke(GetTarget(), message.GetModifiers(), message.GetTime());
    return true;
}

std::wstring CTextItem::GetLabel() const
{
    CString label = m_text;
    // The system sets what follows a tab in a column of its own, so "Copy" with the key text
    // "Ctrl+C" becomes "Copy", a tab and "Ctrl+C".
    if (const CString key = m_key.GetText(); key.IsNotEmpty())
        label = label + "\t" + key;
    if (Has(kMenuItem_LiteralText))
        label.EscapeAmpersands();
    return label.GetWString();
}

// Adds to the mask instead of setting it, so the text from MakeEntry stays valid and derived
// classes can add further fields. The id is the number that comes back as a native command when
// the user chooses the entry.
void CTextItem::DescribeEntry(MENUITEMINFOW& entry) const
{
    entry.fMask |= MIIM_STATE | MIIM_ID;
    entry.fState = (IsEnabled() ? MFS_ENABLED : MFS_GRAYED) | (IsChecked() ? MFS_CHECKED : MFS_UNCHECKED);
    entry.wID = GetId();
}

// The entry points into the label's buffer, so the label must outlive it and stay unchanged until
// the system call is done.
static MENUITEMINFOW MakeEntry(std::wstring& label)
{
    MENUITEMINFOW entry = {};
    entry.cbSize = sizeof(entry);
    entry.fMask = MIIM_STRING;
    entry.dwTypeData = label.data();
    return entry;
}

void CTextItem::InsertEntries(HMENU menu, uint32_t position)
{
    std::wstring label = GetLabel();
    MENUITEMINFOW entry = MakeEntry(label);
    DescribeEntry(entry);
    InsertMenuItemW(menu, position, TRUE, &entry);
}

void CTextItem::UpdateEntry()
{
    // Outside a menu there is nothing to update; InsertEntries will use the current state later.
    const auto* menu = GetMenu();
    if (!menu)
        return;
    std::wstring label = GetLabel();
    MENUITEMINFOW entry = MakeEntry(label);
    DescribeEntry(entry);
    // The position is worked out at each call, as siblings may have come or gone; TRUE makes the
    // system read it as a position and not as an id.
    SetMenuItemInfoW(menu->GetHandle(), GetPosition(), TRUE, &entry);
}

bool CCommandItem::Invoke(CMessenger* target, uint32_t modifiers, double time)
{
    if (!target)
        return false;
    CMenuCommand message(*this, modifiers, time);
    return target->DispatchCommand(message);
}

// ---- items with an icon; lengths in pixels ---------------------------------------------------------------

namespace {

// Before the key command, and behind it: there the system shows the arrows of further menus.
constexpr double kKeyGap = 24;
constexpr double kKeyEnd = 16;

uint32_t GetSystemColour(int index)
{
    return ColorRefToArgb(GetSysColor(index)) & 0xFFFFFF;
}

// 144 dots per inch give 1.5. Where the two directions differ, as on some printers, nothing is
// scaled.
double GetScale(CSystemPort& port)
{
    const int x = GetDeviceCaps(port.GetDC(), LOGPIXELSX);
    return x == GetDeviceCaps(port.GetDC(), LOGPIXELSY) ? x / 96.0 : 1;
}

}  // namespace

CIconCommandItem::CIconCommandItem(const CStateIcon& icon, const CString& text, CObjID id,
                                   const CKeyCommand& key, uint32_t options, bool isBold)
    : CCommandItem(text, id, key, options)
    , m_icon(icon)
    , m_isBold(isBold)
{
}

CIconCommandItem::CIconCommandItem(CIconHolder icon, const CString& text, CObjID id, const CKeyCommand& key,
                                   uint32_t options, bool isBold)
    : CCommandItem(text, id, key, options)
    , m_systemIcon(std::move(icon))
    , m_isBold(isBold)
{
}

void CIconCommandItem::DescribeEntry(MENUITEMINFOW& entry) const
{
    CCommandItem::DescribeEntry(entry);
    entry.fMask |= MIIM_FTYPE | MIIM_DATA;
    entry.fType = MFT_OWNERDRAW;
    // The cast comes before the conversion to a number: with two base classes, the COwnerDrawnItem
    // part may lie at another address than the item itself.
    entry.dwItemData = reinterpret_cast<ULONG_PTR>(static_cast<const COwnerDrawnItem*>(this));
}

CFont CIconCommandItem::GetItemFont(double scale) const
{
    CFont font = CDrawTools::Get().GetFont(m_isBold ? kFont_UILargeBold : kFont_UILarge);
    font.SetHeight(static_cast<int32_t>(font.GetHeight() * scale));
    return font;
}

// Must leave room for what DrawItem places. At a scale of 1.5 the width is 27 plus the icon and
// the text, and a key command adds 36 and its own text.
CPointD CIconCommandItem::Measure(CSystemPort& port)
{
    const double scale = GetScale(port);
    const CFont font = GetItemFont(scale);
    double width = std::trunc(18 * scale) + port.MeasureText(GetText(), font, GetTextFlags()) +
                   GetSystemMetrics(SM_CXSMICON);
    if (const CString key = GetKeyCommand().GetText(); key.IsNotEmpty())
        width += std::trunc(kKeyGap * scale) + port.MeasureText(key, font);
    return {width,
            std::max(GetSystemMetrics(SM_CYMENU), GetSystemMetrics(SM_CYSMICON) + 4) + std::trunc(2 * scale)};
}

void CIconCommandItem::DrawItem(CSystemPort& port, const CRectD& rect, uint32_t state)
{
    const bool isSelected = state & ODS_SELECTED;
    const CBrush background(GetSystemColour(isSelected ? COLOR_HIGHLIGHT : COLOR_MENU));
    port.DrawRect(rect, &background);

    int textColour = isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_MENUTEXT;
    // Checked last, so a disabled item is grey even while it is selected.
    if (state & ODS_DISABLED)
        textColour = COLOR_GRAYTEXT;
    const double scale = GetScale(port);
    const double iconSize = GetSystemMetrics(SM_CXSMICON);
    const CPen pen(GetSystemColour(textColour), 1, 1);
    const CFont font = GetItemFont(scale);
    // The text and the key command share this rectangle, one from the left and one from the right;
    // the width from Measure keeps them apart.
    const CRectD textRect = {rect.left + std::trunc(12 * scale) + iconSize, rect.top,
                             rect.right - std::trunc(kKeyEnd * scale), rect.bottom};
    const uint32_t cues = state & ODS_NOACCEL ? kText_HideMnemonics : kText_Plain;
    port.SelectPen(pen);
    port.DrawTextInRect(GetText(), textRect, font, TextAlign::Left, TextLine::Centre,
                        kText_PenColour | GetTextFlags() | cues);
    port.DrawTextInRect(GetKeyCommand().GetText(), textRect, font, TextAlign::Right, TextLine::Centre,
                        kText_PenColour);

    // Rounded down to a whole pixel: an icon of 16 in a row from 0 to 23 starts at 3, not 3.5.
    const double top = std::floor((rect.top + rect.bottom - iconSize) / 2);
    const CRectD iconRect = {rect.left + 6, top, rect.left + 6 + iconSize, top + iconSize};
    // The system's menus stay light on a dark interface.
    const CStateIcon icon = isSelected ? m_icon : m_icon.OnWhite();
    // Each constructor fills only one of the two icons; the other keeps its default value.
    port.DrawPicture(icon.GetPictureFor(IsEnabled(), true, false, false), iconRect);
    port.DrawIcon(m_systemIcon.Get(), iconRect);
    if (IsChecked())
        port.DrawRect(GrowRect(iconRect, 2), nullptr, &pen);
}

// ---- groups ----------------------------------------------------------------------------------------------

void CGroupItem::InsertItem(size_t index, std::unique_ptr<CMenuItem> item)
{
    index = std::min(index, m_items.size());
    CMenuItem& inserted = **m_items.insert(m_items.begin() + index, std::move(item));
    // The parent must be set, and the item be in the list, before its menu and position are asked
    // for, as both are found through them. In a group that is in no menu yet, the entries are made
    // when the group itself is inserted.
    inserted.m_parent = this;
    if (auto* menu = GetMenu())
        inserted.InsertEntries(menu->GetHandle(), inserted.GetPosition());
}

std::unique_ptr<CMenuItem> CGroupItem::RemoveItem(size_t index)
{
    if (index >= m_items.size())
        return nullptr;
    if (auto* menu = GetMenu()) {
        // The position and the count must be taken while the item is still in the list. Entries
        // behind a removed one move up, so a group of 3 entries at position 4 is removed by taking
        // out position 4 three times.
        const uint32_t position = m_items[index]->GetPosition();
        for (uint32_t count = m_items[index]->CountEntries(); count > 0; --count)
            RemoveMenu(menu->GetHandle(), position, MF_BYPOSITION);
    }
    auto removed = std::move(m_items[index]);
    m_items.erase(m_items.begin() + index);
    removed->m_parent = nullptr;
    return removed;
}

void CGroupItem::DeleteAllItems()
{
    while (CountItems() > 0)
        RemoveItem(CountItems() - 1);
}

CMenuItem* CGroupItem::FindItem(CObjID id)
{
    // The group itself comes first, then its items in order, depth first.
    if (auto* found = CMenuItem::FindItem(id))
        return found;
    for (const auto& item : m_items) {
        if (auto* found = item->FindItem(id))
            return found;
    }
    return nullptr;
}

CMenu* CGroupItem::FindMenu(CObjID id)
{
    for (const auto& item : m_items) {
        if (auto* found = item->FindMenu(id))
            return found;
    }
    return nullptr;
}

void CGroupItem::Update(CMessenger* target)
{
    for (const auto& item : m_items)
        item->Update(target);
}

bool CGroupItem::HandleKey(const CKeyboardMessage& message)
{
    // Stops at the first item that takes the key, so of two items with the same key the earlier
    // enabled one gets it.
    return std::ranges::any_of(m_items, [&](const auto& item) { return item->HandleKey(message); });
}

// Nested groups add all their entries, and an empty group adds none.
uint32_t CGroupItem::CountEntries() const
{
    uint32_t count = 0;
    for (const auto& item : m_items)
        count += item->CountEntries();
    return count;
}

void CGroupItem::InsertEntries(HMENU menu, uint32_t position)
{
    for (const auto& item : m_items) {
        item->InsertEntries(menu, position);
        // An item may take several entries or none, so the next one starts behind all of them.
        position += item->CountEntries();
    }
}

// In a group whose items start at 3, an item behind two others with 1 and 2 entries is at 6.
uint32_t CGroupItem::GetPositionOf(const CMenuItem& item) const
{
    uint32_t position = GetPositionOfItems();
    for (const auto& earlier : m_items) {
        if (earlier.get() == &item)
            break;
        position += earlier->CountEntries();
    }
    return position;
}

}  // namespace Velmar
