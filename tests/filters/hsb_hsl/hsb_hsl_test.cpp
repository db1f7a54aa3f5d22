#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

Script Models(const char* input, const char* output)
{
    return {{"Inpt", Enumeration{input}}, {"Otpt", Enumeration{output}}};
}

std::vector<uint8_t> Converted(std::initializer_list<uint8_t> colour, const Script& script)
{
    Picture picture(1, 1, 3);
    std::ranges::copy(colour, picture.samples.begin());
    Document document(picture);
    EXPECT_TRUE(Filter("Hsbhsl").Run(document, {.script = script}).Succeeded());
    return {document.picture.samples.begin(), document.picture.samples.end()};
}

}  // namespace

TEST(HSBHSL, KeepsItsPromisesToTheHost)
{
    CheckFilter("Hsbhsl", Models("RGBC", "HSLC"));
}

TEST(HSBHSL, PlanesHoldTheModelsComponents)
{
    using Bytes = std::vector<uint8_t>;
    EXPECT_EQ(Converted({0, 255, 0}, Models("RGBC", "HSBl")), (Bytes{85, 255, 255}));
    EXPECT_EQ(Converted({0, 255, 0}, Models("RGBC", "HSLC")), (Bytes{85, 255, 128}));
    EXPECT_EQ(Converted({85, 255, 255}, Models("HSBl", "RGBC")), (Bytes{0, 255, 0}));
    EXPECT_EQ(Converted({12, 34, 56}, Models("Othr", "RGBC")), (Bytes{12, 34, 56}));
}

TEST(HSBHSL, EveryTileIsConverted)
{
    const Picture source = MakePicture(1300, 600, 3, 16);
    Document document(source);
    Filter filter("Hsbhsl");
    ASSERT_TRUE(filter.Run(document, {.script = Models("RGBC", "RGBC")}).Succeeded());
    EXPECT_EQ(document.picture, source);

    ASSERT_TRUE(filter.Run(document, {.script = Models("RGBC", "HSBl")}).Succeeded());
    for (int32_t row = 0; row < source.height; ++row) {
        for (int32_t column = 0; column < source.width; ++column) {
            const uint16_t* rgb = source.Row<uint16_t>(row) + 3 * column;
            ASSERT_EQ(document.picture.Row<uint16_t>(row)[3 * column + 2], std::max({rgb[0], rgb[1], rgb[2]}))
                << row << ", " << column;
        }
    }
}

TEST(HSBHSL, ModelsStayForTheNextRun)
{
    Document document(MakePicture(5, 5, 3));
    Filter filter("Hsbhsl");
    filter.Run(document, {.script = Models("HSLC", "RGBC")});
    EXPECT_EQ(filter.Run(document, {.script = {{"Otpt", Enumeration{"HSBl"}}}}).recorded,
              Models("HSLC", "HSBl"));
}

TEST(HSBHSL, NeedsTheHostsColourSpaces)
{
    Document document(MakePicture(5, 5, 3));
    const auto removeSuites = [](FilterRecord& record) { record.basicSuite = nullptr; };
    EXPECT_EQ(Filter("Hsbhsl").Run(document, {.changeFilterRecord = removeSuites}).result,
              kHostLacksCapability);
}
