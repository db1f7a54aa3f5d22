#include "cropphotos/side_refine.h"

#include "cropphotos/border_extend.h"
#include "cropphotos/quad_rectangle.h"

#include <algorithm>

namespace CropPhotos {

namespace {

// The strongest edge at one offset.
struct BestAngle {
    double strength = 0;
    int32_t angle = 0;
};

std::vector<BestAngle> BestAngles(const DoubleMatrix& profile)
{
    std::vector<BestAngle> best(profile.Columns());
    for (int32_t offset = 0; offset < profile.Columns(); ++offset) {
        best[offset].strength = profile(0, offset);
        for (int32_t angle = 1; angle < profile.Rows(); ++angle) {
            if (profile(angle, offset) > best[offset].strength)
                best[offset] = {profile(angle, offset), angle};
        }
    }
    return best;
}

// The outermost offset with an edge as strong as the level that is stronger than its neighbours; -1 for none.
int32_t OutermostEdge(const std::vector<BestAngle>& best, double level)
{
    const int32_t last = static_cast<int32_t>(best.size()) - 1;
    for (int32_t i = last; i >= 0; --i) {
        const double strength = best[i].strength;
        const bool isPeak =
            (i == 0 || strength >= best[i - 1].strength) && (i == last || strength >= best[i + 1].strength);
        if (isPeak && strength >= level)
            return i;
    }
    return -1;
}

DetectorCode RefineQuad(const TiledImage& edges, const SideSearch& search,
                        const DetectionParameters& parameters, CropQuad& quad, GenProgress* progress)
{
    Segment sides[4];
    for (int32_t i = 0; i < 4; ++i) {
        sides[i] = {quad.corners[i], quad.corners[(i + 1) % 4]};
        if (!SegmentOffBorder(sides[i], edges.area, search.margin))
            continue;
        if (const auto error = RefineQuadSide(edges, search, sides[i], progress))
            return error;
    }
    CropQuad moved;
    for (int32_t i = 0; i < 4; ++i) {
        const int32_t next = (i + 1) % 4;
        if (!IntersectLines(sides[i], sides[next], moved.corners[next]))
            return kNoError;
    }
    const CropQuad rectangle = RectangleFromQuad(moved, search.ratio);
    if (QuadPassesShapeTest(rectangle, parameters))
        quad = rectangle;
    return kNoError;
}

}  // namespace

DetectorCode RefineQuadSide(const TiledImage& edges, const SideSearch& search, Segment& segment,
                            GenProgress* progress)
{
    const auto& [angles, offsets, threshold, margin, ratio] = search;
    if (angles.empty() || offsets.empty() || offsets.front() > offsets.back() ||
        angles.front() > angles.back())
        return kFailed;
    DoubleMatrix profile(0, static_cast<int32_t>(angles.size()) - 1, 0,
                         static_cast<int32_t>(offsets.size()) - 1);
    if (const auto error = ScanEdgeProfileList(edges, segment, angles, offsets, profile, progress))
        return error;

    const std::vector<BestAngle> best = BestAngles(profile);
    const double strongest = std::ranges::max(best, {}, &BestAngle::strength).strength;
    if (strongest < threshold)
        return kNoError;
    const int32_t found = OutermostEdge(best, std::max(threshold, strongest * 0.5));
    if (found >= 0)
        segment = OffsetSegment(TurnSegment(segment, angles[best[found].angle]), offsets[found]);
    return kNoError;
}

DetectorCode RefineQuadSides(const TiledImage& edges, const SideSearch& search,
                             const DetectionParameters& parameters, CropQuadList& quads,
                             GenProgress* progress)
{
    for (CropQuad& quad : quads) {
        if (RefineQuad(edges, search, parameters, quad, progress) == kCancelled)
            return kCancelled;
    }
    return kNoError;
}

}  // namespace CropPhotos
