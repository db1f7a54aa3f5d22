#include "cropphotos/nested_quads.h"

#include <algorithm>

namespace CropPhotos {

static bool IsInside(const CropQuad& inner, const CropQuad& outer, double resolution)
{
    constexpr double kOverhang = 0.1;  // inches, as neither outline is exact
    return std::ranges::all_of(inner.corners, [&](const CropPoint& corner) {
        return DepthInQuad(outer, corner) >= -kOverhang * resolution;
    });
}

// Whether the other outline shows the photograph that this one only has a detail of, or a border around.
static bool IsBetter(const CropQuad& other, const CropQuad& quad, double resolution)
{
    constexpr double kLargestDetail = 0.5;  // of the photograph's area
    const double area = QuadArea(quad);
    const double otherArea = QuadArea(other);
    if (area < otherArea)
        return area < kLargestDetail * otherArea && IsInside(quad, other, resolution);
    return otherArea >= kLargestDetail * area && IsInside(other, quad, resolution);
}

void DropNestedQuads(CropQuadList& quads, double resolution)
{
    for (auto quad = quads.begin(); quad != quads.end();) {
        const bool isNested = std::ranges::any_of(quads, [&](const CropQuad& other) {
            return &other != &*quad && IsBetter(other, *quad, resolution);
        });
        quad = isNested ? quads.erase(quad) : quad + 1;
    }
}

}  // namespace CropPhotos
