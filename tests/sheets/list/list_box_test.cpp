/*
 * Checks a list box through its positions, which count from 1, with 0 for no selection. The
 * fixture fills a list with three rows. The tests then change rows, send keys straight to the list
 * and compare texts, selection and sizes. Rows are made for a certain list and then handed over to
 * it.
 */
#include "sheets/list/list_box.h"

#include "controls/control_window.h"
#include "support/held_keys.h"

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

// Inserting and removing take 0 as the first row and 99 as the last. Selecting differs: 0 clears
// the selection. Calls by the program report nothing.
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

TEST_F(ListBoxes, ManyChangesNeedOneRefresh)
{
    for (const char* text : {"Four", "Five"})
        list.AppendItem(MakeItem(text), false);
    list.RemoveItemAt(1, false);
    EXPECT_EQ(GetTexts(), "Two Three Four Five ");
    // Without a refresh the cells lag behind the rows: there are 3 + 2 - 1 = 4 rows, but still 3
    // cells.
    EXPECT_EQ(list.GetCellCount(), 3);
    list.Refresh();
    EXPECT_EQ(list.GetCellCount(), 4);
}

TEST_F(ListBoxes, OnlyRowsThatWorkAreSelected)
{
    list.InsertItemAt(std::make_unique<CListBoxItem>(list, "", CListBoxItem::kSeparator), 1);
    list.GetItemAtPosition(3)->SetEnabled(false);  // Separator, One, Two, Three
    // Position 1 is the separator and 3 is disabled, so the keys move between 2 and 4 only. At
    // either end a further key leaves the selection where it is.
    const struct {
        WPARAM key;
        int32_t position;
    } steps[] = {{VK_HOME, 2}, {VK_DOWN, 4}, {VK_UP, 2}, {VK_UP, 2}, {VK_END, 4}, {VK_DOWN, 4}};
    for (const auto& step : steps) {
        CKeyboardMessage message(WM_KEYDOWN, step.key, 0, false);
        EXPECT_TRUE(list.HandleKey(message));
        EXPECT_EQ(list.GetSelectedPosition(), step.position) << step.key;
    }
    // Selecting a disabled row changes nothing, but disabling the selected row clears the
    // selection.
    list.SelectPosition(3);
    EXPECT_EQ(list.GetSelectedPosition(), 4);
    list.GetItemAtPosition(4)->SetEnabled(false);
    EXPECT_EQ(list.GetSelectedPosition(), 0);
}

TEST_F(ListBoxes, TheSelectionGoesOnFromTheSameRowWhenOthersComeAndGoAboveIt)
{
    auto& many = MakePane<CListBox>(window, ViewPlacement{.frame = {0, 60, 100, 200}, .id = 10},
                                    kListBox_MultiSelect, font);
    many.InitializeTree();
    for (const char* text : {"1", "2", "3", "4", "5", "6"})
        many.AppendItem(std::make_unique<CListBoxItem>(many, text));
    const auto pressWithShift = [&](WPARAM key) {
        // The message doesn't carry the shift key, so it has to be held while the list handles the
        // message.
        const HeldKeys shift = {VK_SHIFT};
        CKeyboardMessage message(WM_KEYDOWN, key, 0, false);
        many.HandleKey(message);
        std::string selected;
        for (int32_t position = 1; position <= many.GetItemCount(); ++position) {
            if (many.GetItemAtPosition(position)->IsSelected())
                selected += many.GetItemAtPosition(position)->GetText().GetBytes();
        }
        return selected;
    };
    many.SelectPosition(3);
    EXPECT_EQ(pressWithShift(VK_DOWN), "34");
    // All rows move down by one. The selection must still grow from "4" to "5", so its ends have
    // to move along with their rows.
    many.InsertItemAt(std::make_unique<CListBoxItem>(many, "0"), 1);
    EXPECT_EQ(pressWithShift(VK_DOWN), "345");
    many.RemoveItemAt(1);
    many.RemoveItemAt(1);
    EXPECT_EQ(pressWithShift(VK_DOWN), "3456");
    // The rows are now 2 to 6, so position 5 is "6", where the selection ends. The end falls back
    // to "5", and the key up then gives that up too, which leaves "34".
    many.RemoveItemAt(5);  // the end that moves
    EXPECT_EQ(pressWithShift(VK_UP), "34");
}

TEST_F(ListBoxes, ARowHasRoomForItsTextAndIcon)
{
    const double line = list.GetPort()->GetFontMetrics(font).GetLineHeight();
    const double text = list.GetPort()->MeasureText("One", font);
    EXPECT_EQ(list.GetRowHeight(), line + 2);
    CListBoxItem& item = *list.GetItemAtPosition(1);
    item.SetIndent(4);
    // The width is the indent of 4, then the text with 2 on each side. The text is measured with
    // the list's own font, so the test doesn't depend on fixed font sizes.
    EXPECT_EQ(item.GetSize(), (CPointD{4 + 2 + text + 2, line + 2}));
}
