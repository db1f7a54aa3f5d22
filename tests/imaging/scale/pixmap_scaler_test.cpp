/*
 * Compares the scaler with a slow model that works on one line at a time. ScaleLine scales a row
 * or column, ScalePlane runs it over the rows and then over the columns, and CompareWithPlainLoops
 * expects the same bits from PixScaleRect and from a CPixmapScaler that runs all its steps. The
 * model takes its weights from the scaler's own BuildLinearWeights and BuildAreaWeights, so
 * ScaleWeights checks those against fixed numbers. The remaining tests cover rounding, stopping
 * and resuming, doing the visible cells first, and refusing arguments that do not match.
 */
#include "imaging/scale/pixmap_scaler.h"

#include "imaging/random_images.h"

#include <bit>

using namespace Velmar;

namespace {

// One row or column, by the book.
template <class Sample>
std::vector<Sample> ScaleLine(const std::vector<Sample>& source, int count, bool isColumn)
{
    constexpr bool isFloat = std::is_same_v<Sample, float>;
    // Integers are rounded with halves going up, so 0.5 becomes 1. The cast cuts off toward zero,
    // which suits sums that are never negative.
    const auto store = [](double value) {
        return isFloat ? static_cast<Sample>(value) : static_cast<Sample>(static_cast<int>(value + 0.5));
    };
    // Float rows round each product to float, while columns and integers keep double. The results
    // are compared bit for bit, so the precision of each stage matters.
    const auto weigh = [=](float weight, Sample sample) -> double {
        return isFloat && !isColumn ? static_cast<float>(weight * static_cast<float>(sample))
                                    : static_cast<double>(weight) * sample;
    };
    const int sourceCount = static_cast<int>(source.size());
    // An unchanged length is a plain copy, without weights or rounding.
    if (count == sourceCount)
        return source;
    std::vector<Sample> result;
    if (count > sourceCount) {
        for (const PixScaleWeight& w : BuildLinearWeights(count, sourceCount, 0)) {
            const double first = weigh(w.firstWeight, source[w.firstIndex]);
            const double last = weigh(w.lastWeight, source[w.lastIndex]);
            const double sum = isFloat && !isColumn ? static_cast<float>(first + last) : first + last;
            // Where both indices are the same the sample is taken over as it is, without passing
            // through the arithmetic.
            result.push_back(w.firstIndex == w.lastIndex ? source[w.firstIndex] : store(sum));
        }
        return result;
    }
    // Turns the weighted sum into a mean. From 10, 20, 30, 40, 50 to two samples, the first sum is
    // 10 + 20 + 0.5 * 30 = 45, and 45 * 0.4 is 18.
    const float factor = static_cast<float>(static_cast<double>(count) / sourceCount);
    for (const PixScaleWeight& w : BuildAreaWeights(count, sourceCount, 0)) {
        double sum = weigh(w.firstWeight, source[w.firstIndex]);
        // Samples strictly between the two ends are covered whole and have weight 1.
        for (int i = w.firstIndex + 1; i < w.lastIndex; ++i)
            sum += source[i];
        // Keeps a sample from being counted twice when both ends fall on it.
        if (w.firstIndex < w.lastIndex)
            sum += weigh(w.lastWeight, source[w.lastIndex]);
        result.push_back(store(sum * factor));
    }
    return result;
}

// Samples stores floats as their bit pattern, so they are reinterpreted here, not converted.
// ToBits is the way back.
template <class Sample>
Sample FromBits(uint32_t bits)
{
    if constexpr (std::is_same_v<Sample, float>)
        return std::bit_cast<float>(bits);
    else
        return static_cast<Sample>(bits);
}

template <class Sample>
uint32_t ToBits(Sample sample)
{
    if constexpr (std::is_same_v<Sample, float>)
        return std::bit_cast<uint32_t>(sample);
    else
        return sample;
}

class PixmapScaler : public RandomImages {
protected:
    // What scaling one plane's rectangle to another size gives.
    template <class Sample>
    void ScalePlane(Samples& source, int plane, const CRectI& from, Samples& result, int toPlane,
                    const CRectI& to)
    {
        // Rows come first and are stored as Sample, so integers are already rounded when the
        // columns are scaled. Doing the columns first could give other results.
        std::vector<std::vector<Sample>> rows;
        for (int y = from.top; y < from.bottom; ++y) {
            std::vector<Sample> row;
            for (int x = from.left; x < from.right; ++x)
                row.push_back(FromBits<Sample>(source.At(plane, x, y)));
            rows.push_back(ScaleLine(row, RectWidth(to), false));
        }
        for (int x = 0; x < RectWidth(to); ++x) {
            std::vector<Sample> column;
            for (const auto& row : rows)
                column.push_back(row[x]);
            column = ScaleLine(column, RectHeight(to), true);
            // Writes only inside the target rectangle. The rest of result keeps what the
            // destination held, so comparing all of it also finds stray writes.
            for (int y = 0; y < RectHeight(to); ++y)
                result.At(toPlane, to.left + x, to.top + y) = ToBits(column[y]);
        }
    }

    // Scales plane 1 of the source into plane 0 of the destination. Both images may be up to 9
    // samples larger than the rectangles, so these often begin away from the image's edges.
    template <class Sample>
    void CompareWithPlainLoops(SampleKind kind, int depth, const CPointI& fromSize, const CPointI& toSize)
    {
        const auto source = MakeImage(depth, fromSize.x + Pick(0, 9), fromSize.y + Pick(0, 9), Pick(2, 3));
        const auto destination = MakeImage(depth, toSize.x + Pick(0, 9), toSize.y + Pick(0, 9), 2);
        // Noise would contain infinities and patterns that are no numbers.
        if (kind == kSample_Float)
            MakeNumbers(*source);
        const CRectI from = PickRectInside(*source, fromSize.x, fromSize.y);
        const CRectI to = PickRectInside(*destination, toSize.x, toSize.y);
        // Both copies must be taken before the scaler runs, since expected starts from the
        // destination's old contents.
        Samples samples(*source);
        Samples expected(*destination);
        ScalePlane<Sample>(samples, 1, from, expected, 0, to);

        PixScaleRect(*destination, *source, to, from, kind, {0, 1}, {1, 1});
        ASSERT_EQ(Samples(*destination), expected) << fromSize.x << 'x' << fromSize.y << " to " << toSize.x
                                                   << 'x' << toSize.y << " of kind " << kind;
        // Wipes out the first result, so that the stepwise run cannot pass with samples left over
        // from it. The new noise also differs from expected outside the rectangle, which is why
        // only the rectangle is compared below.
        FillWithNoise(*destination);
        CPixmapScaler scaler(kind);
        scaler.SetPixmaps(*destination, *source, to, from, {0, 1}, {1, 1});
        scaler.RunAll();
        Samples stepped(*destination);
        for (int y = to.top; y < to.bottom; ++y) {
            for (int x = to.left; x < to.right; ++x)
                ASSERT_EQ(stepped.At(0, x, y), expected.At(0, x, y));
        }
    }

    template <class Sample>
    void CompareWithPlainLoops(SampleKind kind, int depth)
    {
        // Whole ratios, steps of a half, and lines long enough for other ways of working.
        const std::pair<CPointI, CPointI> special[] = {{{300, 100}, {150, 50}}, {{120, 80}, {30, 20}},
                                                       {{90, 60}, {30, 20}},    {{21, 5}, {41, 9}},
                                                       {{1300, 7}, {1300, 60}}, {{1300, 60}, {1300, 7}}};
        // From 21 to 41 samples with aligned ends the step is 20 / 40 = 0.5. The pairs that are
        // 1300 wide change only in height.
        for (const auto& [from, to] : special)
            CompareWithPlainLoops<Sample>(kind, depth, from, to);
        // Width and height are drawn separately, so one may grow while the other shrinks.
        for (int round = 0; round < 60; ++round)
            CompareWithPlainLoops<Sample>(kind, depth, {Pick(1, 300), Pick(1, 60)},
                                          {Pick(1, 200), Pick(1, 200)});
    }

    // Dividing 32 random bits by 65536 gives finite values from 0 to 65536.
    void MakeNumbers(CPixmap& image)
    {
        const CRectI bounds = image.GetBounds();
        for (int plane = 0; plane < image.GetPlaneCount(); ++plane) {
            for (int y = bounds.top; y < bounds.bottom; ++y) {
                for (int x = bounds.left; x < bounds.right; ++x)
                    Samples::WithSample(image, plane, x, y, [&](void* sample) {
                        *static_cast<float*>(sample) = static_cast<float>(random()) / 65536;
                    });
            }
        }
    }
};

}  // namespace

TEST(ScaleWeights, CoverAreasAndAlignEnds)
{
    // A weight lists firstWeight, lastWeight, firstIndex and lastIndex. From 5 samples to 2 each
    // result covers 2.5: samples 0, 1 and half of 2, then the other half of 2, 3 and 4. The last
    // argument of the builders is added to the indices, so three samples from 7 on end at 9.
    struct {
        std::vector<PixScaleWeight> weights;
        std::vector<PixScaleWeight> expected;
    } cases[] = {
        {BuildAreaWeights(2, 5, 0), {{1, 0.5, 0, 2}, {0.5, 1, 2, 4}}},
        {BuildAreaWeights(1, 3, 7), {{1, 1, 7, 9}}},
        {BuildAreaWeights(2, 3, 0), {{1, 0.5, 0, 1}, {0.5, 1, 1, 2}}},
        {BuildLinearWeights(3, 2, 10), {{1, 0, 10, 10}, {0.5, 0.5, 10, 11}, {1, 0, 11, 11}}},
        {BuildLinearWeights(2, 1, 4), {{1, 0, 4, 4}, {1, 0, 4, 4}}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.weights, c.expected);
}

TEST_F(PixmapScaler, ScalesAsThePlainLoopsDo)
{
    CompareWithPlainLoops<uint8_t>(kSample_UInt8, 8);
    CompareWithPlainLoops<uint16_t>(kSample_UInt16, 16);
    CompareWithPlainLoops<float>(kSample_Float, 32);
}

TEST_F(PixmapScaler, RoundsAfterEachDirection)
{
    CMemoryPixmap row(8, 5, 1, 1);
    std::ranges::copy(std::vector<uint8_t>{10, 20, 30, 40, 50}, row.GetBaseAddress());
    CMemoryPixmap two(8, 2, 1, 1);
    PixScalePixmap(two, row, kSample_UInt8);
    EXPECT_EQ(two.GetBaseAddress()[0], 18);
    EXPECT_EQ(two.GetBaseAddress()[1], 42);

    CMemoryPixmap square(8, 2, 2, 1, 1);
    // The four bytes are written in one run, so the two rows must follow each other without
    // padding.
    std::ranges::copy(std::vector<uint8_t>{0, 1, 1, 1}, square.GetBaseAddress());
    CMemoryPixmap one(8, 1, 1, 1);
    PixScalePixmap(one, square, kSample_UInt8);
    EXPECT_EQ(one.GetBaseAddress()[0], 1);  // 0.75 either way, but 0.5 and 1 are 1 and 1 first
}

TEST_F(PixmapScaler, GoesStepByStepAndStops)
{
    const auto source = MakeImage(8, 260, 20, 1);
    const auto destination = MakeImage(8, 130, 20, 1);
    CPixmapScaler scaler(kSample_UInt8);
    scaler.SetWholePixmaps(*destination, *source);
    EXPECT_EQ(scaler.GetTotalSteps(), 4u);  // two cells, each in two parts, of which the last one is empty

    uint32_t reported = 0;
    // The callback returns whether to go on. At the third step 3 < 3 is false, so RunAll stops and
    // returns false, with one step left for StepNext.
    EXPECT_FALSE(scaler.RunAll([&](uint32_t steps) { return (reported += steps) < 3; }));
    EXPECT_EQ(scaler.GetDoneSteps(), 3u);
    EXPECT_TRUE(scaler.StepNext());
    EXPECT_FALSE(scaler.StepNext());
    EXPECT_EQ(scaler.GetRemainingSteps(), 0u);
}

TEST_F(PixmapScaler, DoesFirstWhatShows)
{
    const auto source = MakeImage(8, 300, 20, 1);
    const auto destination = MakeImage(8, 300, 20, 1);
    const auto [left, top] = destination->GetOrigin();
    // Starts from the destination's noise, and only columns 128 to 255 are replaced. The sizes are
    // equal, so scaling is a copy there.
    Samples expected(*destination);
    Samples sourceSamples(*source);
    for (int y = 0; y < 20; ++y) {
        for (int x = 128; x < 256; ++x)
            expected.At(0, left + x, top + y) =
                sourceSamples.At(0, source->GetOrigin().x + x, source->GetOrigin().y + y);
    }

    CPixmapScaler scaler(kSample_UInt8);
    scaler.SetWholePixmaps(*destination, *source);
    // The 300 columns are cut at 128 and 256. Columns 130 to 139 lie in the middle cell, and the
    // part above the image is ignored.
    const CellRange shown = scaler.GetCellRange({left + 130, top - 10, left + 140, top + 5});
    uint32_t steps = 0;
    EXPECT_TRUE(scaler.RunCells(shown, [&](uint32_t done) {
        steps += done;
        return true;
    }));
    EXPECT_EQ(steps, 1u);
    EXPECT_EQ(Samples(*destination), expected);
    // The only cell in the range is done, so there is nothing to step, though the two other cells
    // still wait.
    EXPECT_FALSE(scaler.StepNextCell(shown));
    EXPECT_EQ(scaler.GetRemainingSteps(), 2u);
}

TEST_F(PixmapScaler, LeavesAloneWhatDoesNotFit)
{
    const auto source = MakeImage(8, 20, 20, 2);
    const auto destination = MakeImage(8, 10, 10, 3);
    const auto deep = MakeImage(16, 10, 10, 2);
    const CRectI inside = destination->GetBounds();
    const Samples before(*destination);
    PixScalePixmap(*destination, *source, kSample_UInt8);           // planes
    PixScalePixmap(*destination, *deep, kSample_UInt8, {0, 1});     // depth
    PixScalePixmap(*destination, *source, kSample_UInt16, {0, 1});  // kind
    // Moves the source rectangle one column out of its image, and the next call moves the target
    // one row out. Such rectangles are not clipped: nothing at all is written.
    PixScaleRect(*destination, *source, inside, MoveRect(source->GetBounds(), 1, 0), kSample_UInt8, {0, 1});
    PixScaleRect(*destination, *source, MoveRect(inside, 0, -1), source->GetBounds(), kSample_UInt8, {0, 1});
    EXPECT_EQ(Samples(*destination), before);
}
