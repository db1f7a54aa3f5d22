#pragma once

#include <cstdint>
#include <string_view>

namespace Velmar {

// The remainder of the bytes read as one big-endian number: the bucket of a name in a table of so many
// buckets.
inline uint32_t HashBytes(std::string_view bytes, uint32_t bucketCount)
{
    uint32_t hash = 0;
    for (const char byte : bytes)
        hash = ((hash << 8) + static_cast<uint8_t>(byte)) % bucketCount;
    return hash;
}

}  // namespace Velmar
