#include "host/selectors.h"
#include "standin/direct/formats.h"
#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

static constexpr const char* kFormats[] = {"BMP", "AIFF", "Targa", "OpenEXR", "PNG", "GIF", "ElectricImage"};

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

// The host may keep a format's object alive and send it anything.
TEST(FormatMain, AnswersEverySelectorWithoutThoseThatComeBefore)
{
    for (const char* name : kFormats) {
        for (int16_t selector = kFormat_About; selector <= kFormat_WriteFrameFinish; ++selector) {
            Document document = MakeDocument(kMode_GrayScale, 1);
            const int16_t selectors[] = {kFormat_KeepAlive, selector, kFormat_Release};
            const FormatOutcome outcome = Format(FindFormat(Module::Built(), name)).Call(document, selectors);
            EXPECT_TRUE(outcome.IsClean()) << name << " at " << selector << ": " << Describe(outcome);
        }
    }
}

// A file with a part of the picture would be taken for the whole.
TEST(FormatMain, RefusesPicturesThatTheRecordHasNoRoomFor)
{
    constexpr int16_t kSelectors[] = {5, 6, 8, 9, 10, 12, 13, 14};
    for (const char* name : {"BMP", "Targa", "AIFF", "GIF", "ElectricImage"}) {
        for (const Point32& size : {Point32{1, 40'000}, {40'000, 1}, {1, 70'000}}) {
            Document document = MakeDocument(kMode_GrayScale, 1, 8, size.h, size.v);
            const FormatOutcome outcome =
                Format(FindFormat(Module::Built(), name)).Call(document, kSelectors);
            EXPECT_EQ(outcome.result, kFormatBadParameters) << name << ": " << size.h << " x " << size.v;
        }
    }
}
