#include "foundation/run/message.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/ident/key_names.h"
#include "foundation/run/event_record.h"
#include "foundation/run/gesture.h"
#include "foundation/run/input_state.h"
#include "foundation/run/time.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

// A character with the key that gives it.
CKeyboardMessage Char(char character, int virtualKey, UINT message = WM_CHAR)
{
    const LPARAM scanCode = MapVirtualKeyW(virtualKey, MAPVK_VK_TO_VSC);
    return {message, static_cast<WPARAM>(character), scanCode << 16 | 1, false};
}

}  // namespace

TEST(Messages, ACopyIsNotPending)
{
    CCommandMessage message(kCommand_Undo);
    message.SetPending(true);
    EXPECT_FALSE(CCommandMessage(message).IsPending());
    EXPECT_EQ(message.Clone()->GetWhat(), kCommand_Undo);
}

TEST(KeyboardMessages, KindsAndRepeats)
{
    const CKeyboardMessage once(WM_KEYDOWN, VK_F4, 1, false);
    const CKeyboardMessage held(WM_KEYDOWN, VK_F4, 3, false);
    EXPECT_EQ(once.GetWhat(), kMessage_KeyDown);
    EXPECT_TRUE(once.Matches(kKey_F4, 0, false));
    EXPECT_FALSE(once.Matches(kKey_F4, kModifier_Alt, false));
    EXPECT_TRUE(held.IsRepeating());
    EXPECT_FALSE(held.Matches(kKey_F4, 0, false));
    EXPECT_TRUE(held.Matches(kKey_F4, 0, true));
    EXPECT_EQ(CKeyboardMessage(WM_SYSKEYUP, VK_F4, 7, false).GetRepeatCount(), 1u);
    EXPECT_EQ(CKeyboardMessage(WM_MOUSEMOVE, 0, 7, false).GetWhat(), 0u);
}

TEST(KeyboardMessages, ControlCharactersOfLettersAreNoKeys)
{
    EXPECT_TRUE(Char(27, VK_ESCAPE).IsEscape());
    EXPECT_FALSE(Char(27, VK_OEM_4).IsEscape());  // Control+[
    EXPECT_TRUE(Char(13, VK_RETURN).IsEnter());
    EXPECT_FALSE(Char(13, 'M').IsEnter());
}

TEST(KeyboardMessages, Characters)
{
    EXPECT_TRUE(Char('a', 'A').IsCharOf('a'));
    EXPECT_TRUE(Char('a', 'A').MatchesAny('A', 0, false));
    EXPECT_FALSE(Char('a', 'A').MatchesAny('b', 0, false));
    EXPECT_FALSE(Char('a', 'A').IsKeyPressOf('a')) << "needs Alt";
}

TEST(KeyStrokes, Predicates)
{
    CKeyStroke key;
    key.character = '7';
    EXPECT_TRUE(key.IsDigit() && key.IsAlphanumeric() && key.IsPrintable() && !key.IsLetter());
    key.character = '-';
    EXPECT_TRUE(key.IsSign() && key.IsOperator() && !key.IsParenthesis());
    key.character = '.';
    EXPECT_TRUE(key.IsDecimalPoint());
    key.virtualKey = VK_UP;
    EXPECT_TRUE(key.IsArrow() && key.IsVerticalArrow() && !key.IsHorizontalArrow());
}

TEST(Time, TickCountsOfMessagesAreWidened)
{
    constexpr uint64_t kNow = 0x500000010;
    EXPECT_EQ(WidenTickCount(0x0000000F, kNow), 0x50000000Fu);
    EXPECT_EQ(WidenTickCount(0xFFFFFFF0, kNow), 0x4FFFFFFF0u);  // sent before the count began again
    EXPECT_EQ(WidenTickCount(0x00000012, kNow), 0x500000012u);
}

TEST(Time, LengthsAreRounded)
{
    EXPECT_EQ(SecondsToMilliseconds(0.0005), 1);
    EXPECT_EQ(SecondsToMilliseconds64(4294967.296), 4294967296);
    EXPECT_EQ(SecondsToTicks(0.025), 2u);
    EXPECT_EQ(TicksToSeconds(30), 0.5);
}

TEST(PostedEvents, ComeInOrder)
{
    ClearEvents();
    CEventRecord record = {{1, 2}, kModifier_Shift, 3};
    EXPECT_FALSE(TakeEvent(record));
    EXPECT_EQ(record.position.x, 1);
    PostEvent(record);
    PostEvent({{7, 8}});
    EXPECT_TRUE(TakeEvent(record));
    EXPECT_EQ(record.time, 3);
    EXPECT_TRUE(TakeEvent(record));
    EXPECT_EQ(record.position.x, 7);
    EXPECT_EQ(record.pressure, 1);
}

TEST(MouseEvents, ComeFromWindowMessages)
{
    MSG message = {};
    message.message = WM_XBUTTONUP;
    message.wParam = MAKEWPARAM(0, XBUTTON2);
    message.pt = {5, 6};
    const CMouseEvent event(message);
    EXPECT_EQ(event.button, kMouseButton_Forward);
    EXPECT_EQ(event.kind, kMessage_MouseUp);
    EXPECT_EQ(event.position.y, 6);
}

TEST(Gestures, SwipesHaveADirection)
{
    EXPECT_EQ(CSwipeGesture(0, 0).GetDirection(), SwipeDirection::Down);
    EXPECT_EQ(CSwipeGesture(-1, 2).GetDirection(), SwipeDirection::LeftUp);
    EXPECT_EQ(CSwipeGesture(1, 0).GetDirection(), SwipeDirection::Right);
    EXPECT_TRUE(CMagnifyGesture(0).IsEmpty());
    EXPECT_FALSE(CRotateGesture(0.5f).IsEmpty());
}
