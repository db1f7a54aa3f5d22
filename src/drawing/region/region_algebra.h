#pragma once
// Areas of the integer plane as lists of boxes in bands: sorted from the top down and, within a band, from
// the left; neither overlapping nor touching in their band; equal neighbouring bands joined. So equal areas
// have equal lists.

#include <cstdint>
#include <vector>

namespace Velmar {

// Its left and top edges are inside, its right and bottom edges outside.
struct RegionBox {
    int32_t x1 = 0;
    int32_t x2 = 0;
    int32_t y1 = 0;
    int32_t y2 = 0;

    friend bool operator==(const RegionBox&, const RegionBox&) = default;
};

struct BoxRegion {
    std::vector<RegionBox> boxes;
    RegionBox extents;  // around all boxes; zeros when there is none

    friend bool operator==(const BoxRegion&, const BoxRegion&) = default;
};

}  // namespace Velmar
