#pragma once

#include <cstdint>

namespace Velmar {

// The number that stands for a registered name (see ident/identifiers.h); 0 is none.
struct CObjID {
    uint32_t value = 0;

    constexpr CObjID() = default;
    constexpr CObjID(uint32_t number)
        : value(number)
    {
    }
    constexpr operator uint32_t() const { return value; }
};

}  // namespace Velmar
