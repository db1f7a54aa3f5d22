#pragma once
// What stands in menus: commands, separators, further menus, and groups of them that come and go together.
// The system's menu shows all items of a menu and its groups in one column. Before that happens, each item
// asks the menu's target for its state; the choice is sent there as a CMenuCommand. A menu is filled so:
//     menu.Add<CCommandItem>("$$$/...=Copy", kCommand_Copy, CKeyCommand{12, kModifier_Command});
//     menu.Add<CSeparatorItem>();
//     menu.Add<CMenu>("$$$/...=Arrange", kMenu_Arrange, kMenuItem_DefaultEnabled).Add<CCommandItem>(...);

#include "controls/menu/key_command.h"
#include "drawing/paint/icon_holder.h"
#include "foundation/run/message.h"
#include "imaging/picture/state_icon.h"
#include "windows/window/window_parts.h"

#include <memory>
#include <vector>

namespace Velmar {

class CGroupItem;
class CMenu;
class CMessenger;

// Of items, and of menus in a menu bar.
enum MenuItemOption : uint32_t {
    kMenuItem_NoOptions = 0,
    kMenuItem_DontAsk = 0x1,    // the target isn't asked for the state
    kMenuItem_KeepState = 0x2,  // what the target doesn't answer stays as it is; else the defaults hold again
    kMenuItem_Enabled = 0x4,
    kMenuItem_Checked = 0x8,
    kMenuItem_DefaultEnabled = 0x10,
    kMenuItem_DefaultChecked = 0x20,
    kMenuItem_LiteralText = 0x40,  // ampersands are shown and underline nothing
};

class CMenuItem : public CMenuItemState {
public:
    virtual ~CMenuItem() = default;
    CMenuItem(const CMenuItem&) = delete;
    CMenuItem& operator=(const CMenuItem&) = delete;

    CObjID GetId() const { return m_id; }  // the command that it sends
    CGroupItem* GetParent() const { return m_parent; }
    virtual CMenu* GetMenu();
    // Who is asked for the state and gets the command: the target of the innermost menu that has one. A given
    // target stands in for that of the outermost menu.
    virtual CMessenger* GetTarget(CMessenger* given = nullptr);
    virtual CMenuItem* FindItem(CObjID id);  // null for 0, too
    virtual CMenu* FindMenu(CObjID) { return nullptr; }

    bool IsEnabled() const { return Has(kMenuItem_Enabled); }
    bool IsChecked() const { return Has(kMenuItem_Checked); }
    virtual CString GetText() const { return {}; }
    void SetEnabled(bool) override {}
    void SetChecked(bool) override {}
    void SetText(const CString&) override {}

    // Whether it asks for its state, and what it goes back to, from the next update on.
    void SetOption(uint32_t option, bool on) { SetFlagBit(m_options, option, on); }

    // Asks for the state. Without a target the defaults hold.
    virtual void Update(CMessenger* /*target*/) {}
    virtual bool HandleKey(const CKeyboardMessage&) { return false; }
    // As the user chooses it; the answer is whether somebody did it. That may have deleted the menu.
    virtual bool Invoke(CMessenger* /*target*/, uint32_t /*modifiers*/, double /*time*/) { return false; }

protected:
    friend class CGroupItem;

    explicit CMenuItem(CObjID id, uint32_t options = kMenuItem_NoOptions)
        : m_id(id)
        , m_options(options)
    {
    }

    bool Has(uint32_t option) const { return m_options & option; }

    // Its entries in the system's menu.
    virtual uint32_t CountEntries() const { return 1; }
    virtual void InsertEntries(HMENU menu, uint32_t position) = 0;
    uint32_t GetPosition() const;  // of the first one

private:
    CObjID m_id;
    uint32_t m_options;
    CGroupItem* m_parent = nullptr;
};

class CSeparatorItem : public CMenuItem {
public:
    CSeparatorItem()
        : CMenuItem(0)
    {
    }

protected:
    void InsertEntries(HMENU menu, uint32_t position) override;
};

class CTextItem : public CMenuItem {
public:
    // The text may be a localisation key.
    CTextItem(const CString& text, CObjID id, const CKeyCommand& key = {}, uint32_t options = 0);

    CString GetText() const override { return m_text; }
    const CKeyCommand& GetKeyCommand() const { return m_key; }
    void SetEnabled(bool enabled) override;
    void SetChecked(bool checked) override;
    void SetText(const CString& text) override;
    void SetKeyCommand(const CKeyCommand& key);
    // What the item goes back to when the target gives it no text; at first the one that it was made with.
    void SetTextKey(const CString& text) { m_defaultText = CString(text).Localize(); }

    void Update(CMessenger* target) override;
    bool HandleKey(const CKeyboardMessage& message) override;

protected:
    void InsertEntries(HMENU menu, uint32_t position) override;
    virtual void DescribeEntry(MENUITEMINFOW& entry) const;
    void UpdateEntry();

private:
    void SetState(uint32_t bit, bool on);
    std::wstring GetLabel() const;

    uint32_t m_answered = 0;  // the options that the target has set
    bool m_hasOwnText = false;
    CString m_defaultText;
    CString m_text;
    CKeyCommand m_key;
};

class CCommandItem : public CTextItem {
public:
    using CTextItem::CTextItem;

    bool Invoke(CMessenger* target, uint32_t modifiers, double time) override;
};

// A command with an icon before its text. While it is checked, the icon stands in a frame.
class CIconCommandItem : public CCommandItem, public COwnerDrawnItem {
public:
    CIconCommandItem(const CStateIcon& icon, const CString& text, CObjID id, const CKeyCommand& key = {},
                     uint32_t options = 0, bool isBold = false);
    CIconCommandItem(CIconHolder icon, const CString& text, CObjID id, const CKeyCommand& key = {},
                     uint32_t options = 0, bool isBold = false);

    CPointD Measure(CSystemPort& port) override;
    void DrawItem(CSystemPort& port, const CRectD& rect, uint32_t state) override;

protected:
    void DescribeEntry(MENUITEMINFOW& entry) const override;

private:
    CFont GetItemFont(double scale) const;
    uint32_t GetTextFlags() const { return Has(kMenuItem_LiteralText) ? kText_Plain : kText_Mnemonics; }

    CStateIcon m_icon;
    CIconHolder m_systemIcon;  // instead of that
    bool m_isBold;
};

class CGroupItem : public CMenuItem {
public:
    explicit CGroupItem(CObjID id = {}, uint32_t options = kMenuItem_NoOptions)
        : CMenuItem(id, options)
    {
    }

    size_t CountItems() const { return m_items.size(); }
    CMenuItem& GetItem(size_t index) const { return *m_items[index]; }

    template <class Item, class... Arguments>
    Item& Add(Arguments&&... arguments)
    {
        auto item = std::make_unique<Item>(std::forward<Arguments>(arguments)...);
        Item& added = *item;
        InsertItem(CountItems(), std::move(item));
        return added;
    }
    void InsertItem(size_t index, std::unique_ptr<CMenuItem> item);  // at the end when there are fewer
    std::unique_ptr<CMenuItem> RemoveItem(size_t index);
    void DeleteAllItems();

    CMenuItem* FindItem(CObjID id) override;
    CMenu* FindMenu(CObjID id) override;
    void Update(CMessenger* target) override;
    bool HandleKey(const CKeyboardMessage& message) override;

protected:
    friend class CMenuItem;

    uint32_t CountEntries() const override;
    void InsertEntries(HMENU menu, uint32_t position) override;
    virtual uint32_t GetPositionOfItems() const { return GetPosition(); }
    uint32_t GetPositionOf(const CMenuItem& item) const;

private:
    std::vector<std::unique_ptr<CMenuItem>> m_items;
};

// The command of a chosen item.
class CMenuCommand : public CCommandMessage {
public:
    CMenuCommand(CMenuItem& item, uint32_t modifiers, double time)
        : CCommandMessage(nullptr, modifiers, time, item.GetId())
        , m_item(&item)
    {
    }

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CMenuCommand>(*this); }

    CMenuItem& GetItem() const { return *m_item; }

private:
    CMenuItem* m_item;
};

}  // namespace Velmar
