#pragma once
// What the tests of the displacing filters share: a picture that shows where a pixel comes from, and
// positions to compare.

#include "filters/common/distortion.h"
#include "host/callbacks/numbers.h"
#include "standin/host/picture.h"

#include <gtest/gtest.h>

#include <vector>

// Brighter by 2 with every column, or with every row.
StandIn::Picture MakeColumnRamp(int32_t width, int32_t height);
StandIn::Picture MakeRowRamp(int32_t width, int32_t height);

void ExpectPosition(Project::MapPoint point, double row, double column, double tolerance = 0.001);

// The map of one row of an area, as worker(strip) fills it. The mask is that of the row.
template <typename Point = Project::MapPoint, typename Worker>
std::vector<Point> MapOfRow(int32_t width, int32_t row, const std::vector<uint8_t>& mask,
                            const Worker& worker)
{
    std::vector<Point> map(width);
    worker(Project::StripOfPoints<Point>{{.firstRow = row,
                                          .endRow = row + 1,
                                          .firstColumn = 0,
                                          .endColumn = width,
                                          .mask = mask.empty() ? nullptr : mask.data(),
                                          .maskRowBytes = 0},
                                         map.data()});
    return map;
}

// An area under a filter that works by the distance from the centre.
template <typename Field, auto kBuildField, auto kWorker>
class RoundArea {
public:
    template <typename... Parameters>
    RoundArea(int32_t width, int32_t height, const Parameters&... parameters)
        : m_width(width)
    {
        LoadHypotTable(m_hypotTable);
        EXPECT_EQ(kBuildField(m_field, m_hypotTable, width, height, parameters...), kNoError);
    }

    // Where the pixels' colours come from.
    std::vector<Project::MapPoint> Row(int32_t row, const std::vector<uint8_t>& mask = {})
    {
        return MapOfRow(m_width, row, mask,
                        [&](const Project::MapStrip& strip) { kWorker(m_field, m_hypotTable, strip); });
    }
    Project::MapPoint At(int32_t row, int32_t column, const std::vector<uint8_t>& mask = {})
    {
        return Row(row, mask)[column];
    }

    const Field& TheField() const { return m_field; }

private:
    int32_t m_width;
    Field m_field;
    uint16_t m_hypotTable[kHypotEntries];
};
