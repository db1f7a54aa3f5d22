/*
 * Checks how a group pane keeps one choice among its radio buttons, and how inserts widen its
 * frame. Presses go to the buttons and keys straight to the group, and what the group reports is
 * then taken from the test window. Take() hands over the reports since the last call, so each
 * check sees only those of its own step.
 */
#include "sheets/group/group_pane.h"

#include "controls/buttons/native_button.h"
#include "controls/control_window.h"
#include "foundation/ident/identifiers.h"
#include "foundation/run/message.h"
#include "layout/build/layout_generator.h"
#include "sheets/group/frame_insert.h"

using namespace Velmar;

namespace {

constexpr uint32_t kGroup = 5;
constexpr uint32_t kFirst = 11;
constexpr uint32_t kSecond = 12;
constexpr uint32_t kThird = 13;

class Groups : public Controls {
protected:
    Groups() { window.IgnoreCommands(); }

    // The position comes from the number of views already in the group: the third one is at 40,
    // and buttons of 16 leave gaps of 4.
    CRadioButton& MakeRadio(CObjID id, EButtonValue value = kOff)
    {
        const double top = 20.0 * group.CountSubviews();
        return MakePane<CRadioButton>(group, At({10, top, 90, top + 16}, id), font, "Radio", value);
    }
    bool Press(WPARAM key)
    {
        CKeyboardMessage message(WM_KEYDOWN, key, 0, false);
        return group.HandleKey(message);
    }

    CGroupPane& group = MakePane<CGroupPane>(window, At({10, 10, 210, 160}, kGroup));
};

}  // namespace

TEST_F(Groups, ReportTheChosenRadioButton)
{
    auto& first = MakeRadio(kFirst);
    auto& second = MakeRadio(kSecond);

    EXPECT_TRUE(first.Press());
    EXPECT_EQ(group.GetSelectedId(), kFirst);
    EXPECT_EQ(window.Take(), (Reports{{kGroup, kValue_Committed, kFirst, 0, 0}}));

    EXPECT_TRUE(second.Press());
    EXPECT_EQ(group.GetSelectedId(), kSecond);
    EXPECT_FALSE(first.IsOn());
    // The new choice comes first, then the former one twice: 12, 11, 11. With no former choice, as
    // above, these are 0.
    EXPECT_EQ(window.Take(), (Reports{{kGroup, kValue_Committed, kSecond, kFirst, kFirst}}));

    // A button that is on already takes the press, but as the choice stays the same there is no
    // report.
    EXPECT_TRUE(second.Press());
    EXPECT_EQ(window.Take(), Reports());
}

TEST_F(Groups, LeaveTheChoiceOfAGroupWithinThemAlone)
{
    auto& outer = MakeRadio(kFirst, kOn);
    auto& innerGroup = MakePane<CGroupPane>(group, At({10, 60, 190, 140}, kGroup + 1));
    auto& inner = MakePane<CRadioButton>(innerGroup, At({0, 0, 80, 16}, kSecond), font, "Radio", kOff);

    // The inner button has a group of its own, number 6. Only that group reports, and the outer
    // button stays on.
    EXPECT_TRUE(inner.Press());
    EXPECT_TRUE(inner.IsOn());
    EXPECT_TRUE(outer.IsOn());
    EXPECT_EQ(window.Take(), (Reports{{kGroup + 1, kValue_Committed, kSecond, 0, 0}}));
}

TEST_F(Groups, AreSetWithoutAReport)
{
    auto& first = MakeRadio(kFirst, kOn);
    MakeRadio(kSecond);
    first.BecomeTarget(true);
    ASSERT_TRUE(first.IsTarget());

    // A choice made by the program also takes the target away from the button that had it. An
    // empty id leaves nothing chosen, which reads as 0.
    group.SetSelectedId(kSecond);
    EXPECT_EQ(group.GetSelectedId(), kSecond);
    EXPECT_FALSE(first.IsTarget());
    group.SetSelectedId({});
    EXPECT_EQ(group.GetSelectedId(), 0u);
    EXPECT_EQ(window.Take(), Reports());
}

TEST_F(Groups, ArrowKeysGoFromButtonToButton)
{
    EXPECT_TRUE(Press(VK_DOWN)) << "there is no button";
    auto& first = MakeRadio(kFirst, kOn);
    MakeRadio(kSecond).Disable();
    auto& third = MakeRadio(kThird);
    // A tab stop that isn't a radio button. The arrows must pass it by.
    MakePane<CPane>(group, At({10, 100, 90, 120}, 14, kView_TabStop));

    struct {
        WPARAM key;
        CRadioButton& target;
    } cases[] = {{VK_DOWN, first}, {VK_RIGHT, third}, {VK_DOWN, first}, {VK_UP, third}, {VK_LEFT, first}};
    for (const auto& c : cases) {
        EXPECT_TRUE(Press(c.key));
        EXPECT_TRUE(c.target.IsTarget()) << c.key;
    }
    EXPECT_EQ(group.GetSelectedId(), kFirst) << "the keys alone choose nothing";

    group.Disable();
    EXPECT_FALSE(Press(VK_DOWN));
    EXPECT_EQ(group.GetFirstButton(), nullptr);
}

TEST(FrameInserts, WidenTheFrameOnTheirSide)
{
    // The sizes are margins in the order left, top, right, bottom. The insert is 50 by 20, and the
    // larger value wins: a top of 8 becomes 20, but 30 stays. Top or bottom goes before left or
    // right, which count only with a centered insert.
    struct {
        const char* insert;
        const char* group;
        CRectD size;
    } cases[] = {
        {"vertical: align_top", "frame_size_top: 8, ", {0, 20, 0, 0}},
        {"vertical: align_top", "frame_size_top: 30, ", {0, 30, 0, 0}},
        {"vertical: align_bottom, horizontal: align_left", "", {0, 0, 0, 20}},
        {"vertical: align_center, horizontal: align_right", "", {0, 0, 50, 0}},
        {"vertical: align_center, horizontal: align_left", "", {50, 0, 0, 0}},
        {"vertical: align_fill, horizontal: align_fill", "", {0, 20, 0, 0}},
    };
    for (const auto& c : cases) {
        const auto window = CreateWindowFromLayout(CString::FromUtf8(
            std::string("CWindow() { CGroupPane(") + c.group +
            "view_id: 'Test/Group') { CFrameInsert(width: 50, height: 20, " + c.insert + "); } }"));
        const auto* group = window->FindView<CGroupPane>(RegisterItemId("Test/Group"));
        ASSERT_NE(group, nullptr);
        EXPECT_EQ(group->GetFrameSize(), c.size) << c.insert;
    }
}
