#pragma once
// The photo detector: finds the photographs in a scan.

#include "cropphotos/context.h"

namespace CropPhotos {

// Replaces the list by the outlines of the photographs, in the coordinates of the scan. A scan in which none
// is found counts as one photograph. The context serves one run only.
DetectorCode DetectPhotos(DetectionContext& context, CropQuadList& quads, GenProgress* progress);

}  // namespace CropPhotos
