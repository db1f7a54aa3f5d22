/*
 * Compares the host's sampling procedures with a slow and simple model of the same arithmetic.
 * Source holds a patterned picture, Positions lists places inside and around it, and Call passes
 * both to the procedure for the sample type. ExpectSamples then computes each sample again with
 * Expected and allows for rounding. A read beyond the end of the source hits an unreadable page
 * and ends the test program, so reading too far can't go unnoticed.
 */
#include "standin/host/sampling.h"

#include "standin/host/guarded_block.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace StandIn;

namespace {

constexpr int32_t kWidth = 16;  // so that no source needs bytes to fill up its block
constexpr int32_t kHeight = 7;

// A source whose last byte lies before an unreadable page.
template <typename Sample>
struct Source {
    // 997 is no factor of 32769, so neighbours differ widely, and the remainders stay between 0
    // and 32768, the range of 16-bit samples. Floats get the same values.
    explicit Source(int32_t planes)
        : planes(planes)
        , block(sizeof(Sample) * planes * kWidth * kHeight)
    {
        for (int32_t i = 0; i < planes * kWidth * kHeight; ++i)
            At(i) = static_cast<Sample>(sizeof(Sample) == 1 ? i * 37 % 256 : i * 997 % 32769);
    }

    Sample& At(int32_t index) { return reinterpret_cast<Sample*>(block.Data())[index]; }
    // Positions outside the picture take the nearest pixel at its edge: row -2, column 20 reads
    // row 0, column 15.
    double At(int32_t row, int32_t column, int32_t plane)
    {
        row = std::clamp(row, 0, kHeight - 1);
        column = std::clamp(column, 0, kWidth - 1);
        return At((row * kWidth + column) * planes + plane);
    }

    int32_t planes;
    GuardedBlock block;
};

// The share of a pixel at this distance from the position: linear for method 1, cubic otherwise.
// Halfway between two pixels the cubic gives 0.5625 to each of the near ones and -0.0625 to each
// of the far ones, in sum 1.
double Weight(int32_t method, double distance)
{
    const double d = std::abs(distance);
    if (method == 1)
        return std::max(1 - d, 0.0);
    return d < 1 ? 1.5 * d * d * d - 2.5 * d * d + 1 : d < 2 ? -0.5 * d * d * d + 2.5 * d * d - 4 * d + 2 : 0;
}

template <typename Sample>
double Expected(Source<Sample>& source, double v, double h, int32_t plane, int32_t method)
{
    // floor rather than a cast, which would round -0.5 to 0 and move the window for positions left
    // of or above the picture.
    const auto row = static_cast<int32_t>(std::floor(v));
    const auto column = static_cast<int32_t>(std::floor(h));
    // Method 0 takes the pixel the position lies in, without rounding: 2.9 reads pixel 2.
    if (method == 0)
        return source.At(row, column, plane);
    double sum = 0;
    // Four by four pixels are all the cubic can reach. The linear weights are 0 in the outer ones,
    // so one loop serves both methods.
    for (int32_t y = row - 1; y <= row + 2; ++y) {
        for (int32_t x = column - 1; x <= column + 2; ++x)
            sum += source.At(y, x, plane) * Weight(method, v - y) * Weight(method, h - x);
    }
    // The negative weights can push a sum below black or above white. Whole-number samples are
    // pinned to their range, floats keep the excess.
    return std::is_same_v<Sample, float> ? sum : std::clamp(sum, 0.0, sizeof(Sample) == 1 ? 255.0 : 32768.0);
}

// Positions in 256ths of a pixel, from beyond one corner to beyond the other.
template <typename Coordinate>
std::vector<Coordinate> Positions(bool isPoints)
{
    std::vector<Coordinate> map;
    // The steps 57 and 61 share no factor with 256, so the fractions vary from one position to the
    // next. There are 42 * 77 = 3234 positions. Multiplying by 256 turns 256ths into the 65536ths
    // that the procedures take.
    for (int32_t v = -300; v < (kHeight + 1) * 256; v += 57) {
        for (int32_t h = -300; h < (kWidth + 1) * 256; h += 61) {
            // Points are pairs, vertical first. Otherwise the map holds horizontal positions
            // alone.
            if (isPoints)
                map.push_back(v * 256);
            map.push_back(h * 256);
        }
    }
    return map;
}

// The result is a single row with one pixel for each position. Bytes go through the procedures
// with 32-bit positions and 16-bit bounds, so count must fit in an int16_t there. Deeper samples
// take 64-bit positions and state their depth.
template <typename Sample>
ResultCode Call(Source<Sample>& source, std::vector<Sample>& result, const std::vector<int64_t>& map,
                bool isPoints, int16_t method)
{
    const int32_t count = static_cast<int32_t>(result.size()) / source.planes;
    const int32_t columnBytes = source.planes * sizeof(Sample);
    const auto planes = static_cast<int16_t>(source.planes);
    char* destination = reinterpret_cast<char*>(result.data());
    SamplingProcs& procs = *TheSamplingProcs();
    if constexpr (sizeof(Sample) == 1) {
        const std::vector<int32_t> narrow(map.begin(), map.end());
        const SampleBlock8 from = {
            source.block.Data(), {0, 0, kHeight, kWidth}, kWidth * columnBytes, columnBytes, planes};
        const SampleBlock8 to = {
            destination, {0, 0, 1, static_cast<int16_t>(count)}, count * columnBytes, columnBytes, planes};
        return (isPoints ? procs.pointsAllPlanes : procs.columnsAllPlanes)(&from, &to, &to.bounds,
                                                                           narrow.data(), method);
    } else {
        const int16_t depth = sizeof(Sample) * 8;
        const SampleBlockDeep from = {
            source.block.Data(), {0, 0, kHeight, kWidth}, kWidth * columnBytes, columnBytes, planes, depth};
        const SampleBlockDeep to = {destination, {0, 0, 1, count}, count * columnBytes,
                                    columnBytes, planes,           depth};
        return (isPoints ? procs.pointsDeep : procs.columnsDeep)(&from, &to, &to.bounds, map.data(), method);
    }
}

template <typename Sample>
void ExpectSamples(int32_t planes, bool isPoints, int16_t method)
{
    SCOPED_TRACE(testing::Message() << planes << " planes of " << sizeof(Sample) * 8 << " bits, method "
                                    << method);
    Source<Sample> source(planes);
    const std::vector<int64_t> map = Positions<int64_t>(isPoints);
    const size_t count = map.size() / (isPoints ? 2 : 1);
    std::vector<Sample> result(count * planes);
    ASSERT_EQ(Call(source, result, map, isPoints, method), kNoError);
    for (size_t i = 0; i < count; ++i) {
        // Column maps have no vertical part. The result's only row is row 0 and is compared with
        // row 0 of the source.
        const double v = isPoints ? map[2 * i] / 65536.0 : 0;
        const double h = (isPoints ? map[2 * i + 1] : map[i]) / 65536.0;
        // Rounding to a whole number accounts for 0.5 of the tolerance, and the rest is left for
        // inexact weights.
        for (int32_t plane = 0; plane < planes; ++plane)
            ASSERT_NEAR(result[i * planes + plane], Expected(source, v, h, plane, method), 0.55)
                << v << ", " << h << ", plane " << plane;
    }
}

}  // namespace

TEST(StandInSampling, MixesThePixelsAroundAPosition)
{
    for (const int16_t method : {0, 1, 2}) {
        for (const int32_t planes : {1, 3, 4, 5, 6}) {
            for (const bool isPoints : {true, false}) {
                ExpectSamples<uint8_t>(planes, isPoints, method);
                ExpectSamples<uint16_t>(planes, isPoints, method);
                ExpectSamples<float>(planes, isPoints, method);
            }
        }
    }
}

TEST(StandInSampling, RefusesAMethodThatThereIsNot)
{
    Source<uint8_t> source(1);
    // One pixel and one point at the origin are valid, which leaves the method as the only reason
    // to refuse.
    std::vector<uint8_t> result(1);
    EXPECT_NE(Call(source, result, {0, 0}, true, -1), kNoError);
}
