/*
 * Turns angles between degrees and radians and places a rectangle of a given size so that a chosen
 * fraction of it falls on a point.
 */
#include "foundation/math/geometry.h"

namespace Velmar {

double Pi()
{
    static const double pi = std::acos(-1.0);
    return pi;
}

double DegreesToRadians(double degrees)
{
    return Pi() * (degrees / 180.0);
}
double RadiansToDegrees(double radians)
{
    return radians * 180.0 / Pi();
}

CRectD AnchoredRect(const CPointD& point, double width, double height, double fx, double fy)
{
    const double left = point.x - width * fx;
    const double top = point.y - height * fy;
    return {left, top, left + width, top + height};
}

CRectI AnchoredIntRect(const CPointI& point, int32_t width, int32_t height, double fx, double fy,
                       double (*round)(double))
{
    // With width 5, fx 0.5 and halves rounded away from zero, left is x - 3 and right x + 2, so
    // the width stays 5.
    const int32_t left = point.x - TruncateToInt32(round(width * fx));
    const int32_t top = point.y - TruncateToInt32(round(height * fy));
    return {left, top, left + width, top + height};
}

}  // namespace Velmar
