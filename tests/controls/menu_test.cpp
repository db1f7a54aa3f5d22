/*
 * Checks menus against what Windows itself holds: ReadNative turns a native menu into one line of
 * text, and the tests compare that line after changes. CCommandTarget plays the part of the
 * program that is asked about an item's state during Update and later gets the command. The
 * display tests use real keys and clicks from a second thread, while the main thread runs the
 * events or the popup. The icon tests draw single items into a memory port and compare pixels.
 */
#include "controls/menu/menu_bar.h"

#include "control_window.h"
#include "drawing/port/memory_port.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/ident/key_names.h"
#include "foundation/math/rectangles.h"
#include "support/screen.h"

#include <optional>
#include <thread>

using namespace Velmar;

namespace {

// Counts on the letter keys following each other as the letters do: S is 18 after A.
constexpr uint32_t kKey_S = kKey_A + ('S' - 'A');

// The system's menu as it is: "Copy\tCtrl+C+", with a minus for disabled items and a tick for checked ones. A
// menu in it stands in brackets behind its title.
std::string ReadNative(HMENU menu)
{
    std::string all;
    for (int i = 0; i < GetMenuItemCount(menu); ++i) {
        wchar_t text[100] = {};
        GetMenuStringW(menu, i, text, 100, MF_BYPOSITION);
        const UINT state = GetMenuState(menu, i, MF_BYPOSITION);
        // Separators have no text or submenu to read, so they are done here.
        if (state & MF_SEPARATOR) {
            all += "---|";
            continue;
        }
        all += CString(text).GetBytes();
        all += state & MF_GRAYED ? "-" : "";
        all += state & MF_CHECKED ? "*" : "";
        // A submenu is read by the same function, so menus of any depth come out as nested
        // brackets, and an empty one as "[]".
        if (const HMENU inner = GetSubMenu(menu, i))
            all += "[" + ReadNative(inner) + "]";
        all += "|";
    }
    return all;
}

// Knows some commands.
class CCommandTarget : public CMessenger {
public:
    bool HandleMenuMessage(CMenuMessage& message) override
    {
        // False for other identifiers leaves an item to its own default options, as "Other" shows
        // below.
        if (message.GetWhat() != kCommand_Copy && message.GetWhat() != kMenu_Edit)
            return false;
        message.SetItemState(isEnabled);
        message.SetItemChecked(isEnabled);
        // The message's item may be something without a text or a key, so the cast decides. An
        // empty key leaves the item's own shortcut as it is.
        if (auto* item = dynamic_cast<CTextItem*>(message.GetItem()); item && key)
            item->SetKeyCommand(*key);
        // The new text is given only while enabled. The tests count on the item going back to its
        // own text at the next update without it.
        if (isEnabled)
            message.SetItemText("Copy Layer");
        return true;
    }
    bool HandleCommand(CCommandMessage& message) override
    {
        command = message.GetWhat();
        return true;
    }

    bool isEnabled = true;
    std::optional<CKeyCommand> key;
    CObjID command;
};

}  // namespace

TEST(KeyCommand, TextAndNames)
{
    // Command is the modifier written as "Ctrl", while Control adds nothing to the text, so the
    // second case is a plain "S". A key of 0 gives no text even with a modifier.
    struct {
        CKeyCommand key;
        const char* text;
    } cases[] = {
        {{kKey_S, kModifier_Command | kModifier_Shift}, "Ctrl+Shift+S"},
        {{kKey_S, kModifier_Control}, "S"},
        {{159, 0}, "0"},
        {{kKey_Delete, kModifier_Alt}, "Alt+Del"},
        {{kKey_Backspace, 0}, "Delete"},
        {{0, kModifier_Alt}, ""},
        {{120, 0}, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.key.GetText(), c.text);
    // Parsing takes small letters too and gets back the very key that wrote "Ctrl+Shift+S".
    EXPECT_EQ(CKeyCommand::Parse("ctrl+shift+s"), cases[0].key);
    EXPECT_EQ(CKeyCommand::Parse("Escape"), (CKeyCommand{99, 0}));
    EXPECT_EQ(CKeyCommand::Parse(""), CKeyCommand());
}

TEST(Menu, GroupsLieInTheColumnOfTheMenu)
{
    CMenu menu(1);
    menu.Add<CCommandItem>("Last", 5);
    auto group = std::make_unique<CGroupItem>();
    group->Add<CSeparatorItem>();
    // The literal text has its "&" doubled in the native menu, where a single one would underline
    // the next letter. The item is checked but not enabled, hence "-*".
    group->Add<CCommandItem>("A & B", 6, CKeyCommand{kKey_S, kModifier_Command},
                             kMenuItem_LiteralText | kMenuItem_Checked);
    // The reference is taken before the move. It stays good afterwards, because moving the
    // unique_ptr does not move the group itself.
    CGroupItem& inner = *group;
    menu.InsertItem(0, std::move(group));
    // Added once the group is already in the menu: the separator must land after the group's last
    // item and before "Last", not at the end of the native menu.
    inner.Add<CSeparatorItem>();
    EXPECT_EQ(ReadNative(menu.GetHandle()), "---|A && B\tCtrl+S-*|---|Last-|");

    // No Update follows, so these setters have to reach the native menu by themselves. Items
    // inside the group are found from the outer menu.
    menu.FindItem(5)->SetEnabled(true);
    menu.FindItem(6)->SetChecked(false);
    EXPECT_EQ(ReadNative(menu.GetHandle()), "---|A && B\tCtrl+S-|---|Last|");
    // The group counts as one item of the menu, so index 0 takes all three of its native entries
    // away.
    menu.RemoveItem(0);
    EXPECT_EQ(ReadNative(menu.GetHandle()), "Last|");
    EXPECT_EQ(menu.FindItem(0), nullptr);
}

TEST(Menu, MayStandInAnotherMenu)
{
    CCommandTarget target;
    CMenu menu(1);
    menu.SetTarget(&target);
    menu.Add<CCommandItem>("First", 5, CKeyCommand(), kMenuItem_DefaultEnabled);
    // The inner menu has no target of its own yet, so its items are answered for by the outer
    // menu's target.
    CMenu& inner = menu.Add<CMenu>("Edit", kMenu_Edit);
    inner.Add<CCommandItem>("Copy", kCommand_Copy);
    menu.Add<CCommandItem>("Last", 6, CKeyCommand(), kMenuItem_DefaultEnabled);
    menu.Update();
    // The target gives the title and the item inside the same text, since it answers alike for
    // both identifiers. The tick shows on the item alone.
    EXPECT_EQ(ReadNative(menu.GetHandle()), "First|Copy Layer[Copy Layer*|]|Last|");
    target.isEnabled = false;
    menu.Update();
    inner.SetText("More");
    EXPECT_EQ(ReadNative(menu.GetHandle()), "First|More-[Copy-|]|Last|");

    EXPECT_EQ(menu.FindMenu(kMenu_Edit), &inner);
    auto* copy = menu.FindItem(kCommand_Copy);
    // Invoke sends the command although the item is disabled at this point. The target comes from
    // the outer menu.
    EXPECT_TRUE(copy->Invoke(copy->GetTarget(), 0, 0));
    EXPECT_EQ(target.command, kCommand_Copy);

    {
        CCommandTarget layers;
        inner.SetTarget(&layers);
        menu.Update();
        EXPECT_EQ(ReadNative(menu.GetHandle()), "First|Copy Layer[Copy Layer*|]|Last|");
        // The target passed in stands in for the outer menu's, as item 5 shows, but the inner
        // menu's own one still goes before it.
        EXPECT_EQ(copy->GetTarget(&target), &layers);
        EXPECT_EQ(menu.FindItem(5)->GetTarget(&layers), &layers);
    }
    // The inner menu must forget a target that is destroyed, or this would return a dangling
    // pointer. It falls back to the outer menu's.
    EXPECT_EQ(copy->GetTarget(), &target) << "the inner menu's own has gone";

    // Index 1 is the inner menu, which goes with its contents. Neither inner nor copy is used
    // after this.
    menu.RemoveItem(1);
    EXPECT_EQ(ReadNative(menu.GetHandle()), "First|Last|");
}

TEST(Menu, TheTargetSetsWhatItKnows)
{
    CCommandTarget target;
    CMenu menu(1);
    menu.SetTarget(&target);
    menu.Add<CCommandItem>("Copy", kCommand_Copy);
    menu.Add<CCommandItem>("Other", 5, CKeyCommand(), kMenuItem_DefaultEnabled | kMenuItem_DefaultChecked);
    // This item keeps the state it was made with, so both updates leave it enabled.
    menu.Add<CCommandItem>("Fixed", 6, CKeyCommand(), kMenuItem_KeepState | kMenuItem_Enabled);
    menu.Update();
    EXPECT_EQ(ReadNative(menu.GetHandle()), "Copy Layer*|Other*|Fixed|");
    target.isEnabled = false;
    menu.Update();
    EXPECT_EQ(ReadNative(menu.GetHandle()), "Copy-|Other*|Fixed|");

    target.key = CKeyCommand{kKey_S, kModifier_Command};
    auto& other = dynamic_cast<CTextItem&>(*menu.FindItem(5));
    // The changed default shows after the next Update: "Another" has lost its tick but is still
    // enabled.
    other.SetOption(kMenuItem_DefaultChecked, false);
    other.SetTextKey("Another");
    menu.Update();
    EXPECT_EQ(ReadNative(menu.GetHandle()), "Copy\tCtrl+S-|Another|Fixed|");

    // The target would disable kMenu_Edit now, so the menu stays enabled only if it does not ask.
    CMenu ownState(kMenu_Edit, kMenuItem_DontAsk);
    ownState.SetEnabled(true);
    ownState.Update(&target);
    EXPECT_TRUE(ownState.IsEnabled()) << "nobody else is asked";
}

TEST(MenuBar, IsShownInItsWindowAndSendsCommands)
{
    CProcess process;
    CControlWindow window;
    CCommandTarget target;
    {
        CMenuBar bar;
        CMenu& edit = bar.Add("&Edit", kMenu_Edit);
        edit.SetTarget(&target);
        edit.Add<CCommandItem>("Copy", kCommand_Copy, CKeyCommand{kKey_C, kModifier_Command});
        bar.Add("Help", kMenu_Help);
        // Measured before the bar is set, to show that the menu takes its height from outside the
        // contents: their size stays and their top moves down.
        const CRectD contents = window.GetContentScreenRect();
        window.SetMenuBar(&bar);
        EXPECT_EQ(GetMenu(window.GetHWND()), bar.GetMenuHandle());
        EXPECT_EQ(RectSize(window.GetContentScreenRect()), RectSize(contents)) << "the window grows";
        EXPECT_GT(window.GetContentScreenRect().top, contents.top);

        // Windows sends this message before a menu opens. It is the moment at which the window
        // brings the items up to date, so no Update is called here.
        SendMessageW(window.GetHWND(), WM_INITMENU, 0, 0);
        EXPECT_EQ(ReadNative(bar.GetMenuHandle()), "Copy Layer[Copy Layer\tCtrl+C*|]|Help-[]|");
        SendMessageW(window.GetHWND(), WM_COMMAND, kCommand_Copy, 0);
        EXPECT_EQ(target.command, kCommand_Copy);
        EXPECT_EQ(bar.FindMenu(kMenu_Help)->GetText(), "Help");
    }
    // The bar has been destroyed before its window and must have taken itself off, from the native
    // window as well.
    EXPECT_EQ(GetMenu(window.GetHWND()), nullptr);
    EXPECT_EQ(window.GetWindowMenuBar(), nullptr);
}

TEST(MenuDisplay, KeysOfAWindowsOwnMenus)
{
    CProcess process;
    CControlWindow window;
    window.SetTitle("Keys");
    CMenuBar bar;
    bar.Add("Edit", kMenu_Edit)
        .Add<CCommandItem>("Go", 5, CKeyCommand{kKey_S, kModifier_Command}, kMenuItem_DefaultEnabled);
    window.SetMenuBar(&bar);
    std::thread person([&] {
        WaitForWindow(L"Keys");
        PressTogether({VK_CONTROL, 'S'});
    });
    window.Show();
    // GetReports looks without taking, so the report is still there for Take after the loop.
    while (window.GetReports().empty())
        process.RunEventStep(0);
    person.join();
    EXPECT_EQ(window.Take(), (Reports{{5}}));
}

TEST(IconItem, LooksAlikeOnLightAndDarkInterfaces)
{
    struct CThemedProcess : CProcess {
        explicit CThemedProcess(int32_t brightness)
            : m_brightness(brightness)
        {
        }
        int32_t GetUiBrightness() const override { return m_brightness; }

    private:
        int32_t m_brightness;
    };
    const auto draw = [](int32_t brightness) {
        const CThemedProcess process(brightness);
        CMenu menu(1);
        MemoryPort port;
        menu.Add<CIconCommandItem>(CStateIcon("ZoomPlus.png"), "", 5, CKeyCommand(), kMenuItem_DefaultEnabled)
            .DrawItem(port, {0, 0, 60, 24}, 0);
        std::vector<uint32_t> pixels;
        // Goes through the 60 by 24 pixels row by row: i = 61 is x 1, y 1.
        for (int i = 0; i < 60 * 24; ++i)
            pixels.push_back(port.GetPixel(i % 60, i / 60));
        return pixels;
    };
    EXPECT_EQ(draw(0), draw(3));
}

TEST(IconItem, MayShowAnIconOfTheSystem)
{
    constexpr uint32_t kRed = 0xFF0000;
    // Passed as the icon's AND mask, in which zero bits let the colours replace what lies beneath.
    // The colours themselves are in red.
    const uint32_t colours[16 * 16] = {};
    std::vector<uint32_t> red(16 * 16, 0xFF000000 | kRed);
    CMenu menu(1);
    MemoryPort port;
    menu.Add<CIconCommandItem>(
            CIconHolder(CreateIcon(nullptr, 16, 16, 1, 32, reinterpret_cast<const BYTE*>(colours),
                                   reinterpret_cast<const BYTE*>(red.data()))),
            "", 5)
        .DrawItem(port, {0, 0, 60, 24}, 0);
    // The icon covers x 6 to 21 and y 4 to 19, centred in the height of 24: (24 - 16) / 2 = 4. The
    // three points are its first pixel, its last one and the one just to the right.
    EXPECT_EQ(port.GetPixel(6, 4), kRed);
    EXPECT_EQ(port.GetPixel(21, 19), kRed);
    EXPECT_NE(port.GetPixel(22, 19), kRed);
}

TEST(MenuDisplay, PopsUpAndSendsTheChoice)
{
    CProcess process;
    CControlWindow window;
    window.SetTitle("Popup");
    window.Show();
    CCommandTarget target;
    target.SetSupervisor(&window);
    CMenu menu(1);
    menu.Add<CCommandItem>("Copy", kCommand_Copy);
    menu.Add<CSeparatorItem>();
    menu.Add<CIconCommandItem>(CStateIcon("Alpha_26000"), "With an Icon", 5, CKeyCommand(),
                               kMenuItem_DefaultEnabled);

    CMouseEvent press;
    press.position = {300, 200};
    // Started before Popup, which holds the main thread until the menu has closed.
    std::thread person([&] {
        WaitForWindow(L"Popup");
        const RECT frame = WaitForMenu();
        // The anchor {1, 0} puts the menu's upper right corner at the press, so it opens to the
        // left of x 300.
        EXPECT_NEAR(frame.right, 300, 2);
        EXPECT_NEAR(frame.top, 200, 2);

        // Hits "Copy", the first item. It was added without being enabled, so the choice works
        // only if Popup asks the target first.
        ClickAt({frame.left + 20, frame.top + 10});
    });
    const double start = GetTimeSeconds();
    EXPECT_FALSE(menu.ClosedSince(start));
    menu.Popup(&target, press, {1, 0});
    person.join();
    EXPECT_EQ(target.command, kCommand_Copy);
    EXPECT_TRUE(menu.ClosedSince(start));
}
