#include "controls/buttons/custom_button.h"
#include "controls/buttons/native_button.h"
#include "controls/text/edit_number.h"
#include "foundation/error/service.h"
#include "foundation/ident/identifiers.h"
#include "host/bridge/lumeno_filter.h"
#include "host/selectors.h"
#include "standin/host/host.h"
#include "windows/window/window.h"

#include <gtest/gtest.h>

namespace Velmar {
namespace {

using StandIn::CodeOfText;
using StandIn::Script;
using StandIn::Value;

class Filter : public CLumenoFilter {
public:
    // Null until the test has created the dialog, which is why the first query finds nothing to
    // describe.
    HWND GetNativeOwner() override { return dialog; }

    HWND dialog = nullptr;

private:
    void CallSelector(int16_t) override {}
    bool SplitMemoryBudget(uint32_t, uint32_t&, uint32_t&) const override { return true; }
};

const Script& ObjectIn(const Value& value)
{
    return value.As<StandIn::Object>()->values;
}

TEST(ViewInfo, TheHostGetsADescriptionOfTheOpenDialog)
{
    FilterRecord record = {};
    record.basicSuite = StandIn::TheBasicSuite();
    record.pluginRef = StandIn::ThePluginRef();
    intptr_t data = 0;
    StandIn::TheHost().plugInName = "Twirl";
    const int32_t openDescriptors = StandIn::TheHost().descriptors.openDescriptors;
    {
        // The dialog is given a pointer to the filter, so the filter is declared first and
        // destroyed last.
        Filter filter;
        filter.Call(kFilter_Continue, &record, &data);
        filter.Enter();
        EXPECT_EQ(StandIn::DescribeDialog(), std::nullopt);  // there is no window yet

        CWindow dialog(&filter, {.type = kWin_Dialog,
                                 .state = CWindowState(kWinState_Normal, CRectD{100, 100, 300, 200})});
        dialog.Create();
        filter.dialog = dialog.GetHWND();
        const ViewPlacement place{.frame = {10, 20, 90, 40}, .id = RegisterItemId("Project/Dialog/Amount")};
        MakePane<CEditNumber>(dialog, place, CFont(), EditStyle(), NumberStyle{.minimum = -999}, 49.6);
        MakePane<CCheckButton>(dialog, place, CFont(), "Wrap", kOn);
        MakePane<CButton>(dialog, place, std::make_unique<CButtonGraphic>(GetButtonStyle(8)));
        MakePane<CCustomButton>(dialog, place);

        const auto description = StandIn::DescribeDialog();
        ASSERT_TRUE(description);
        EXPECT_EQ(*description->Find(CodeOfText("filter")), "Twirl");
        EXPECT_EQ(ObjectIn(*description->Find(CodeOfText("bounds"))),
                  (Script{{"Top ", 100}, {"Left", 100}, {"Rght", 300}, {"Btom", 200}}));

        const auto& views = *description->Find(CodeOfText("subViews"))->As<Value::List>();
        // The views are listed in the order they were made; a wrong count has to stop the test
        // before the indexing below.
        ASSERT_EQ(views.size(), 4u);
        const Script& number = ObjectIn(views[0]);
        EXPECT_EQ(*number.Find("Nm  "), "Project/Dialog/Amount");
        EXPECT_EQ(*number.Find("Type"), "editNumber");
        EXPECT_EQ(*number.Find(CodeOfText("floatMinimum")), -999.0);
        // 49.6 is rounded to the nearest integer, not cut off to 49.
        EXPECT_EQ(*number.Find(CodeOfText("integerValue")), 50);
        const Script& button = ObjectIn(views[1]);
        EXPECT_EQ(*button.Find("Knd "), "checkButton");
        EXPECT_EQ(*button.Find("Vl  "), "on");
        EXPECT_EQ(*ObjectIn(views[2]).Find("Styl"), "smallRound");
        EXPECT_EQ(*ObjectIn(views[3]).Find("Styl"), "default");
        const Script& bounds = ObjectIn(*button.Find(CodeOfText("globalBounds")));
        // The frame is relative to the dialog, whose corner is at 100, 100: left 100 + 10 = 110,
        // bottom 100 + 40 = 140.
        EXPECT_EQ(*bounds.Find("Left"), 110);
        EXPECT_EQ(*bounds.Find("Btom"), 140);

        filter.Leave();
        // The window still exists here, so it is Leave that ends the description.
        EXPECT_EQ(StandIn::DescribeDialog(), std::nullopt);
    }
    EXPECT_EQ(StandIn::TheHost().descriptors.openDescriptors, openDescriptors);
    CService::ShutDown();
}

}  // namespace
}  // namespace Velmar
