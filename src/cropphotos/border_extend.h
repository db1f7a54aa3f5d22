#pragma once
// A photograph that lay at the edge of the scanner's glass is cut by the border of the scan, and the outline
// fitted to its edges may stop short of it. Here such an outline grows to the border.

#include "cropphotos/line_profile.h"

namespace CropPhotos {

// False when both ends of the segment lie at the same side of the area, not farther from it than the margin.
bool SegmentOffBorder(const Segment& segment, const CropRect& area, double margin);

// An edge of more than the threshold may run beside the segment, as far as the reach. At the border of the
// area, where none can be seen, every segment counts as one.
DetectorCode IsEdge(const TiledImage& edges, const Segment& segment, double threshold, double margin,
                    int32_t reach, bool& isEdge, GenProgress* progress);

// Passes when each of the two segments is an edge of more than the threshold or lies at the border anyway.
DetectorCode ExtensionStripsPass(const TiledImage& edges, const Segment& first, const Segment& second,
                                 double threshold, double margin, bool& passes, GenProgress* progress);

// Moves the outline's sides out to the borders that its region reaches, wherever the edges go on that far. A
// failure leaves the candidate as it is.
DetectorCode ExtendQuadToBorder(CropCandidate& candidate, const TiledImage& edges, double threshold,
                                double margin, GenProgress* progress);

}  // namespace CropPhotos
