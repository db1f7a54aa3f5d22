/*
 * Checks the control that ties a number to an edit field or slider. One test sends the same
 * reports to a control that follows a drag and to one that waits for its end; the other builds an
 * edit slider from layout text and looks at what it shows.
 */
#include "controls/control_window.h"
#include "controls/slider/tarvik_slider.h"
#include "controls/text/edit_number.h"
#include "dialogs/common/edit_slider.h"
#include "dialogs/common/edited_value.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_generator.h"

using namespace Velmar;
using namespace Project;

namespace {

class NumberControls : public Controls {
protected:
    // What the control reads of a report, 0 for nothing.
    double Read(PValueControl& control, uint32_t kind, double value)
    {
        // Nothing read becomes 0, so the tests must report other numbers to tell the two apart.
        const CValMsg<CNumber> message(nullptr, control.GetId(), kind, {value}, {}, {});
        return control.Read(window, message).value_or(0);
    }
};

}  // namespace

TEST_F(NumberControls, FollowASliderOrWaitForTheEndOfItsDrag)
{
    const auto follows = MakeNumberControl(7, SliderFollow::Always);
    const auto waits = MakeNumberControl(7, SliderFollow::AfterDrag);
    // The reports come in the order of a drag, with a step before it and typing after it. The
    // waiting control passes over the 3 committed during the drag and takes it from the report
    // that ends the drag.
    struct {
        uint32_t kind;
        double value;
        double waiting;
    } const reports[] = {{kValue_Step, 1, 1},      {kValue_TrackBegin, 1, 0}, {kValue_TrackLive, 2, 0},
                         {kValue_Committed, 3, 0}, {kValue_TrackEnd, 3, 3},   {kValue_TextChanged, 4, 4}};
    for (const auto& report : reports) {
        EXPECT_EQ(Read(*follows, report.kind, report.value), report.value);
        EXPECT_EQ(Read(*waits, report.kind, report.value), report.waiting) << report.kind;
    }
}

TEST_F(NumberControls, ShowTheValueInAnEditSliderWithItsUnit)
{
    auto& slider = dynamic_cast<PEditSlider&>(*BuildLayoutIntoView(
        "PEditSlider(view_id: 'Test/Amount', slider_maximum: 100, slider_positions: 200, text_digits: 4);",
        window));
    const auto control = MakeNumberControl(slider.GetId(), SliderFollow::Always);
    control->Show(window, 42);
    EXPECT_EQ(slider.GetField().GetText(), "42");
    EXPECT_EQ(slider.GetSlider().GetValue(), 42);

    // The unit is the last subview, and the field must end 6.5 before it.
    const auto* unit = slider.GetSubview(slider.CountSubviews() - 1);
    EXPECT_EQ(unit->GetFrame().right, 212);
    EXPECT_EQ(slider.GetField().GetFrame().right, unit->GetFrame().left - 6.5);
}
