#include "drawing/region/region_algebra.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

using namespace Velmar;

namespace {

constexpr int kSide = 24;

// The same areas as a grid of places, the slow and certain way.
struct Grid {
    bool covered[kSide][kSide] = {};

    explicit Grid(const BoxRegion& region)
    {
        for (const RegionBox& box : region.boxes)
            for (int y = box.y1; y < box.y2; ++y)
                std::fill(covered[y] + box.x1, covered[y] + box.x2, true);
    }
    template <class Rule>
    explicit Grid(Rule rule)
    {
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                covered[y][x] = rule(x, y);
    }
    friend bool operator==(const Grid&, const Grid&) = default;
};

void ExpectTidy(const BoxRegion& region)
{
    const std::vector<RegionBox>& boxes = region.boxes;
    RegionBox extents = boxes.empty() ? RegionBox() : boxes[0];
    for (size_t i = 0; i < boxes.size(); ++i) {
        EXPECT_FALSE(boxes[i].IsEmpty());
        extents = {std::min(extents.x1, boxes[i].x1), std::max(extents.x2, boxes[i].x2),
                   std::min(extents.y1, boxes[i].y1), std::max(extents.y2, boxes[i].y2)};
        if (i == 0)
            continue;
        const bool isSameBand = boxes[i - 1].y1 == boxes[i].y1 && boxes[i - 1].y2 == boxes[i].y2;
        EXPECT_TRUE(isSameBand ? boxes[i - 1].x2 < boxes[i].x1 : boxes[i - 1].y2 <= boxes[i].y1);
    }
    EXPECT_EQ(region.extents, extents);
}

struct RandomRegions {
    std::mt19937 random{7};

    int Pick(int lowest, int highest) { return std::uniform_int_distribution(lowest, highest)(random); }
    BoxRegion Make()
    {
        std::vector<RegionBox> boxes(Pick(0, 6));
        for (RegionBox& box : boxes) {
            const int x = Pick(3, 18), y = Pick(3, 18);
            box = {x, Pick(x, 21), y, Pick(y, 21)};
        }
        return RegionFromBoxes(boxes);
    }
};

}  // namespace

TEST(RegionAlgebra, CombinesLikeSets)
{
    RandomRegions regions;
    for (int run = 0; run < 2000; ++run) {
        const BoxRegion a = regions.Make(), b = regions.Make();
        const Grid inA(a), inB(b);
        const auto check = [&](const BoxRegion& result, auto keeps) {
            ExpectTidy(result);
            const Grid expected([&](int x, int y) { return keeps(inA.covered[y][x], inB.covered[y][x]); });
            EXPECT_EQ(Grid(result), expected);
        };
        check(RegionIntersect(a, b), std::logical_and());
        check(RegionUnion(a, b), std::logical_or());
        check(RegionSubtract(a, b), std::greater());
        check(RegionXor(a, b), std::not_equal_to());
        // Equal areas have equal lists, whichever way they came about.
        EXPECT_EQ(RegionXor(a, b), RegionSubtract(RegionUnion(a, b), RegionIntersect(a, b)));
    }
}

TEST(RegionAlgebra, MovesEdgesInwardAndOutward)
{
    RandomRegions regions;
    for (int run = 0; run < 500; ++run) {
        const BoxRegion region = regions.Make();
        const Grid before(region);
        const int dx = regions.Pick(-3, 3), dy = regions.Pick(-3, 3);
        BoxRegion result = region;
        RegionShrink(result, dx, dy);
        ExpectTidy(result);

        // A place stays when all places that near are covered, or comes in when one of them is.
        const auto shrink = [](const Grid& grid, int x, int y, int distanceX, int distanceY) {
            bool all = true, any = false;
            for (int v = std::max(0, y - distanceY); v <= std::min(kSide - 1, y + distanceY); ++v)
                for (int u = std::max(0, x - distanceX); u <= std::min(kSide - 1, x + distanceX); ++u) {
                    all = all && grid.covered[v][u];
                    any = any || grid.covered[v][u];
                }
            return std::pair(all, any);
        };
        const Grid across([&](int x, int y) {
            const auto [all, any] = shrink(before, x, y, std::abs(dx), 0);
            return dx > 0 ? all : any;
        });
        const Grid expected([&](int x, int y) {
            const auto [all, any] = shrink(across, x, y, 0, std::abs(dy));
            return dy > 0 ? all : any;
        });
        EXPECT_EQ(Grid(result), expected) << dx << ", " << dy;
    }
}

TEST(RegionAlgebra, MovesNoFartherThanThePlane)
{
    BoxRegion region = RegionFromBoxes({{0, 10, 0, 10}, {20, 30, 0, 10}});
    constexpr int64_t farthest = INT64_MAX / 2;
    RegionOffset(region, farthest, -5);
    EXPECT_EQ(region.extents, (RegionBox{farthest - 30, farthest, -5, 5}));
    ExpectTidy(region);
}
