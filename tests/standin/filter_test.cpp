// The host's side of a filter run, seen by filters that are made for it.

#include "standin/host/filter.h"
#include "standin/host/host.h"

#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

constexpr int16_t kStart = 3;
constexpr int16_t kContinue = 4;

// A filter that is nothing but what it does at start and at continue.
struct TinyFilter {
    using Step = ResultCode (*)(FilterRecord& record);

    static void Enter(int16_t selector, void* record, intptr_t*, int16_t* result)
    {
        auto& filterRecord = *static_cast<FilterRecord*>(record);
        // For other selectors the result is left as the host set it.
        if (selector == kStart)
            *result = start(filterRecord);
        if (selector == kContinue)
            *result = proceed(filterRecord);
    }

    // Static, because the entry point is a plain function without an object. A step can't capture
    // anything either, so the tests hand it values through static variables.
    static inline Step start;
    static inline Step proceed;
};

FilterOutcome RunTiny(TinyFilter::Step start, TinyFilter::Step proceed, Document& document,
                      const char* properties = "null")
{
    // Replaces the steps of the run before, so two tiny filters can't run at the same time.
    TinyFilter::start = start;
    TinyFilter::proceed = proceed;
    const PlugIn plugIn = {"Tiny", TinyFilter::Enter, ParseJson(properties)};
    return Filter(plugIn).Run(document);
}

ResultCode AskForAll(FilterRecord& record)
{
    record.inRect = record.outRect = record.filterRect;
    // Planes count from 0, so a picture with 3 planes has 2 as its highest.
    record.inHiPlane = record.outHiPlane = static_cast<int16_t>(record.planes - 1);
    return kNoError;
}

ResultCode AskForNothing(FilterRecord& record)
{
    // Empty rectangles tell the host that no further band is wanted, which ends the run after this
    // step.
    record.inRect = record.outRect = record.maskRect = {};
    return kNoError;
}

uint8_t& Output(const FilterRecord& record, int32_t row, int32_t column)
{
    // Row and column count from the corner of outRect, not of the picture. In a band that starts
    // at column 2, column 0 is the picture's column 2.
    return reinterpret_cast<uint8_t*>(
        record.outData)[row * record.outRowBytes + column * record.outColumnBytes];
}

uint8_t Input(const FilterRecord& record, int32_t row, int32_t column)
{
    return reinterpret_cast<uint8_t*>(record.inData)[row * record.inRowBytes + column * record.inColumnBytes];
}

Picture MakeGrey(std::initializer_list<uint8_t> samples)
{
    Picture picture(static_cast<int32_t>(samples.size()), 1, 1);
    picture.samples = samples;
    return picture;
}

}  // namespace

TEST(StandInFilter, OverlappingBandsSeeWhatWasWritten)
{
    Document document(MakeGrey({1, 2, 3, 4}));
    const auto addOne = [](FilterRecord& record) -> ResultCode {
        // The bands cover columns 0 and 1, then 1 and 2, then 2 and 3. The inner pixels are raised
        // twice, which works only if a band contains what the one before wrote: 1, 2, 3, 4 become
        // 2, 4, 5, 5.
        for (int16_t column = 0; column < 3; ++column) {
            record.outRect = {0, column, 1, static_cast<int16_t>(column + 2)};
            // Hands the previous band back and fetches the next, so the output pointer has to be
            // read anew afterwards.
            EXPECT_EQ(record.advanceState(), kNoError);
            EXPECT_EQ(Input(record, 0, column), column + 1);  // the source stays
            ++Output(record, 0, 0);
            ++Output(record, 0, 1);
        }
        return AskForNothing(record);  // the last band is still taken
    };
    const FilterOutcome outcome = RunTiny(AskForAll, addOne, document);
    EXPECT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
    EXPECT_EQ(document.picture, MakeGrey({2, 4, 5, 5}));
}

TEST(StandInFilter, PaddingRepeatsTheEdgeWhereItIsAskedFor)
{
    static int16_t padding;
    const auto askBeyond = [](FilterRecord& record) -> ResultCode {
        record.inputPadding = padding;
        // From row -1 and column -2, so the picture's 7 is at row 1, column 2 of the buffer, and
        // its 9 at column 4.
        record.inRect = {-1, -2, 1, 4};
        return kNoError;
    };
    const auto compare = [](FilterRecord& record) -> ResultCode {
        // Without padding, the buffer keeps the 0xCD that the host filled it with.
        const uint8_t edge = padding == kPadding_RepeatEdge ? 7 : 0xCD;
        EXPECT_EQ(Input(record, 1, 0), edge);
        EXPECT_EQ(Input(record, 0, 2), edge);
        EXPECT_EQ(Input(record, 1, 2), 7);
        EXPECT_EQ(Input(record, 1, 3), 8);
        EXPECT_EQ(Input(record, 1, 5), padding == kPadding_RepeatEdge ? 9 : 0xCD);
        return AskForNothing(record);
    };
    for (const int16_t each : {kPadding_RepeatEdge, kPadding_None}) {
        padding = each;
        Document document(MakeGrey({7, 8, 9}));
        EXPECT_TRUE(RunTiny(askBeyond, compare, document).Succeeded());
    }
    // No kind of padding has this number, so the run has to fail instead of picking one.
    padding = -3;
    Document document(MakeGrey({7, 8, 9}));
    EXPECT_EQ(RunTiny(askBeyond, compare, document).result, kFilterBadParameters);
}

TEST(StandInFilter, AReducedInputIsAPreview)
{
    const auto askForHalf = [](FilterRecord& record) -> ResultCode {
        // Every second pixel is seen: column 1 is the picture's column 2, with 3, and column 2 its
        // column 4, with 5. Five pixels at half size thus give three.
        record.inputRate = 2 * kFixedOne;
        record.inRect = record.outRect = {0, 0, 1, 3};
        return kNoError;
    };
    const auto compare = [](FilterRecord& record) -> ResultCode {
        EXPECT_EQ(Input(record, 0, 1), 3);
        EXPECT_EQ(Input(record, 0, 2), 5);
        // The picture has to stay as it was, since a reduced input can't be written back at full
        // size.
        Output(record, 0, 0) = 99;
        return AskForNothing(record);
    };
    Document document(MakeGrey({1, 2, 3, 4, 5}));
    EXPECT_TRUE(RunTiny(askForHalf, compare, document).Succeeded());
    EXPECT_EQ(document.picture, MakeGrey({1, 2, 3, 4, 5}));
}

TEST(StandInFilter, TheSelectionLimitsTheChange)
{
    static bool masksItself;
    const auto paint = [](FilterRecord& record) -> ResultCode {
        // The filter gets the box around the selection, columns 1 to 3, though column 2 isn't
        // selected.
        EXPECT_EQ(record.filterRect.left, 1);
        // With autoMask the host blends by the selection: 200 * 128 / 255 gives 100, and column 2
        // stays 0. Without it all three pixels are taken as written.
        record.autoMask = !masksItself;
        for (int32_t column = 0; column < 3; ++column)
            Output(record, 0, column) = 200;
        return AskForNothing(record);
    };
    for (const bool each : {false, true}) {
        masksItself = each;
        Document document(MakeGrey({0, 0, 0, 0, 0}));
        document.selection = MakeGrey({0, 128, 0, 255, 0});
        EXPECT_TRUE(RunTiny(AskForAll, paint, document).Succeeded());
        EXPECT_EQ(document.picture, each ? MakeGrey({0, 200, 200, 200, 0}) : MakeGrey({0, 100, 0, 200, 0}));
    }
}

TEST(StandInFilter, FaultsAreFound)
{
    // Each step makes one mistake and then ends normally. The whole list of faults is compared, so
    // a second message would fail the test too.
    const struct {
        TinyFilter::Step proceed;
        const char* fault;
    } cases[] = {
        {[](FilterRecord& record) -> ResultCode {
             // The byte just before the first pixel of the output.
             record.outData[-1] = 0;
             return AskForNothing(record);
         },
         "something was written beside a buffer at continue"},
        {[](FilterRecord& record) -> ResultCode {
             // The address of the record was never handed out as a buffer.
             record.bufferProcs->free(reinterpret_cast<BufferId>(&record));
             return AskForNothing(record);
         },
         "freeBuffer: the host has no such buffer"},
        {[](FilterRecord& record) -> ResultCode {
             record.progressProc(3, 2);
             return AskForNothing(record);
         },
         "progress: 3 of 2"},
        {[](FilterRecord& record) -> ResultCode {
             record.basicSuite->release("Lumeno Buffer Suite for Plug-ins", 1);
             return AskForNothing(record);
         },
         "Lumeno Buffer Suite for Plug-ins 1 was released without being acquired"},
    };
    for (const auto& c : cases) {
        Document document(MakeGrey({1, 2}));
        EXPECT_EQ(RunTiny(AskForAll, c.proceed, document).faults, std::vector<std::string>{c.fault});
    }
}

TEST(StandInFilter, WhatStaysOpenIsCounted)
{
    // Static also so that the test can still reach them after the run and close them.
    static BufferId buffer;
    static Handle handle;
    static DescriptorWriter writer;
    const auto leave = [](FilterRecord& record) -> ResultCode {
        record.bufferProcs->allocate(10, &buffer);
        handle = record.handleProcs->create(10);
        const void* suite = nullptr;
        record.basicSuite->acquire("Lumeno Buffer Suite for Plug-ins", 1, &suite);
        writer = record.descriptorParameters->write->open();
        return AskForNothing(record);
    };
    Document document(MakeGrey({1, 2}));
    EXPECT_EQ(RunTiny(AskForAll, leave, document).left,
              (Counts{{"buffers", 1}, {"handles", 1}, {"suites", 1}, {"writers", 1}}));

    // The next runs in this process would be blamed for it.
    TheBufferProcs()->free(buffer);
    TheHandleProcs()->dispose(handle);
    // Closing the writer creates one more handle, which has to go as well.
    Handle written = nullptr;
    TheWriteDescriptorProcs()->close(writer, &written);
    TheHandleProcs()->dispose(written);
}

TEST(StandInFilter, TheSourceOfALayerSuitsTheFilter)
{
    // The layer has a pixel of 100 with opacity 50 and one of 80 that is transparent. White
    // matting turns the first into (100 * 50 + 255 * 205) / 255 = 225; after adding 10, taking the
    // white out again gives (235 - 205) * 255 / 50 = 153. The transparent pixel ends with its own
    // 80, whatever colour was shown to the filter.
    const struct {
        const char* input;
        const char* output;
        std::vector<uint8_t> seen;
        std::vector<uint8_t> result;  // after 10 was added to the first pixel's colour
    } cases[] = {
        {"InStraightData", "OutStraightData", {100, 50, 80, 0}, {110, 50, 80, 0}},
        {"InBackgroundZap", "OutStraightData", {100, 50, 255, 0}, {110, 50, 80, 0}},
        {"InDefringe", "OutStraightData", {100, 50, 100, 0}, {110, 50, 80, 0}},
        {"InWhiteMat", "OutWhiteMat", {225, 50, 255, 0}, {153, 50, 80, 0}},
        {"InStraightData", "OutFillMask", {100, 50, 80, 0}, {110, 255, 80, 255}},
    };
    static std::vector<uint8_t> seen;
    const auto look = [](FilterRecord& record) -> ResultCode {
        // Two pixels of grey and opacity, four bytes in a row.
        seen.assign(record.inData, record.inData + 4);
        Output(record, 0, 0) += 10;
        return AskForNothing(record);
    };
    const auto askForLayer = [](FilterRecord& record) -> ResultCode {
        EXPECT_EQ(record.filterCase, 4);
        AskForAll(record);
        // Counts the opacity as a plane too: 1 + 1 - 1 = 1 is the highest.
        record.inHiPlane = record.outHiPlane =
            static_cast<int16_t>(record.inLayerPlanes + record.inTransparencyMask - 1);
        return kNoError;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.input);
        Picture layer(2, 1, 2);
        layer.samples = {100, 50, 80, 0};
        Document document(layer, kMode_GrayScale);
        const std::string info =
            std::string(R"({"InputHandling": ")") + c.input + R"(", "OutputHandling": ")" + c.output + "\"}";
        // The entries are in the order of the filter cases, so the fourth belongs to case 4, after
        // three empty ones.
        const std::string properties =
            R"({"EnableInfo": "true", "FilterCaseInfo": [{}, {}, {}, )" + info + "]}";
        EXPECT_TRUE(RunTiny(askForLayer, look, document, properties.c_str()).Succeeded());
        EXPECT_EQ(seen, c.seen);
        EXPECT_EQ(document.picture.samples, c.result);
    }
}

TEST(StandInFilter, ProtectedTransparencyIsSeenButNotChanged)
{
    const Picture layer = MakePicture(40, 30, 4);
    Document document(layer);
    document.protectsTransparency = true;
    const FilterOutcome outcome = Filter("Twirl").Run(document, {.script = {{"Angl", 300}}});
    ASSERT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
    EXPECT_EQ(outcome.steps.back().record.filterCase, 6);
    int32_t changedColors = 0;
    for (size_t i = 0; i < layer.samples.size(); ++i) {
        // Each fourth sample is the opacity and has to stay the same, while the colours may
        // change.
        if (i % 4 == 3)
            ASSERT_EQ(document.picture.samples[i], layer.samples[i]);
        else
            changedColors += document.picture.samples[i] != layer.samples[i];
    }
    // There are 40 * 30 * 3 = 3600 colour samples; without this check a filter that did nothing
    // would pass.
    EXPECT_GT(changedColors, 1000);
}

TEST(StandInFilter, IsRefusedWhatTheListExcludes)
{
    // The picture is 10 x 1 in 8-bit grey. The second filter accepts the mode, so it is the width
    // of 10 against 9 that counts. An empty refusal means that the filter was let through.
    const struct {
        const char* properties;
        const char* refusal;
    } cases[] = {
        {R"json({"ComponentName": "Tiny", "EnableInfo": "in (LUMNO_ImageMode, RGBMode, Gray16Mode)"})json",
         "Tiny isn't available for 8-bit GrayScale"},
        {R"json({"ComponentName": "Tiny", "EnableInfo": "in ( LUMNO_ImageMode, GrayScaleMode )", "PlugInMaxSize": [9, 1]})json",
         "Tiny takes pictures of up to 9 x 1 pixels"},
        {R"json({"ComponentName": "Tiny", "SupportedModes": {"GrayScale": true}})json", ""},
        {R"json({"ComponentName": "Tiny", "SupportedModes": {"GrayScale": false}})json",
         "Tiny isn't available for 8-bit GrayScale"},
    };
    for (const auto& c : cases) {
        Document document(Picture(10, 1, 1));
        EXPECT_EQ(RunTiny(AskForNothing, AskForNothing, document, c.properties).refusal, c.refusal);
    }
}
