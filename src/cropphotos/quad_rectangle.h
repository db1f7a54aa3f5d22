#pragma once
// Makes a rectangle of an outline whose sides have been found one by one and don't meet at right angles.

#include "cropphotos/geometry.h"

namespace CropPhotos {

// Where the lines through two segments meet; false when they are parallel.
bool IntersectLines(const Segment& first, const Segment& second, CropPoint& point);

// The rectangle inside the outline when it covers at least the ratio of its area, else the one around it.
CropQuad RectangleFromQuad(const CropQuad& quad, double ratio);

// The largest of the rectangles inside the outline that have a side on one of its own. Its corners keep the
// outline's order.
CropQuad InscribedRectangle(const CropQuad& quad);

// The smallest of the rectangles around the outline that lie along one of its sides. The first corner is the
// top left one on the screen.
CropQuad EnclosingRectangle(const CropQuad& quad);

}  // namespace CropPhotos
