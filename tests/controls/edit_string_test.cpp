#include "controls/text/edit_string.h"

#include "controls/control_window.h"

#include "foundation/ident/framework_ids.h"
#include "support/held_keys.h"

using namespace Velmar;

namespace {

class TextField : public Controls {
protected:
    CEditString& MakeField(const EditStyle& style = {}, CObjID id = 7)
    {
        auto& field = MakePane<CEditString>(window, At({10, 10, 110, 32}, id), font, style);
        field.SetEditing(true);
        window.Take();
        return field;
    }

    static void Type(CEditString& field, const wchar_t* text)
    {
        for (; *text; ++text)
            SendMessageW(field.GetControlWindow(), WM_CHAR, *text, 1);
    }
};

}  // namespace

TEST_F(TextField, ReportsWhatTheUserDoesNotWhatTheCodeDoes)
{
    CEditString& field = MakeField();
    field.SetText("abc");
    EXPECT_EQ(window.Take(), Reports{});
    field.SelectAll();
    Type(field, L"xy");
    EXPECT_EQ(field.GetText(), "xy");
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_TextChanged}, {7, kValue_TextChanged}}));
    field.SetEditing(false);
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_EditEnd}}));
}

TEST_F(TextField, EnterCommitsAndSendsTheCommand)
{
    CEditString& field = MakeField();
    Type(field, L"\r");
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_EditEnd}, {7, 0}}));
    EXPECT_TRUE(field.IsEditing());

    CEditString& text = MakeField({.options = kEdit_MultiLine});
    Type(text, L"a\rb");
    EXPECT_EQ(text.GetText(), L"a\r\nb");
}

TEST_F(TextField, KeepsToItsNumberOfCharacters)
{
    CEditString& field = MakeField({.maximumCharacters = 3});
    Type(field, L"abcd");
    EXPECT_EQ(field.GetText(), "abc");
    field.SetSelection(1, 3);
    Type(field, L"xyz");
    EXPECT_EQ(field.GetText(), "axy") << "what is selected makes room";
}

TEST_F(TextField, TakesCharactersOfTheAltGrKeyButNoCommands)
{
    CEditString& field = MakeField();
    {
        const HeldKeys altGr = {VK_CONTROL, VK_MENU};
        Type(field, L"@\u20AC");
    }
    {
        const HeldKeys control = {VK_CONTROL};
        Type(field, L"b");
    }
    EXPECT_EQ(field.GetText(), L"@\u20AC");
}

TEST_F(TextField, AsksItsValidatorBeforeItCommits)
{
    CEditString& field = MakeField();
    field.SetValidator(
        [](CEditString& asking, bool mayAlert) { return mayAlert && asking.GetText() != "bad"; });
    field.SetText("bad");
    EXPECT_FALSE(field.Commit());
    Type(field, L"\r");
    EXPECT_EQ(window.Take(), Reports{}) << "and no command either";
    field.SetText("good");
    EXPECT_TRUE(field.Commit());
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_EditEnd}}));
}

TEST_F(TextField, CutsAndPastesUnlessItIsReadOnly)
{
    CEditString& field = MakeField();
    field.SetText("abc");
    field.SelectAll();
    CCommandMessage cut(kCommand_Cut);
    EXPECT_TRUE(field.HandleCommand(cut));
    EXPECT_TRUE(field.GetText().IsEmpty());
    field.Paste();
    field.Paste();
    EXPECT_EQ(field.GetText(), "abcabc");

    CEditString& locked = MakeField({.options = kEdit_ReadOnly});
    locked.SetText("abc");
    locked.SelectAll();
    locked.Cut();
    locked.Clear();
    EXPECT_FALSE(locked.CanPaste());
    EXPECT_EQ(locked.GetText(), "abc");
}

TEST_F(TextField, GrowsWithItsTextInsideItsParent)
{
    // From the top right corner, which stays.
    CEditString& field = MakeField(
        {.options = kEdit_AutoGrow, .growth = {.anchor = 2, .minimumWidth = 20, .maximumWidth = 60}});
    EXPECT_EQ(field.GetFrame(), (CRectD{84, 10, 110, 32}));
    field.SetText("a text that is a good deal longer");
    EXPECT_EQ(field.GetFrame(), (CRectD{44, 10, 110, 32}));

    CEditString& lines =
        MakeField({.options = kEdit_AutoGrow | kEdit_MultiLine, .growth = {.maximumLines = 2}});
    const double height = lines.GetFrame().bottom - lines.GetFrame().top;
    Type(lines, L"a\rb\rc\rd");
    const double lineHeight = window.GetFontMetrics(font).GetLineHeight();
    EXPECT_EQ(lines.GetFrame().bottom - lines.GetFrame().top, height + lineHeight);
    EXPECT_EQ(lines.GetLineCount(), 4);

    // Without a window it waits.
    window.RemoveSubview(&field);
    field.SetText("short");
    EXPECT_EQ(field.GetFrame(), (CRectD{44, 10, 110, 32}));
    window.InsertSubview(0, &field);
    EXPECT_GT(field.GetFrame().left, 44);
    EXPECT_EQ(field.GetFrame().right, 110);
}

TEST_F(TextField, MayKeepTabAndLeaveReturnAndTheArrowsToTheWindow)
{
    CEditString& note = MakeField({.options = kEdit_MultiLine | kEdit_KeepTab});
    Type(note, L"a\tb\r");
    EXPECT_EQ(note.GetText(), "a\tb\r\n");

    CEditString& field = MakeField({.options = kEdit_PassReturn | kEdit_PassHorizontalArrows});
    Type(field, L"ab\r");
    EXPECT_EQ(window.Take(), (Reports{{7, kValue_TextChanged}, {7, kValue_TextChanged}}));
    SendMessageW(field.GetControlWindow(), WM_KEYDOWN, VK_LEFT, 0);
    EXPECT_EQ(field.GetSelection().start, 2);
    field.SetEditOption(kEdit_PassHorizontalArrows, false);
    SendMessageW(field.GetControlWindow(), WM_KEYDOWN, VK_LEFT, 0);
    EXPECT_EQ(field.GetSelection().start, 1);
}

TEST_F(TextField, ChangesItsOptionsLater)
{
    CEditString& field = MakeField();
    field.SetEditOption(kEdit_ReadOnly, true);
    Type(field, L"a");
    EXPECT_EQ(field.GetText(), "");
    field.SetEditOption(kEdit_ReadOnly, false);
    Type(field, L"a");
    EXPECT_EQ(field.GetText(), "a");
    field.SetGrowLimits({.minimumWidth = 40, .maximumWidth = 60});
    EXPECT_EQ(field.GetFrame().right, 110);
    field.SetEditOption(kEdit_AutoGrow, true);
    EXPECT_EQ(field.GetFrame().right, 10 + 40 + 6);
}

TEST_F(TextField, TakesTypingBackWhereItCan)
{
    class CNote : public CEditString {
    public:
        using CEditString::CEditString;
        bool CanUndo() const override { return true; }
    };
    auto& note = MakePane<CNote>(window, At({10, 10, 110, 32}, 7), font);
    CCommandMessage undo(kCommand_Undo);
    for (CEditString* field : {&MakeField(), static_cast<CEditString*>(&note)}) {
        field->SetEditing(true);
        Type(*field, L"ab");
        EXPECT_EQ(field->HandleCommand(undo), field->CanUndo());
        EXPECT_EQ(field->GetText().IsEmpty(), field->CanUndo());
    }
}

TEST_F(TextField, MayGoWhenItIsClicked)
{
    class CClosingField : public CEditString {
    public:
        using CEditString::CEditString;
        void ContextMouseUp(const CMouseEvent&) override { delete this; }
    };
    auto& field = MakePane<CClosingField>(window, At({10, 10, 110, 32}, 7), font);
    const HWND native = field.GetControlWindow();
    SendMessageW(native, WM_RBUTTONUP, 0, 0);
    EXPECT_FALSE(IsWindow(native));
    EXPECT_EQ(window.CountSubviews(), 0u);
}

TEST_F(TextField, StillPaintsANewTextAfterSomethingElseWasDrawn)
{
    CEditString& field = MakeField();
    window.DrawBoundsNow();
    ASSERT_FALSE(GetUpdateRect(field.GetControlWindow(), nullptr, FALSE));
    field.SetText("new");
    const CBRVRegion elsewhere(CRectD{200, 100, 250, 150});
    window.InvalidateInBounds(elsewhere);
    window.DrawNow(elsewhere);
    EXPECT_TRUE(GetUpdateRect(field.GetControlWindow(), nullptr, FALSE));
}
