#include "filters/common/main.h"
#include "tests/filters/common/displacement.h"
#include "tests/support/screen.h"

#include "standin/host/dialog_user.h"
#include "standin/host/filter.h"

using namespace StandIn;

TEST(FilterMainDisplay, WithoutParametersAndScriptSomeFiltersAskTheUser)
{
    const struct {
        const char* filter;
        bool asks;
    } cases[] = {
        {"Crystallize", false}, {"Pinch", true},   {"Pointillize", true}, {"Polar", true},
        {"RadialBlur", false},  {"Ripple", true},  {"Shear", false},      {"SmartBlur", true},
        {"Spherize", true},     {"Tiles", false},  {"Twirl", false},      {"Wave", false},
        {"Wind", true},         {"ZigZag", false},
    };
    constexpr int16_t selectors[] = {kFilter_Prepare, kFilter_Start, kFilter_Continue, kFilter_Finish};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.filter);
        Document document(MakeColumnRamp(10, 10));
        const auto forgetScript = [](FilterRecord& record) { record.descriptorParameters = nullptr; };
        DialogUser user([](HWND) { PressKey(VK_ESCAPE); });
        const FilterOutcome outcome =
            Filter(c.filter).Call(document, selectors, {.changeFilterRecord = forgetScript});
        EXPECT_EQ(user.DialogCount(), c.asks);
        EXPECT_EQ(outcome.steps[1].result != kNoError || outcome.steps[2].result != kNoError, c.asks);
    }
}

// The geometry of a run would otherwise come from its first tile.
TEST(FilterMain, ARunStartsOutsideThePreviewMode)
{
    struct Globals : Project::FilterGlobals {
        struct Run {
        } run;
    };
    using Steps = Project::FilterSteps<Globals>;
    constexpr Steps::Step succeed = [](Globals&) { return kNoError; };
    constexpr Steps steps = {succeed, succeed, succeed, succeed, succeed};
    Globals globals;
    globals.previewMode = true;  // since a dialog was cancelled
    FilterRecord record = {};
    globals.record = &record;
    EXPECT_EQ(Project::RunStep(globals, steps, kFilter_Prepare), kNoError);
    EXPECT_FALSE(globals.previewMode);
}
