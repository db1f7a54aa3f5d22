#include "cropphotos/quad_rectangle.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace CropPhotos {

namespace {

constexpr double kEighthTurn = 0.785398163;  // radians
constexpr double kThreeEighthsTurn = 2.35619449;

CropPoint Perpendicular(const CropPoint& vector)
{
    return {-vector.y, vector.x};
}

double RectangleArea(const CropQuad& quad)
{
    return Length2(Sub2(quad.corners[1], quad.corners[0])) * Length2(Sub2(quad.corners[2], quad.corners[1]));
}

// The point of the line through base that lies as far along the axis as the given one.
CropPoint Level(const CropPoint& base, const CropPoint& direction, const CropPoint& point,
                const CropPoint& axis)
{
    const double advance = Dot2(direction, axis);
    return PointAlong(base, advance != 0 ? Dot2(Sub2(point, base), axis) / advance : 0, direction);
}

// The rectangle with a side on the one from corner a to corner b. Each corner is replaced in turn, and later
// steps go by what earlier ones have found.
CropQuad InscribedOnSide(CropPoint a, CropPoint b, CropPoint c, CropPoint d)
{
    const CropPoint side = Sub2(b, a);
    const double sideEnd = Length2(side);
    const double placeC = Dot2(Sub2(c, a), side) / sideEnd;
    const double placeD = Dot2(Sub2(d, a), side) / sideEnd;
    const double distanceC = Cross2(side, Sub2(c, a));
    const double distanceD = Cross2(side, Sub2(d, a));
    const bool isDFarther = distanceD * distanceD > distanceC * distanceC;
    const bool endsBeforeB = placeC <= sideEnd;

    if (0 <= placeD && placeD <= placeC && endsBeforeB) {
        if (isDFarther) {
            b = Foot(c, a, side);
            d = Level(a, Sub2(d, a), c, Sub2(c, b));
            a = Foot(d, a, side);
        } else {
            a = Foot(d, a, side);
            c = Level(b, Sub2(c, b), d, Sub2(d, a));
            b = Foot(c, a, Sub2(b, a));
        }
    } else if (placeD <= 0 && 0 <= placeC && endsBeforeB) {
        if (isDFarther) {
            b = Foot(c, a, side);
            d = Level(a, Sub2(d, a), c, Sub2(c, b));
            d = Foot(a, c, Sub2(d, c));
        } else {
            d = Level(c, Sub2(d, c), a, side);
            c = Level(b, Sub2(c, b), d, Sub2(d, a));
            b = Foot(c, a, side);
        }
    } else if (0 <= placeD && placeD <= sideEnd && sideEnd <= placeC) {
        if (isDFarther) {
            c = Level(c, Sub2(d, c), b, side);
            d = Level(a, Sub2(d, a), c, Sub2(c, b));
            a = Foot(d, a, side);
        } else {
            a = Foot(d, a, side);
            c = Level(b, Sub2(c, b), d, Sub2(d, a));
            c = Foot(b, c, Sub2(d, c));
        }
    } else if (placeD <= 0 && sideEnd <= placeC) {
        if (isDFarther) {
            c = Level(c, Sub2(d, c), b, side);
            d = Level(a, Sub2(d, a), c, Sub2(c, b));
            d = Foot(a, c, Sub2(d, c));
        } else {
            d = Level(c, Sub2(d, c), a, side);
            c = Level(b, Sub2(c, b), d, Sub2(d, a));
            c = Foot(b, c, Sub2(d, c));
        }
    } else {
        return {{a, a, a, a}};
    }
    return {{a, b, c, d}};
}

// How a box along a side of the outline turns its corners, by the direction of that side.
int32_t FirstCorner(double angle)
{
    if (-kEighthTurn <= angle && angle <= kEighthTurn)
        return 0;
    if (kEighthTurn < angle && angle <= kThreeEighthsTurn)
        return 3;
    if (-kThreeEighthsTurn <= angle && angle < -kEighthTurn)
        return 1;
    return 2;
}

CropQuad BoxAlongSide(const CropQuad& quad, const CropPoint& origin, const CropPoint& along)
{
    const CropPoint across = Perpendicular(along);
    double minAlong = std::numeric_limits<double>::max();
    double minAcross = minAlong;
    double maxAlong = -minAlong;
    double maxAcross = -minAlong;
    for (const CropPoint& corner : quad.corners) {
        const CropPoint arm = Sub2(corner, origin);
        minAlong = std::min(minAlong, Dot2(arm, along));
        maxAlong = std::max(maxAlong, Dot2(arm, along));
        minAcross = std::min(minAcross, Dot2(arm, across));
        maxAcross = std::max(maxAcross, Dot2(arm, across));
    }
    const CropPoint places[] = {
        {minAlong, minAcross}, {maxAlong, minAcross}, {maxAlong, maxAcross}, {minAlong, maxAcross}};
    const int32_t first = FirstCorner(std::atan2(along.y, along.x));
    CropQuad box;
    for (int32_t i = 0; i < 4; ++i) {
        const CropPoint& place = places[(first + i) % 4];
        box.corners[i] = PointAlong(PointAlong(origin, place.x, along), place.y, across);
    }
    return box;
}

}  // namespace

bool IntersectLines(const Segment& first, const Segment& second, CropPoint& point)
{
    const CropPoint d1 = Sub2(first.end, first.start);
    const CropPoint d2 = Sub2(second.end, second.start);
    const double cross = d1.y * d2.x - d1.x * d2.y;
    point = second.start;
    if (cross == 0)
        return false;
    const CropPoint between = Sub2(first.start, second.start);
    point = PointAlong(second.start, (between.x * d1.y - between.y * d1.x) / cross, d2);
    return true;
}

CropQuad RectangleFromQuad(const CropQuad& quad, double ratio)
{
    const CropQuad inscribed = InscribedRectangle(quad);
    const double area = QuadArea(quad);
    const double covered = area != 0 ? QuadArea(inscribed) / area : 1.0;
    return covered >= ratio ? inscribed : EnclosingRectangle(quad);
}

CropQuad InscribedRectangle(const CropQuad& quad)
{
    CropQuad best;
    double bestArea = -1;
    for (int32_t pivot = 0; pivot < 4; ++pivot) {
        const auto corner = [&](int32_t i) { return quad.corners[(pivot + i) % 4]; };
        const CropQuad found = InscribedOnSide(corner(0), corner(1), corner(2), corner(3));
        CropQuad ordered;
        for (int32_t i = 0; i < 4; ++i)
            ordered.corners[(pivot + i) % 4] = found.corners[i];
        const double area = RectangleArea(ordered);
        if (area > bestArea) {
            best = ordered;
            bestArea = area;
        }
    }
    return best;
}

CropQuad EnclosingRectangle(const CropQuad& quad)
{
    const CropPoint& first = quad.corners[0];
    CropQuad best = {{first, first, first, first}};
    double bestArea = std::numeric_limits<double>::max();
    for (int32_t i = 0; i < 4; ++i) {
        const CropPoint side = Sub2(quad.corners[(i + 1) % 4], quad.corners[i]);
        const double length = Length2(side);
        if (length <= 0)
            continue;
        const CropQuad box = BoxAlongSide(quad, quad.corners[i], {side.x / length, side.y / length});
        const double area = RectangleArea(box);
        if (area < bestArea) {
            best = box;
            bestArea = area;
        }
    }
    return best;
}

}  // namespace CropPhotos
