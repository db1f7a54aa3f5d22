#include "drawing/port/memory_port.h"

#include <gtest/gtest.h>

namespace Velmar {

namespace {

const CBrush kBlack(kColour_Black);

TEST(PortShapes, RoundRectanglesFromTheOrigin)
{
    const struct {
        double scale;
        CPointD origin;
        CRectD rect;
        CRectI pixels;
    } cases[] = {
        {1, {0, 0}, {0.4, 0.4, 10.4, 10.4}, {{0, 0, 10, 10}}},
        {1.5, {0, 0}, {0.4, 0.4, 10.4, 10.4}, {{1, 1, 16, 16}}},
        {2, {0, 0}, {1, 2, 3, 4}, {{2, 4, 6, 8}}},
        {1, {-5, -3}, {0, 0, 4, 4}, {{5, 3, 9, 7}}},
        {1.5, {-3, 0}, {1, 1, 2, 2}, {{6, 2, 8, 3}}},
        {2, {0.5, 0.5}, {1, 1, 2, 2}, {{1, 1, 3, 3}}},
    };
    for (const auto& c : cases) {
        MemoryPort port(c.scale);
        port.SetOrigin(c.origin);
        port.DrawRect(c.rect, &kBlack);
        EXPECT_EQ(port.GetInk(), c.pixels);
        port.Clear();
        port.DrawRegion(CBRVRegion(c.rect), &kBlack);
        EXPECT_EQ(port.GetInk(), c.pixels);
        port.Clear();
        port.DrawRect(c.rect, nullptr, nullptr, &kBlack);
        EXPECT_EQ(port.GetInk(), c.pixels);
    }
}

}  // namespace

}  // namespace Velmar
