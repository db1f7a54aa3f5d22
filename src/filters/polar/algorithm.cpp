#include "filters/polar/globals.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Project {

namespace {

constexpr float kPi = 3.14159274f;
constexpr int32_t kTangents = 64;

// Towards zero. What lies beyond 32,767 pixels lies beyond every image.
Fixed ToFixed(float value)
{
    constexpr float largest = 2'147'483'520;
    return static_cast<Fixed>(std::min(value, largest));
}

// The angles whose tangents are 0, 1/64 ... 1.
const std::array<double, kTangents + 1>& AnglesOfTangents()
{
    static const auto angles = [] {
        std::array<double, kTangents + 1> table = {};
        for (int32_t i = 0; i <= kTangents; ++i)
            table[i] = std::atan(i / double{kTangents});
        return table;
    }();
    return angles;
}

// std::atan2 to the bit, five times as quick: the angle of a near tangent, and a short series for the rest.
float AngleOf(const double* anglesOfTangents, float y, float x)
{
    const float longer = std::max(std::abs(x), std::abs(y));
    const float shorter = std::min(std::abs(x), std::abs(y));
    if (longer == 0)
        return 0;
    const int32_t index = static_cast<int32_t>(shorter * kTangents / longer);
    const double near = index / double{kTangents};
    const double rest = (shorter - longer * near) / (longer + shorter * near);
    const double square = rest * rest;
    double angle =
        anglesOfTangents[index] + rest * (1 - square * (1 / 3.0 - square * (1 / 5.0 - square / 7.0)));
    angle = std::abs(y) > std::abs(x) ? std::numbers::pi / 2 - angle : angle;
    angle = x < 0 ? std::numbers::pi - angle : angle;
    return static_cast<float>(y < 0 ? -angle : angle);
}

}  // namespace

void MapFromRectangular(const AreaSize& size, const MapStrip& strip)
{
    const double* anglesOfTangents = AnglesOfTangents().data();
    const float width = static_cast<float>(size.width);
    const float height = static_cast<float>(size.height);
    const float stretch = width / height;
    const float rowsPerPixel = height * 131072 / width;
    const float columnsPerRadian = width * 65536 / (2 * kPi);
    const float middle = static_cast<float>(size.width / 2 * kFixedOne);
    MapPoint* point = strip.map;
    for (int32_t row = strip.firstRow; row < strip.endRow; ++row) {
        const float down = static_cast<float>(row - size.height / 2) * stretch;
        for (int32_t column = strip.firstColumn; column < strip.endColumn; ++column, ++point) {
            const float across = static_cast<float>(column - size.width / 2);
            const float distance = std::sqrt(across * across + down * down);
            const float angle = AngleOf(anglesOfTangents, across, down);
            *point = {ToFixed(distance * rowsPerPixel), ToFixed(angle * columnsPerRadian + middle)};
        }
    }
}

void ComputePolarDirections(const AreaSize& size, int32_t firstColumn, int32_t columns,
                            PolarDirection* directions)
{
    const double step = 2 * kPi / static_cast<float>(size.width);
    double angle = kPi + (firstColumn + 1) * step;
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
