#pragma once

#include "cropphotos/geometry.h"

namespace CropPhotos {

// Prints don't lie on each other, so outlines that do show one photograph, and so do two that have a whole
// side in common, as above and below the horizon when the sky is as bright as the lid. One outline takes
// their place: the rectangle around them or, where only a white border or a shadow lies between them, the
// inner one.
void JoinQuadPieces(CropQuadList& quads, const CropRect& scan, double resolution);

}  // namespace CropPhotos
