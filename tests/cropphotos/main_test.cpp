#include "cropphotos/convert16.h"
#include "cropphotos/host_progress.h"
#include "cropphotos/scan.h"
#include "foundation/base/platform.h"
#include "standin/host/filter.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

// The coordinates that the host gets; empty when there are none.
std::vector<double> Corners(const FilterOutcome& outcome)
{
    std::vector<double> corners;
    const Value* value = outcome.recorded ? outcome.recorded->Find("Vl") : nullptr;
    if (const auto* list = value ? value->As<Value::List>() : nullptr) {
        for (const Value& each : *list)
            corners.push_back(*each.As<double>());
    }
    return corners;
}

const ScanRecipe& SmallScan()
{
    static const ScanRecipe recipe = {.name = "small",
                                      .width = 3.2,
                                      .height = 2.2,
                                      .resolution = 100,
                                      .photos = {{"coffee.png", 1.6, 1.1, 2, 1.4, 10}}};
    return recipe;
}

}  // namespace

TEST(CropPhotos, KeepsItsPromisesToTheHost)
{
    CheckFilter("CropPhotos", {});
}

TEST(CropPhotos, HandsTheCornersToTheHost)
{
    ScanRecipe recipe = SmallScan();
    const Scan scan = MakeScan(recipe);
    std::vector<double> corners;
    for (const int32_t depth : {8, 16}) {
        for (const bool isTransparent : {false, true}) {
            SCOPED_TRACE(testing::Message() << depth << " bits, transparent: " << isTransparent);
            recipe.depth = depth;
            recipe.isTransparent = isTransparent;
            Document document(MakeScan(recipe).picture);
            const Picture before = document.picture;
            const FilterOutcome outcome = Filter("CropPhotos").Run(document);
            ASSERT_TRUE(outcome.Succeeded()) << Describe(outcome);
            EXPECT_TRUE(outcome.IsClean()) << Describe(outcome);
            EXPECT_EQ(document.picture, before);
            corners = Corners(outcome);
            ASSERT_EQ(corners.size(), 8u);
            for (int32_t i = 0; i < 4; ++i) {
                EXPECT_NEAR(corners[2 * i] + 0.5, scan.photos[0][i].x, 2);
                EXPECT_NEAR(corners[2 * i + 1] + 0.5, scan.photos[0][i].y, 2);
            }
        }
    }
}

TEST(CropPhotos, OnePhotographWhenTheScriptSaysSo)
{
    ScanRecipe recipe = SmallScan();
    recipe.width = 6;
    recipe.photos.push_back({"chelsea.png", 4.6, 1.1, 2, 1.4, 0});
    Document document(MakeScan(recipe).picture);
    EXPECT_EQ(Corners(Filter("CropPhotos").Run(document)).size(), 16u);
    EXPECT_EQ(Corners(Filter("CropPhotos").Run(document, {.script = {{"One", true}}})).size(), 8u);
}

TEST(CropPhotos, OnlyTheSelectionIsSearched)
{
    Document document(MakeScan(SmallScan()).picture);
    document.area = Rect32{10, 20, 40, 60};  // background
    EXPECT_EQ(Corners(Filter("CropPhotos").Run(document)),
              (std::vector<double>{20, 10, 59, 10, 59, 39, 20, 39}));
}

TEST(CropPhotos, ALayerSmallerThanTheDocument)
{
    ScanRecipe recipe = SmallScan();
    for (const int32_t depth : {8, 16}) {
        recipe.depth = depth;
        Document document(MakeScan(recipe).picture);
        const std::vector<double> corners = Corners(Filter("CropPhotos").Run(document));
        for (const int16_t more : {3, 600}) {
            const auto enlarge = [&](FilterRecord& record) {
                record.filterRect.bottom += more;
                record.filterRect.right += more;
            };
            EXPECT_EQ(Corners(Filter("CropPhotos").Run(document, {.changeFilterRecord = enlarge})), corners)
                << depth << " bits, " << more << " pixels";
        }
    }
}

TEST(CropPhotos, FailuresHaveTheirCodes)
{
    const struct {
        const char* call;
        int32_t number;
        ResultCode result;
    } cases[] = {
        // The first suite is asked for by the bridge, which can do without.
        {"acquireSuite", 2, kHostLacksCapability},       {"BufferSuite.allocate", 1, kOutOfMemory},
        {"ChannelPortsSuite.getDepth", 1, kOutOfMemory}, {"ChannelPortsSuite.read", 3, kParameterError},
        {"ProgressSuite.runTask", 1, kParameterError},   {"DescriptorSuite.putList", 1, kParameterError},
    };
    ScanRecipe recipe = SmallScan();
    recipe.depth = 16;
    for (const auto& [call, number, result] : cases) {
        Document document(MakeScan(recipe).picture);
        const FilterOutcome outcome = Filter("CropPhotos").Run(document, {.failure = {call, number}});
        EXPECT_EQ(outcome.result, result) << call;
        EXPECT_TRUE(outcome.IsClean()) << call << ": " << Describe(outcome);
    }
}

TEST(CropPhotos, CancelAtAnyQuestion)
{
    ScanRecipe recipe = SmallScan();
    recipe.depth = 16;
    Document document(MakeScan(recipe).picture);
    const int32_t questions = Filter("CropPhotos").Run(document).calls.at("abort");
    ASSERT_GT(questions, 10);
    for (int32_t question = 1; question <= questions; ++question) {
        const FilterOutcome outcome = Filter("CropPhotos").Run(document, {.cancel = question});
        EXPECT_EQ(outcome.result, kUserCancelled) << question;
        EXPECT_TRUE(outcome.IsClean()) << question << ": " << Describe(outcome);
    }
}

TEST(CropPhotos, InputDuringTheRunIsForgotten)
{
    const DWORD thread = GetCurrentThreadId();
    MSG message;
    PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE);  // the thread gets its queue
    for (const UINT posted : {WM_KEYDOWN, WM_LBUTTONDOWN, WM_CHAR, WM_MOUSEWHEEL, WM_APP})
        ASSERT_TRUE(PostThreadMessageW(thread, posted, 0, 0));
    Document document(MakeScan(SmallScan()).picture);
    EXPECT_TRUE(Filter("CropPhotos").Run(document).Succeeded());
    EXPECT_FALSE(PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE));
    EXPECT_FALSE(PeekMessageW(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST, PM_REMOVE));
    EXPECT_TRUE(PeekMessageW(&message, nullptr, WM_APP, WM_APP, PM_REMOVE));
}

TEST(CropPhotos, TheHostStillLearnsThatItHasToQuit)
{
    Document document(MakeScan(SmallScan()).picture);
    PostQuitMessage(7);
    EXPECT_TRUE(Filter("CropPhotos").Run(document).Succeeded());
    MSG message = {};
    EXPECT_TRUE(PeekMessageW(&message, nullptr, WM_QUIT, WM_QUIT, PM_REMOVE));
    EXPECT_EQ(message.message, static_cast<UINT>(WM_QUIT));
    EXPECT_EQ(message.wParam, 7u);
}

TEST(CropPhotos, SixteenBitSamplesBecomeBytes)
{
    uint16_t samples[40] = {0, 128, 16384, 32768, 65535};
    std::fill(samples + 5, samples + 40, uint16_t{32768});
    uint8_t bytes[40] = {};
    CropPhotos::ConvertRows16To8(samples, bytes, 1, 40, 40, 40);
    EXPECT_EQ((std::vector<int>(bytes, bytes + 6)), (std::vector<int>{0, 1, 128, 255, 255, 255}));
    EXPECT_EQ(bytes[39], 255);
}

TEST(CropPhotos, ProgressBeyond32Bits)
{
    static int32_t done, total;
    FilterRecord record = {};
    record.progressProc = [](int32_t nowDone, int32_t nowTotal) {
        done = nowDone;
        total = nowTotal;
    };
    CropPhotos::GsProgress progress(record);
    progress.SetMaximum(1000);
    progress.SetSpan(2.5);
    progress.Advance(3);
    EXPECT_EQ(done, 7);
    progress.SetValue(2000);
    EXPECT_EQ(done, 1000);
    progress.SetMaximum(4e9);
    progress.SetValue(1e9);
    EXPECT_EQ(total, INT32_MAX);
    EXPECT_EQ(done, INT32_MAX / 4);
}
