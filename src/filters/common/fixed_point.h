#pragma once
// The fixed-point routines of the host's support library, inline for loops over pixels, with the same
// results. Code of this namespace that includes this file gets these without changing a call.

#include "host/support_library.h"

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Project {

inline int32_t PinTo32Bits(int64_t value)
{
    return static_cast<int32_t>(
        std::clamp<int64_t>(value, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
}

inline Fixed FixMul(Fixed a, Fixed b)
{
    return PinTo32Bits((int64_t{a} * b + 0x8000) >> 16);
}

inline Fraction FracMul(int32_t a, Fraction b)
{
    return PinTo32Bits((int64_t{a} * b + 0x2000'0000) >> 30);
}

// The same for products that are known to fit: twice as quick.
inline Fixed FixMulInRange(Fixed a, Fixed b)
{
    return static_cast<Fixed>((int64_t{a} * b + 0x8000) >> 16);
}

inline Fraction FracMulInRange(int32_t a, Fraction b)
{
    return static_cast<Fraction>((int64_t{a} * b + 0x2000'0000) >> 30);
}

}  // namespace Project
