// Fixed-point arithmetic. The sine and cosine use integers alone: plug-ins draw random numbers from their
// lowest bits, so every build must give the same ones.

#include "host/support_library.h"

#include <algorithm>
#include <cmath>
#include <limits>

using Wide = __int128;

namespace {

// Results out of range stop at the nearest limit instead of wrapping round to the other sign.
int32_t Pin(int64_t value)
{
    return static_cast<int32_t>(
        std::clamp<int64_t>(value, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
}

// Adding half before the shift rounds to the nearest, ties upward: with 16 bits, 0x18000 times 1
// is 1.5 and gives 2, while -0x18000 times 1 gives -1.
int32_t Multiply(int32_t a, int32_t b, int fractionBits)
{
    const int64_t half = int64_t{1} << (fractionBits - 1);
    return Pin((int64_t{a} * b + half) >> fractionBits);
}

// Unlike Multiply, this rounds ties away from zero, because the division truncates: half a unit
// becomes 1 and minus half a unit -1. Division by zero gives the limit with the dividend's sign,
// and 0 / 0 the upper one.
int32_t Divide(int32_t dividend, int32_t divisor, int fractionBits)
{
    if (divisor == 0)
        return dividend < 0 ? std::numeric_limits<int32_t>::min() : std::numeric_limits<int32_t>::max();
    const int64_t scaled = int64_t{dividend} * (int64_t{1} << fractionBits);
    const int64_t half = std::abs(int64_t{divisor}) / 2;
    return Pin((scaled < 0 ? scaled - half : scaled + half) / divisor);
}

constexpr int kAngleBits = 60;
constexpr Wide kHalfPi = 1811004864519280711;  // pi / 2

int64_t MultiplyAngle(int64_t a, int64_t b)
{
    // Two factors of 60 fraction bits make a product of 120, too many for 64 bits until it is
    // shifted back.
    return static_cast<int64_t>((Wide{a} * b) >> kAngleBits);
}

// The series of the sine or cosine: term = previous term * square / (n * (n + 1)).
int64_t SumSeries(int64_t term, int64_t square, int n)
{
    int64_t sum = term;
    while (term != 0 && term != -1) {
        term = -MultiplyAngle(term, square) / (n * (n + 1));
        sum += term;
        n += 2;
    }
    return sum;
}

// Takes off the nearest whole number of quarter turns, so the series only sees a small angle, and
// lets the quadrant choose function and sign. For 3.0 radians there are 2 quarters and a rest of
// about -0.1416; its sine, negated, is about 0.1411.
Fraction Sine(Fixed radians, int quarterTurns)
{
    const Wide angle = Wide{radians} << (kAngleBits - 16);
    // Half a quarter is added away from zero since the division truncates; negative angles then
    // round to the nearest too.
    const Wide quarters = (angle + (angle < 0 ? -kHalfPi / 2 : kHalfPi / 2)) / kHalfPi;
    const int64_t rest = static_cast<int64_t>(angle - quarters * kHalfPi);  // within 45 degrees
    const int64_t square = MultiplyAngle(rest, rest);
    // The mask also works below zero: -1 quarter becomes quadrant 3.
    const int quadrant = static_cast<int>((quarters + quarterTurns) & 3);
    // The cosine starts from one with divisors 2, 12, 30; the sine starts from the angle itself
    // with divisors 6, 20, 42.
    int64_t value =
        quadrant & 1 ? SumSeries(int64_t{1} << kAngleBits, square, 1) : SumSeries(rest, square, 2);
    if (quadrant & 2)
        value = -value;
    // Rounds 60 fraction bits to the 30 of a Fraction.
    return Pin((value + (int64_t{1} << (kAngleBits - 31))) >> (kAngleBits - 30));
}

}  // namespace

Fixed FixMul(Fixed a, Fixed b)
{
    return Multiply(a, b, 16);
}
Fixed FixDiv(Fixed dividend, Fixed divisor)
{
    return Divide(dividend, divisor, 16);
}
Fixed FixRatio(int16_t dividend, int16_t divisor)
{
    // Plain integers will do, as a common scale cancels out: 1 and 2 give 0x8000.
    return Divide(dividend, divisor, 16);
}
int32_t FixRound(Fixed value)
{
    // The sum is made in 64 bits, so that the largest value rounds to 32768 instead of
    // overflowing.
    return static_cast<int32_t>((int64_t{value} + 0x8000) >> 16);
}
double Fix2X(Fixed value)
{
    return value / 65536.0;
}
Fixed Frac2Fix(Fraction value)
{
    return static_cast<Fixed>((int64_t{value} + 0x2000) >> 14);
}
Fraction FracMul(int32_t a, Fraction b)
{
    // The result keeps the scale of a, be it an integer, a Fixed or a Fraction.
    return Multiply(a, b, 30);
}
Fraction FracDiv(int32_t dividend, int32_t divisor)
{
    return Divide(dividend, divisor, 30);
}
Fraction FracSin(Fixed radians)
{
    return Sine(radians, 0);
}
Fraction FracCos(Fixed radians)
{
    return Sine(radians, 1);
}

Fixed X2Fix(double value)
{
    const double scaled = std::floor(value * 65536.0 + 0.5);
    // Put this way round, the test also catches a NaN, which can't be converted to an integer.
    if (!(scaled > std::numeric_limits<int32_t>::min()))
        return std::numeric_limits<int32_t>::min();
    return scaled >= std::numeric_limits<int32_t>::max() ? std::numeric_limits<int32_t>::max()
                                                         : static_cast<Fixed>(scaled);
}
