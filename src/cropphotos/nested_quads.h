#pragma once

#include "cropphotos/geometry.h"

namespace CropPhotos {

// Of two outlines that lie one in the other, only that of the photograph stays: the inner one, which is
// without the white border or the shadow, unless it is a mere detail.
void DropNestedQuads(CropQuadList& quads, const CropRect& scan, double resolution);

}  // namespace CropPhotos
