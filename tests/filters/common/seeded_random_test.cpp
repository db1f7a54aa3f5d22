#include "filters/common/seeded_random.h"

#include <gtest/gtest.h>

using namespace Project;

TEST(SeededRandom, DrawsTheSequenceThatRecordedSeedsStandFor)
{
    const struct {
        uint32_t seed;
        int32_t first[3];
    } cases[] = {
        {1, {41, 18467, 6334}},
        {0, {38, 7719, 21238}},
        {0xFFFF'FFFF, {35, 29739, 3374}},
    };
    for (const auto& c : cases) {
        SeededRandom random(c.seed);
        for (const int32_t expected : c.first)
            EXPECT_EQ(random.Next(), expected) << c.seed;
    }
}
