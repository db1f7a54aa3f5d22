#include "controls/tool/tool_set.h"

#include "control_window.h"
#include "controls/image/static_image.h"
#include "controls/tool/tool_button.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_generator.h"
#include "windows/view/view_window.h"

#include <list>

using namespace Velmar;

namespace {

class CTestTool : public CTool {
public:
    CTestTool(uint32_t id, std::initializer_list<uint32_t> itemIds)
        : m_id(id)
    {
        for (const uint32_t itemId : itemIds)
            m_items.emplace_back(*this, itemId);
        m_current = &m_items.front();
    }

    CObjID GetId() const override { return m_id; }
    CToolItem* FindItem(CObjID id) const override
    {
        for (auto& item : m_items) {
            if (item.id == id)
                return &item;
        }
        return nullptr;
    }
    CToolItem* GetCurrentItem() const override { return m_current; }
    void SetCurrentItem(CToolItem& item) override { m_current = &item; }

private:
    struct Item : CToolItem {
        Item(CTestTool& tool, uint32_t id)
            : tool(tool)
            , id(id)
        {
        }
        CTool* GetTool() const override { return &tool; }
        CStateIcon GetIcon() const override { return CStateIcon("ZoomPlus.png"); }

        CTestTool& tool;
        CObjID id;
    };

    CObjID m_id;
    mutable std::list<Item> m_items;
    CToolItem* m_current;
};

class CNotingToolSet : public CToolSet {
public:
    using CToolSet::CToolSet;

    std::vector<ToolChoice> choices;

protected:
    void SelectionChanged(const ToolChoice& current, const ToolChoice& previous) override
    {
        choices = {current, previous};
    }
};

// The buttons stand for the selection tool, its two items and the brush, in this order.
class ToolSet : public Controls {
protected:
    ToolSet()
    {
        set->AddTool(select);
        set->AddTool(brush);
        for (const uint32_t id : {1, 11, 12, 2}) {
            const double top = 30.0 * buttons.size();
            buttons.push_back(&MakePane<CToolButton>(window, At({0, top, 26, top + 22}, id), kSet));
        }
    }

    std::string GetPressed() const
    {
        std::string pressed;
        for (const auto* button : buttons)
            pressed += button->IsOn() ? '+' : '-';
        return pressed;
    }
    bool NeedsDrawing(size_t button) const
    {
        RECT changed;
        GetUpdateRect(window.GetHWND(), &changed, FALSE);
        return changed.top <= 30 * static_cast<LONG>(button) &&
               changed.bottom > 30 * static_cast<LONG>(button);
    }
    void Click(size_t button)
    {
        SendMessageW(window.GetHWND(), WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(10, 30 * button + 10));
    }

    static constexpr uint32_t kSet = 50;
    CTestTool select{1, {11, 12}};
    CTestTool brush{2, {21}};
    std::unique_ptr<CNotingToolSet> set = std::make_unique<CNotingToolSet>(kSet);
    std::vector<CToolButton*> buttons;
};

}  // namespace

TEST_F(ToolSet, ItsButtonsChooseAndShowTheTool)
{
    EXPECT_EQ(GetPressed(), "++--");
    Click(3);
    EXPECT_EQ(GetPressed(), "---+");
    EXPECT_EQ(set->choices,
              (std::vector<ToolChoice>{{&brush, brush.FindItem(21)}, {&select, select.FindItem(11)}}));
    Click(2);
    EXPECT_EQ(GetPressed(), "+-+-");
    Click(3);
    Click(0);
    EXPECT_EQ(GetPressed(), "+-+-");
    EXPECT_EQ(set->GetCurrentItem(), select.FindItem(12));
    set->RemoveTool(select);
    EXPECT_EQ(GetPressed(), "---+");
    set->RemoveTool(brush);
    set->AddTool(select);
    EXPECT_EQ(GetPressed(), "+-+-");
    set.reset();
    Click(0);
}

TEST_F(ToolSet, ItsButtonsFollowAToolThatChangesItsItem)
{
    window.Show();
    UpdateWindow(window.GetHWND());
    ASSERT_FALSE(NeedsDrawing(0));
    select.SetCurrentItem(*select.FindItem(12));
    set->UpdateButtons();
    EXPECT_EQ(GetPressed(), "+-+-");
    EXPECT_TRUE(NeedsDrawing(0));  // it is still on, with another icon
}

using ToolGrid = Controls;

TEST_F(ToolGrid, HasRoomForItsButtonsAndImages)
{
    const auto built = CreateWindowFromLayout(
        "CWindow() { CToolGrid(view_id: 'Test/Scaled', cell_count_x: 3, tool_frame: kToolFrame_LDiv);"
        "    CToolGrid(view_id: 'Test/Fixed', cell_count_x: 3, tool_frame: kToolFrame_LDiv,"
        "              no_scale_ui_for_font: true) { CToolButton(view_id: 'Test/Tool', frame_interior: 1); }"
        "    CStaticImage(view_id: 'Test/Image', icon: 'ZoomPlus.png'); }");
    const auto getFrame = [&](const char* id) { return built->FindViewById(RegisterItemId(id))->GetFrame(); };
    EXPECT_EQ(RectSize(getFrame("Test/Scaled")), (CPointD{94, 27}));
    EXPECT_EQ(RectSize(getFrame("Test/Fixed")), (CPointD{93, 27}));
    EXPECT_EQ(getFrame("Test/Tool"), (CRectD{34, 1, 63, 26}));
    EXPECT_EQ(built->FindViewById(RegisterItemId("Test/Image"))->GetMinimumSize(), (CPointD{15, 15}));
}
