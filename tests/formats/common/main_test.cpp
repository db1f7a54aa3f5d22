#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

// A format that the host keeps alive hears of the later steps also when the first has failed.
TEST(FormatMain, HasNothingToGoOnWithAfterAFailedStart)
{
    constexpr int16_t kSelectors[] = {24, 2, 3, 4, 8, 12, 14, 15, 16, 25};  // there is no file
    for (const char* name : {"BMP", "Targa", "AIFF"}) {
        Document document = MakeDocument(kMode_RGBColor, 3);
        const FormatOutcome outcome = Format(name).Call(document, kSelectors);
        std::vector<bool> succeeded;
        for (const FormatStep& step : outcome.steps)
            succeeded.push_back(step.result == kNoError);
        EXPECT_EQ(succeeded,
                  (std::vector<bool>{true, false, false, true, true, true, false, false, false, true}))
            << name;
        EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
    }
}
