#pragma once
// Judges whether a line is an edge of a photograph: by the mean of the pixels along it in an image of edge
// strengths, and along its copies that are turned a little about its middle and moved sideways.

#include "cropphotos/arrays.h"
#include "cropphotos/progress.h"
#include "cropphotos/tiles.h"

#include <span>

namespace CropPhotos {

struct LineSum {
    double sum = 0;
    int32_t count = 0;
};

Segment TurnSegment(const Segment& segment, double degrees);

// Moves it at right angles to itself: a segment from left to right goes up.
Segment OffsetSegment(const Segment& segment, double distance);

// False when no part of the segment lies in the rectangle, whose edges are included.
bool ClipSegmentToRect(Segment& segment, double minX, double minY, double maxX, double maxY);

// Adds up the pixels of a digital line inside of a tile. The pixels begin with the tile's first one. A tilted
// line may miss its end by a pixel and then goes on to the edge of the tile.
LineSum SumPixelsAlongLine(const uint8_t* pixels, const CropRect& tile, int32_t stride,
                           const Segment& segment);

// The part of an image that the scan of a segment's copies looks at.
class ScanBand {
public:
    // Offsets run from one extreme to the other.
    ScanBand(const Segment& segment, std::span<const double> angles, std::span<const double> offsets,
             const CropRect& clip);

    // Empty when the scan misses the image.
    const CropRect& Bounds() const { return m_bounds; }
    // False for a tile that no copy of the segment crosses, not even one that goes on past its end.
    bool Touches(const CropRect& tile) const;

private:
    // The copies of the segment at one angle: between two lines along which it could be moved.
    struct Strip {
        CropPoint first;
        CropPoint last;
        CropPoint side;  // from the first to the last
    };

    CropRect m_bounds;
    std::vector<Strip> m_strips;
};

// The profile has a row for each angle and a column for each offset. What lies outside of the image stays 0.
DetectorCode ScanEdgeProfileList(const TiledImage& edges, const Segment& segment,
                                 std::span<const double> angles, std::span<const double> offsets,
                                 DoubleMatrix& profile, GenProgress* progress);

// The same over whole degrees and whole pixels, which are also the profile's indexes. All bounds are
// included.
DetectorCode ScanEdgeProfile(const TiledImage& edges, const Segment& segment, int32_t firstOffset,
                             int32_t lastOffset, int32_t firstAngle, int32_t lastAngle, DoubleMatrix& profile,
                             GenProgress* progress);

}  // namespace CropPhotos
