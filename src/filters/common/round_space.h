#pragma once
// For displacing filters that work by the distance from the centre. In the round space the ellipse that
// touches the edges of the area is a circle: the shorter side is stretched to the longer one.

#include "filters/common/distortion.h"
#include "filters/common/fixed_point.h"
#include "host/callbacks/numbers.h"

namespace Project {

struct RoundSpace {
    int32_t halfWidth = 0;
    int32_t halfHeight = 0;
    Fixed stretchWidth = kFixedOne;
    Fixed stretchHeight = kFixedOne;
    Fixed shrinkWidth = kFixedOne;  // and back
    Fixed shrinkHeight = kFixedOne;
};

RoundSpace MakeRoundSpace(int32_t width, int32_t height);
RoundSpace MakeRoundSpace(int32_t width, int32_t height, Fixed widthToHeight, Fixed heightToWidth);

// Distances beyond those of such an image don't fit in 16 bits of quarter pixels.
constexpr int32_t kLongestRoundSide = 11500;

int32_t LongerSide(const Rect16& area);

// Tables by the distance from the centre reach from 0 to the corner of a square, whose edge is given in the
// unit of the distances, as measured from its centre.
inline int32_t LargestDistance(const uint16_t* hypotTable, int32_t edge)
{
    return ApproxHypot(hypotTable, edge, edge);
}

// The entries of such a table: the stretched side may round to one beyond the corner.
inline int32_t DistanceCount(const uint16_t* hypotTable, int32_t edge)
{
    return LargestDistance(hypotTable, edge) + 2;
}

// In quarter pixels.
inline int32_t DistanceFromCentre(const uint16_t* hypotTable, const MapPoint& point)
{
    return ApproxHypot(hypotTable, static_cast<int16_t>(point.h >> 14), static_cast<int16_t>(point.v >> 14));
}

template <bool kIsMasked, typename Move>
void MapRoundRow(const RoundSpace& space, const MapStrip& strip, int32_t row, MapPoint* point,
                 const Move& move)
{
    const uint8_t* mask = strip.MaskRow(row);
    const MapPoint centre = {space.halfHeight * kFixedOne, space.halfWidth * kFixedOne};
    const Fixed v = FixMulInRange((row - space.halfHeight) * kFixedOne, space.stretchHeight);
    for (int32_t column = strip.firstColumn; column < strip.endColumn; ++column, ++point) {
        const Fixed h = FixMulInRange((column - space.halfWidth) * kFixedOne, space.stretchWidth);
        const MapPoint source = move(MapPoint{v, h}, kIsMasked ? mask[column] * 256 : kFixedOne);
        *point = {centre.v + FixMulInRange(source.v, space.shrinkHeight),
                  centre.h + FixMulInRange(source.h, space.shrinkWidth)};
    }
}

// Fills the strip. Both what move(point, share) is given and what it answers are points of the round space,
// from the centre: the pixel's own and where its colour comes from. The share is how far the pixel is
// selected, up to kFixedOne.
template <typename Move>
void MapRoundSpace(const RoundSpace& space, const MapStrip& strip, const Move& move)
{
    MapPoint* point = strip.map;
    for (int32_t row = strip.firstRow; row < strip.endRow; ++row) {
        if (strip.mask)
            MapRoundRow<true>(space, strip, row, point, move);
        else
            MapRoundRow<false>(space, strip, row, point, move);
        point += strip.Columns();
    }
}

}  // namespace Project
