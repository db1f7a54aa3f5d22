#include "dialogs/preview/own_colors.h"

#include <gtest/gtest.h>

using namespace Project;

// White is light alone in Lab, whose other two planes are in the middle then.
TEST(OwnColors, AreWithoutTheWhiteOfTheHost)
{
    const struct {
        ImageMode mode;
        uint8_t transparency;
        std::vector<uint8_t> colors;
    } cases[] = {
        {kMode_RGBColor, 128, {126, 66, 0}},
        {kMode_LabColor, 128, {126, 192, 65}},
        {kMode_RGBColor, 255, {190, 160, 96}},
        {kMode_RGBColor, 0, {190, 160, 96}},
    };
    FilterRecord record = {};
    record.inLayerPlanes = 3;
    record.outTransparencyMask = 1;
    for (const auto& c : cases) {
        record.imageMode = c.mode;
        const uint8_t pixel[] = {190, 160, 96, c.transparency};
        const OwnColors<uint8_t> colors(record, true);
        for (int32_t plane = 0; plane < 3; ++plane)
            EXPECT_EQ(colors.Get(pixel, plane), c.colors[plane]) << c.mode << ", " << plane;
        EXPECT_EQ(colors.Get(pixel, 3), c.transparency);
    }
}
