#include "standin/host/filter.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

Picture Pattern(int32_t width, int32_t height, int32_t planes)
{
    Picture picture(width, height, planes);
    for (size_t i = 0; i < picture.samples.size(); ++i)
        picture.samples[i] = static_cast<uint8_t>(i * 7);
    return picture;
}

}  // namespace

TEST(StandInFilter, Twirls)
{
    const Picture picture = Pattern(64, 48, 3);
    Document document(picture);
    Filter twirl("Twirl");
    const auto outcome = twirl.Run(document, {.script = {{"Angl", 120}}});
    EXPECT_EQ(outcome.result, 0);
    EXPECT_TRUE(outcome.IsClean());
    EXPECT_NE(document.picture, picture);
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, Script({{"Angl", 120}}));
}

