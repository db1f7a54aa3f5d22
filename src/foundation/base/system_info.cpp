/*
 * Asks Windows whether its version is at least the given one.
 */
#include "foundation/base/system_info.h"

#include "foundation/base/platform.h"

#include <initializer_list>

namespace Velmar {

bool IsOSVersionAtLeast(uint16_t major, uint16_t minor, uint16_t servicePack)
{
    constexpr DWORD kParts = VER_MAJORVERSION | VER_MINORVERSION | VER_SERVICEPACKMAJOR;
    OSVERSIONINFOEXW version = {};
    version.dwOSVersionInfoSize = sizeof(version);
    version.dwMajorVersion = major;
    version.dwMinorVersion = minor;
    version.wServicePackMajor = servicePack;
    DWORDLONG conditions = 0;
    // Each part needs its own condition in the mask. The major number weighs most, so 10.0 passes
    // as at least 6.1 although its minor number is lower.
    for (DWORD part : {VER_MAJORVERSION, VER_MINORVERSION, VER_SERVICEPACKMAJOR})
        conditions = VerSetConditionMask(conditions, part, VER_GREATER_EQUAL);
    return VerifyVersionInfoW(&version, kParts, conditions);
}

}  // namespace Velmar
