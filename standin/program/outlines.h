#pragma once
// Some plug-ins paint nothing: they hand the outlines of what they have found to the host, as lists of
// numbers, the x and y of four corners each.

#include "standin/host/picture.h"
#include "standin/host/script.h"

#include <array>

namespace StandIn {

struct Corner {
    double x;
    double y;
};
using Outline = std::array<Corner, 4>;

// Empty when none of the recorded parameters is such a list.
std::vector<Outline> OutlinesIn(const Script& recorded);

void DrawOutlines(const std::vector<Outline>& outlines, Picture& picture);
void PrintOutlines(const std::vector<Outline>& outlines);

}  // namespace StandIn
