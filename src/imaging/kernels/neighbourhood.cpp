/*
 * Computes samples from the source samples around their place. Averages, modes and ranks share a
 * sliding box that keeps a running sum or histogram, to which the entering column is added and
 * from which the leaving one is taken. A lost maximum or minimum can't be taken back like that, so
 * extremes are gathered down the columns first and then along the row. Embossing, Laplace and blur
 * read fixed neighbours through planes shifted by a sample, and the mosaic handles separate
 * blocks.
 */
#include "imaging/kernels/neighbourhood.h"

#include "imaging/kernels/arithmetic.h"
#include "imaging/kernels/copy.h"

#include <numeric>
#include <vector>

namespace Velmar {

namespace {

// Slides the box along every row of the destination. Calls begin() for each row, enter(sample) and
// leave(sample) as the box moves, and stores result().
template <class Sample, class Begin, class Enter, class Leave, class Result>
void SlideBox(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box, Begin begin,
              Enter enter, Leave leave, Result result)
{
    for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
        for (int32_t y = 0; y < destination.height; ++y) {
            // Visits one column of the box, which shifts by the row's offset if the box leans: at
            // height 3 the offsets going down are 2, 1, 0 for slant 1 and 0, 1, 2 for slant -1.
            const auto columnAt = [&](int32_t x, auto take) {
                for (int32_t row = 0; row < box.height; ++row)
                    take(source.GetRow<Sample>(plane, y + row)[x + box.GetOffset(row)]);
            };
            // The state has to start afresh here, since the columns of the previous row's last box
            // haven't all left it.
            begin();
            // Takes in all columns but the last, which the loop below adds. At width 3, columns 0
            // and 1 enter here; then for x = 0 column 2 enters, the result is stored and column 0
            // leaves.
            for (int32_t column = 0; column < box.width - 1; ++column)
                columnAt(column, enter);
            Sample* to = destination.GetRow<Sample>(plane, y);
            for (int32_t x = 0; x < destination.width; ++x) {
                // The result must be taken between entering and leaving, the only moment when the
                // state covers the full width of the box.
                columnAt(x + box.width - 1, enter);
                to[x] = static_cast<Sample>(result());
                columnAt(x, leave);
            }
        }
    }
}

// resultOf(lowest, highest)
template <class Function>
void FindExtremes(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box,
                  Function resultOf)
{
    // Every place needs box.width columns from its own on, so 5 places under a box 3 wide read 7
    // columns.
    const int32_t columns = destination.width + box.width - 1;
    std::vector<uint8_t> lowest(columns);
    std::vector<uint8_t> highest(columns);
    for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
        for (int32_t y = 0; y < destination.height; ++y) {
            // 255 and 0 give way to whatever sample comes first, so the first row of the box needs
            // no special case.
            std::ranges::fill(lowest, 255);
            std::ranges::fill(highest, 0);
            for (int32_t row = 0; row < box.height; ++row) {
                const uint8_t* from = source.GetRow(plane, y + row);
                for (int32_t x = 0; x < columns; ++x) {
                    lowest[x] = std::min(lowest[x], from[x]);
                    highest[x] = std::max(highest[x], from[x]);
                }
            }
            uint8_t* to = destination.GetRow(plane, y);
            // Neighbouring places share the column extremes, so each place compares only box.width
            // entries instead of the whole area.
            for (int32_t x = 0; x < destination.width; ++x)
                to[x] = resultOf(*std::min_element(&lowest[x], &lowest[x] + box.width),
                                 *std::max_element(&highest[x], &highest[x] + box.width));
        }
    }
}

// Finds the ranked value by moving on from the previous place's answer instead of searching the
// histogram from 0. With 9, 7, 5 in the box and rank 2, the value climbs to 7 with a count of 2.
// When 9 leaves and 3 enters, the count is 3, and the value steps down over 6 to 5.
template <class Sample>
void FindRank(const CPixelBuffer& destination, const CPixelBuffer& source, std::span<uint32_t> histogram,
              const PixBox& box, uint32_t rank)
{
    Sample value = 0;
    uint32_t count = 0;  // of the samples up to the value
    SlideBox<Sample>(
        destination, source, box,
        [&] {
            std::ranges::fill(histogram, 0);
            value = 0;
            count = 0;
        },
        [&](Sample sample) {
            ++histogram[sample];
            // Keeps the count equal to the sum of the histogram up to the value, which both loops
            // below rely on.
            count += sample <= value;
        },
        [&](Sample sample) {
            --histogram[sample];
            count -= sample <= value;
        },
        [&] {
            // Climbs until enough samples lie at or below the value. The rank must not exceed the
            // area of the box, or the climb would run past the histogram.
            while (count < rank)
                count += histogram[++value];
            // Steps down while the samples below the value suffice for the rank. With a rank of at
            // least 1 this stops at value 0, where nothing lies below.
            while (count - histogram[value] >= rank)
                count -= histogram[value--];
            return value;
        });
}

// The light's side, as steps from the middle; the other side is opposite.
struct Place {
    int x;
    int y;
};

// Indexed by direction, with y growing downwards. Only the three places towards the light are
// listed, because negating both steps gives the far side.
constexpr Place kLightSides[8][3] = {
    {{1, -1}, {1, 0}, {1, 1}},    {{-1, 1}, {0, 1}, {1, 1}},  {{-1, -1}, {-1, 0}, {-1, 1}},
    {{-1, -1}, {0, -1}, {1, -1}}, {{0, 1}, {1, 1}, {1, 0}},   {{-1, 0}, {-1, 1}, {0, 1}},
    {{-1, 0}, {-1, -1}, {0, -1}}, {{1, 0}, {0, -1}, {1, -1}},
};

void Emboss(const CPixelBuffer& destination, int32_t plane, PixelPlane<uint8_t> base,
            PixelPlane<uint8_t> heights, const int32_t* table, uint32_t direction)
{
    // Directions above 7 count as 6, light from above left.
    const auto& light = kLightSides[direction < 8 ? direction : 6];
    const auto at = [&](int i, int side) {
        // The heights have a border of one sample, so part (1, 1) is the place itself. For
        // direction 0, the step {1, -1} gives part (2, 0) on the lit side and (0, 2) on the other.
        return heights.GetPart(1 + side * light[i].x, 1 + side * light[i].y);
    };
    ForEachPixel(
        destination,
        [=](uint8_t& to, uint8_t from, uint8_t a, uint8_t b, uint8_t c, uint8_t d, uint8_t e, uint8_t f) {
            // Each sum reaches 3 * 255 = 765, so the table needs 766 entries. Sums of 300 towards
            // the light and 240 away from it add table[300] - table[240], clamped to a byte.
            to = ClampToByte(from + table[a + b + c] - table[d + e + f]);
        },
        destination.GetPlane(plane), base, at(0, 1), at(1, 1), at(2, 1), at(0, -1), at(1, -1), at(2, -1));
}

// function(destination sample &, middle, sum of the four around it)
template <class Function>
void MapCross(const CPixelBuffer& destination, const CPixelBuffer& source, Function function)
{
    // Part (1, 1) skips the border to reach the middle; the other four parts lie one sample above,
    // below, left and right of it.
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i) {
        const PixelPlane<uint8_t> from = source.GetPlane(i);
        ForEachPixel(
            destination,
            [=](uint8_t& to, uint8_t middle, uint8_t above, uint8_t below, uint8_t left, uint8_t right) {
                to = function(middle, above + below + left + right);
            },
            destination.GetPlane(i), from.GetPart(1, 1), from.GetPart(1, 0), from.GetPart(1, 2),
            from.GetPart(0, 1), from.GetPart(2, 1));
    }
}

}  // namespace

template <class Sample>
void PixBoxAverage(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box,
                   bool rounds)
{
    // Starting at half the area turns the division's rounding down into rounding to nearest: for
    // area 9 and a sum of 23, (23 + 4) / 9 is 3, while 23 / 9 is 2.
    const uint64_t start = rounds ? box.GetArea() / 2 : 0;
    uint64_t sum = 0;
    SlideBox<Sample>(
        destination, source, box, [&] { sum = start; }, [&](Sample sample) { sum += sample; },
        [&](Sample sample) { sum -= sample; }, [&] { return sum / box.GetArea(); });
}

// The template's body is in this source file, so a further sample type needs its own instantiation
// here to link.
template void PixBoxAverage<uint8_t>(const CPixelBuffer&, const CPixelBuffer&, const PixBox&, bool);
template void PixBoxAverage<uint32_t>(const CPixelBuffer&, const CPixelBuffer&, const PixBox&, bool);

void PixRange8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box)
{
    FindExtremes(destination, source, box, [](uint8_t lowest, uint8_t highest) { return highest - lowest; });
}

void PixMaximum8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box)
{
    FindExtremes(destination, source, box, [](uint8_t, uint8_t highest) { return highest; });
}

void PixMinimum8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box)
{
    FindExtremes(destination, source, box, [](uint8_t lowest, uint8_t) { return lowest; });
}

void PixMode8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box)
{
    // Needs no initial values, as it is cleared at the start of each row.
    uint32_t histogram[256];
    SlideBox<uint8_t>(
        destination, source, box, [&] { std::ranges::fill(histogram, 0); },
        [&](uint8_t sample) { ++histogram[sample]; }, [&](uint8_t sample) { --histogram[sample]; },
        [&] { return std::ranges::max_element(histogram) - histogram; });
}

void PixRank8(const CPixelBuffer& destination, const CPixelBuffer& source, const PixBox& box, uint32_t rank)
{
    uint32_t histogram[256];
    FindRank<uint8_t>(destination, source, histogram, box, rank);
}

void PixRank32(const CPixelBuffer& destination, const CPixelBuffer& source, std::span<uint32_t> histogram,
               const PixBox& box, uint32_t rank)
{
    // The caller's histogram is working space: it is cleared for each row of each plane, and every
    // sample must be a valid index into it.
    FindRank<uint32_t>(destination, source, histogram, box, rank);
}

void PixEmboss8(const CPixelBuffer& destination, const CPixelBuffer& source, const int32_t* table,
                uint32_t direction)
{
    // The source is picture and heights at once. Only the picture is shifted past the border,
    // since Emboss expects the heights with theirs.
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i)
        Emboss(destination, i, source.GetPlane(i).GetPart(1, 1), source.GetPlane(i), table, direction);
}

void PixEmbossBase8(const CPixelBuffer& destination, const CPixelBuffer& base, const CPixelBuffer& heights,
                    const int32_t* table, uint32_t direction)
{
    for (int32_t i = 0; i < destination.GetPlaneCount(); ++i)
        Emboss(destination, i, base.GetPlane(i), heights.GetPlane(0), table, direction);
}

void PixEmbossConstant8(const CPixelBuffer& destination, const uint8_t* colour, const CPixelBuffer& heights,
                        const int32_t* table, uint32_t direction)
{
    // The destination then serves as its own base, which works because each place reads only its
    // own base sample before it is overwritten. The heights must lie elsewhere, or the fill would
    // destroy them.
    PixFillBuffer(destination, colour);
    PixEmbossBase8(destination, destination, heights, table, direction);
}

void PixLaplaceTable8(const CPixelBuffer& destination, const CPixelBuffer& source, const int32_t* table)
{
    MapCross(destination, source, [=](int32_t middle, int32_t around) {
        // Both indices go up to 4 * 255 = 1020. Where all five samples are equal the two entries
        // cancel and the sample stays as it was.
        return ClampToByte(middle + table[4 * middle] - table[around]);
    });
}

void PixBlurCross8(const CPixelBuffer& destination, const CPixelBuffer& source, int32_t weight)
{
    MapCross(destination, source, [=](int32_t middle, int32_t around) {
        // Rounds down. With weight 4, a middle of 100 and four neighbours of 60, (400 + 240) / 8
        // gives 80. The weight must not be -4, which would divide by zero.
        return static_cast<uint8_t>((weight * middle + around) / (weight + 4));
    });
}

void PixMosaic8(const CPixelBuffer& destination, const CPixelBuffer& source, int32_t blockWidth,
                int32_t blockHeight, bool rounds)
{
    // Both block sizes must be at least 1: the area divides the sums, and the sizes advance the
    // loops.
    const uint32_t area = blockWidth * blockHeight;
    for (int32_t plane = 0; plane < destination.GetPlaneCount(); ++plane) {
        for (int32_t top = 0; top + blockHeight <= destination.height; top += blockHeight) {
            // Only blocks that fit are visited: at width 10 and block width 4 they start at 0 and
            // 4, and columns 8 and 9 are left alone.
            for (int32_t left = 0; left + blockWidth <= destination.width; left += blockWidth) {
                uint32_t sum = rounds ? area / 2 : 0;
                for (int32_t y = top; y < top + blockHeight; ++y) {
                    const uint8_t* from = source.GetRow(plane, y) + left;
                    sum = std::accumulate(from, from + blockWidth, sum);
                }
                for (int32_t y = top; y < top + blockHeight; ++y)
                    std::fill_n(destination.GetRow(plane, y) + left, blockWidth,
                                static_cast<uint8_t>(sum / area));
            }
        }
    }
}

}  // namespace Velmar
