#include "filters/mezzotint/globals.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace StandIn;
using namespace Project;

namespace {

// Noise over an area of 2 x 2 pixels that begins with the rows a b c, d e f, g h i, where a, b ... are 100,
// 101 ... unless changed.
class SmallNoise {
public:
    SmallNoise()
    {
        FilterRecord record = {};
        record.bufferProcs = &m_procs;
        record.filterRect = {0, 0, 2, 2};
        EXPECT_EQ(MezzotintBorrowNoise(m_noise, record), kNoError);
        for (int32_t row = 0; row < m_noise.rows; ++row)
            Starts()[row] = static_cast<uint16_t>(100 * row);
        for (int32_t row = 0; row < 5; ++row) {
            for (int32_t column = 0; column < 5; ++column)
                At(row, column) = static_cast<uint8_t>(100 + 3 * row + column);
        }
    }

    uint16_t* Starts() { return reinterpret_cast<uint16_t*>(m_noise.rowStarts.Data()); }
    uint8_t& At(int32_t row, int32_t column) { return m_noise.strip.Bytes()[100 * row + column]; }

    int32_t Dot(MezzotintKernel kernel)
    {
        uint8_t dot = 0;
        MezzotintRandomDots(m_noise, kernel, 0, 0, &dot, 1);
        return dot;
    }

private:
    static ResultCode Allocate(int32_t size, BufferId* buffer)
    {
        *buffer = reinterpret_cast<BufferId>(new char[size]());
        return kNoError;
    }
    static char* Lock(BufferId buffer, uint8_t) { return reinterpret_cast<char*>(buffer); }
    static void Unlock(BufferId) {}
    static void Free(BufferId buffer) { delete[] reinterpret_cast<char*>(buffer); }

    BufferProcs m_procs = {2, 8, Allocate, Lock, Unlock, Free, [] { return int32_t{1'000'000}; }, {}};
    MezzotintNoise m_noise;
};

std::vector<uint8_t> Print(const std::vector<uint8_t>& dots, uint8_t pixel)
{
    const std::vector<uint8_t> in(dots.size(), pixel);
    std::vector<uint8_t> out(dots.size());
    MezzotintApply({reinterpret_cast<const char*>(in.data()), 1, reinterpret_cast<char*>(out.data()), 1, 8},
                   dots.data(), static_cast<int32_t>(dots.size()));
    return out;
}

}  // namespace

TEST(MezzotintAlgorithm, EachTypeMixesItsDotsOfTheNoiseAround)
{
    const struct {
        MezzotintKernel kernel;
        int32_t dot;
    } cases[] = {
        {MezzotintKernel::FineDots, 104},     // (12 x 104 + 101 + 103 + 105 + 107 + 8) / 16
        {MezzotintKernel::MediumDots, 104},   // (4 x 104 + 4 + 416) / 8
        {MezzotintKernel::GrainyDots, 79},    // (100 + ... + 107 + 2) / 4 - 128
        {MezzotintKernel::ShortStrokes, 75},  // 100 + 103 - 128
        {MezzotintKernel::LongStrokes, 26},   // 100 + 101 + 103 + 104 - 382
        {MezzotintKernel::Lines, 74},         // 100 + 101 - 127
        // The grain is (101 + 103 + 104 + 105 + 106 + 108 + 2) / 4 - 64 = 93 and grows by 1.5 to the right
        // and by 4.5 downwards: 93, 94, 96; 97, 99, 100; 102, 103, 105.
        {MezzotintKernel::CoarseDots, 83},  // (93 + 96 + 97 + 99 + 100 + 103 + 2) / 4 - 64
    };
    for (const auto& c : cases)
        EXPECT_EQ(SmallNoise().Dot(c.kernel), c.dot) << static_cast<int>(c.kernel);

    SmallNoise light;
    light.At(0, 0) = light.At(0, 1) = 250;
    EXPECT_EQ(light.Dot(MezzotintKernel::Lines), 255);
    SmallNoise dark;
    dark.At(0, 0) = dark.At(0, 1) = 50;
    EXPECT_EQ(dark.Dot(MezzotintKernel::Lines), 0);
}

TEST(MezzotintAlgorithm, LightPixelsTurnWhiteUnderMoreDots)
{
    EXPECT_EQ(Print({191, 192, 255}, 0), (std::vector<uint8_t>{0, 255, 255}));
    EXPECT_EQ(Print({0, 63, 64}, 255), (std::vector<uint8_t>{0, 0, 255}));
    EXPECT_EQ(Print({127, 128, 129}, 128), (std::vector<uint8_t>{0, 255, 255}));
    EXPECT_EQ(Print({127, 128, 129}, 127), (std::vector<uint8_t>{0, 0, 255}));
}

TEST(Mezzotint, KeepsItsPromisesToTheHost)
{
    CheckFilter("Mezzotint", {{"MztT", Enumeration{"CrsD"}}, {"FlRs", 5}});
}

TEST(Mezzotint, EveryTypeIsBlackAndWhiteAndAsLightAsThePicture)
{
    for (const char* type :
         {"FnDt", "MdmD", "GrnD", "CrsD", "ShrL", "MdmL", "LngL", "ShSt", "MdmS", "LngS"}) {
        SCOPED_TRACE(type);
        Picture source(300, 300, 1);
        std::ranges::fill(source.samples, 128);
        Document document(source);
        const Script script = {{"MztT", Enumeration{type}}, {"FlRs", 9}};
        const FilterOutcome outcome = Filter("Mezzotint").Run(document, {.script = script});
        ASSERT_TRUE(outcome.recorded);
        EXPECT_EQ(*outcome.recorded, script);
        const int64_t white = std::ranges::count(document.picture.samples, 255);
        EXPECT_EQ(white + std::ranges::count(document.picture.samples, 0), 90'000);
        EXPECT_GT(white, 90'000 / 4);
        EXPECT_LT(white, 90'000 * 3 / 4);
    }
}

TEST(Mezzotint, RefusesWhatItCannotDo)
{
    const struct {
        void (*change)(FilterRecord& record);
        ResultCode result;
    } cases[] = {
        {[](FilterRecord& record) { record.bufferProcs = nullptr; }, kGeneralFailure},
        {[](FilterRecord& record) { record.imageMode = kMode_HSLColor; }, kFilterBadMode},
    };
    for (const auto& c : cases) {
        Document document(MakePicture(10, 10, 3));
        const FilterOutcome outcome = Filter("Mezzotint").Run(document, {.changeFilterRecord = c.change});
        EXPECT_EQ(outcome.result, c.result);
        EXPECT_TRUE(outcome.IsClean());
    }
}
