#include "host/callbacks/numbers.h"

#include "foundation/base/vector_kernel.h"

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

RandomSequence s_moduleSequence;

}  // namespace

void LoadHypotTable(uint16_t* table)
{
    std::copy(kHypotTable.begin(), kHypotTable.end(), table);
}

RandomSequence::RandomSequence(int32_t seed)
    : m_state(seed < 1 || seed >= kModulus ? 1 : seed)
{
}

void RandomSequence::Next(int16_t* numbers, int32_t count)
{
    // Number i depends on the state alone: it is the state times the factor's power i + 1.
    constexpr int32_t mostAtOnce = 64;
    static constexpr auto powers = [] {
        std::array<uint32_t, mostAtOnce> result = {kFactor};
        for (int32_t i = 1; i < mostAtOnce; ++i)
            result[i] = static_cast<uint32_t>(uint64_t{kFactor} * result[i - 1] % kModulus);
        return result;
    }();
    while (count > 0) {
        const int32_t drawn = std::min(count, mostAtOnce);
        RunVectorKernel([=, state = static_cast<uint32_t>(m_state)]() VECTOR_KERNEL {
            for (int32_t i = 0; i < drawn; ++i) {
                const uint64_t product = uint64_t{powers[i]} * state;
                const uint32_t sum =
                    static_cast<uint32_t>(product & kModulus) + static_cast<uint32_t>(product >> 31);
                const uint32_t next = std::min(sum, sum - kModulus);
                numbers[i] = static_cast<int16_t>((next - 1) % 65534 - 32767);
            }
        });
        m_state = static_cast<int32_t>(uint64_t{powers[drawn - 1]} * m_state % kModulus);
        numbers += drawn;
        count -= drawn;
    }
}

void RandomSequence::Skip(int64_t count)
{
    for (int64_t power = kFactor; count > 0; count /= 2) {
        if (count % 2)
            m_state = static_cast<int32_t>(power * m_state % kModulus);
        power = power * power % kModulus;
    }
}

void RandomSeed(int32_t seed)
{
    s_moduleSequence = RandomSequence(seed);
}

int16_t RandomNext()
{
    return s_moduleSequence.Next();
}
