#include "sheets/list/list_box.h"

#include "controls/control_window.h"

using namespace Velmar;

namespace {

class ListBoxes : public Controls {
protected:
    ListBoxes()
    {
        list.InitializeTree();
        for (const char* text : {"One", "Two", "Three"})
            list.AppendItem(MakeItem(text));
    }
    std::unique_ptr<CListBoxItem> MakeItem(const char* text)
    {
        return std::make_unique<CListBoxItem>(list, text);
    }
    std::string GetTexts() const
    {
        std::string texts;
        for (int32_t position = 1; position <= list.GetItemCount(); ++position) {
            texts += list.GetItemAtPosition(position)->GetText().GetBytes();
            texts += ' ';
        }
        return texts;
    }

    CListBox& list = MakePane<CListBox>(
        window, ViewPlacement{.frame = {0, 0, 100, 60}, .binding = kBind_YScrollable, .id = 9},
        kListBox_NoOptions, font);
};

}  // namespace

TEST_F(ListBoxes, PositionsBeyondTheEndsMeanTheEnds)
{
    list.InsertItemAt(MakeItem("First"), 0);
    list.InsertItemAt(MakeItem("Last"), 99);
    EXPECT_EQ(GetTexts(), "First One Two Three Last ");
    list.RemoveItemAt(0);
    list.RemoveItemAt(99);
    EXPECT_EQ(GetTexts(), "One Two Three ");
    list.SelectPosition(2);
    EXPECT_EQ(list.GetSelectedPosition(), 2);
    list.SelectPosition(0);
    EXPECT_EQ(list.GetSelectedPosition(), 0);
    EXPECT_EQ(window.Take(), Reports());
}

TEST_F(ListBoxes, ARowHasRoomForItsTextAndIcon)
{
    const double line = list.GetPort()->GetFontMetrics(font).GetLineHeight();
    const double text = list.GetPort()->MeasureText("One", font);
    EXPECT_EQ(list.GetRowHeight(), line + 2);
    CListBoxItem& item = *list.GetItemAtPosition(1);
    item.SetIndent(4);
    EXPECT_EQ(item.GetSize(), (CPointD{4 + 2 + text + 2, line + 2}));
}
