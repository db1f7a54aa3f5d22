#pragma once

#include "cropphotos/geometry.h"

namespace CropPhotos {

// Prints that lie close together are found as one outline. Those that a finer search has found in it take its
// place when they make it up and leave the gaps that the first search can't see.
void PartClosePrints(CropQuadList& quads, const CropQuadList& finer, double resolution);

}  // namespace CropPhotos
