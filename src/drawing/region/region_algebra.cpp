/*
 * Does set operations on areas made of integer boxes by sweeping over two of them at once. Boxes
 * are kept in bands from top to bottom; those of a band share top and bottom and run from left to
 * right without touching, and bands that touch differ in their x edges. Equal areas therefore have
 * equal lists. Combine cuts both areas into rows in which neither changes, AppendBand merges one
 * row, and JoinWithBandAbove keeps the bands as few as possible. The sweep counts on this order,
 * so unsorted boxes have to enter through RegionFromBoxes.
 */
#include "drawing/region/region_algebra.h"

#include <algorithm>
#include <limits>
#include <span>

namespace Velmar {

namespace {

using Boxes = std::span<const RegionBox>;

// Any two of these can be added.
constexpr int64_t kFarthest = std::numeric_limits<int64_t>::max() / 2;
constexpr int64_t kNearest = -kFarthest;

// Walks a region's bands from the top down.
class BandReader {
public:
    // The reader holds views into the region's boxes, so the region must outlive it and stay
    // unchanged meanwhile.
    explicit BandReader(const BoxRegion& region)
        : m_boxes(region.boxes)
    {
        FindBand();
    }

    bool IsAtEnd() const { return m_boxes.empty(); }
    // Gives nothing while y is still above the band, as in a gap between two bands.
    Boxes GetBoxesAt(int64_t y) const { return !IsAtEnd() && m_boxes[0].y1 <= y ? m_band : Boxes(); }
    // The next row below y where the region looks different.
    int64_t GetNextEdge(int64_t y) const
    {
        if (IsAtEnd())
            return kFarthest;
        // Above the band its top comes next, within it its bottom. At the end, kFarthest lets the
        // other region's edge win the minimum in Combine.
        return m_boxes[0].y1 > y ? m_boxes[0].y1 : m_boxes[0].y2;
    }
    void MoveTo(int64_t y)
    {
        // Passes one band at most. That is enough, as Combine steps to the nearest edge of either
        // region and can't jump over a band.
        if (IsAtEnd() || m_boxes[0].y2 > y)
            return;
        m_boxes = m_boxes.subspan(m_band.size());
        FindBand();
    }

private:
    void FindBand()
    {
        size_t count = 0;
        while (count < m_boxes.size() && m_boxes[count].y1 == m_boxes[0].y1)
            ++count;
        m_band = m_boxes.first(count);
    }

    Boxes m_boxes;  // from the current band on
    Boxes m_band;
};

// Walks the left and right edges of one band's boxes.
class EdgeReader {
public:
    explicit EdgeReader(Boxes band)
        : m_band(band)
    {
    }

    bool IsAtEnd() const { return m_next == 2 * m_band.size(); }
    bool IsInside() const { return m_next % 2 != 0; }
    int64_t GetNextEdge() const
    {
        if (IsAtEnd())
            return kFarthest;
        const RegionBox& box = m_band[m_next / 2];
        return IsInside() ? box.x2 : box.x1;
    }
    void MoveTo(int64_t x)
    {
        // One step is enough because the boxes of a band don't touch. Without the test for the
        // end, a real edge of the other band at kFarthest would be counted here as well.
        if (!IsAtEnd() && GetNextEdge() == x)
            ++m_next;
    }

private:
    Boxes m_band;
    // Counts the edges passed, two to a box: when it is even a left edge comes next, when it is
    // odd a right one. With boxes 0 to 10 and 20 to 30, a 3 stands inside the second one, with 30
    // ahead.
    size_t m_next = 0;
};

// Keeps decides for every place, from whether a and b cover it, whether the result does.
template <class Keeps>
void AppendBand(std::vector<RegionBox>& boxes, Boxes a, Boxes b, int64_t top, int64_t bottom, Keeps keeps)
{
    EdgeReader inA(a), inB(b);
    // Keeps must answer false where neither a nor b is; otherwise the last box would stay open and
    // be lost.
    bool isInside = false;
    int64_t left = 0;
    while (!inA.IsAtEnd() || !inB.IsAtEnd()) {
        // Both readers pass x before keeps is asked, so the union of 0 to 10 and 10 to 20 sees no
        // gap at 10 and gives one box from 0 to 20.
        const int64_t x = std::min(inA.GetNextEdge(), inB.GetNextEdge());
        inA.MoveTo(x);
        inB.MoveTo(x);
        if (keeps(inA.IsInside(), inB.IsInside()) == isInside)
            continue;
        isInside = !isInside;
        if (isInside)
            left = x;
        else
            boxes.push_back({left, x, top, bottom});
    }
}

// Joins the band that starts at the index with the one above it when they look the same and touch.
size_t JoinWithBandAbove(std::vector<RegionBox>& boxes, size_t above, size_t band)
{
    const size_t count = boxes.size() - band;
    // An empty row adds no band. The bands before and after it stay apart because their edges
    // don't meet.
    if (count == 0)
        return above;
    const auto hasSameEdges = [](const RegionBox& a, const RegionBox& b) {
        return a.x1 == b.x1 && a.x2 == b.x2;
    };
    const auto start = boxes.begin() + static_cast<ptrdiff_t>(band);
    const auto startAbove = boxes.begin() + static_cast<ptrdiff_t>(above);
    // For the first band both indices are 0, so the counts differ and nothing is joined.
    if (band - above != count || startAbove->y2 != start->y1 ||
        !std::equal(startAbove, start, start, hasSameEdges))
        return band;
    // Rows 0 to 5 and 5 to 9 with the same x edges become one from 0 to 9. Returning its index
    // lets the next row join it, too.
    for (auto box = startAbove; box != start; ++box)
        box->y2 = start->y2;
    boxes.resize(band);
    return above;
}

RegionBox FindExtents(const std::vector<RegionBox>& boxes)
{
    if (boxes.empty())
        return {};
    // The order of the bands gives top and bottom from the first and the last box; left and right
    // have to be searched for.
    RegionBox extents = {kFarthest, kNearest, boxes.front().y1, boxes.back().y2};
    for (const RegionBox& box : boxes) {
        extents.x1 = std::min(extents.x1, box.x1);
        extents.x2 = std::max(extents.x2, box.x2);
    }
    return extents;
}

template <class Keeps>
BoxRegion Combine(const BoxRegion& a, const BoxRegion& b, Keeps keeps)
{
    BoxRegion result;
    result.boxes.reserve(a.boxes.size() + b.boxes.size());
    size_t lastBand = 0;
    BandReader inA(a), inB(b);
    // The first step normally covers the space above both regions and adds nothing. For rows 0 to
    // 10 and 5 to 15, the steps after it are 0 to 5, 5 to 10 and 10 to 15.
    int64_t top = kNearest;
    while (!inA.IsAtEnd() || !inB.IsAtEnd()) {
        const int64_t bottom = std::min(inA.GetNextEdge(top), inB.GetNextEdge(top));
        const size_t band = result.boxes.size();
        AppendBand(result.boxes, inA.GetBoxesAt(top), inB.GetBoxesAt(top), top, bottom, keeps);
        lastBand = JoinWithBandAbove(result.boxes, lastBand, band);
        inA.MoveTo(bottom);
        inB.MoveTo(bottom);
        top = bottom;
    }
    result.extents = FindExtents(result.boxes);
    return result;
}

BoxRegion UniteBoxes(Boxes boxes)
{
    if (boxes.empty())
        return {};
    if (boxes.size() == 1)
        return boxes[0].IsEmpty() ? BoxRegion() : BoxRegion{{boxes[0]}, boxes[0]};
    // Halving takes a box through about log2(n) unions, three for 8 boxes, instead of adding one
    // after the other to a growing region. Both halves come back as ordered bands, whatever order
    // or overlaps the boxes had.
    const size_t half = boxes.size() / 2;
    return RegionUnion(UniteBoxes(boxes.first(half)), UniteBoxes(boxes.subspan(half)));
}

int64_t MoveEdge(int64_t edge, int64_t distance)
{
    // Edges stop at the limits, which keeps them in the range where sums can't overflow.
    return std::clamp(edge + distance, kNearest, kFarthest);
}

RegionBox GrowBox(const RegionBox& box, int64_t dx, int64_t dy)
{
    return {MoveEdge(box.x1, -dx), MoveEdge(box.x2, dx), MoveEdge(box.y1, -dy), MoveEdge(box.y2, dy)};
}

BoxRegion Grow(const BoxRegion& region, int64_t dx, int64_t dy)
{
    // Boxes can grow one by one because their union is taken afterwards. Negative distances suit a
    // single box only: shrinking neighbours separately would tear gaps between them.
    std::vector<RegionBox> boxes;
    boxes.reserve(region.boxes.size());
    for (const RegionBox& box : region.boxes)
        boxes.push_back(GrowBox(box, dx, dy));
    return RegionFromBoxes(boxes);
}

// Takes away what lies too near to the outside.
BoxRegion Erode(const BoxRegion& region, int64_t dx, int64_t dy)
{
    if (region.boxes.size() <= 1)
        return Grow(region, -dx, -dy);
    // The outside is grown into the region and taken away. For boxes 0 to 10 and 20 to 30 in one
    // band and dx = 2, the outside is -2 to 0, 10 to 20 and 30 to 32. Grown, it covers -4 to 2, 8
    // to 22 and 28 to 34, which leaves 2 to 8 and 22 to 28.
    const BoxRegion surroundings = RegionFromBoxes({GrowBox(region.extents, dx, dy)});
    return RegionSubtract(region, Grow(RegionSubtract(surroundings, region), dx, dy));
}

}  // namespace

BoxRegion RegionFromBoxes(const std::vector<RegionBox>& boxes)
{
    return UniteBoxes(boxes);
}

BoxRegion RegionIntersect(const BoxRegion& a, const BoxRegion& b)
{
    if (!a.extents.Overlaps(b.extents))
        return {};
    return Combine(a, b, [](bool inA, bool inB) { return inA && inB; });
}

BoxRegion RegionUnion(const BoxRegion& a, const BoxRegion& b)
{
    const auto covers = [](const BoxRegion& region, const BoxRegion& other) {
        // Extents prove the covering only for a region of one box; several boxes leave places free
        // within theirs.
        return other.boxes.empty() || (region.boxes.size() == 1 && region.extents.Contains(other.extents));
    };
    if (covers(a, b))
        return a;
    if (covers(b, a))
        return b;
    return Combine(a, b, [](bool inA, bool inB) { return inA || inB; });
}

BoxRegion RegionSubtract(const BoxRegion& a, const BoxRegion& b)
{
    if (!a.extents.Overlaps(b.extents))
        return a;
    return Combine(a, b, [](bool inA, bool inB) { return inA && !inB; });
}

BoxRegion RegionXor(const BoxRegion& a, const BoxRegion& b)
{
    return Combine(a, b, [](bool inA, bool inB) { return inA != inB; });
}

void RegionOffset(BoxRegion& region, int64_t dx, int64_t dy)
{
    const RegionBox extents = region.extents;
    // The distance is cut for the whole region and not box by box, so the shape survives at the
    // limit: 10 parts before kFarthest, a move of 50 becomes 10. Moving all boxes alike also keeps
    // the bands in order.
    const int64_t moveX = std::clamp(dx, kNearest - extents.x1, kFarthest - extents.x2);
    const int64_t moveY = std::clamp(dy, kNearest - extents.y1, kFarthest - extents.y2);
    const auto move = [&](RegionBox& box) {
        box = {MoveEdge(box.x1, moveX), MoveEdge(box.x2, moveX), MoveEdge(box.y1, moveY),
               MoveEdge(box.y2, moveY)};
    };
    std::for_each(region.boxes.begin(), region.boxes.end(), move);
    // An empty region keeps its zero extents and so stays equal to other empty ones.
    if (!region.boxes.empty())
        move(region.extents);
}

void RegionShrink(BoxRegion& region, int64_t dx, int64_t dy)
{
    // The axes are handled one after the other, the second starting from the result of the first.
    // A negative distance turns its sign and grows the region.
    if (dx != 0)
        region = dx > 0 ? Erode(region, dx, 0) : Grow(region, -dx, 0);
    if (dy != 0)
        region = dy > 0 ? Erode(region, 0, dy) : Grow(region, 0, -dy);
}

bool RegionContainsPoint(const BoxRegion& region, int64_t x, int64_t y)
{
    return std::any_of(region.boxes.begin(), region.boxes.end(), [&](const RegionBox& box) {
        // A box from 0 to 10 contains 0 but not 10, so a point on an edge that two boxes share
        // belongs to just one of them.
        return box.x1 <= x && x < box.x2 && box.y1 <= y && y < box.y2;
    });
}

bool RegionOverlapsBox(const BoxRegion& region, const RegionBox& box)
{
    return std::any_of(region.boxes.begin(), region.boxes.end(),
                       [&](const RegionBox& other) { return other.Overlaps(box); });
}

}  // namespace Velmar
