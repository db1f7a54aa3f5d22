#include "tests/filters/common/displacement.h"

#include "host/selectors.h"
#include "standin/host/filter.h"

using namespace StandIn;

TEST(Distortion, WithoutAScriptSomeFiltersAskTheUser)
{
    const struct {
        const char* filter;
        ResultCode result;
    } cases[] = {
        {"Pinch", kDialogUnavailable},
        {"Polar", kDialogUnavailable},
        {"Ripple", kDialogUnavailable},
        {"Spherize", kDialogUnavailable},
        {"Twirl", kNoError},
        {"Wave", kNoError},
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
