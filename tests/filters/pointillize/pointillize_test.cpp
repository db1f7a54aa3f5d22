#include "filters/pointillize/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

TEST(Pointillize, KeepsItsPromisesToTheHost)
{
    CheckFilter("Pointillize", {{"ClSz", 7}, {"FlRs", 5}});
}

TEST(Pointillize, ScriptsStartFromTheUsualSizeAndRecordTheSeed)
{
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome outcome = Filter("Pointillize").Run(document, {.script = {{"FlRs", 7}}});
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, (Script{{"ClSz", 5}, {"FlRs", 7}}));
}

TEST(Pointillize, PaintsVariedDotsOnTheBackground)
{
    Picture source(200, 200, 1);
    std::ranges::fill(source.samples, 128);
    Document document(source);
    document.background[0] = 7;
    ASSERT_TRUE(Filter("Pointillize").Run(document, {.script = {{"ClSz", 20}, {"FlRs", 3}}}).Succeeded());
    int32_t canvas = 0;
    int32_t dots = 0;
    std::set<uint8_t> colours;
    for (const uint8_t sample : document.picture.samples) {
        canvas += sample == 7;
        if (sample >= 128 - 63 && sample <= 128 + 63) {
            ++dots;
            colours.insert(sample);
        }
    }
    EXPECT_GT(canvas, 40'000 / 20);
    EXPECT_GT(dots, 40'000 / 2);
    EXPECT_GT(colours.size(), 60u);
}

namespace {

template <typename Sample>
std::vector<Sample> FinishedColours(int32_t depth, Sample colour)
{
    Project::CellPoints cells;
    EXPECT_EQ(Project::SetUpCellPoints(cells, 10, 5, 5, 2, depth), kNoError);
    Sample* samples = reinterpret_cast<Sample*>(cells.colours.Data());
    std::fill_n(samples, cells.Count() * cells.planes, colour);
    const Project::SeededRandom random(1);
    // In any order: each cell has its own numbers.
    for (const int32_t column : {2, 0, 1})
        Project::VaryDotColours(cells, {0, column, cells.Rows(), column + 1}, random);
    Project::SetCanvasColour(cells, std::array<uint8_t, 1>{7});
    return {samples, samples + (cells.Count() + 1) * cells.planes};
}

}  // namespace

// The sequence begins with 41, 18467, 6334, 26500. The last four dots keep their colours, and the canvas has
// 0 in the planes without a background colour.
TEST(PointillizeAlgorithm, EverySampleOfADotVariesByItself)
{
    const auto bytes = FinishedColours<uint8_t>(8, 100);
    ASSERT_EQ(bytes.size(), 26u);
    EXPECT_EQ(bytes[0], 100 + 41 - 35);
    EXPECT_EQ(bytes[1], 100 + 62 - 4);
    EXPECT_NE(bytes[15], 100);
    EXPECT_EQ(bytes[16], 100);
    EXPECT_EQ(bytes[23], 100);
    EXPECT_EQ(bytes[24], 7);
    EXPECT_EQ(bytes[25], 0);
    EXPECT_EQ(FinishedColours<uint8_t>(8, 230)[1], 255);

    const auto words = FinishedColours<uint16_t>(16, 10'000);
    EXPECT_EQ(words[0], 10'000 + 41 - 2083);
    EXPECT_EQ(words[24], 900);
    EXPECT_EQ(FinishedColours<uint16_t>(16, 1'000)[0], 0);

    const auto floats = FinishedColours<float>(32, 0.5f);
    EXPECT_FLOAT_EQ(floats[0], 0.5f - 2042 / 32768.0f);
    EXPECT_FLOAT_EQ(floats[24], 7 / 255.0f);
}
