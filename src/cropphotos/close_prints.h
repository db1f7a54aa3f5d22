#pragma once

#include "cropphotos/progress.h"
#include "cropphotos/tiles.h"

namespace CropPhotos {

// Keeps the outlines that have edges of more than the threshold all along. Those around several prints or a
// part of one run over bare lid or through a picture somewhere.
DetectorCode KeepOutlinesAlongEdges(const TiledImage& edges, double threshold, CropQuadList& quads,
                                    GenProgress* progress);

// Prints that lie close together are found as one outline. Those that a finer search has found in it take its
// place when they reach all its sides.
void PartClosePrints(CropQuadList& quads, const CropQuadList& finer, double resolution);

}  // namespace CropPhotos
