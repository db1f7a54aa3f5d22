#pragma once
// Geometry is kept in doubles (CRectD, CPointD) and converted where a boundary needs another form: whole
// numbers for the system's calls, floats for GDI+. Every conversion drops the fraction, so who wants a
// rounded rectangle rounds it first. No rectangle is ever normalised.

#include "foundation/base/platform.h"

#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace Velmar {

struct CPointD {
    double x = 0;
    double y = 0;

    friend constexpr bool operator==(const CPointD&, const CPointD&) = default;
};

struct CRectD {
    double left = 0;
    double top = 0;
    double right = 0;
    double bottom = 0;

    friend constexpr bool operator==(const CRectD&, const CRectD&) = default;
};

// The forms of the system's calls: their address can be handed to them as it is.
struct CPointI : POINT {
    friend constexpr bool operator==(const CPointI& a, const CPointI& b) { return a.x == b.x && a.y == b.y; }
};

struct CRectI : RECT {
    friend constexpr bool operator==(const CRectI& a, const CRectI& b)
    {
        return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
    }
};

struct CRectF {
    float left = 0;
    float top = 0;
    float right = 0;
    float bottom = 0;

    friend constexpr bool operator==(const CRectF&, const CRectF&) = default;
};

// Left comes first, unlike in the host's 16-bit rectangles.
struct CRectS {
    int16_t left = 0;
    int16_t top = 0;
    int16_t right = 0;
    int16_t bottom = 0;

    friend constexpr bool operator==(const CRectS&, const CRectS&) = default;
};

// Drops the fraction. What a 32-bit integer can't hold, and what is no number, gives -2147483648.
constexpr int32_t TruncateToInt32(double value)
{
    const bool fits = value > -2147483649.0 && value < 2147483648.0;
    return fits ? static_cast<int32_t>(value) : std::numeric_limits<int32_t>::min();
}

template <class To, class From>
constexpr To ConvertCoordinate(From value)
{
    if constexpr (std::is_floating_point_v<From> && std::is_integral_v<To>)
        return static_cast<To>(TruncateToInt32(value));
    else
        return static_cast<To>(value);
}

template <class To, class From>
constexpr To ConvertRect(const From& rect)
{
    using Value = decltype(To::left);
    return {ConvertCoordinate<Value>(rect.left), ConvertCoordinate<Value>(rect.top),
            ConvertCoordinate<Value>(rect.right), ConvertCoordinate<Value>(rect.bottom)};
}

template <class Rect>
constexpr CRectD ToDoubleRect(const Rect& rect)
{
    return ConvertRect<CRectD>(rect);
}

template <class Rect>
constexpr CRectI ToIntRect(const Rect& rect)
{
    return ConvertRect<CRectI>(rect);
}

template <class Rect>
constexpr CRectF ToFloatRect(const Rect& rect)
{
    return ConvertRect<CRectF>(rect);
}

template <class Rect>
constexpr CRectS ToShortRect(const Rect& rect)
{
    return ConvertRect<CRectS>(rect);
}

constexpr CPointI IntPointFromPoint(const CPointD& point)
{
    return {TruncateToInt32(point.x), TruncateToInt32(point.y)};
}

constexpr CPointD PointFromIntPoint(const POINT& point)
{
    return {static_cast<double>(point.x), static_cast<double>(point.y)};
}

constexpr CPointD operator+(const CPointD& a, const CPointD& b)
{
    return {a.x + b.x, a.y + b.y};
}

constexpr CPointD operator-(const CPointD& a, const CPointD& b)
{
    return {a.x - b.x, a.y - b.y};
}

constexpr CPointD operator-(const CPointD& point)
{
    return {-point.x, -point.y};
}

constexpr CRectD RectFromCorners(const CPointD& topLeft, const CPointD& bottomRight)
{
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

inline double Floor(double x)
{
    return std::floor(x);
}
inline double Ceil(double x)
{
    return std::ceil(x);
}
inline double Abs(double x)
{
    return std::fabs(x);
}
inline double TruncTowardZero(double x)
{
    return x < 0 ? std::ceil(x) : std::floor(x);
}

// Adds the half before it takes the floor: the largest double below 0.5 gives 1.
inline double RoundHalfAwayFromZero(double x)
{
    return x < 0 ? std::ceil(x - 0.5) : std::floor(x + 0.5);
}

constexpr bool IsWithinTolerance(double value, double reference, double tolerance)
{
    return value >= reference - tolerance && reference + tolerance >= value;
}

double Pi();
double DegreesToRadians(double degrees);
double RadiansToDegrees(double radians);

// 16.16 fixed point: the low 16 bits are the fraction.
constexpr double FixedToDouble(int32_t fixed)
{
    return fixed * (1.0 / 65536);
}
inline int32_t DoubleToFixed(double value)
{
    return TruncateToInt32(RoundHalfAwayFromZero(value * 65536.0));
}
constexpr int32_t IntToFixed(int32_t value)
{
    return static_cast<int32_t>(static_cast<uint32_t>(value) << 16);
}

// A rectangle of the given size that has the point at the fractions fx and fy of it: 0 is the left or top
// edge, 1 the right or bottom one.
CRectD AnchoredRect(const CPointD& point, double width, double height, double fx, double fy);
CRectI AnchoredIntRect(const CPointI& point, int32_t width, int32_t height, double fx, double fy,
                       double (*round)(double));

}  // namespace Velmar
