#pragma once
// The run-length code of bytes that image files share.

#include <cstddef>
#include <cstdint>
#include <span>

namespace Velmar {

// Answers the length of the code: at most one byte more than the source for every 128 bytes begun.
size_t PackBitsEncode(std::span<const uint8_t> source, uint8_t* out);

// Fills the output, or as much of it as the source has, and answers how many bytes of the source that took.
size_t PackBitsDecode(std::span<const uint8_t> source, std::span<uint8_t> out);

}  // namespace Velmar
