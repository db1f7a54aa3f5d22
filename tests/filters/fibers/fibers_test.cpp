#include "filters/fibers/pattern.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace StandIn;
using namespace Project;

namespace {

// The pattern step by step, as recorded pictures have it.
class PlainPattern {
public:
    PlainPattern(int32_t columns, int32_t variance, int32_t strength, uint32_t seed)
        : m_variance(variance)
        , m_strength(strength)
        , greys(columns + 1)
    {
        m_words[1] = seed;
        for (int32_t k = 1; k <= 30; ++k)
            m_words[k + 1] = m_words[k] * 1103515245 + 12345;
        for (int32_t i = 0; i < 310; ++i)
            m_words[(i + 3) % 31 + 1] += m_words[i % 31 + 1];
        const int32_t uniform = (((Next() & 0xFFFF) - 32767) * 255 + 12288) >> 15;
        int32_t a = Clamp(Gaussian() + std::abs(uniform));
        for (int32_t& grey : greys)
            grey = a = Clamp(a + Gaussian());
    }

    void NextRow()
    {
        const auto width = static_cast<int32_t>(greys.size()) - 1;
        greys[width] = Clamp(greys[width - 1] + Gaussian());
        int32_t carry = Clamp(greys[0] + Gaussian());
        for (int32_t k = 0; k < width; ++k) {
            const int32_t mean =
                (greys[k + 1] + 2 * m_strength * greys[k] + carry + m_strength + 1) / (2 * m_strength + 2);
            greys[k] = carry = Clamp(mean + Gaussian());
        }
    }

private:
    static int32_t Clamp(int32_t value) { return std::clamp(value, 0, 255); }

    int32_t Next()
    {
        m_words[m_front] += m_words[m_back];
        const int32_t number = static_cast<int32_t>(m_words[m_front]) >> 1;
        m_front = m_front % 30 + 1;
        m_back = m_back % 30 + 1;
        return number;
    }
    int32_t Gaussian()
    {
        const int32_t x = Next();
        const auto cosine = static_cast<int32_t>(256 * std::cos((x >> 8 & 255) * std::acos(-1.0) / 128));
        const auto radius =
            static_cast<int32_t>(256 * std::sqrt(-2 * std::log(((x & 255) + 1) / 256.0)) + 0.5);
        return (cosine * radius * m_variance + 24576) >> 16;
    }

    int32_t m_variance;
    int32_t m_strength;
    int32_t m_front = 3;
    int32_t m_back = 0;
    uint32_t m_words[32] = {};

public:
    std::vector<int32_t> greys;
};

template <typename Sample>
Sample Painted(uint8_t background, uint8_t foreground, uint8_t grey)
{
    Sample sample = 0;
    FibersPainter<Sample>({{background}, {foreground}}).PaintRow(&grey, 1, 1, &sample);
    return sample;
}

}  // namespace

TEST(FibersAlgorithm, RecordedSeedsGiveTheSamePatternForEver)
{
    const struct {
        int32_t variance;
        int32_t strength;
        uint32_t seed;
    } cases[] = {{16, 4, 42}, {64, 1, 0xFFFFFFFF}, {1, 64, 7}};
    for (const auto& [variance, strength, seed] : cases) {
        SCOPED_TRACE(testing::Message() << variance << ", " << strength << ", " << seed);
        PlainPattern plain(300, variance, strength, seed);
        FibersPattern pattern;
        ASSERT_EQ(pattern.Start(300, variance, strength, seed), kNoError);
        for (int32_t row = 0; row < 100; ++row) {
            plain.NextRow();
            const uint8_t* greys = pattern.NextRow();
            ASSERT_TRUE(std::equal(greys, greys + 300, plain.greys.begin())) << "row " << row;
        }
    }
}

TEST(FibersAlgorithm, GreysStandBetweenTheColours)
{
    EXPECT_EQ(Painted<uint8_t>(0, 255, 100), 100);
    EXPECT_EQ(Painted<uint8_t>(10, 200, 51), 48);
    EXPECT_EQ(Painted<uint8_t>(200, 10, 51), 162);
    EXPECT_EQ(Painted<uint8_t>(200, 10, 255), 10);
    EXPECT_EQ(Painted<uint16_t>(0, 255, 255), 32768);
    EXPECT_EQ(Painted<uint16_t>(0, 255, 128), 16448);
    EXPECT_FLOAT_EQ(Painted<float>(255, 0, 51), 0.8f);

    const uint8_t grey = 77;
    uint8_t samples[6] = {};
    FibersPainter<uint8_t>({}).PaintRow(&grey, 1, 6, samples);
    EXPECT_EQ(samples[3], 0);
    EXPECT_EQ(samples[4], grey);
    EXPECT_EQ(samples[5], grey);
}

TEST(Fibers, KeepsItsPromisesToTheHost)
{
    CheckFilter("Fibers", {{"Vrnc", 30}, {"Strg", 2}, {"RndS", 12}});
}

TEST(Fibers, ReadsNothingOfThePicture)
{
    const Script script = {{"Vrnc", 16}, {"Strg", 4}, {"RndS", 3}};
    Document first(MakePicture(50, 150, 3));
    Document second(Picture(50, 150, 3));
    EXPECT_EQ(Filter("Fibers").Run(first, {.script = script}).recorded, script);
    EXPECT_TRUE(Filter("Fibers").Run(second, {.script = script}).Succeeded());
    EXPECT_EQ(first.picture, second.picture);
}

TEST(Fibers, ScriptedValuesHaveLimits)
{
    Document document(Picture(20, 20, 1));
    const FilterOutcome outcome =
        Filter("Fibers").Run(document, {.script = {{"Vrnc", 1'000'000'000}, {"Strg", -1}, {"RndS", 3}}});
    EXPECT_EQ(outcome.recorded, (Script{{"Vrnc", 64}, {"Strg", 1}, {"RndS", 3}}));
}

TEST(Fibers, StoppedOrRefusedRunsSaySo)
{
    Document document(Picture(20, 20, 1));
    EXPECT_EQ(Filter("Fibers").Run(document, {.cancel = 1}).result, kUserCancelled);
    const auto removeAdvanceState = [](FilterRecord& record) { record.advanceState = nullptr; };
    EXPECT_EQ(Filter("Fibers").Run(document, {.changeFilterRecord = removeAdvanceState}).result,
              kHostLacksCapability);
}
