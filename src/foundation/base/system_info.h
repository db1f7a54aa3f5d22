#pragma once
// Which system the module runs on.

#include <cstdint>

namespace Velmar {

bool IsOSVersionAtLeast(uint16_t major, uint16_t minor, uint16_t servicePack);

inline bool IsOSAtLeast6_0()
{
    return IsOSVersionAtLeast(6, 0, 0);
}
inline bool IsOSAtLeast6_1()
{
    return IsOSVersionAtLeast(6, 1, 0);
}

}  // namespace Velmar
