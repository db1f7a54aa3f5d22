#pragma once
// Between bit planes, in which each row has a bit for every pixel, the leftmost in the most significant bit,
// and pixels of whole bytes.

#include <cstdint>

namespace Project {

// One to eight planes fill, or come from, one byte of each pixel; the first plane is its lowest bit. A
// plane's row ends on a whole byte at least.
struct AIFFPixelBytes {
    uint8_t* first;
    int32_t step;
    int32_t width;
};
void AIFFPlanesToPixels(const uint8_t* planes, int64_t planeRowBytes, int32_t planeCount,
                        const AIFFPixelBytes& pixels);
void AIFFPixelsToPlanes(const AIFFPixelBytes& pixels, uint8_t* planes, int64_t planeRowBytes,
                        int32_t planeCount);

// Each value of six bits either names one of sixteen colours or changes one part of the colour before it.
struct AIFFColorTable {
    const uint8_t* red;
    const uint8_t* green;
    const uint8_t* blue;
};
void AIFFExpandHoldAndModify(const uint8_t* values, int32_t width, const AIFFColorTable& colors,
                             uint8_t* pixels);

}  // namespace Project
