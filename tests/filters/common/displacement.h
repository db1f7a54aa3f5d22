#pragma once
// What the tests of the displacing filters share: a picture that shows where a pixel comes from, and
// positions to compare.

#include "filters/common/distortion.h"
#include "standin/host/picture.h"

#include <vector>

// Brighter by 2 with every column, or with every row.
StandIn::Picture MakeColumnRamp(int32_t width, int32_t height);
StandIn::Picture MakeRowRamp(int32_t width, int32_t height);

void ExpectPosition(Project::MapPoint point, double row, double column, double tolerance = 0.001);

// The map of one row of an area, as worker(strip) fills it. The mask is that of the row.
template <typename Worker>
std::vector<Project::MapPoint> MapOfRow(int32_t width, int32_t row, const std::vector<uint8_t>& mask,
                                        const Worker& worker)
{
    std::vector<Project::MapPoint> map(width);
    worker(Project::MapStrip{.map = map.data(),
                             .firstRow = row,
                             .endRow = row + 1,
                             .firstColumn = 0,
                             .endColumn = width,
                             .mask = mask.empty() ? nullptr : mask.data(),
                             .maskRowBytes = 0});
    return map;
}
