/*
 * Converts colours through the host's suite, first against known 8-bit values, then in 16 bits to
 * another model and back. A colour has four components, of which the first is unused here, and is
 * converted in place, so each conversion starts from a fresh copy.
 */
#include "standin/host/color_space_suite.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace StandIn;

TEST(StandInColors, ModelsOfOneColour)
{
    const struct {
        // The hue spans the circle in 255 steps: yellow at 60 degrees gives 42.5, rounded to 43,
        // and blue at 240 gives 170.
        uint8_t rgb[4], hsb[4], hsl[4];
    } cases[] = {
        {{0, 255, 0, 0}, {0, 0, 255, 255}, {0, 0, 255, 128}},      // red
        {{0, 255, 255, 0}, {0, 43, 255, 255}, {0, 43, 255, 128}},  // yellow
        {{0, 0, 0, 128}, {0, 170, 255, 128}, {0, 170, 255, 64}},   // dark blue
        {{0, 128, 128, 128}, {0, 0, 0, 128}, {0, 0, 0, 128}},      // grey
        {{0, 255, 255, 255}, {0, 0, 0, 255}, {0, 0, 0, 255}},      // white
    };
    for (const auto& c : cases) {
        const auto convert = [&](int32_t to) {
            uint8_t color[1][4];
            std::copy_n(c.rgb, 4, color[0]);
            EXPECT_EQ(TheColorSpaceSuite()->convert8(ColorSpaceSuite::kRGB, to, color, 1), 0);
            return std::vector<uint8_t>(color[0], color[0] + 4);
        };
        EXPECT_EQ(convert(ColorSpaceSuite::kHSB), std::vector<uint8_t>(c.hsb, c.hsb + 4));
        EXPECT_EQ(convert(ColorSpaceSuite::kHSL), std::vector<uint8_t>(c.hsl, c.hsl + 4));
    }
}

TEST(StandInColors, ComeBackFromEveryModel)
{
    for (const int32_t space : {ColorSpaceSuite::kHSB, ColorSpaceSuite::kHSL}) {
        for (uint16_t red = 0; red <= 32768; red += 1489) {
            for (uint16_t blue = 0; blue <= 32768; blue += 2048) {
                uint16_t color[1][4] = {{0, red, 20000, blue}};
                TheColorSpaceSuite()->convert16(ColorSpaceSuite::kRGB, space, color, 1);
                TheColorSpaceSuite()->convert16(space, ColorSpaceSuite::kRGB, color, 1);
                // The scale ends at 32768, and rounding twice may cost up to 3 of it.
                ASSERT_LE(std::abs(color[0][1] - red), 3);
                ASSERT_LE(std::abs(color[0][2] - 20000), 3);
                ASSERT_LE(std::abs(color[0][3] - blue), 3);
            }
        }
    }
}
