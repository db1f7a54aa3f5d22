#pragma once
// A menu: in a menu bar, in another menu, or one that pops up. It owns its items and the system's menu that
// shows them.

#include "controls/menu/menu_item.h"
#include "foundation/run/event_record.h"
#include "foundation/run/messenger_watch.h"

#include <functional>

namespace Velmar {

class CLayoutContext;
class CMenuBar;
class CView;

// A menu of the system.
class CMenuHandle {
public:
    explicit CMenuHandle(HMENU menu);  // throws when there is none
    ~CMenuHandle() { DestroyMenu(m_menu); }
    CMenuHandle(const CMenuHandle&) = delete;
    CMenuHandle& operator=(const CMenuHandle&) = delete;

    operator HMENU() const { return m_menu; }

private:
    HMENU m_menu;
};

// Which point of the menu comes to which one of a control, both as fractions of the width and the height. At
// first the menu hangs from the control's lower left corner.
struct MenuAnchor {
    CPointD ofControl = {0, 1};
    CPointD ofMenu = {};
};

MenuAnchor GetLayoutMenuAnchor(const CLayoutContext& context);

class CMenu : public CGroupItem {
public:
    explicit CMenu(CObjID id, uint32_t options = kMenuItem_NoOptions);
    CMenu(const CString& title, CObjID id, uint32_t options = kMenuItem_NoOptions);
    ~CMenu() override;

    HMENU GetHandle() const { return m_menu; }

    // Who is asked and gets the commands. Without one, a menu in another has the target of that, and others
    // have the current target.
    void SetTarget(CMessenger* target) { target ? m_target.Set(*target) : m_target.Forget(); }
    CMessenger* GetTarget(CMessenger* given = nullptr) override;
    CMenu* GetMenu() override { return this; }
    CMenu* FindMenu(CObjID id) override;

    void SetEnabled(bool enabled) override;
    CString GetText() const override { return m_title; }
    void SetText(const CString& title) override;

    using CGroupItem::Update;
    void Update(CMessenger* target) override;
    void Update() { Update(GetTarget()); }

    // Shows the menu and sends the chosen command to the target, for which the current one stands in when it
    // is null. The event's position is a point on the screen; the menu's point at the fractions of its width
    // and height comes there: 0 is the left or top edge, 0.5 the middle, 1 the other edge.
    void Popup(CMessenger* target, const CMouseEvent& event, const CPointD& alignment = {});
    // For a press on a control, which looks pressed while the menu is up. Nothing happens when the control
    // takes no input now, or when this very press has closed the menu. Commands go to the control if there is
    // no target.
    void PopupFrom(CView& control, const CRectD& rect, const MenuAnchor& anchor, const CMouseEvent& press,
                   const std::function<void(bool pressed)>& showPressed, CMessenger* target = nullptr);
    // The press that has closed the menu mustn't open it again: give the time of that press.
    bool ClosedSince(double time) const { return m_closeTime >= time; }

protected:
    // In a bar or another menu it has one entry, with the menu behind it.
    uint32_t CountEntries() const override { return 1; }
    void InsertEntries(HMENU menu, uint32_t position) override;
    uint32_t GetPositionOfItems() const override { return 0; }

private:
    friend class CMenuBar;

    // Shows it and gives the item that the user has chosen, if any.
    CMenuItem* Track(CMessenger& target, const CMouseEvent& event, const CPointD& alignment);
    MENUITEMINFOW DescribeEntry(std::wstring& title) const;
    void UpdateEntry();
    void UpdateEntryIn(HMENU menu, uint32_t position) const;

    CMenuHandle m_menu;
    CMenuBar* m_menuBar = nullptr;
    CMessengerMemory m_target;
    bool m_isAnswered = false;
    CString m_title;
    double m_closeTime = -1;
};

}  // namespace Velmar
