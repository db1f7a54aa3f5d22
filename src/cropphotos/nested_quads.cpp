#include "cropphotos/nested_quads.h"

#include "cropphotos/square_up.h"

#include <algorithm>

namespace CropPhotos {

static bool IsInside(CropQuad inner, const CropQuad& outer, const CropRect& scan, double resolution)
{
    constexpr double kOverhang = 0.1;  // inches, as neither outline is exact
    ClampQuadToRect(inner, scan);      // what the scan cuts off can't tell
    return std::ranges::all_of(inner.corners, [&](const CropPoint& corner) {
        return DepthInQuad(outer, corner) >= -kOverhang * resolution;
    });
}

// Whether the other outline shows the photograph that this one only has a detail of, or a border around.
static bool IsBetter(const CropQuad& other, const CropQuad& quad, const CropRect& scan, double resolution)
{
    constexpr double kLargestDetail = 0.5;  // of the photograph's area
    const double area = QuadArea(quad);
    const double otherArea = QuadArea(other);
    if (area < otherArea)
        return area < kLargestDetail * otherArea && IsInside(quad, other, scan, resolution);
    return otherArea >= kLargestDetail * area && IsInside(other, quad, scan, resolution);
}

void DropNestedQuads(CropQuadList& quads, const CropRect& scan, double resolution)
{
    for (auto quad = quads.begin(); quad != quads.end();) {
        const bool isNested = std::ranges::any_of(quads, [&](const CropQuad& other) {
            return &other != &*quad && IsBetter(other, *quad, scan, resolution);
        });
        quad = isNested ? quads.erase(quad) : quad + 1;
    }
}

}  // namespace CropPhotos
