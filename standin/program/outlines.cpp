#include "standin/program/outlines.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <iostream>

namespace StandIn {

namespace {

constexpr size_t kNumbersOfOutline = 8;

// Red, or black where there are no colours; from 0 to 1.
constexpr float kInk[] = {1, 0, 0, 1};
constexpr float kGreyInk[] = {0, 1};
// Around the ink, so that it shows on any picture.
constexpr float kRim[] = {1, 1, 1, 1};

void FillSquare(Picture& picture, const Corner& middle, int32_t reach, const float* color)
{
    const auto x = static_cast<int32_t>(std::lround(middle.x));
    const auto y = static_cast<int32_t>(std::lround(middle.y));
    for (int32_t row = std::max(0, y - reach); row <= std::min(picture.height - 1, y + reach); ++row) {
        for (int32_t column = std::max(0, x - reach); column <= std::min(picture.width - 1, x + reach);
             ++column) {
            for (int32_t plane = 0; plane < std::min(picture.planes, 4); ++plane) {
                const int32_t index = column * picture.planes + plane;
                if (picture.depth == 8)
                    picture.Row(row)[index] = static_cast<uint8_t>(color[plane] * 255);
                else if (picture.depth == 16)
                    picture.Row<uint16_t>(row)[index] = static_cast<uint16_t>(color[plane] * 32768);
                else
                    picture.Row<float>(row)[index] = color[plane];
            }
        }
    }
}

void DrawLine(Picture& picture, const Corner& from, const Corner& to, int32_t reach, const float* color)
{
    const double length = std::hypot(to.x - from.x, to.y - from.y);
    // What lies far outside of the picture isn't worth a walk.
    const auto steps = static_cast<int32_t>(std::min(length, 1e6)) + 1;
    for (int32_t step = 0; step <= steps; ++step) {
        const double share = static_cast<double>(step) / steps;
        FillSquare(picture, {from.x + share * (to.x - from.x), from.y + share * (to.y - from.y)}, reach,
                   color);
    }
}

}  // namespace

std::vector<Outline> OutlinesIn(const Script& recorded)
{
    std::vector<Outline> outlines;
    for (const auto& [key, value] : recorded.Entries()) {
        const auto* list = value.As<Value::List>();
        const auto isNumber = [](const Value& each) { return each.As<double>() != nullptr; };
        if (!list || list->size() % kNumbersOfOutline || !std::ranges::all_of(*list, isNumber))
            continue;
        for (size_t i = 0; i < list->size(); i += 2) {
            if (i % kNumbersOfOutline == 0)
                outlines.emplace_back();
            outlines.back()[i % kNumbersOfOutline / 2] = {*(*list)[i].As<double>(),
                                                          *(*list)[i + 1].As<double>()};
        }
    }
    return outlines;
}

void DrawOutlines(const std::vector<Outline>& outlines, Picture& picture)
{
    const int32_t reach = std::max(1, std::max(picture.width, picture.height) / 800);
    const float* const ink = picture.planes < 3 ? kGreyInk : kInk;
    for (const Outline& outline : outlines) {
        for (const auto& [spread, color] : {std::pair(reach + 1 + reach / 2, kRim), std::pair(reach, ink)}) {
            for (size_t i = 0; i < outline.size(); ++i)
                DrawLine(picture, outline[i], outline[(i + 1) % outline.size()], spread, color);
        }
    }
}

void PrintOutlines(const std::vector<Outline>& outlines)
{
    std::cout << std::fixed << std::setprecision(1);
    for (size_t i = 0; i < outlines.size(); ++i) {
        std::cout << "outline " << i + 1 << ':';
        for (const auto& [x, y] : outlines[i])
            std::cout << "  " << x << ',' << y;
        std::cout << '\n';
    }
}

}  // namespace StandIn
