#include "filters/common/fixed_point.h"
#include "filters/twirl/globals.h"

#include <algorithm>

namespace Project {

namespace {

constexpr int16_t kDegreesPerRadian = 57;

// The angle fades with the square of what is left of the way to the edge.
Rotation RotationAt(int32_t distance, int32_t edge, Fixed fullAngle)
{
    const Fraction rest = std::max(FracDiv(edge - distance, edge), 0);
    const Fixed angle = FracMul(FracMul(rest, rest), fullAngle);
    return {FracSin(angle), FracCos(angle)};
}

// A turn doesn't lengthen a vector and the stretching stays within the longer side, so all products fit.
template <bool kIsMasked>
void MapRow(const TwirlField& field, const uint16_t* hypotTable, const MapStrip& strip, int32_t row,
            MapPoint* point)
{
    const uint8_t* mask = strip.MaskRow(row);
    const Rotation* rotations = field.rotations.Data();
    const Fixed centreV = field.halfHeight * kFixedOne;
    const Fixed centreH = field.halfWidth * kFixedOne;
    const Fixed dv = FixMulInRange((row - field.halfHeight) * kFixedOne, field.stretchHeight);
    for (int32_t column = strip.firstColumn; column < strip.endColumn; ++column, ++point) {
        const Fixed dh = FixMulInRange((column - field.halfWidth) * kFixedOne, field.stretchWidth);
        int32_t radius =
            ApproxHypot(hypotTable, static_cast<int16_t>(dh >> 14), static_cast<int16_t>(dv >> 14));
        if constexpr (kIsMasked)
            radius = field.maximumRadius - FixMulInRange(mask[column] * 256, field.maximumRadius - radius);
        const auto [sine, cosine] = rotations[radius];
        const Fixed turnedV = FracMulInRange(dv, cosine) + FracMulInRange(dh, sine);
        const Fixed turnedH = FracMulInRange(dh, cosine) - FracMulInRange(dv, sine);
        *point = {centreV + FixMulInRange(turnedV, field.shrinkHeight),
                  centreH + FixMulInRange(turnedH, field.shrinkWidth)};
    }
}

}  // namespace

int32_t TwirlMaximumRadius(const uint16_t* hypotTable, int32_t longerSide)
{
    return ApproxHypot(hypotTable, 2 * longerSide, 2 * longerSide);
}

ResultCode BuildTwirlField(TwirlField& field, const uint16_t* hypotTable, int32_t width, int32_t height,
                           int16_t angle)
{
    const Fixed widthToHeight = FixRatio(static_cast<int16_t>(width), static_cast<int16_t>(height));
    const Fixed heightToWidth = FixRatio(static_cast<int16_t>(height), static_cast<int16_t>(width));
    field.halfWidth = width / 2;
    field.halfHeight = height / 2;
    field.stretchWidth = height > width ? heightToWidth : kFixedOne;
    field.shrinkWidth = height > width ? widthToHeight : kFixedOne;
    field.stretchHeight = width > height ? widthToHeight : kFixedOne;
    field.shrinkHeight = width > height ? heightToWidth : kFixedOne;

    const int32_t longerSide = std::max(width, height);
    field.maximumRadius = TwirlMaximumRadius(hypotTable, longerSide);
    // Two more than the distances from 0: the stretched side may round to one beyond.
    const int32_t distances = field.maximumRadius + 2;
    if (const ResultCode error = field.rotations.Reserve(distances))
        return error;
    // Pixels are fetched from where they came from, hence backwards.
    const Fixed fullAngle = FixRatio(angle, -kDegreesPerRadian);
    for (int32_t distance = 0; distance < distances; ++distance)
        field.rotations[distance] = RotationAt(distance, 2 * longerSide, fullAngle);
    return kNoError;
}

void TwirlBuildGridTable(TwirlGlobals& globals)
{
    const Fixed fullAngle = FixRatio(globals.angle, kDegreesPerRadian);
    for (int32_t distance = 0; distance < kTwirlGridRings; ++distance)
        globals.grid[distance] = RotationAt(distance, kTwirlGridRings, fullAngle);
}

void TwirlWorker(const TwirlField& field, const uint16_t* hypotTable, const MapStrip& strip)
{
    MapPoint* point = strip.map;
    for (int32_t row = strip.firstRow; row < strip.endRow; ++row) {
        if (strip.mask)
            MapRow<true>(field, hypotTable, strip, row, point);
        else
            MapRow<false>(field, hypotTable, strip, row, point);
        point += strip.endColumn - strip.firstColumn;
    }
}

}  // namespace Project
