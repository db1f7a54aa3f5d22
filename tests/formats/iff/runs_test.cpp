#include "formats/iff/byte_runs.h"
#include "formats/iff/tiles.h"

#include <gtest/gtest.h>

#include <random>

using namespace Project;

namespace {

using Bytes = std::vector<uint8_t>;

Bytes PackRow(const Bytes& row)
{
    Bytes packed(AIFFLargestPackedRow(row.size()));
    packed.resize(AIFFPackByteRun1(row.data(), row.size(), packed.data()) - packed.data());
    return packed;
}

Bytes PackPlane(const Bytes& plane)
{
    Bytes packed(2 * plane.size());
    packed.resize(AIFFPackTileRuns(plane.data(), plane.size(), packed.data()) - packed.data());
    return packed;
}

Bytes operator+(Bytes first, const Bytes& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace

TEST(AIFFByteRuns, PackAsTheySay)
{
    const struct {
        Bytes row;
        Bytes packed;
    } cases[] = {
        {{9}, {0, 9}},
        {{5, 5, 5, 5}, {0xFE, 5, 0, 5}},  // the last byte never belongs to a run
        {{1, 2, 2, 2, 2, 3}, {0, 1, 0xFD, 2, 0, 3}},
        {{1, 2, 2, 3, 4, 5}, {2, 1, 2, 2, 2, 3, 4, 5}},
        {Bytes(128, 7) + Bytes{8}, {0x81, 7, 0, 8}},
        {Bytes(130, 7) + Bytes{8}, {0x81, 7, 2, 7, 7, 8}},  // other programs take 0x80 for nothing
    };
    for (const auto& c : cases)
        EXPECT_EQ(PackRow(c.row), c.packed) << testing::PrintToString(c.row);
}

TEST(AIFFTileRuns, PackAsTheySay)
{
    const struct {
        Bytes plane;
        Bytes packed;
    } cases[] = {
        {{9}, {0, 9}},
        {{1, 2, 3, 3}, {1, 1, 2, 0x81, 3}},
        {{3, 3, 1, 2}, {0x81, 3, 1, 1, 2}},
        {Bytes(300, 6), {0xFF, 6, 0xFF, 6, 0xAB, 6}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(PackPlane(c.plane), c.packed) << testing::PrintToString(c.plane);
}

// Runs of any length, next to single bytes: none is lost, none needs more room than there is.
TEST(AIFFTileRuns, EveryPlaneComesBack)
{
    std::mt19937 random;
    for (size_t bytes = 1; bytes < 1000; ++bytes) {
        Bytes plane(bytes);
        const uint32_t variety = random() % 6 + 1;
        for (size_t i = 0; i < bytes; ++i)
            plane[i] = i && random() % variety ? plane[i - 1] : static_cast<uint8_t>(random());
        const Bytes packed = PackPlane(plane);
        Bytes unpacked(bytes);
        EXPECT_TRUE(AIFFUnpackTileRuns(packed.data(), packed.size(), unpacked.data(), bytes));
        EXPECT_EQ(unpacked, plane);
        EXPECT_FALSE(AIFFUnpackTileRuns(packed.data(), packed.size() - 1, unpacked.data(), bytes));
        EXPECT_LE(PackRow(plane).size(), static_cast<size_t>(AIFFLargestPackedRow(bytes)));
    }
}
