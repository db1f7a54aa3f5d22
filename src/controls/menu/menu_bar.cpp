/*
 * Keeps a list of menus in step with a native menu bar. The list owns the menus, and a menu's
 * index in it is also its position in the native bar, so insertion and removal change both. These
 * changes end in a redraw, which does something only while a window is set. Native command numbers
 * are looked up as item ids among the menus, and the item found is invoked with its own target.
 */
#include "controls/menu/menu_bar.h"

#include "foundation/run/input_state.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

CMenuBar::CMenuBar()
    : m_handle(CreateMenu())
{
}

CMenuBar::~CMenuBar()
{
    // The menus go from last to first, so the indices of those still to be removed don't shift;
    // each one is deleted as the returned pointer is dropped.
    if (m_window)
        m_window->SetMenuBar(nullptr);
    // The system would destroy the menus along with the bar, but they have owners.
    while (CountMenus() > 0)
        RemoveMenu(CountMenus() - 1);
}

// ---- its menus -------------------------------------------------------------------------------------------

void CMenuBar::InsertMenu(size_t index, std::unique_ptr<CMenu> menu)
{
    // With 3 menus, an index of 9 becomes 3, the end.
    index = std::min(index, m_menus.size());
    CMenu& inserted = **m_menus.insert(m_menus.begin() + index, std::move(menu));
    inserted.m_menuBar = this;
    inserted.InsertEntries(m_handle, static_cast<uint32_t>(index));
    Redraw();
}

std::unique_ptr<CMenu> CMenuBar::RemoveMenu(size_t index)
{
    if (index >= m_menus.size())
        return nullptr;
    ::RemoveMenu(m_handle, static_cast<UINT>(index), MF_BYPOSITION);
    // Ownership passes to the caller; the back pointer is cleared because the menu may outlive the
    // bar.
    auto removed = std::move(m_menus[index]);
    m_menus.erase(m_menus.begin() + index);
    removed->m_menuBar = nullptr;
    Redraw();
    return removed;
}

void CMenuBar::UpdateEntry(const CMenu& menu)
{
    const auto place = std::ranges::find(m_menus, &menu, &std::unique_ptr<CMenu>::get);
    menu.UpdateEntryIn(m_handle, static_cast<uint32_t>(place - m_menus.begin()));
    Redraw();
}

void CMenuBar::Redraw()
{
    if (m_window)
        m_window->DrawMenuBar();
}

CMenu* CMenuBar::FindMenu(CObjID id) const
{
    for (const auto& menu : m_menus) {
        if (auto* found = menu->FindMenu(id))
            return found;
    }
    return nullptr;
}

CMenuItem* CMenuBar::FindItem(CObjID id) const
{
    for (const auto& menu : m_menus) {
        if (auto* found = menu->FindItem(id))
            return found;
    }
    return nullptr;
}

// ---- use -------------------------------------------------------------------------------------------------

void CMenuBar::Update()
{
    for (const auto& menu : m_menus)
        menu->Update();
}

bool CMenuBar::HandleKey(CKeyboardMessage& message)
{
    // Stops at the first menu that takes the key.
    return std::ranges::any_of(m_menus, [&](const auto& menu) { return menu->HandleKey(message); });
}

bool CMenuBar::DispatchNativeCommand(uint32_t number)
{
    auto* item = FindItem(number);
    return item && item->Invoke(item->GetTarget(), GetModifierState(true), GetTimeSeconds());
}

}  // namespace Velmar
