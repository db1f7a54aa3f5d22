#include "foundation/run/message.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class CTestButton : public CNotingPane, public CRoleButton {
public:
    explicit CTestButton(CView& parent, uint32_t options = kView_TabStop)
        : CNotingPane(parent, {0, 0, 50, 20}, options)
    {
        GetWindow()->AddButton(*this);
    }

    CPane& GetButtonPane() override { return *this; }
    bool IsDefaultButton() const override { return isDefault; }
    bool IsCancelButton() const override { return isCancel; }
    void SetDefaultButton(bool on) override { isDefault = on; }
    void SetCancelButton(bool on) override { isCancel = on; }
    void SetDefaultLook(bool on) override { looksDefault = on; }
    bool Press() override
    {
        *log += "pressed ";
        return true;
    }
    bool TakeTarget() override
    {
        *log += "chosen ";
        return true;
    }

    bool isDefault = false;
    bool isCancel = false;
    bool looksDefault = false;
};

class WindowButtons : public testing::Test {
protected:
    WindowButtons()
        : window(PlaceWindow(kWin_Document, kWin_CanBullseye, {100, 80, 300, 180}))
    {
        window.Create();
        field = &MakePane<CNotingPane>(window, CRectD{0, 50, 50, 70}, kView_TabStop);
        accept = &MakePane<CTestButton>(window);
        cancel = &MakePane<CTestButton>(window);
        other = &MakePane<CTestButton>(window);
        window.SetDefaultButton(*accept);
        window.SetCancelButton(*cancel);
        window.Enter();
    }
    ~WindowButtons() override
    {
        window.Close();
        CService::DestroyAll();
    }

    std::string PressKeyWith(WORD virtualKey, WPARAM character)
    {
        window.Send(WM_KEYDOWN, virtualKey);
        window.Send(WM_CHAR, character);
        window.Send(WM_KEYUP, virtualKey);
        return "accept " + accept->TakeLog() + "cancel " + cancel->TakeLog() + "other " + other->TakeLog();
    }

    CProcess process;
    CTestWindow window;
    CNotingPane* field;
    CTestButton *accept, *cancel, *other;
};

}  // namespace

TEST_F(WindowButtons, AnswerEnterAndEscape)
{
    ASSERT_TRUE(field->IsTarget());
    EXPECT_TRUE(accept->looksDefault);
    EXPECT_EQ(PressKeyWith(VK_RETURN, '\r'), "accept pressed cancel other ") << "once for each press";
    EXPECT_EQ(PressKeyWith(VK_ESCAPE, 27), "accept cancel pressed other ");

    other->TakeFocus();
    EXPECT_TRUE(other->looksDefault) << "the button that has the keys";
    EXPECT_FALSE(accept->looksDefault);
    EXPECT_EQ(PressKeyWith(VK_RETURN, '\r'), "accept cancel other pressed ");

    cancel->TakeFocus();
    EXPECT_TRUE(accept->looksDefault) << "unless it cancels";
    accept->Disable();
    EXPECT_EQ(PressKeyWith(VK_RETURN, '\r'), "accept cancel other ");
}

// As when there is no memory to take in what was typed.
TEST_F(WindowButtons, AnswerAlsoWhenAFieldHasFailedToGiveUpTheKeys)
{
    struct CFailingField : CNotingPane {
        using CNotingPane::CNotingPane;
        void TargetUnfocused() override { throw std::bad_alloc(); }
    };
    auto& failing = MakePane<CFailingField>(window, CRectD{0, 80, 50, 100}, kView_TabStop);
    failing.TakeFocus();
    EXPECT_THROW(field->TakeFocus(), std::bad_alloc);
    EXPECT_EQ(PressKeyWith(VK_RETURN, '\r'), "accept pressed cancel other ");
}

TEST_F(WindowButtons, AnswerTheirLetterWhileItIsUnderlined)
{
    other->SetHotKey('o');
    const auto pressLetter = [&] {
        constexpr LPARAM altIsDown = 1 << 29;
        BYTE keys[256] = {};
        GetKeyState(VK_MENU);  // takes in the keys really pressed, which else come after the next line
        GetKeyboardState(keys);
        const BYTE before = std::exchange(keys[VK_MENU], 0x80);
        SetKeyboardState(keys);
        window.Send(WM_SYSCHAR, 'o', altIsDown);
        keys[VK_MENU] = before;
        SetKeyboardState(keys);
        return other->TakeLog();
    };
    window.hiddenCues = UISF_HIDEACCEL;
    EXPECT_EQ(pressLetter(), "");
    window.hiddenCues = UISF_HIDEFOCUS;
    EXPECT_EQ(pressLetter(), "chosen ");
    other->SetHotKey(0);
    EXPECT_EQ(pressLetter(), "");
}
