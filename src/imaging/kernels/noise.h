#pragma once
// Kernels that throw dice, for 8-bit samples. They go on from a seed of the caller's, or from the one that
// all share, and leave the next one there: the same seed gives the same pixels. A source may be the
// destination itself.

#include "imaging/kernels/random.h"
#include "imaging/pixmap/pixel_buffer.h"

#include <cstdint>

namespace Velmar {

// Adds about as much to the samples as it takes away; the amount, up to 10922, scales the spread.
void PixAddNoise(const CPixelBuffer& destination, const CPixelBuffer& source, uint32_t amount,
                 uint32_t& seed = PixRandomSeed);

// Gives threshold out of 32768 pixels the colour, a byte for each plane.
void PixDissolve(const CPixelBuffer& destination, const CPixelBuffer& source, const uint8_t* colour,
                 int32_t threshold, uint32_t& seed = PixRandomSeed);
// Gives them the second colour, and all others the first.
void PixDissolveTwoColours(const CPixelBuffer& buffer, const uint8_t* first, const uint8_t* second,
                           int32_t threshold, uint32_t& seed = PixRandomSeed);

void PixRandomFill(const CPixelBuffer& buffer, uint32_t& seed = PixRandomSeed);

}  // namespace Velmar
