#pragma once
// Fits an upright box to the edge points of a region whose sides run along the axes: many points pile up
// where a side is. Outliers, missing sides and photographs that run off the scan don't disturb it.

#include "cropphotos/edge_points.h"

#include <optional>

namespace CropPhotos {

struct BoxFitSettings {
    int32_t minimumGap = 0;        // between two sides, in pixels
    int32_t countSmoothing = 0;    // how many neighbouring positions count together
    int32_t countThreshold = 0;    // so many points make a side ...
    int32_t minimumThreshold = 0;  // ... or this few, when there are no better ones
    int32_t thresholdStep = 1;
};

// Which borders of the image the region reaches.
struct BorderFlags {
    bool left = false;
    bool top = false;
    bool right = false;
    bool bottom = false;
};

// What the points show along one axis.
struct EdgeBand {
    double low = 0;  // the photograph's extent
    double high = 0;
    double coreLow = 0;  // where points lie densely
    double coreHigh = 0;
    bool foundLow = false;  // a side at the low end, at edgeLow
    bool foundHigh = false;
    double edgeLow = 0;
    double edgeHigh = 0;

    bool HasOneEdge() const { return foundLow != foundHigh; }
    double OneEdge() const { return foundLow ? edgeLow : edgeHigh; }
};

struct AxisBox {
    CropQuad quad;
    bool hasSides = false;  // false: the box is only as large as the points lie
};

// Replaces the entries by the sums of as many neighbours as the width says; those too near to an end stay.
// False for fewer than three entries.
bool BoxFilterInPlace(std::vector<double>& values, int32_t width);

std::optional<EdgeBand> FindEdgeBand(const CoordList& values, const BoxFitSettings& settings);

std::optional<AxisBox> FitAxisBox(const EdgePoints& points, const BoxFitSettings& settings,
                                  const BorderFlags& touches);

}  // namespace CropPhotos
