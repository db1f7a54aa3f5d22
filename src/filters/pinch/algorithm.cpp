#include "filters/pinch/globals.h"

#include <algorithm>

namespace Project {

namespace {

constexpr Fixed kAmountUnit = kFixedOne / 32;

// Fades with the square of what is left of the way to the edge, and a little less towards the centre.
Fixed DisplacementAt(int32_t distance, int32_t edge, Fixed fullAmount)
{
    const Fixed rest = std::max(FixDiv(edge - distance, edge), 0);
    const Fixed damping = kFixedOne - (rest >> 1);
    return FixMul(FixMul(FixMul(rest, rest), FixMul(damping, damping)), fullAmount);
}

}  // namespace

ResultCode BuildPinchField(PinchField& field, const uint16_t* hypotTable, int32_t width, int32_t height,
                           int16_t amount)
{
    field.space = MakeRoundSpace(width, height);
    const int32_t edge = 2 * std::max(width, height);
    const int32_t distances = DistanceCount(hypotTable, edge);
    if (const ResultCode error = field.displacements.Reserve(distances))
        return error;
    for (int32_t distance = 0; distance < distances; ++distance)
        field.displacements[distance] = DisplacementAt(distance, edge, amount * kAmountUnit);
    return kNoError;
}

// A pixel moves by less than its own distance from the centre, so all products fit.
void PinchWorker(const PinchField& field, const uint16_t* hypotTable, const MapStrip& strip)
{
    const auto squeeze = [hypotTable, displacements = field.displacements.Data()](const MapPoint& point,
                                                                                  Fixed share) -> MapPoint {
        const int32_t distance = DistanceFromCentre(hypotTable, point);
        const Fixed displacement = FixMulInRange(share, displacements[distance]);
        return {FixMulInRange(point.v, displacement) + point.v,
                FixMulInRange(point.h, displacement) + point.h};
    };
    MapRoundSpace(field.space, strip, squeeze);
}

}  // namespace Project
