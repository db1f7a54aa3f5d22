#include "cropphotos/nested_quads.h"

#include <algorithm>

namespace CropPhotos {

static bool IsAround(const CropQuad& outer, const CropQuad& inner, double resolution)
{
    constexpr double kOverhang = 0.1;  // inches by which the inner one may reach out, as neither is exact
    constexpr double kShare = 0.5;  // a smaller one is a detail of the picture, or a print on an album's page

    const auto isInside = [&](const CropPoint& corner) {
        return DepthInQuad(outer, corner) >= -kOverhang * resolution;
    };
    const double share = QuadArea(inner) / QuadArea(outer);
    return kShare <= share && share <= 1 && std::ranges::all_of(inner.corners, isInside);
}

void DropOuterQuads(CropQuadList& quads, double resolution)
{
    for (auto quad = quads.begin(); quad != quads.end();) {
        const bool isOuter = std::ranges::any_of(quads, [&](const CropQuad& other) {
            return &other != &*quad && IsAround(*quad, other, resolution);
        });
        quad = isOuter ? quads.erase(quad) : quad + 1;
    }
}

}  // namespace CropPhotos
