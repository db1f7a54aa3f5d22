#include "tests/filters/common/displacement.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

template <typename Value>
Picture MakeRamp(int32_t width, int32_t height, const Value& value)
{
    Picture picture(width, height, 1);
    for (int32_t row = 0; row < height; ++row) {
        for (int32_t column = 0; column < width; ++column)
            picture.Row(row)[column] = static_cast<uint8_t>(value(row, column));
    }
    return picture;
}

}  // namespace

Picture MakeColumnRamp(int32_t width, int32_t height)
{
    return MakeRamp(width, height, [](int32_t, int32_t column) { return 2 * column; });
}

Picture MakeRowRamp(int32_t width, int32_t height)
{
    return MakeRamp(width, height, [](int32_t row, int32_t) { return 2 * row; });
}

void ExpectPosition(Project::MapPoint point, double row, double column, double tolerance)
{
    EXPECT_NEAR(point.v / 65536.0, row, tolerance);
    EXPECT_NEAR(point.h / 65536.0, column, tolerance);
}
