/*
 * Checks the controls that tie a setting's number to a popup, a group of radio buttons or a check
 * box. Each test puts the native pane into the window under the control's id, calls Show to see
 * which choice a number selects, and passes a report back through Read to see which number a
 * choice gives.
 */
#include "controls/buttons/native_button.h"
#include "controls/choice/radio_popup.h"
#include "controls/control_window.h"
#include "dialogs/common/edited_value.h"
#include "sheets/group/group_pane.h"

using namespace Velmar;
using namespace Project;

using ChoiceControls = Controls;

namespace {

constexpr uint32_t kControl = 7;

// The message takes the type of the value, as the panes differ: a uint32_t choice, a CObjID or a
// switch state. No value comes back for a report that stands for no choice.
template <class Value>
std::optional<double> ReadReport(PValueControl& control, const CView& dialog, Value value)
{
    return control.Read(dialog, CValMsg<Value>(nullptr, kControl, kValue_Committed, value, {}, {}));
}

}  // namespace

TEST_F(ChoiceControls, PopupsCountFromTheirFirstValue)
{
    const auto control = MakeChoiceControl(kControl, {"Dots", "", "Lines"}, 5);
    auto& popup = MakePane<CRadioPopup>(window, At({10, 10, 90, 30}, kControl), font);
    control->Initialize(window);
    control->Show(window, 7);
    // Choices count from 1 and values from 5, so 7 is the third entry. A value below 5 selects
    // choice 0, which is none.
    EXPECT_EQ(popup.GetChosenItem()->text, "Lines");
    control->Show(window, 4);
    EXPECT_EQ(popup.GetChoice(), 0u);
    EXPECT_EQ(ReadReport(*control, window, 1u), 5);
    EXPECT_EQ(ReadReport(*control, window, 0u), std::nullopt);
}

TEST_F(ChoiceControls, RadioButtonsHaveAValueEach)
{
    const auto control = MakeRadioControl(kControl, {{11, 0}, {12, 30}});
    auto& group = MakePane<CGroupPane>(window, At({10, 10, 90, 90}, kControl));
    MakePane<CRadioButton>(group, At({0, 0, 80, 16}, 11), font, "First");
    MakePane<CRadioButton>(group, At({0, 20, 80, 36}, 12), font, "Second");
    control->Show(window, 30);
    EXPECT_EQ(group.GetSelectedId(), 12u);
    // No button has the value 31, so the group ends up without a selection instead of keeping the
    // former one.
    control->Show(window, 31);
    EXPECT_EQ(group.GetSelectedId(), 0u);
    EXPECT_EQ(ReadReport(*control, window, CObjID(12)), 30);
    EXPECT_EQ(ReadReport(*control, window, CObjID(13)), std::nullopt);
}

TEST_F(ChoiceControls, CheckBoxesMeanYesAndNo)
{
    const auto control = MakeCheckControl(kControl);
    auto& box = MakePane<CCheckButton>(window, At({10, 10, 90, 26}, kControl), font, "Wrap");
    control->Show(window, 1);
    EXPECT_TRUE(box.IsOn());
    EXPECT_EQ(ReadReport(*control, window, kOn), 1);
    EXPECT_EQ(ReadReport(*control, window, kOff), 0);
}
