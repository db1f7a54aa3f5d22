#include "foundation/stream/pack_bits.h"

#include <gtest/gtest.h>
#include <vector>

using namespace Velmar;

using Bytes = std::vector<uint8_t>;

namespace {

Bytes Encode(const Bytes& plain)
{
    Bytes packed(plain.size() + plain.size() / 128 + 1);
    packed.resize(PackBitsEncode(plain, packed.data()));
    return packed;
}

}  // namespace

TEST(PackBits, CodesRunsAndLiterals)
{
    struct {
        Bytes plain;
        Bytes packed;
    } cases[] = {
        {{}, {}},
        {{'A', 'A', 'A', 'a', 'b', 'c'}, {0xFE, 'A', 2, 'a', 'b', 'c'}},
        {{1, 1}, {0xFF, 1}},
        {{1, 1, 2}, {2, 1, 1, 2}},
        {Bytes(130, 7), {0x81, 7, 0xFF, 7}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Encode(c.plain), c.packed);
        Bytes unpacked(c.plain.size());
        EXPECT_EQ(PackBitsDecode(c.packed, unpacked), c.packed.size());
        EXPECT_EQ(unpacked, c.plain);
    }

    Bytes noise;
    for (uint32_t i = 0, seed = 1; i < 5000; ++i, seed = seed * 1103515245 + 12345)
        noise.push_back(seed >> 30);
    Bytes unpacked(noise.size());
    PackBitsDecode(Encode(noise), unpacked);
    EXPECT_EQ(unpacked, noise);
}

TEST(PackBits, StayWithinBothBuffers)
{
    struct {
        Bytes packed;
        Bytes plain;
        size_t used;
    } cases[] = {
        {{0x80, 0xFE, 7}, {7, 7, 7, 0}, 3},
        {{5, 1, 2}, {1, 2, 0, 0}, 3},
        {{0xFE}, {0, 0, 0, 0}, 1},
    };
    for (const auto& c : cases) {
        Bytes unpacked(4);
        EXPECT_EQ(PackBitsDecode(c.packed, unpacked), c.used);
        EXPECT_EQ(unpacked, c.plain);
    }
    Bytes two(3, 9);
    PackBitsDecode(Bytes{0xF0, 7}, std::span(two).first(2));
    EXPECT_EQ(two, (Bytes{7, 7, 9}));
}
