#pragma once
// Moves each side of a found outline onto the outermost strong edge near it and makes a rectangle of the
// result.

#include "cropphotos/line_profile.h"

namespace CropPhotos {

// Where to look for a side, and what counts as one. Both lists run from their smallest to their largest
// value.
struct SideSearch {
    std::span<const double> angles;   // degrees by which a side is turned about its middle
    std::span<const double> offsets;  // pixels by which it is moved outwards
    double threshold = 0;             // the weakest edge that a side moves to
    double margin = 0;                // a side this near to the image's border stays
    double ratio = 0;                 // how much of its outline a rectangle inside of it has to cover
};

// Leaves the segment as it is where there is no strong edge. A list that runs backwards is a failure.
DetectorCode RefineQuadSide(const TiledImage& edges, const SideSearch& search, Segment& segment,
                            GenProgress* progress);

// Outlines that don't become rectangles fit for a photograph stay as they are.
DetectorCode RefineQuadSides(const TiledImage& edges, const SideSearch& search,
                             const DetectionParameters& parameters, CropQuadList& quads,
                             GenProgress* progress);

}  // namespace CropPhotos
