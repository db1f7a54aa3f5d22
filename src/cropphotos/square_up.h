#pragma once
// An outline that reaches beyond the scan and is hardly tilted belongs to an upright photograph that the
// scan's border cuts: it becomes an upright box inside of the scan.

#include "cropphotos/geometry.h"

namespace CropPhotos {

bool PointInRect(const CropPoint& point, const CropRect& rect);
void ClampQuadToRect(CropQuad& quad, const CropRect& rect);

// The tolerance is the largest tilt, in degrees. Other outlines stay as they are.
void SquareUpOverhangingQuads(CropQuadList& quads, const CropRect& image, double tolerance);

}  // namespace CropPhotos
