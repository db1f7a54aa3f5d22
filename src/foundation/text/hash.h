#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>

namespace Velmar {

// The remainder of the bytes read as one big-endian number: the bucket of a name in a table of so many
// buckets.
inline uint32_t HashBytes(std::string_view bytes, uint32_t bucketCount)
{
    uint64_t hash = 0;
    // A division is slow, so there is one for four bytes.
    for (; bytes.size() >= 4; bytes.remove_prefix(4)) {
        uint32_t four;
        std::memcpy(&four, bytes.data(), sizeof four);
        hash = (hash << 32 | __builtin_bswap32(four)) % bucketCount;
    }
    for (const char byte : bytes)
        hash = (hash << 8 | static_cast<uint8_t>(byte)) % bucketCount;
    return static_cast<uint32_t>(hash);
}

}  // namespace Velmar
