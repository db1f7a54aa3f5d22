#pragma once
// The menus of a window or of the application. A window shows them after SetMenuBar; without that their keys
// work all the same when it is the application's menu bar.

#include "controls/menu/menu.h"
#include "foundation/run/process.h"

#include <vector>

namespace Velmar {

class CMenuBar : public CWindowMenuBar, public CProcessMenuBar {
public:
    CMenuBar();
    ~CMenuBar() override;

    size_t CountMenus() const { return m_menus.size(); }
    CMenu& GetMenu(size_t index) const { return *m_menus[index]; }
    CMenu* FindMenu(CObjID id) const;  // null for 0, too
    CMenuItem* FindItem(CObjID id) const;

    template <class Menu = CMenu, class... Arguments>
    Menu& Add(Arguments&&... arguments)
    {
        auto menu = std::make_unique<Menu>(std::forward<Arguments>(arguments)...);
        Menu& added = *menu;
        InsertMenu(CountMenus(), std::move(menu));
        return added;
    }
    void InsertMenu(size_t index, std::unique_ptr<CMenu> menu);  // at the end when there are fewer
    std::unique_ptr<CMenu> RemoveMenu(size_t index);

    // ---- for the message loop ----

    void Update() override;
    bool HandleKey(CKeyboardMessage& message) override;

    // ---- for the window that shows it ----

    HMENU GetMenuHandle() const override { return m_handle; }
    void SetWindow(CWindow* window) override { m_window = window; }
    void UpdateItems() override { Update(); }
    bool DispatchNativeCommand(uint32_t number) override;

private:
    friend class CMenu;

    void UpdateEntry(const CMenu& menu);  // its title or state has changed
    void Redraw();

    CMenuHandle m_handle;
    CWindow* m_window = nullptr;
    std::vector<std::unique_ptr<CMenu>> m_menus;
};

}  // namespace Velmar
