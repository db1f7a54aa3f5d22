#include "filters/radial_blur/globals.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

using namespace Project;
using namespace StandIn;

namespace {

Script Settings(int32_t amount, const char* method, const char* quality)
{
    return {{"Amnt", amount}, {"BlrM", Enumeration{method}}, {"BlrQ", Enumeration{quality}}};
}

Picture Blur(const Picture& source, const RadialBlurParameters& parameters)
{
    Picture blurred = source;
    RadialBlurField field;
    EXPECT_EQ(BuildRadialBlurField(field, source.width, source.height, parameters), kNoError);
    const int32_t columnBytes = source.planes * source.depth / 8;
    const auto blockOf = [&](const Picture& picture) -> PixelBlock {
        return {const_cast<char*>(reinterpret_cast<const char*>(picture.samples.data())),
                picture.width * columnBytes, columnBytes};
    };
    RadialBlurWorker(field,
                     {.source = blockOf(source),
                      .destination = blockOf(blurred),
                      .mask = nullptr,
                      .maskRowBytes = 0,
                      .top = 0,
                      .rows = source.height,
                      .planes = source.planes,
                      .depth = source.depth},
                     0, (source.width - 1) / kRadialBlurBlockColumns + 1);
    return blurred;
}

Object Centre(double horizontal, double vertical)
{
    return {"Pnt ", {{"Hrzn", horizontal}, {"Vrtc", vertical}}};
}

}  // namespace

TEST(RadialBlur, KeepsItsPromisesToTheHost)
{
    for (const char* method : {"Spn", "Zm"}) {
        SCOPED_TRACE(method);
        CheckFilter("RadialBlur", Settings(40, method, "Gd"));
    }
}

TEST(RadialBlur, FartherPixelsTakeMoreSamples)
{
    const struct {
        RadialBlurParameters parameters;
        int32_t distance;  // quarter pixels
        int32_t count;
        uint32_t step;
    } cases[] = {
        {{10, kRadialBlur_Spin, kRadialBlur_Best}, 0, 4, 0x3FF0000 / 3},
        {{10, kRadialBlur_Spin, kRadialBlur_Best}, 2048, 80, 0x3FF0000 / 79},
        {{10, kRadialBlur_Spin, kRadialBlur_Good}, 2048, 16, 0x3FF0000 / 15},
        {{100, kRadialBlur_Spin, kRadialBlur_Best}, 2048, 255, 0x3FF0000 / 254},
        {{100, kRadialBlur_Spin, kRadialBlur_Draft}, 2048, 4, 0x3FF0000 / 3},
        // The ray is half as long as the distance.
        {{100, kRadialBlur_Zoom, kRadialBlur_Best}, 400, 50, 0x3FF0000 / 50},
        {{100, kRadialBlur_Zoom, kRadialBlur_Good}, 80, 5, 0x3FF0000 / 5},
        {{100, kRadialBlur_Zoom, 77}, 800, 16, 0x3FF0000 / 16},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << &c - cases);
        RadialBlurField field;
        ASSERT_EQ(BuildRadialBlurField(field, 400, 400, c.parameters), kNoError);
        EXPECT_EQ(field.samplings.Count(), 2262);  // 4 times the diagonal
        EXPECT_EQ(field.samplings[c.distance].count, c.count);
        EXPECT_EQ(field.samplings[c.distance].step, c.step);
    }
}

TEST(RadialBlur, SpinsAlongTheArcAndZoomsAlongTheRay)
{
    // The centre is the pixel (59, 59). On an arc of 100 degrees the mean of the columns lies at
    // sin(50 degrees) / 0.8727 of the way from the centre, on a ray at the pixel itself.
    const struct {
        const char* method;
        int32_t row, column;
        double expected;
    } cases[] = {
        {"Spn", 59, 59, 59},
        {"Spn", 59, 9, 59 - 50 * 0.8778},
        {"Spn", 59, 84, 59 + 25 * 0.8778},
        {"Spn", 9, 59, 59},
        {"Zm", 59, 59, 59},
        {"Zm", 59, 29, 29},
        {"Zm", 30, 89, 89},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.method << " " << c.row << ", " << c.column);
        Document document(MakeColumnRamp(120, 120));
        ASSERT_TRUE(
            Filter("RadialBlur").Run(document, {.script = Settings(100, c.method, "Bst")}).Succeeded());
        EXPECT_NEAR(document.picture.Row(c.row)[c.column], 2 * c.expected, 2);
    }
}

TEST(RadialBlur, EveryPlaneIsBlurredLikeAPictureOfItsOwn)
{
    for (const int32_t depth : {8, 16, 32}) {
        for (const int32_t planes : {2, 3, 4, 5, 9}) {
            const Picture source = MakePicture(31, 20, planes, depth);
            const Picture blurred = Blur(source, {90, kRadialBlur_Spin, kRadialBlur_Best, 30, 100});
            for (int32_t plane = 0; plane < planes; ++plane) {
                SCOPED_TRACE(testing::Message() << depth << " bits, plane " << plane << " of " << planes);
                EXPECT_EQ(PlaneOf(blurred, plane),
                          Blur(PlaneOf(source, plane), {90, kRadialBlur_Spin, kRadialBlur_Best, 30, 100}));
            }
        }
    }
}

TEST(RadialBlur, BlendsTheDeepestContrast)
{
    Picture picture(60, 60, 1, 16);
    for (int32_t row = 0; row < 60; ++row) {
        for (int32_t column = 0; column < 60; ++column)
            picture.Row<uint16_t>(row)[column] = (row + column) % 2 ? 32768 : 0;
    }
    Document document(picture);
    ASSERT_TRUE(Filter("RadialBlur").Run(document, {.script = Settings(100, "Spn", "Bst")}).Succeeded());
    for (int32_t column = 0; column < 20; ++column)  // far from the centre all is grey
        EXPECT_NEAR(document.picture.Row<uint16_t>(29)[column], 16384, 5000);
}

TEST(RadialBlur, LeavesWhatIsNotSelected)
{
    const Picture source = MakePicture(80, 80, 3);
    Document document(source);
    document.selection = Picture(80, 80, 1);
    std::fill_n(document.selection.samples.begin(), 80 * 40, 255);
    ASSERT_TRUE(Filter("RadialBlur").Run(document).Succeeded());
    const size_t half = source.samples.size() / 2;
    EXPECT_NE(memcmp(document.picture.samples.data(), source.samples.data(), half), 0);
    EXPECT_EQ(memcmp(document.picture.samples.data() + half, source.samples.data() + half, half), 0);
}

TEST(RadialBlur, ScriptsArePinnedAndRecorded)
{
    const struct {
        Script script;
        Script recorded;
    } cases[] = {
        {{},
         {{"Amnt", 10},
          {"BlrM", Enumeration{"Spn"}},
          {"BlrQ", Enumeration{"Gd"}},
          {"Cntr", Centre(0.5, 0.5)}}},
        {{{"Amnt", 500},
          {"BlrM", Enumeration{"Zm"}},
          {"BlrQ", Enumeration{"Bst"}},
          {"Cntr", Centre(0.26, 7)}},
         {{"Amnt", 100},
          {"BlrM", Enumeration{"Zm"}},
          {"BlrQ", Enumeration{"Bst"}},
          {"Cntr", Centre(0.2578125, 1)}}},
        {{{"BlrM", Enumeration{"Odd"}}, {"BlrQ", Enumeration{"Odd"}}, {"Cntr", Centre(-3, 0)}},
         {{"Amnt", 10}, {"BlrM", Enumeration{"Spn"}}, {"BlrQ", Enumeration{"Gd"}}, {"Cntr", Centre(0, 0)}}},
    };
    for (const auto& c : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("RadialBlur").Run(document, {.script = c.script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, c.recorded);
    }
}
