#include "filters/common/main.h"
#include "tests/filters/common/displacement.h"

#include "standin/host/filter.h"

using namespace StandIn;

TEST(FilterMain, WithoutParametersAndScriptSomeFiltersAskTheUser)
{
    const struct {
        const char* filter;
        ResultCode result;
    } cases[] = {
        {"Crystallize", kNoError},
        {"Pinch", kDialogUnavailable},
        {"Pointillize", kDialogUnavailable},
        {"Polar", kDialogUnavailable},
        {"RadialBlur", kNoError},
        {"Ripple", kDialogUnavailable},
        {"Shear", kNoError},
        {"SmartBlur", kDialogUnavailable},
        {"Spherize", kDialogUnavailable},
        {"Tiles", kNoError},
        {"Twirl", kNoError},
        {"Wave", kNoError},
        {"Wind", kDialogUnavailable},
        {"ZigZag", kNoError},
    };
    constexpr int16_t selectors[] = {kFilter_Prepare, kFilter_Start, kFilter_Continue, kFilter_Finish};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.filter);
        Document document(MakeColumnRamp(10, 10));
        const auto forgetScript = [](FilterRecord& record) { record.descriptorParameters = nullptr; };
        const FilterOutcome outcome =
            Filter(c.filter).Call(document, selectors, {.changeFilterRecord = forgetScript});
        EXPECT_EQ(outcome.steps[2].result, c.result);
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
