#include "dialogs/preview/preview_record.h"

#include "filters/common/preview.h"

#include <gtest/gtest.h>

using namespace Project;

TEST(PreviewMemory, IsAddedWhenTheHostHasSome)
{
    constexpr int32_t kPlanePair = 2 * 1014 * 1014;
    FilterRecord record = {};
    record.imageMode = kMode_RGBColor;
    record.planes = 3;
    record.maxSpace = 1000;
    record.bufferSpace = 1000;
    EXPECT_EQ(ReservePreviewMemory(record), kNoError);
    EXPECT_EQ(record.bufferSpace, 1000 + 100'000 + 3 * kPlanePair);
    EXPECT_EQ(ReservePreviewMemory(record), kOutOfMemory);

    record.inLayerPlanes = 3;
    record.inTransparencyMask = 1;
    record.inLayerMasks = 1;
    EXPECT_EQ(PreviewMemoryNeed(record), 5 * kPlanePair + 16);
    record.isFloating = true;
    EXPECT_EQ(PreviewMemoryNeed(record), 3 * kPlanePair);
}

TEST(PreviewMemory, ProxiesFitTheirSize)
{
    const struct {
        Rect16 area;
        double scale;
        int32_t factor;
        Rect16 reduced;
    } cases[] = {
        {{0, 0, 100, 200}, 1, 1, {0, 0, 100, 200}},    {{0, 0, 100, 201}, 1, 2, {0, 0, 50, 101}},
        {{5, 7, 605, 607}, 1, 5, {1, 1, 121, 122}},    {{0, 0, 149, 399}, 2, 1, {0, 0, 149, 399}},
        {{0, 0, 150, 200}, 1.75, 1, {0, 0, 150, 200}},
    };
    for (const auto& c : cases) {
        Rect16 reduced;
        Fixed rate;
        ChooseProxyFactor(c.area, reduced, rate, c.scale, 200, 150);
        EXPECT_EQ(rate, c.factor * kFixedOne);
        EXPECT_EQ(reduced.top, c.reduced.top);
        EXPECT_EQ(reduced.left, c.reduced.left);
        EXPECT_EQ(reduced.bottom, c.reduced.bottom);
        EXPECT_EQ(reduced.right, c.reduced.right);
    }
}
