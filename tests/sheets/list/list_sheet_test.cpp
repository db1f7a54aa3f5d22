#include "sheets/list/list_sheet.h"

#include "controls/control_window.h"
#include "controls/menu/menu.h"
#include "controls/window_user.h"

#include <thread>

using namespace Velmar;

namespace {

constexpr double kRow = 10;

// Rows are named by their path: "b" has the children "ba" and "bb".
class CNamedNode : public CListSheetNode {
public:
    CNamedNode(CListSheetNode* parent, std::string name, int32_t levels)
        : CListSheetNode(parent)
        , name(std::move(name))
        , m_levels(levels)
    {
    }
    const std::string name;
    bool refuses = false;  // to expand and to collapse
    std::string changes;

    // The menu's middle lies at the row's left edge.
    MenuPlacement GetMenuPlacement(const CPointD& click) override { return {{0, click.y}, {0.5, 0}}; }
    CMenu* GetContextMenu(bool& selectsFirst) override
    {
        selectsFirst = true;
        return CListSheetNode::GetContextMenu(selectsFirst);
    }

protected:
    bool CanExpand() override { return !refuses && CListSheetNode::CanExpand(); }
    bool CanCollapse() override { return !refuses; }
    void DidExpand() override { changes += '+'; }
    void DidCollapse() override { changes += '-'; }
    CPointD ComputeSize() override { return {50, kRow}; }
    void Populate(Slots& children) override
    {
        for (const char* letter : {"a", "b"}) {
            if (m_levels > 0)
                children.push_back(std::make_unique<CNamedNode>(this, name + letter, m_levels - 1));
        }
    }

private:
    int32_t m_levels;
};

class CNamedSheet : public CListSheet {
public:
    using CListSheet::CListSheet;

    std::string NameOf(CListSheetSlot* slot) const
    {
        return slot ? dynamic_cast<CNamedNode&>(*slot).name : "none";
    }
    std::string NameAt(double y) { return NameOf(FindSlotAt({5, y})); }
    void Click(double y, uint32_t count = 1)
    {
        CMouseEvent event;
        event.position = {5, y};
        if (count < 2 || !PrimaryMultiClick(event, count))
            PrimaryMouseDown(event);
    }

    void RightClick(double y)
    {
        CMouseEvent event;
        event.position = {5, y};
        ContextMouseDown(event);
    }

    std::string told;
    bool goesWhenItTells = false;
    bool goesWhenItScrolls = false;

protected:
    void ScrollChanged(const CPointD& delta) override
    {
        CListSheet::ScrollChanged(delta);
        if (goesWhenItScrolls)
            delete this;
    }
    void SelectionChanged(bool notify) override
    {
        if (notify)
            told += NameOf(GetSelection()) + " ";
        if (goesWhenItTells)
            delete this;
    }
    void PopulateRoot(CListSheetNode& root, Slots& slots) override
    {
        for (const char* letter : {"a", "b", "c"})
            slots.push_back(std::make_unique<CNamedNode>(&root, letter, 2));
    }
};

class ListSheets : public Controls {
protected:
    ListSheets() { sheet.InitializeTree(); }

    CNamedSheet& sheet = MakePane<CNamedSheet>(
        window, ViewPlacement{.frame = {0, 0, 100, 40},
                              .binding = kBind_Scrollable | kBind_LimitLeft | kBind_LimitTop,
                              .id = 9});
};

}  // namespace

TEST_F(ListSheets, RowsShowWhileTheirNodeIsExpanded)
{
    EXPECT_EQ(sheet.GetLayoutRect(), (CRectD{0, 0, 50, 3 * kRow}));
    EXPECT_EQ(sheet.NameAt(15), "b");
    sheet.Click(5);
    sheet.Click(5, 2);  // expands it
    EXPECT_EQ(sheet.GetScrollRange(), (CPointD{0, 5 * kRow - 40}));
    EXPECT_EQ(sheet.NameAt(15), "aa");
    EXPECT_EQ(sheet.NameAt(35), "b");
    EXPECT_EQ(sheet.NameAt(55), "none");

    sheet.Click(15);
    EXPECT_EQ(sheet.NameOf(sheet.GetSelection()), "aa");
    sheet.RebuildNode(*sheet.GetRoot().GetChild(0).AsNode());
    EXPECT_EQ(sheet.GetSelection(), nullptr) << "the row is another one now";
}

TEST_F(ListSheets, NodesDecideWhetherTheyExpand)
{
    auto& node = dynamic_cast<CNamedNode&>(sheet.GetRoot().GetChild(0));
    for (const bool refuses : {true, false, true}) {
        node.refuses = refuses;
        node.SetExpanded(!node.IsExpanded());
    }
    EXPECT_TRUE(node.IsExpanded());
    node.refuses = false;
    node.SetExpanded(false);
    EXPECT_EQ(node.changes, "+-");
}

// As a folder that is read anew each time it opens.
TEST_F(ListSheets, NodesMayForgetTheirChildren)
{
    CListSheetNode& node = *sheet.GetRoot().GetChild(1).AsNode();
    sheet.SetNodeExpanded(node, true);
    sheet.Click(25);
    EXPECT_EQ(sheet.NameOf(sheet.GetSelection()), "ba");
    sheet.SetNodeExpanded(node, false);
    node.DiscardChildren();
    EXPECT_EQ(sheet.GetSelection(), nullptr);
    sheet.SetNodeExpanded(node, true);
    EXPECT_EQ(sheet.NameAt(25), "ba");
}

TEST_F(ListSheets, TellWhatTheUserSelects)
{
    sheet.Click(15);
    sheet.Select(sheet.GetRoot().GetChild(2));
    CKeyboardMessage up(WM_KEYDOWN, VK_UP, 0, false);
    sheet.HandleKey(up);
    sheet.Click(35);  // below the rows
    EXPECT_EQ(sheet.told, "b b none ");
}

TEST_F(ListSheets, KeysWalkOverTheRowsThatShow)
{
    const struct {
        WPARAM key;
        bool hasControl;
        const char* selected;
    } steps[] = {
        {VK_DOWN, false, "a"},   {VK_RIGHT, true, "a"},   {VK_DOWN, false, "aa"},  {VK_RIGHT, true, "aa"},
        {VK_DOWN, false, "aaa"}, {VK_RIGHT, true, "aaa"}, {VK_DOWN, false, "aab"}, {VK_DOWN, false, "ab"},
        {VK_DOWN, false, "b"},   {VK_UP, false, "ab"},    {VK_UP, false, "aab"},   {VK_UP, false, "aaa"},
        {VK_UP, false, "aa"},    {VK_UP, false, "a"},     {VK_UP, false, "a"},
    };
    BYTE keys[256] = {};
    for (const auto& step : steps) {
        keys[VK_CONTROL] = step.hasControl ? 0x80 : 0;
        SetKeyboardState(keys);
        CKeyboardMessage message(WM_KEYDOWN, step.key, 0, false);
        EXPECT_TRUE(sheet.HandleKey(message));
        EXPECT_EQ(sheet.NameOf(sheet.GetSelection()), step.selected);
    }
    SetKeyboardState(keys);
}

TEST_F(ListSheets, ARemovedRowIsForgotten)
{
    sheet.Click(15);
    CListSheetNode& root = sheet.GetRoot();
    root.MoveChild(root.GetChild(1), 2);
    sheet.UpdateLayout();
    EXPECT_EQ(sheet.NameAt(25), "b");
    root.RemoveChild(*sheet.GetSelection());
    sheet.UpdateLayout();
    EXPECT_EQ(sheet.GetSelection(), nullptr);
    EXPECT_EQ(sheet.GetLayoutRect().bottom, 2 * kRow);
}

TEST_F(ListSheets, WhoeverHearsOfTheSelectionMayDeleteThem)
{
    CMenu menu(1);
    void (*const uses[])(CNamedSheet&) = {
        [](CNamedSheet& used) {
            CKeyboardMessage down(WM_KEYDOWN, VK_DOWN, 0, false);
            used.HandleKey(down);
        },
        [](CNamedSheet& used) { used.RightClick(15); },
    };
    for (const auto use : uses) {
        auto& used = MakePane<CNamedSheet>(window, At({100, 0, 200, 40}, 10));
        used.InitializeTree();
        used.SetContextMenu(&menu);
        used.goesWhenItTells = true;
        const size_t count = window.CountSubviews();
        use(used);
        EXPECT_EQ(window.CountSubviews(), count - 1);
    }
}

TEST_F(ListSheets, WhoeverHearsOfTheirScrollingMayDeleteThem)
{
    const size_t count = window.CountSubviews();
    auto& used = MakePane<CNamedSheet>(window, ViewPlacement{.frame = {100, 0, 200, 2 * kRow},
                                                             .binding = kBind_Scrollable | kBind_LimitTop});
    used.InitializeTree();
    used.goesWhenItScrolls = true;
    CKeyboardMessage up(WM_KEYDOWN, VK_UP, 0, false);  // goes to the last row
    used.HandleKey(up);
    EXPECT_EQ(window.CountSubviews(), count);
}

using ListSheetsDisplay = ListSheets;

TEST_F(ListSheetsDisplay, RowsPlaceTheirMenus)
{
    SetForegroundWindow(window.GetHWND());
    CMenu menu(1);
    menu.Add<CCommandItem>("Rename", 20, CKeyCommand(), kMenuItem_DefaultEnabled);
    sheet.SetContextMenu(&menu);
    RECT frame = {};
    std::thread person([&] {
        frame = WaitForMenu();
        PressKey(VK_ESCAPE);
    });
    CWindowUser user(process);
    user.Move(sheet, {40, 15}, MOUSEEVENTF_RIGHTDOWN);
    user.Move(sheet, {40, 15}, MOUSEEVENTF_RIGHTUP);
    person.join();
    const CPointD place = sheet.ViewToPortPoint({0, 15});
    EXPECT_NEAR((frame.left + frame.right) / 2, place.x, 1);
    EXPECT_EQ(frame.top, place.y);
}
