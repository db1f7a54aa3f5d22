#include "host/callbacks/numbers.h"

#include <array>

namespace {

// 16384 * sqrt(1 + (i / 256)^2), rounded, is 64 * sqrt(65536 + i * i), rounded.
consteval std::array<uint16_t, kHypotEntries> MakeHypotTable()
{
    std::array<uint16_t, kHypotEntries> table = {};
    uint64_t value = 16384;
    for (uint64_t i = 0; i < kHypotEntries; ++i) {
        while ((2 * value + 1) * (2 * value + 1) <= 4 * 4096 * (65536 + i * i))
            ++value;
        table[i] = static_cast<uint16_t>(value);
    }
    return table;
}

constexpr std::array<uint16_t, kHypotEntries> kHypotTable = MakeHypotTable();
static_assert(kHypotTable[0] == 16384 && kHypotTable[128] == 18318 && kHypotTable[256] == 23170);

constexpr int32_t kModulus = 0x7FFFFFFF;

int32_t seed = 1;

}  // namespace

void LoadHypotTable(uint16_t* table)
{
    std::copy(kHypotTable.begin(), kHypotTable.end(), table);
}

void RandomSeed(int32_t newSeed)
{
    seed = newSeed < 1 || newSeed >= kModulus ? 1 : newSeed;
}

int16_t RandomNext()
{
    seed = static_cast<int32_t>(int64_t{16807} * seed % kModulus);
    return static_cast<int16_t>((seed - 1) % 65534 - 32767);
}
