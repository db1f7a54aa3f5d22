#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

using namespace StandIn;

namespace {

Script Choose(int32_t compression)
{
    return {{"Cmpr", compression}};
}

// 2 x 1 pixels.
Document MakeFloats(int32_t planes, std::vector<float> samples)
{
    Document document = MakeDocument(kMode_RGB96, planes, 32, 2, 1);
    std::copy(samples.begin(), samples.end(), document.picture.Row<float>(0));
    return document;
}

std::vector<float> FloatsOf(Document document)
{
    const float* samples = document.picture.Row<float>(0);
    return {samples, samples + document.picture.samples.size() / sizeof(float)};
}

}  // namespace

TEST(OpenEXR, KeepsWhatFitsIntoSixteenBits)
{
    constexpr float kInfinite = std::numeric_limits<float>::infinity();
    const std::vector<float> samples = {0.5F, -2, 1e9F, kInfinite, -kInfinite, NAN};
    const std::vector<float> opened =
        FloatsOf(Open("OpenEXR", Save("OpenEXR", MakeFloats(3, samples), Choose(0))));
    EXPECT_EQ(std::vector<float>(opened.begin(), opened.end() - 1),
              std::vector<float>({0.5F, -2, 65504, 65504, -65504}));
    EXPECT_TRUE(std::isnan(opened.back()));
}

TEST(OpenEXR, TakesTheAlphaThatIsChosen)
{
    const Document document = MakeFloats(5, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
    const struct {
        int32_t source;
        std::vector<float> samples;
    } cases[] = {
        {3, {1, 2, 3, 4, 6, 7, 8, 9}},
        {4, {1, 2, 3, 5, 6, 7, 8, 10}},
        {0, {1, 2, 3, 1, 6, 7, 8, 1}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FloatsOf(Open("OpenEXR", Save("OpenEXR", document, {{"AChn", c.source}}))), c.samples);
}

TEST(OpenEXR, RefusesWhatItCantRead)
{
    const std::string good = Save("OpenEXR", MakeDocument(kMode_RGB96, 3, 32), Choose(0));
    const auto withWindow = [&](size_t corner, int32_t value) {
        std::string file = good;
        const size_t window = file.find("dataWindow") + sizeof("dataWindow") + sizeof("box2i") + 4;
        file.replace(window + corner * 4, 4, reinterpret_cast<const char*>(&value), 4);
        return file;
    };
    const auto withTiles = [&](uint32_t height) {
        std::string tiles("tiles\0tiledesc\0\x09\0\0\0\x40\0\0\0....\0", 28);
        tiles.replace(23, 4, reinterpret_cast<const char*>(&height), 4);
        return std::string(good).insert(8, tiles);
    };
    EXPECT_EQ(ResultOfOpening("OpenEXR", good), kNoError);
    EXPECT_EQ(ResultOfOpening("OpenEXR", withTiles(64)), -1);  // the pixels have moved
    EXPECT_EQ(ResultOfOpening("OpenEXR", withTiles(200000)), kFormatCannotRead);
    EXPECT_EQ(ResultOfOpening("OpenEXR", "no image at all"), kFormatCannotRead);
    EXPECT_EQ(ResultOfOpening("OpenEXR", good.substr(0, 200)), -1);
    EXPECT_EQ(ResultOfOpening("OpenEXR", good.substr(0, good.size() - 9)), -1);
    EXPECT_EQ(ResultOfOpening("OpenEXR", withWindow(2, std::numeric_limits<int32_t>::max())),
              kFormatCannotRead);
    EXPECT_EQ(ResultOfOpening("OpenEXR", withWindow(0, std::numeric_limits<int32_t>::min())),
              kFormatCannotRead);
}

TEST(OpenEXR, KeepsItsPromisesToTheHost)
{
    for (const int32_t compression : {0, 1, 2, 4, 5})
        CheckFormat("OpenEXR", Choose(compression), MakeDocument(kMode_RGB96, 3, 32));
    CheckFormat("OpenEXR", Choose(4), MakeDocument(kMode_RGB96, 4, 32));
}

TEST(OpenEXR, SurvivesDamagedFiles)
{
    CheckDamagedFiles("OpenEXR", Save("OpenEXR", MakeDocument(kMode_RGB96, 4, 32), Choose(2)));
}
