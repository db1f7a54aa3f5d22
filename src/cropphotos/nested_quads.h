#pragma once

#include "cropphotos/geometry.h"

namespace CropPhotos {

// A print with a white border or a shadow can be found twice, once around each: only the inner outline stays.
void DropOuterQuads(CropQuadList& quads, double resolution);

}  // namespace CropPhotos
