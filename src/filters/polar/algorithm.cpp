#include "filters/polar/globals.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Project {

namespace {

constexpr double kPi = std::numbers::pi;
constexpr float kFloatPi = 3.14159274f;
constexpr double kAngleOfHalf = 0.46364760900080611621;  // whose tangent is 1/2

// Towards zero. What lies beyond 32,767 pixels lies beyond every image.
Fixed ToFixed(float value)
{
    constexpr float largest = 2'147'483'520;
    return static_cast<Fixed>(std::min(value, largest));
}

// std::atan2 to the bit, but without branches, so that several are computed at once. A tangent near 0, 1/2 or
// 1 leaves little for the series.
float AngleOf(double y, double x)
{
    const double longer = std::max(std::abs(x), std::abs(y));
    const double shorter = std::min(std::abs(x), std::abs(y));
    const double isBeyondQuarter = shorter > longer * 0.25 ? 1 : 0;
    const double isBeyondThreeQuarters = shorter > longer * 0.75 ? 1 : 0;
    const double near = (isBeyondQuarter + isBeyondThreeQuarters) / 2;
    const double angleOfNear =
        isBeyondQuarter * kAngleOfHalf + isBeyondThreeQuarters * (kPi / 4 - kAngleOfHalf);

    const double rest = (shorter - longer * near) / std::max(longer + shorter * near, 1e-9);
    const double square = rest * rest;
    double series = 0;
    for (int32_t divisor = 19; divisor > 0; divisor -= 2)
        series = 1.0 / divisor - square * series;

    double angle = angleOfNear + rest * series;
    angle = std::abs(y) > std::abs(x) ? kPi / 2 - angle : angle;
    angle = x < 0 ? kPi - angle : angle;
    return static_cast<float>(y < 0 ? -angle : angle);
}

}  // namespace

void MapFromRectangular(const AreaSize& size, const MapStrip& strip)
{
    const float width = static_cast<float>(size.width);
    const float height = static_cast<float>(size.height);
    const float stretch = width / height;
    const float rowsPerPixel = height * 131072 / width;
    const float columnsPerRadian = width * 65536 / (2 * kFloatPi);
    const float middle = static_cast<float>(size.width / 2 * kFixedOne);
    MapPoint* point = strip.map;
    for (int32_t row = strip.firstRow; row < strip.endRow; ++row) {
        const float down = static_cast<float>(row - size.height / 2) * stretch;
        for (int32_t column = strip.firstColumn; column < strip.endColumn; ++column, ++point) {
            const float across = static_cast<float>(column - size.width / 2);
            const float distance = std::sqrt(across * across + down * down);
            const float angle = AngleOf(across, down);
            *point = {ToFixed(distance * rowsPerPixel), ToFixed(angle * columnsPerRadian + middle)};
        }
    }
}

void ComputePolarDirections(const AreaSize& size, int32_t firstColumn, int32_t columns,
                            PolarDirection* directions)
{
    const double step = 2 * kFloatPi / static_cast<float>(size.width);
    double angle = kFloatPi + (firstColumn + 1) * step;
    for (int32_t column = 0; column < columns; ++column, angle += step)
        directions[column] = {static_cast<float>(std::sin(angle)), static_cast<float>(std::cos(angle))};
}

void MapToRectangular(const AreaSize& size, const PolarDirection* directions, const MapStrip& strip)
{
    const float stretch = static_cast<float>(size.width) / static_cast<float>(size.height);
    const float centreV = static_cast<float>(size.height / 2 * kFixedOne);
    const float centreH = static_cast<float>(size.width / 2 * kFixedOne);
    const int32_t columns = strip.Columns();
    MapPoint* point = strip.map;
    for (int32_t row = strip.firstRow; row < strip.endRow; ++row) {
        const float distance = static_cast<float>(row) * 32768;
        const float stretchedDistance = distance * stretch;
        for (int32_t column = 0; column < columns; ++column, ++point)
            *point = {ToFixed(distance * directions[column].cosine + centreV),
                      ToFixed(stretchedDistance * directions[column].sine + centreH)};
    }
}

}  // namespace Project
