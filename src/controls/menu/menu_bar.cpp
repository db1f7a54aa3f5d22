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
    if (m_window)
        m_window->SetMenuBar(nullptr);
    // The system would destroy the menus along with the bar, but they have owners.
    while (CountMenus() > 0)
        RemoveMenu(CountMenus() - 1);
}

// ---- its menus -------------------------------------------------------------------------------------------

static MENUITEMINFOW DescribeMenu(const CMenu& menu, std::wstring& title)
{
    title = menu.GetText().GetWString();
    MENUITEMINFOW entry = {};
    entry.cbSize = sizeof(entry);
    entry.fMask = MIIM_STATE | MIIM_ID | MIIM_SUBMENU | MIIM_STRING;
    entry.fState = menu.IsEnabled() ? MFS_ENABLED : MFS_GRAYED;
    entry.wID = menu.GetId();
    entry.hSubMenu = menu.GetHandle();
    entry.dwTypeData = title.data();
    return entry;
}

void CMenuBar::InsertMenu(size_t index, std::unique_ptr<CMenu> menu)
{
    index = std::min(index, m_menus.size());
    CMenu& inserted = **m_menus.insert(m_menus.begin() + index, std::move(menu));
    inserted.m_menuBar = this;
    std::wstring title;
    const MENUITEMINFOW entry = DescribeMenu(inserted, title);
    InsertMenuItemW(m_handle, static_cast<UINT>(index), TRUE, &entry);
    Redraw();
}

std::unique_ptr<CMenu> CMenuBar::RemoveMenu(size_t index)
{
    if (index >= m_menus.size())
        return nullptr;
    ::RemoveMenu(m_handle, static_cast<UINT>(index), MF_BYPOSITION);
    auto removed = std::move(m_menus[index]);
    m_menus.erase(m_menus.begin() + index);
    removed->m_menuBar = nullptr;
    Redraw();
    return removed;
}

void CMenuBar::UpdateEntry(const CMenu& menu)
{
    const auto place = std::ranges::find(m_menus, &menu, &std::unique_ptr<CMenu>::get);
    std::wstring title;
    const MENUITEMINFOW entry = DescribeMenu(menu, title);
    SetMenuItemInfoW(m_handle, static_cast<UINT>(place - m_menus.begin()), TRUE, &entry);
    Redraw();
}

void CMenuBar::Redraw()
{
    if (m_window && m_window->GetHWND())
        DrawMenuBar(m_window->GetHWND());
}

CMenu* CMenuBar::FindMenu(CObjID id) const
{
    const auto place =
        std::ranges::find_if(m_menus, [&](const auto& menu) { return id && menu->GetId() == id; });
    return place == m_menus.end() ? nullptr : place->get();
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
    return std::ranges::any_of(m_menus, [&](const auto& menu) { return menu->HandleKey(message); });
}

bool CMenuBar::DispatchNativeCommand(uint32_t number)
{
    auto* item = FindItem(number);
    return item && item->Invoke(item->GetTarget(), GetModifierState(true), GetTimeSeconds());
}

}  // namespace Velmar
