#include "filters/smart_blur/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace Project;
using namespace StandIn;

namespace {

SmartBlurInfluence MakeInfluence(float radius, float threshold)
{
    SmartBlurInfluence influence;
    EXPECT_EQ(BuildSmartBlurInfluence(influence, radius, threshold), kNoError);
    return influence;
}

PixelBlock BlockOf(Picture& picture)
{
    return {reinterpret_cast<char*>(picture.Row(0)), picture.width * picture.planes, picture.planes};
}

Picture Blur(const Picture& source, const Script& script, int32_t maximumSpace = 100'000'000)
{
    Document document(source);
    document.maximumSpace = maximumSpace;
    EXPECT_TRUE(Filter("SmartBlur").Run(document, {.script = script}).Succeeded());
    return document.picture;
}

// Dark on the left, bright on the right, both uneven.
Picture MakeStep(int32_t width, int32_t height)
{
    Picture picture(width, height, 1);
    for (int32_t row = 0; row < height; ++row) {
        for (int32_t column = 0; column < width; ++column)
            picture.Row(row)[column] =
                static_cast<uint8_t>((column < width / 2 ? 50 : 200) + (row + column) % 2 * 6);
    }
    return picture;
}

// The sweeps as they are meant, one pixel after another: what still moves wakes its neighbours.
std::vector<int16_t> SweepPlainly(const Picture& picture, const SmartBlurInfluence& influence, int32_t scale,
                                  int32_t mostSweeps)
{
    const int32_t width = picture.width;
    const int32_t height = picture.height;
    const int32_t* table = influence.OfScale(scale);
    std::vector<int16_t> tones(picture.samples.begin(), picture.samples.end());
    for (int16_t& tone : tones)
        tone *= 32;
    std::vector<uint8_t> isActive(tones.size(), 1);
    bool hasVisited = true;
    for (int32_t sweep = 0; sweep < mostSweeps && hasVisited; ++sweep) {
        hasVisited = false;
        for (int32_t row = 1; row < height - 1; ++row) {
            for (int32_t i = row * width + 1; i < (row + 1) * width - 1; ++i) {
                if (!isActive[i])
                    continue;
                hasVisited = true;
                const int32_t tone = tones[i];
                const int32_t above = row == 1 ? i : i - width;
                const int32_t below = row == height - 2 ? i : i + width;
                const int32_t force = table[tone - tones[below]] + table[tone - tones[above]] +
                                      table[tone - tones[i - 1]] + table[tone - tones[i + 1]] +
                                      (tone - 32 * picture.samples[i]) * influence.pull;
                tones[i] = static_cast<int16_t>(std::clamp(tone - ((force + 32768) >> 16), -8191, 8191));
                if (std::abs(force) <= influence.settledForce)
                    isActive[i] = 0;
                else
                    isActive[i - width] = isActive[i + width] = isActive[i - 1] = isActive[i + 1] = 1;
            }
            tones[row * width] = tones[row * width + 1];
            tones[(row + 1) * width - 1] = tones[(row + 1) * width - 2];
        }
    }
    return tones;
}

}  // namespace

TEST(SmartBlur, KeepsItsPromisesToTheHost)
{
    CheckFilter("SmartBlur", {{"Rds ", 3.0}, {"Thsh", 60.0}});
    CheckFilter("SmartBlur", {{"SmBM", Enumeration{"SBME"}}});
}

TEST(SmartBlur, ScalesFollowFromTheRadiusAndTheSettledForceFromTheThreshold)
{
    EXPECT_EQ(MakeInfluence(3, 25).scales, 3);
    EXPECT_EQ(MakeInfluence(1, 25).scales, 2);
    EXPECT_EQ(MakeInfluence(0.4f, 25).scales, 0);
    EXPECT_EQ(MakeInfluence(3, 25).settledForce, 524288);
    EXPECT_EQ(MakeInfluence(3, 0.1f).settledForce, 2097);
}

TEST(SmartBlur, InfluenceGrowsThenFades)
{
    // It turns at 1.2127 levels and ends at the root of 425, in 32nds.
    const SmartBlurInfluence influence = MakeInfluence(2, 10);
    const int32_t* table = influence.OfScale(0);
    const struct {
        int32_t difference, influence;
    } cases[] = {{0, 0}, {1, 16867}, {2, 33734}, {320, 358110}, {658, 1789}, {659, 0}, {16382, 0}};
    for (const auto& c : cases) {
        EXPECT_NEAR(table[c.difference], c.influence, 3) << c.difference;
        EXPECT_EQ(table[-c.difference], -table[c.difference]) << c.difference;
    }
}

TEST(SmartBlur, ASweepMovesTonesTowardsTheirNeighbours)
{
    Picture picture(3, 3, 1);
    picture.samples = {1, 2, 3, 100, 110, 100, 4, 5, 6};
    SmartBlurPlane plane;
    ASSERT_EQ(ReserveSmartBlurPlane(plane, 3, 3), kNoError);
    LoadSmartBlurPlane(plane, BlockOf(picture), 0);
    SweepSmartBlurPlane(plane, MakeInfluence(2, 10), 0, 1);
    // The force is 2 * 358110; the outer columns follow.
    EXPECT_EQ(std::vector(plane.tones.Data() + 3, plane.tones.Data() + 6),
              std::vector<int16_t>(3, 3520 - 11));
    StoreSmartBlurPlane(plane, 0, 3, BlockOf(picture), 0);
    EXPECT_EQ(picture.samples, std::vector<uint8_t>(9, 110));
}

TEST(SmartBlur, SweepsKeepTheirOrder)
{
    const SmartBlurInfluence influence = MakeInfluence(5, 60);
    for (const auto& [width, height] : {std::pair{70, 41}, {71, 40}, {3, 30}, {2, 5}, {90, 3}, {90, 4}}) {
        Picture picture = MakePicture(width, height, 1);
        for (int32_t row = height / 2; row < height; ++row)  // calm, but for a few pixels
            std::fill_n(picture.Row(row) + row % 5, width - row % 5, 100);
        SmartBlurPlane plane;
        ASSERT_EQ(ReserveSmartBlurPlane(plane, height, width), kNoError);
        for (const int32_t sweeps : {1, 2, 3, 7, 40}) {
            SCOPED_TRACE(testing::Message() << width << " x " << height << ", " << sweeps << " sweeps");
            LoadSmartBlurPlane(plane, BlockOf(picture), 0);
            SweepSmartBlurPlane(plane, influence, 1, sweeps);
            const std::vector<int16_t> tones(plane.tones.begin(), plane.tones.end());
            EXPECT_EQ(tones, SweepPlainly(picture, influence, 1, sweeps));
        }
    }
}

TEST(SmartBlur, SmoothsAreasAndKeepsEdges)
{
    const Picture blurred = Blur(MakeStep(40, 30), {{"SmBQ", Enumeration{"SBQH"}}});
    for (int32_t column = 0; column < 40; ++column)
        EXPECT_NEAR(blurred.Row(15)[column], column < 20 ? 53 : 203, 1) << column;
}

TEST(SmartBlur, EdgesAreWhite)
{
    for (const char* mode : {"SBME", "SBMO"}) {
        SCOPED_TRACE(mode);
        const Picture edges = Blur(MakeStep(40, 30), {{"SmBM", Enumeration{mode}}});
        EXPECT_EQ(edges.Row(15)[19], 255);
        EXPECT_NEAR(edges.Row(15)[18], mode == std::string("SBME") ? 0 : 53, 3);
        EXPECT_NE(edges.Row(29)[19], 255);
    }
}

TEST(SmartBlur, SmallRadiiOnlyRepeatTheOutermostRows)
{
    const Picture source = MakePicture(20, 600, 3);
    Picture expected = source;
    std::copy_n(source.Row(1), 60, expected.Row(0));
    std::copy_n(source.Row(598), 60, expected.Row(599));
    EXPECT_EQ(Blur(source, {{"Rds ", 0.3}}), expected);

    const Picture row = MakePicture(20, 1, 3);
    EXPECT_EQ(Blur(row, {{"SmBM", Enumeration{"SBME"}}}), row);
}

TEST(SmartBlur, BandsFitIntoTheSpaceOfTheHost)
{
    // For pictures of 10 grey columns a band of n rows takes a 40th of the space, 65856 + 60 * n bytes.
    const Picture source = MakeStep(10, 30);
    const Picture whole = Blur(source, {});
    for (const int32_t rows : {0, 1, 2, 7}) {
        SCOPED_TRACE(rows);
        const Picture inBands = Blur(source, {}, 40 * (65856 + 60 * rows + 30));
        for (size_t i = 0; i < whole.samples.size(); ++i)
            EXPECT_NEAR(inBands.samples[i], whole.samples[i], 6);
    }
    Document document(source);
    document.maximumSpace = 1'000'000;
    EXPECT_EQ(Filter("SmartBlur").Run(document).result, kOutOfMemory);
}

TEST(SmartBlur, ScriptsArePinnedAndRecorded)
{
    const struct {
        Script script;
        Script recorded;
    } cases[] = {
        {{}, {{"Rds ", 3.0}, {"Thsh", 25.0}, {"SmBQ", Enumeration{"SBQL"}}, {"SmBM", Enumeration{"SBMN"}}}},
        {{{"Rds ", 500.0}, {"Thsh", 0.0}, {"SmBQ", Enumeration{"SBQH"}}, {"SmBM", Enumeration{"SBMO"}}},
         {{"Rds ", 100.0},
          {"Thsh", double{0.1f}},
          {"SmBQ", Enumeration{"SBQH"}},
          {"SmBM", Enumeration{"SBMO"}}}},
    };
    for (const auto& c : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("SmartBlur").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
    }
}

TEST(SmartBlur, NeedsAHostThatAdvances)
{
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome outcome =
        Filter("SmartBlur").Run(document, {.changeFilterRecord = [](FilterRecord& record) {
                                    record.advanceState = nullptr;
                                }});
    EXPECT_EQ(outcome.result, kHostLacksCapability);
    EXPECT_TRUE(outcome.IsClean());
}
