#pragma once

#include "cropphotos/geometry.h"

namespace CropPhotos {

// A photograph whose sky is about as bright as the lid can be found in pieces, one above the horizon and one
// below. Two outlines that have a whole side in common become one.
void JoinQuadPieces(CropQuadList& quads, double resolution);

}  // namespace CropPhotos
