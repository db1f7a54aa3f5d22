#pragma once
// Traces the outline of a region: on every row and column of its box, from each of the four sides, the point
// where the edge strength stops rising.

#include "cropphotos/tiles.h"

namespace CropPhotos {

// Point i is (x[i], y[i]). The points run once around the region: down its left side, then along the bottom,
// up the right side and back along the top.
using CoordList = std::vector<double>;

struct EdgePoints {
    CoordList x;
    CoordList y;

    size_t Count() const { return x.size(); }
    void Add(double pointX, double pointY);
};

// A part of the region's box, read into memory: edge strengths and labels, which aren't 0 where the region
// is.
struct RegionBlock {
    CropRect place;
    CropBuffer strengths;
    CropBuffer labels;
};

void ScanRegionLeftSide(const RegionBlock& block, EdgePoints& points);
void ScanRegionBottomSide(const RegionBlock& block, EdgePoints& points);
void ScanRegionRightSide(const RegionBlock& block, EdgePoints& points);
void ScanRegionTopSide(const RegionBlock& block, EdgePoints& points);

// Fails when the region has no edge points, and when its box is less than two pixels wide or high.
DetectorCode CollectRegionEdgePoints(const TiledImage& strengths, const TiledImage& labels,
                                     const CropRect& region, EdgePoints& points);

}  // namespace CropPhotos
