/*
 * Extends the outline of a photograph to the borders of the scan. ExtendQuadToBorder first settles
 * which borders are due, then takes the sides in turn: it computes where two corners would land
 * and has ExtensionStripsPass check the two added stretches, which IsEdge measures in the edge
 * image. A side moves only if both stretches pass, and later sides start from the corners that
 * earlier ones moved.
 */
#include "cropphotos/border_extend.h"

#include <algorithm>

namespace CropPhotos {

namespace {

constexpr double kLargestAngle = 3.0;

struct Border {
    // A pointer to x or y, so that the same code serves the upright and the level borders.
    double CropPoint::*coordinate;  // along which it is reached
    double position;
    bool isDue;  // the region reaches it, the outline doesn't
};

Segment LineThrough(const CropQuad& quad, int32_t corner, int32_t other)
{
    // The corner with the lower number comes first, so corners 3 and 0 give the line from 0 to 3,
    // whichever is asked for first.
    const auto [first, second] = std::minmax(corner, other);
    return {quad.corners[first], quad.corners[second]};
}

bool PointAtCoordinate(const Segment& line, const Border& border, CropPoint& point)
{
    const CropPoint direction = Sub2(line.end, line.start);
    const double advance = direction.*border.coordinate;
    // A line parallel to the border never meets it, and the division below needs a value other
    // than 0.
    if (advance == 0)
        return false;
    // The factor may lie outside 0 to 1, which is how a line is prolonged: from x = 10 to x = 110
    // with the border at 0 it is (0 - 10) / 100 = -0.1, a tenth of the length before the start.
    point = PointAlong(line.start, (border.position - line.start.*border.coordinate) / advance, direction);
    return true;
}

}  // namespace

bool SegmentOffBorder(const Segment& segment, const CropRect& area, double margin)
{
    const auto bothEnds = [&](auto isNear) { return isNear(segment.start) && isNear(segment.end); };
    // The area's right and bottom are exclusive, hence the 1: with right = 100 and a margin of 2,
    // both ends from x = 97 on lie at the border. Ends at two different borders don't count as
    // such.
    return !bothEnds([&](const CropPoint& end) { return area.left + margin >= end.x; }) &&
           !bothEnds([&](const CropPoint& end) { return area.top + margin >= end.y; }) &&
           !bothEnds([&](const CropPoint& end) { return end.x >= area.right - 1 - margin; }) &&
           !bothEnds([&](const CropPoint& end) { return end.y >= area.bottom - 1 - margin; });
}

DetectorCode IsEdge(const TiledImage& edges, const Segment& segment, double threshold, double margin,
                    int32_t reach, bool& isEdge, GenProgress* progress)
{
    isEdge = true;
    if (!SegmentOffBorder(segment, edges.area, margin))
        return kNoError;
    // One row, with a column for each offset beside the segment; a reach of 0 leaves a single
    // cell. The strongest offset decides, and one equal to the threshold isn't enough.
    DoubleMatrix profile(0, 0, -reach, reach);
    const auto error = ScanEdgeProfile(edges, segment, -reach, reach, 0, 0, profile, progress);
    isEdge = !error && std::ranges::max(profile.Cells()) > threshold;
    return error;
}

DetectorCode ExtensionStripsPass(const TiledImage& edges, const Segment& first, const Segment& second,
                                 double threshold, double margin, bool& passes, GenProgress* progress)
{
    const auto error = IsEdge(edges, first, threshold, margin, 0, passes, progress);
    // A first segment that fails settles the matter and spares the second scan.
    if (error || !passes)
        return error;
    return IsEdge(edges, second, threshold, margin, 0, passes, progress);
}

DetectorCode ExtendQuadToBorder(CropCandidate& candidate, const TiledImage& edges, double threshold,
                                double margin, GenProgress* progress)
{
    const double angle = QuadBaseAngle(candidate.quad);
    if (angle > kLargestAngle)
        return kNoError;

    const CropRect& area = edges.area;
    CropQuad quad = candidate.quad;
    const auto [leftmost, rightmost] = std::ranges::minmax(quad.corners, {}, &CropPoint::x);
    const auto [topmost, bottommost] = std::ranges::minmax(quad.corners, {}, &CropPoint::y);
    const double right = area.right - 1;
    const double bottom = area.bottom - 1;
    // The order left, top, right, bottom has to match the side numbers in the loop. All four are
    // settled on the original outline, before any corner moves.
    const Border borders[] = {
        {&CropPoint::x, static_cast<double>(area.left),
         candidate.minX <= area.left && leftmost.x > area.left},
        {&CropPoint::y, static_cast<double>(area.top), candidate.minY <= area.top && topmost.y > area.top},
        {&CropPoint::x, right, candidate.maxX >= right && rightmost.x < right},
        {&CropPoint::y, bottom, candidate.maxY >= bottom && bottommost.y < bottom},
    };
    for (int32_t side = 0; side < 4; ++side) {
        // Two corners face the border. The one that the tilt brings nearer to it goes exactly there, the
        // other one opposite to it, so that the outline keeps its right angles.
        int32_t exact = side;
        int32_t opposite = (side + 3) % 4;
        Segment exactLine = LineThrough(quad, exact, (side + 1) % 4);
        Segment oppositeLine = LineThrough(quad, opposite, (side + 2) % 4);
        if (angle > 0) {
            std::swap(exact, opposite);
            std::swap(exactLine, oppositeLine);
        }
        CropPoint exactPoint;
        if (!borders[side].isDue || !PointAtCoordinate(exactLine, borders[side], exactPoint))
            continue;
        const CropPoint oppositePoint =
            Foot(exactPoint, oppositeLine.start, Sub2(oppositeLine.end, oppositeLine.start));
        bool passes = false;
        if (const auto error = ExtensionStripsPass(edges, {quad.corners[exact], exactPoint},
                                                   {quad.corners[opposite], oppositePoint}, threshold, margin,
                                                   passes, progress))
            return error;
        if (passes) {
            // Both corners move or neither does; one alone would skew the outline.
            quad.corners[exact] = exactPoint;
            quad.corners[opposite] = oppositePoint;
        }
    }
    candidate.quad = quad;
    return kNoError;
}

}  // namespace CropPhotos
