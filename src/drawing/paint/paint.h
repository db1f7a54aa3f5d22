#pragma once
// What brushes and pens have in common. Colours are 0x00RRGGBB.

#include "drawing/paint/bitmap_handle.h"

#include <cstdint>

namespace Velmar {

constexpr uint32_t kColour_Black = 0x000000;
constexpr uint32_t kColour_White = 0xFFFFFF;

// How paint and what it covers are combined.
enum TransferMode : int32_t {
    kTransfer_Copy = 0,
    kTransfer_Invert = 2,  // inverts what a black pattern covers
};

// Eight rows of eight pixels from the top, the highest bit at the left. Set bits have the paint's colour, the
// others its background colour.
struct PaintPattern {
    uint32_t upper = 0xFFFFFFFF;
    uint32_t lower = 0xFFFFFFFF;

    bool IsSolid() const { return (upper & lower) == 0xFFFFFFFF; }
    friend bool operator==(const PaintPattern&, const PaintPattern&) = default;
};

// What a paint sets in a device context beside its own object.
struct PaintLook {
    COLORREF textColour = 0;
    COLORREF backgroundColour = 0;
    int rasterOperation = R2_COPYPEN;
    int backgroundMode = OPAQUE;
    bool hasPattern = false;  // of one bit a pixel, which takes its colours from the two above
};

}  // namespace Velmar
