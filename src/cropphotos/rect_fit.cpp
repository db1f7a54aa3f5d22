#include "cropphotos/rect_fit.h"

#include "cropphotos/border_extend.h"

#include <algorithm>
#include <cmath>

namespace CropPhotos {

namespace {

constexpr int32_t kAngleBins = 180;  // for a quarter turn
constexpr int32_t kManyPoints = 20;

// Sides at right angles to each other vote for the same tilt: an angle from -45 to 45 degrees.
double FoldIntoQuarterTurn(double angle)
{
    if (angle > 90)
        angle -= 180;
    else if (angle < -90)
        angle += 180;
    if (angle > 45)
        angle -= 90;
    else if (angle < -45)
        angle += 90;
    return angle;
}

BoxFitSettings SettingsForRegion(const CropCandidate& candidate, double resolution)
{
    const int32_t side = std::min(candidate.maxX - candidate.minX, candidate.maxY - candidate.minY) + 1;
    const int32_t factor = std::max(1, static_cast<int32_t>(resolution / 200 + 0.5));
    return {.minimumGap = 10 * factor,
            .countSmoothing = factor,
            .countThreshold = static_cast<int32_t>(0.15 * side),
            .minimumThreshold = static_cast<int32_t>(0.1 * side),
            .thresholdStep = std::max(1, static_cast<int32_t>(0.01 * side))};
}

}  // namespace

double LocalEdgeAngle(const EdgePoints& points, int32_t centre, int32_t window)
{
    const int32_t count = static_cast<int32_t>(points.Count());
    double sumX = 0, sumY = 0, sumXX = 0, sumXY = 0, sumYY = 0;
    int32_t used = 0;
    for (int32_t i = centre - window / 2; i < centre - window / 2 + window; ++i) {
        const int32_t index = i < 0 ? i + count : i >= count ? i - count : i;  // the outline is closed
        if (index < 0 || index >= count)
            continue;
        const double x = points.x[index];
        const double y = points.y[index];
        sumX += x;
        sumY += y;
        sumXX += x * x;
        sumXY += x * y;
        sumYY += y * y;
        ++used;
    }
    if (window < 2 || !used)
        return 0;
    const double meanX = sumX / used;
    const double meanY = sumY / used;
    const double varianceX = std::max(0.0, sumXX / used - meanX * meanX);
    const double varianceY = std::max(0.0, sumYY / used - meanY * meanY);
    const double covariance = sumXY / used - meanX * meanY;
    // Over x, a steep line through few points comes out degrees too flat. With many of them the little that
    // is left of it makes up for the opposite error of the flat sides.
    if (window < kManyPoints && varianceY > varianceX)
        return std::atan2(varianceY, covariance) * kDegreesPerRadian;
    return varianceX < 0.00001 ? 90.0 : std::atan2(covariance, varianceX) * kDegreesPerRadian;
}

std::optional<double> EstimateEdgeAngle(const EdgePoints& points, int32_t angleBins)
{
    const int32_t count = static_cast<int32_t>(points.Count());
    if (count < 6)
        return {};
    const int32_t window = std::max(count / 32, 4);
    std::vector<int32_t> votes(angleBins);
    for (int32_t i = 0; i < count; ++i) {
        const double angle = FoldIntoQuarterTurn(LocalEdgeAngle(points, i, window));
        const int32_t bin = static_cast<int32_t>(std::floor((angle + 45) * angleBins / 90 + 0.5));
        if (bin >= 0 && bin < angleBins)
            ++votes[bin];
    }

    const auto binAngle = [=](int32_t bin) { return bin * 90.0 / angleBins - 45; };
    const int32_t peak = static_cast<int32_t>(std::ranges::max_element(votes) - votes.begin());
    double weighted = 0;
    double weight = 0;
    for (int32_t bin = std::max(peak - 5, 0); bin < std::min(angleBins, peak + 5); ++bin) {
        weighted += binAngle(bin) * votes[bin];
        weight += votes[bin];
    }
    return -(weight != 0 ? weighted / weight : binAngle(peak));
}

BorderFlags EdgePointsTouchBorder(const EdgePoints& points, const CropRect& area, double margin)
{
    if (!points.Count())
        return {};
    const auto [left, right] = std::ranges::minmax(points.x);
    const auto [top, bottom] = std::ranges::minmax(points.y);
    return {area.left + margin >= left, area.top + margin >= top, right >= area.right - 1 - margin,
            bottom >= area.bottom - 1 - margin};
}

void RotateCoordLists(EdgePoints& points, double degrees, const CropPoint& centre)
{
    const double turn = degrees * -kRadiansPerDegree;
    const double c = std::cos(turn);
    const double s = std::sin(turn);
    for (size_t i = 0; i < points.Count(); ++i) {
        const double dx = points.x[i] - centre.x;
        const double dy = points.y[i] - centre.y;
        points.x[i] = centre.x + c * dx + s * dy;
        points.y[i] = centre.y + c * dy - s * dx;
    }
}

void RotatePoint(CropPoint& point, double radians, const CropPoint& centre)
{
    const double c = std::cos(radians);
    const double s = std::sin(radians);
    const CropPoint arm = Sub2(point, centre);
    point = {centre.x + c * arm.x + s * arm.y, centre.y + c * arm.y - s * arm.x};
}

DetectorCode FitEdgeLines(EdgePoints& points, int32_t angleBins, const BoxFitSettings& settings,
                          const CropRect& area, CropQuad& quad)
{
    const auto estimate = EstimateEdgeAngle(points, angleBins);
    if (!estimate)
        return kFailed;
    double angle = *estimate;
    const BorderFlags touches = EdgePointsTouchBorder(points, area, 0);
    RotateCoordLists(points, angle, {});
    auto box = FitAxisBox(points, settings, touches);
    if (box && !box->hasSides) {
        RotateCoordLists(points, -angle, {});
        angle = 0;
        box = FitAxisBox(points, settings, EdgePointsTouchBorder(points, area, 0));
    }
    if (!box)
        return kFailed;
    quad = box->quad;
    for (CropPoint& corner : quad.corners)
        RotatePoint(corner, angle * kRadiansPerDegree, {});
    return kNoError;
}

DetectorCode FitRectangleToRegion(CropCandidate& candidate, EdgePoints& points, const TiledImage& labels,
                                  const PhotoCriteria& criteria, bool& accepted, GenProgress* progress)
{
    accepted = false;
    const BoxFitSettings settings = SettingsForRegion(candidate, criteria.parameters.resolution);
    if (const auto error = FitEdgeLines(points, kAngleBins, settings, labels.area, candidate.quad))
        return error;
    if (const auto error =
            ExtendQuadToBorder(candidate, labels, criteria.threshold, criteria.extensionStep, progress))
        return error;
    accepted = QuadPassesShapeTest(candidate.quad, criteria.parameters);
    return kNoError;
}

}  // namespace CropPhotos
