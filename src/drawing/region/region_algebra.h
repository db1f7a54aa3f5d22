#pragma once
// Areas of the integer plane as lists of boxes in bands: sorted from the top down and, within a band, from
// the left; neither overlapping nor touching in their band; equal neighbouring bands joined. So equal areas
// have equal lists.

#include <cstdint>
#include <vector>

namespace Velmar {

// Its left and top edges are inside, its right and bottom edges outside.
struct RegionBox {
    int64_t x1 = 0;
    int64_t x2 = 0;
    int64_t y1 = 0;
    int64_t y2 = 0;

    bool IsEmpty() const { return x1 >= x2 || y1 >= y2; }
    bool Overlaps(const RegionBox& other) const
    {
        return x1 < other.x2 && other.x1 < x2 && y1 < other.y2 && other.y1 < y2;
    }
    bool Contains(const RegionBox& other) const
    {
        return x1 <= other.x1 && other.x2 <= x2 && y1 <= other.y1 && other.y2 <= y2;
    }
    friend bool operator==(const RegionBox&, const RegionBox&) = default;
};

struct BoxRegion {
    std::vector<RegionBox> boxes;
    RegionBox extents;  // around all boxes; zeros when there is none

    friend bool operator==(const BoxRegion&, const BoxRegion&) = default;
};

// The area that the boxes cover together. They may overlap; empty ones count for nothing.
BoxRegion RegionFromBoxes(const std::vector<RegionBox>& boxes);

BoxRegion RegionIntersect(const BoxRegion& a, const BoxRegion& b);
BoxRegion RegionUnion(const BoxRegion& a, const BoxRegion& b);
BoxRegion RegionSubtract(const BoxRegion& a, const BoxRegion& b);
BoxRegion RegionXor(const BoxRegion& a, const BoxRegion& b);

// Moves the area; it stops at the plane's border.
void RegionOffset(BoxRegion& region, int64_t dx, int64_t dy);
// Moves every edge inward, or outward for negative distances: first the left and right ones, then the others.
void RegionShrink(BoxRegion& region, int64_t dx, int64_t dy);

bool RegionContainsPoint(const BoxRegion& region, int64_t x, int64_t y);
bool RegionOverlapsBox(const BoxRegion& region, const RegionBox& box);

}  // namespace Velmar
