/*
 * Runs pixel kernels on images of random samples and compares their results with the same
 * arithmetic spelled out slowly, one sample at a time. A test makes source and result, lets the
 * kernel write into the target area of the result, and passes Compare a lambda that computes the
 * expected sample from the untouched source. Sources are larger than the target, because the
 * neighbourhood of a sample reaches to the right of it and below. The noise comes from the
 * fixture's generator, while the tests of seeded kernels keep a second seed in step with the
 * kernel's.
 */
#include "imaging/kernels/neighbourhood.h"

#include "imaging/kernels/arithmetic.h"
#include "imaging/kernels/noise.h"
#include "imaging/kernels/swap.h"
#include "imaging/random_images.h"

#include <algorithm>
#include <numeric>

using namespace Velmar;

namespace {

// The margin must cover the farthest read beyond the target. A leaning box of 3 by 5 reaches 4 + 3
// - 1 = 6 samples to the right and 4 rows down, so 12 leaves room to spare.
constexpr int kWidth = 21, kHeight = 8, kMargin = 12;

class PixKernels : public RandomImages {
protected:
    // The value stays within largest at any depth, so 32-bit images also hold small numbers unless
    // a caller asks for more.
    CMemoryPixmap MakeNoise(int depth = 8, int planes = 2, int largest = 255)
    {
        CMemoryPixmap image(depth, kWidth + kMargin, kHeight + kMargin, planes);
        for (int plane = 0; plane < planes; ++plane) {
            for (int y = 0; y < image.GetHeight(); ++y) {
                for (int x = 0; x < image.GetWidth(); ++x)
                    Samples::WithSample(image, plane, x, y, [&](void* sample) {
                        const uint32_t value = random() % (largest + 1);
                        // Copies the first depth / 8 bytes of value, which are its low ones on a
                        // little-endian machine.
                        std::memcpy(sample, &value, depth / 8);
                    });
            }
        }
        return image;
    }

    // expected(plane, x, y)
    template <class Sample = uint8_t, class Expected>
    static void Compare(const CMemoryPixmap& result, Expected expected)
    {
        // Walks the target area and leaves the margin unchecked. The expected value is cast to
        // Sample and so wraps: 300 is compared as 44 and -5 as 251. A failed assertion leaves this
        // function, not the test that called it.
        for (int plane = 0; plane < result.GetPlaneCount(); ++plane) {
            for (int y = 0; y < kHeight; ++y) {
                for (int x = 0; x < kWidth; ++x)
                    ASSERT_EQ(result.GetWholePixelBuffer().GetRow<Sample>(plane, y)[x],
                              static_cast<Sample>(expected(plane, x, y)))
                        << plane << ' ' << x << ' ' << y;
            }
        }
    }

    static CPixelBuffer GetTarget(CMemoryPixmap& image)
    {
        return image.GetPixelBuffer(0, 0, kWidth, kHeight);
    }

    // Collects the samples a kernel should see for the target sample at x, y: the box has its top
    // left corner there and is not centred on it.
    template <class Sample>
    static std::vector<Sample> GetBox(const CMemoryPixmap& image, const PixBox& box, int plane, int x, int y)
    {
        std::vector<Sample> samples;
        for (int row = 0; row < box.height; ++row) {
            // A positive slant moves the top row farthest right and a negative one the bottom row.
            // With a height of 5, the rows start at x + 4, 3, 2, 1, 0 or at x + 0, 1, 2, 3, 4.
            const int lean = box.slant == 0 ? 0 : box.slant > 0 ? box.height - 1 - row : row;
            const Sample* from = image.GetWholePixelBuffer().GetRow<Sample>(plane, y + row) + x + lean;
            samples.insert(samples.end(), from, from + box.width);
        }
        // The expectations rely on this order: the front is the minimum, the back the maximum, and
        // an index is a rank.
        std::ranges::sort(samples);
        return samples;
    }

    // kernel(destination, source, box), expected(sorted samples of the box)
    template <class Sample = uint8_t, class Kernel, class Expected>
    void CompareBoxes(const std::vector<int>& slants, Kernel kernel, Expected expected)
    {
        for (const int slant : slants) {
            for (const PixBox box :
                 {PixBox{1, 1, slant}, PixBox{2, 1, slant}, PixBox{3, 5, slant}, PixBox{6, 2, slant}}) {
                // Samples up to 40 repeat often within a box, which gives the mode something to
                // count, and they fit the histogram of 41 entries used for PixRank32.
                const CMemoryPixmap source = MakeNoise(8 * sizeof(Sample), 2, 40);
                CMemoryPixmap result = MakeNoise(8 * sizeof(Sample));
                kernel(GetTarget(result), source.GetWholePixelBuffer(), box);
                Compare<Sample>(result, [&](int plane, int x, int y) {
                    return expected(GetBox<Sample>(source, box, plane, x, y));
                });
            }
        }
    }
};

}  // namespace

TEST_F(PixKernels, BoxesAreAveragedAndRanked)
{
    const std::vector<int> straight = {0}, any = {0, 1, -1};
    const auto mean = [](const auto& box, bool rounds) {
        // Starting the sum at half the count turns truncation into rounding: 3 and 4 give 7 / 2 =
        // 3, or (7 + 1) / 2 = 4 when rounding. The 64-bit start value also makes the whole sum
        // 64-bit.
        return (std::accumulate(box.begin(), box.end(), uint64_t(rounds ? box.size() / 2 : 0))) / box.size();
    };
    for (const bool rounds : {false, true}) {
        CompareBoxes(
            any,
            [=](const auto& to, const auto& from, auto box) {
                PixBoxAverage<uint8_t>(to, from, box, rounds);
            },
            [=](const auto& box) { return mean(box, rounds); });
        CompareBoxes<uint32_t>(
            any,
            [=](const auto& to, const auto& from, auto box) {
                PixBoxAverage<uint32_t>(to, from, box, rounds);
            },
            [=](const auto& box) { return mean(box, rounds); });
    }
    CompareBoxes(straight, PixRange8, [](const auto& box) { return box.back() - box.front(); });
    CompareBoxes(straight, PixMaximum8, [](const auto& box) { return box.back(); });
    CompareBoxes(straight, PixMinimum8, [](const auto& box) { return box.front(); });
    CompareBoxes(any, PixMode8, [](const auto& box) {
        // max_element returns the first of equal counts, and the samples are sorted, so a tie goes
        // to the smallest value: 3, 3, 7, 7 gives 3.
        return *std::ranges::max_element(box, {},
                                         [&](uint8_t value) { return std::ranges::count(box, value); });
    });
    // Ranks count from 1, hence the - 1 for the index. A box of 12 samples asks for rank 6, the
    // lower of its two middle samples, and one of 15 for rank 8.
    CompareBoxes(
        any,
        [](const auto& to, const auto& from, auto box) { PixRank8(to, from, box, (box.GetArea() + 1) / 2); },
        [](const auto& box) { return box[(box.size() + 1) / 2 - 1]; });
    // One entry for each value from 0 to 40. The same histogram goes to all the calls and is not
    // cleared between them here. The rank asked for is the area, which is the maximum.
    std::vector<uint32_t> histogram(41);
    CompareBoxes<uint32_t>(
        any,
        [&](const auto& to, const auto& from, auto box) {
            PixRank32(to, from, histogram, box, box.GetArea());
        },
        [](const auto& box) { return box.back(); });
}

TEST_F(PixKernels, LightFallsFromEightSides)
{
    const CMemoryPixmap source = MakeNoise(), base = MakeNoise();
    CMemoryPixmap result = MakeNoise();
    // Three differences of at most 255 add up to 765 at most, so 766 entries cover each possible
    // size. As the table maps a number to itself, the relief is expected unscaled.
    std::vector<int32_t> table(766);
    std::iota(table.begin(), table.end(), 0);
    const auto at = [](const CMemoryPixmap& image, int plane, int x, int y) {
        return image.GetWholePixelBuffer().GetRow(plane, y)[x];
    };
    // Each row holds the lit places and then the shadowed ones for one direction. Digit d stands
    // for column d % 3 and row d / 3, so "258" is the right column and "785" the bottom right
    // corner. Direction 8 expects the same as direction 6.
    const char* sides[][2] = {{"258", "036"}, {"678", "012"}, {"036", "258"}, {"012", "678"}, {"785", "301"},
                              {"367", "521"}, {"301", "785"}, {"521", "367"}, {"301", "785"}};
    for (uint32_t direction = 0; direction < 9; ++direction) {
        const auto relief = [&](int plane, int x, int y) {
            int sum = 0;
            for (int i = 0; i < 3; ++i) {  // the places are numbered row by row
                const int light = sides[direction][0][i] - '0', shadow = sides[direction][1][i] - '0';
                sum += at(source, plane, x + light % 3, y + light / 3) -
                       at(source, plane, x + shadow % 3, y + shadow / 3);
            }
            return sum;
        };
        PixEmboss8(GetTarget(result), source.GetWholePixelBuffer(), table.data(), direction);
        // The neighbourhood starts at x, y, so its centre, to which the relief is added, lies one
        // sample right and one down.
        Compare(result, [&](int plane, int x, int y) {
            return std::clamp(at(source, plane, x + 1, y + 1) + relief(plane, x, y), 0, 255);
        });
        PixEmbossBase8(GetTarget(result), base.GetWholePixelBuffer(), source.GetWholePixelBuffer(),
                       table.data(), direction);
        // Here the base is read at x, y itself, without the shift to the centre, and plane 0 of
        // the source gives the relief for both planes.
        Compare(result, [&](int plane, int x, int y) {
            return std::clamp(at(base, plane, x, y) + relief(0, x, y), 0, 255);
        });
        const uint8_t colour[] = {100, 200};
        PixEmbossConstant8(GetTarget(result), colour, source.GetWholePixelBuffer(), table.data(), direction);
        Compare(result,
                [&](int plane, int x, int y) { return std::clamp(colour[plane] + relief(0, x, y), 0, 255); });
    }
}

TEST_F(PixKernels, CrossesAndBlocks)
{
    const CMemoryPixmap source = MakeNoise();
    const CPixelBuffer from = source.GetWholePixelBuffer();
    CMemoryPixmap result = MakeNoise();
    // Four neighbours add up to 1020 at most, which is the last index of this table.
    std::vector<int32_t> table(1021);
    std::iota(table.begin(), table.end(), 0);
    const auto around = [&](int plane, int x, int y) {
        return from.GetRow(plane, y)[x + 1] + from.GetRow(plane, y + 2)[x + 1] +
               from.GetRow(plane, y + 1)[x] + from.GetRow(plane, y + 1)[x + 2];
    };
    PixLaplaceTable8(GetTarget(result), from, table.data());
    Compare(result, [&](int plane, int x, int y) {
        // Flat areas keep their value, since 5 * v - 4 * v = v. A centre of 100 whose neighbours
        // add up to 360 becomes 140.
        return std::clamp(5 * from.GetRow(plane, y + 1)[x + 1] - around(plane, x, y), 0, 255);
    });
    // The centre weighs 3 and the four neighbours 1 each, hence the division by 7, which
    // truncates.
    PixBlurCross8(GetTarget(result), from, 3);
    Compare(result, [&](int plane, int x, int y) {
        return (3 * from.GetRow(plane, y + 1)[x + 1] + around(plane, x, y)) / 7;
    });

    // Blocks of 4 by 3 fit the target of 21 by 8 only up to column 20 and row 6. The samples
    // beyond must keep what the blur left there, so it is saved first.
    const CMemoryPixmap before = result;
    PixMosaic8(GetTarget(result), from, 4, 3, true);
    Compare(result, [&](int plane, int x, int y) {
        if (x >= 20 || y >= 6)
            return int(before.GetWholePixelBuffer().GetRow(plane, y)[x]);
        // Starting at 6, half of the 12 samples in a block, makes the division round to nearest.
        int sum = 6;
        for (int i = 0; i < 12; ++i)
            sum += from.GetRow(plane, y / 3 * 3 + i / 4)[x / 4 * 4 + i % 4];
        return sum / 12;
    });
}

TEST_F(PixKernels, AddAndSubtract)
{
    const CMemoryPixmap a = MakeNoise(), b = MakeNoise();
    const CPixelBuffer left = a.GetWholePixelBuffer(), right = b.GetWholePixelBuffer();
    int32_t table[256];
    // The entries run from -300 to 210, so the sums pass both ends of the range and have to be
    // clamped.
    for (int i = 0; i < 256; ++i)
        table[i] = 2 * i - 300;
    const struct {
        void (*kernel)(const CPixelBuffer&, const CPixelBuffer&, const CPixelBuffer&);
        int (*expected)(int, int);
    } cases[] = {
        {PixAddWrap, [](int x, int y) { return x + y; }},
        {PixAddClamp, [](int x, int y) { return std::min(x + y, 255); }},
        {PixSubtract8, [](int x, int y) { return x - y; }},
        {PixSubtractClamp8, [](int x, int y) { return std::max(x - y, 0); }},
    };
    for (const auto& [kernel, expected] : cases) {
        CMemoryPixmap result = a;
        // The kernel reads its left operand from the image it writes to, so this also checks that
        // it works in place. The expectation reads a, which stays as it was.
        kernel(GetTarget(result), result.GetWholePixelBuffer(), right);
        Compare(result, [&](int plane, int x, int y) {
            return expected(left.GetRow(plane, y)[x], right.GetRow(plane, y)[x]);
        });
    }
    CMemoryPixmap result = a;
    PixAddTable(GetTarget(result), left, right, table);
    Compare(result, [&](int plane, int x, int y) {
        return std::clamp(left.GetRow(plane, y)[x] + table[right.GetRow(plane, y)[x]], 0, 255);
    });

    // The mean is rounded up, not to nearest: 1, 1, 2 gives 4 / 3 and is expected as 2.
    const struct {
        std::vector<uint8_t> planes;
        int mean;
    } means[] = {{{1, 2}, 2}, {{1, 1, 1}, 1}, {{1, 1, 2}, 2}, {{1, 1, 1, 3}, 2}};
    for (const auto& [planes, mean] : means) {
        // With an alignment of 1 each plane is a single byte, so the planes lie side by side and
        // can be filled by one copy.
        CMemoryPixmap source(8, 1, 1, static_cast<int>(planes.size()), 1), one(8, 1, 1, 1);
        std::ranges::copy(planes, source.GetBaseAddress());
        PixAveragePlanes(one.GetWholePixelBuffer(), source.GetWholePixelBuffer());
        EXPECT_EQ(one.GetBaseAddress()[0], mean);
    }
}

TEST_F(PixKernels, NoiseFollowsTheSeed)
{
    const CMemoryPixmap source = MakeNoise(8, 1);
    const CPixelBuffer from = source.GetWholePixelBuffer();
    CMemoryPixmap result = MakeNoise(8, 1);
    uint32_t seed = 1, expectedSeed = 1;
    // The arithmetic is unsigned and wraps at 32 bits, as the sequence needs.
    const auto step = [&] { return expectedSeed = expectedSeed * 1103515245 + 12345; };
    PixAddNoise(GetTarget(result), from, 500, seed);
    // The kernel draws for the last sample first, going right to left and bottom to top. Another
    // order would give each sample a different part of the sequence.
    for (int i = kWidth * kHeight - 1; i >= 0; --i) {
        int sum = 0;
        for (int draw = 0; draw < 12; ++draw)
            sum += step() >> 16 & 0x7FFF;
        // Twelve draws of 0 to 32767 average 6 * 32767 = 196602, so subtracting that centres the
        // noise on 0. With 500 it ranges from -3000 to 3000.
        const int expected = from.GetRow(0, i / kWidth)[i % kWidth] + (sum - 196602) * 500 / 32767;
        ASSERT_EQ(result.GetWholePixelBuffer().GetRow(0, i / kWidth)[i % kWidth],
                  std::clamp(expected, 0, 255));
    }
    // Equal seeds prove that the kernel took exactly twelve draws for each sample and handed its
    // state back.
    EXPECT_EQ(seed, expectedSeed);

    const uint8_t colour[] = {77}, other[] = {78};
    // 0 keeps the source everywhere and 32768 replaces it everywhere. The 16384 used below is
    // halfway, so both colours must turn up in a row.
    PixDissolve(GetTarget(result), from, colour, 0, seed);
    Compare(result, [&](int, int x, int y) { return from.GetRow(0, y)[x]; });
    PixDissolve(GetTarget(result), from, colour, 32768);  // with the shared seed
    Compare(result, [](int, int, int) { return 77; });
    PixDissolveTwoColours(GetTarget(result), colour, other, 16384, seed);
    // Points into the memory of result, so after PixRandomFill it shows the new samples without
    // being fetched again.
    const CPixelBuffer two = result.GetWholePixelBuffer();
    const auto ofOther = std::count(two.GetRow(0, 0), two.GetRow(0, 0) + kWidth, 78);
    EXPECT_TRUE(ofOther > 2 && ofOther < kWidth - 2);
    seed = expectedSeed = 5;
    PixRandomFill(GetTarget(result), seed);
    // The last sample gets the first draw here too, this time from bits 23 to 30 of the seed.
    EXPECT_EQ(two.GetRow(0, kHeight - 1)[kWidth - 1], static_cast<uint8_t>(step() >> 23));
}

TEST_F(PixKernels, SwapAnyTiling)
{
    for (int round = 0; round < 100; ++round) {
        // The remainder is taken before the shift, so the depth goes through 8, 16 and 32.
        const int depth = 8 << round % 3, width = Pick(1, 50), height = Pick(1, 50);
        const auto a = MakeImage(depth, width, height, 2), b = MakeImage(depth, width, height, 2);
        // These copies of the samples must be taken before the swap. Comparing them looks at
        // contents by position, however each image is tiled.
        const Samples oldA(*a), oldB(*b);
        PixSwapPixmaps(*a, *b);
        ASSERT_EQ(Samples(*a), oldB);
        ASSERT_EQ(Samples(*b), oldA);

        const CRectI rect = a->GetBounds();
        const uint32_t first = Samples(*a).At(0, rect.left, rect.top);
        PixReverseBytesPixmap(*a);
        // Bytes are reversed in 32-bit images only; at 8 and 16 bits the sample must stay the
        // same.
        EXPECT_EQ(Samples(*a).At(0, rect.left, rect.top), depth == 32 ? __builtin_bswap32(first) : first);
    }
}
