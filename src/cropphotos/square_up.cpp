#include "cropphotos/square_up.h"

#include <algorithm>
#include <cmath>

namespace CropPhotos {

bool PointInRect(const CropPoint& point, const CropRect& rect)
{
    return point.x >= rect.left && point.x <= rect.right - 1 && point.y >= rect.top &&
           point.y <= rect.bottom - 1;
}

void ClampQuadToRect(CropQuad& quad, const CropRect& rect)
{
    for (CropPoint& corner : quad.corners) {
        corner.x = std::min(std::max<double>(corner.x, rect.left), rect.right - 1.0);
        corner.y = std::min(std::max<double>(corner.y, rect.top), rect.bottom - 1.0);
    }
}

void SquareUpOverhangingQuads(CropQuadList& quads, const CropRect& image, double tolerance)
{
    const auto isInside = [&](const CropPoint& corner) { return PointInRect(corner, image); };
    for (CropQuad& quad : quads) {
        if (std::ranges::all_of(quad.corners, isInside) || std::fabs(QuadBaseAngle(quad)) > tolerance)
            continue;
        quad = QuadInnerAxisBox(quad);
        ClampQuadToRect(quad, image);
    }
}

}  // namespace CropPhotos
