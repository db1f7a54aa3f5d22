#pragma once
// What brushes and pens have in common: the paint itself.

#include "drawing/paint/bitmap_handle.h"
#include "drawing/paint/colour.h"

#include <cstdint>

namespace Velmar {

// How paint and what it covers are combined.
enum TransferMode : int32_t {
    kTransfer_Copy = 0,
    kTransfer_Or = 1,
    kTransfer_Invert = 2,  // inverts what a black pattern covers
    kTransfer_Clear = 3,
    kTransfer_CopyInverse = 4,
    kTransfer_Xor = 6,
};

// Eight rows of eight pixels from the top, the highest bit at the left. Set bits have the paint's colour, the
// others its background colour.
struct PaintPattern {
    uint32_t upper = 0xFFFFFFFF;
    uint32_t lower = 0xFFFFFFFF;

    bool IsSolid() const { return (upper & lower) == 0xFFFFFFFF; }
    friend bool operator==(const PaintPattern&, const PaintPattern&) = default;
};

// What a paint sets in a device context beside its own object. Patterns of one bit a pixel take their colours
// from here.
struct PaintLook {
    COLORREF textColour;
    COLORREF backgroundColour;
    int rasterOperation;

    void ApplyTo(HDC dc) const;
};

struct Paint {
    uint32_t colour = kColour_Black;
    uint32_t background = kColour_White;
    PaintPattern pattern;
    CBitmapHandle bitmap;  // takes the place of the pattern
    TransferMode mode = kTransfer_Copy;

    bool HasOneBitPattern() const { return !bitmap && !pattern.IsSolid(); }
    bool IsSolid() const { return !bitmap && pattern.IsSolid(); }

    PaintLook GetLook() const;
    // A paint whose pattern can't be made is solid.
    CGdiBrush MakeBrush() const;
    CGdiPen MakeSolidPen(int width) const;    // with square ends
    CGdiPen MakePatternPen(int width) const;  // the same in the paint's pattern

    friend bool operator==(const Paint&, const Paint&) = default;
};

}  // namespace Velmar
