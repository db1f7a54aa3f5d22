#pragma once
// What all PNG files have in common, whatever their pixels: rows are filtered before they are compressed, and
// interlaced pictures come in seven passes.

#include <cstddef>
#include <cstdint>

namespace Velmar {

// A pass has every so many pixels, from the origin on.
struct PNGPass {
    int32_t xOrigin;
    int32_t yOrigin;
    int32_t xStep;
    int32_t yStep;

    constexpr uint32_t GetWidth(uint32_t imageWidth) const
    {
        return (imageWidth + xStep - 1 - xOrigin) / xStep;
    }
    constexpr uint32_t GetHeight(uint32_t imageHeight) const
    {
        return (imageHeight + yStep - 1 - yOrigin) / yStep;
    }
};

constexpr int kPNGPassCount = 7;
constexpr PNGPass kPNGPasses[kPNGPassCount] = {
    {0, 0, 8, 8}, {4, 0, 8, 8}, {0, 4, 4, 8}, {2, 0, 4, 4}, {0, 2, 2, 4}, {1, 0, 2, 2}, {0, 1, 1, 2},
};

// A filter leaves of each byte what differs from a prediction.
enum PNGFilter : uint8_t {
    kPNGFilter_None,
    kPNGFilter_Sub,      // from the pixel to the left
    kPNGFilter_Up,       // from the pixel above
    kPNGFilter_Average,  // of both
    kPNGFilter_Paeth,    // from the nearest of left, above and above-left to left + above - above-left
};

// Undoes a row's filter; an unknown one changes nothing. The row before is complete, or zeros for the first.
// Pixels have 1, 2, 3, 4, 6 or 8 bytes; smaller ones count as bytes.
void ReconstructPNGRow(uint8_t filter, uint8_t* row, const uint8_t* previous, size_t size, size_t pixelBytes);

}  // namespace Velmar
