/*
 * Checks what reaches the host's sampling routines and what is done to the coordinates beforehand.
 * The first two tests set up a Host, whose table leads to Record; a Sample function pins the
 * coordinate map in place and calls the table, and the calls vector then shows the arguments. The
 * last test is separate and asks the host's properties for the interpolation method.
 */
#include "host/callbacks/sampling.h"

#include <gtest/gtest.h>

namespace {

constexpr int32_t kPixel = 65536;

// One recorded call: the source block with its bounds, and the area's bottom and right as rows and
// columns.
struct Call {
    char* source;
    int32_t top, left, bottom, right;
    int32_t rows, columns;
    int16_t planes;
};
std::vector<Call> calls;

// One template fits all six table entries, as each entry's type selects the block, rectangle and
// coordinate types. No pixels are touched.
template <typename Block, typename Rect, typename Coordinate>
ResultCode Record(const Block* source, const Block*, const Rect* area, const Coordinate*, int16_t)
{
    const auto& bounds = source->bounds;
    calls.push_back({source->data, bounds.top, bounds.left, bounds.bottom, bounds.right, area->bottom,
                     area->right, source->planes});
    return kNoError;
}

// The record points at this object's own table, so a copy would still lead to the original's.
struct Host {
    Host()
    {
        calls.clear();
        record.samplingProcs = &procs;
        record.depth = 16;
    }

    SamplingProcs procs = {
        .version = 1,
        .routineCount = 6,
        .columnsOnePlane = Record,
        .pointsOnePlane = Record,
        .columnsAllPlanes = Record,
        .pointsAllPlanes = Record,
        .columnsDeep = Record,
        .pointsDeep = Record,
    };
    FilterRecord record = {};
};

}  // namespace

TEST(Sampling, PositionsArePinnedToTheSource)
{
    Host host;
    char pixels[64] = {};
    SampleRequest request = {.source = pixels,
                             .destination = pixels,
                             .rows = 1,
                             .columns = 3,
                             .planes = 3,
                             .sourceRowBytes = 30,
                             .sourceColumnBytes = 3,
                             .destinationRowBytes = 9,
                             .destinationColumnBytes = 3,
                             .top = 0,
                             .bottom = 5,
                             .left = 2,
                             .right = 10,
                             .method = 1};
    // Runs the same values through 32-bit and 64-bit coordinates, which must agree. The map is
    // changed in place, so the pinned values are read from the array afterwards.
    const auto pinned = [&](auto... values) {
        int32_t narrow[] = {values...};
        SampleFixedPoints8(&host.record, narrow, request);
        int64_t wide[] = {values...};
        SampleFixedPoints16(&host.record, wide, request);
        EXPECT_TRUE(std::equal(std::begin(wide), std::end(wide), std::begin(narrow)));
        return std::vector<int32_t>(std::begin(narrow), std::end(narrow));
    };
    // The values are pairs of row and column. Rows 0 to 4 and columns 2 to 9 exist, so with method
    // 1 a row is held between 128 and 4 * kPixel + 128: -1 becomes 128, INT32_MAX the upper end.
    // The second pair lies on the upper ends and stays.
    EXPECT_EQ(pinned(-1, 0, 4 * kPixel + 128, 9 * kPixel + 128, INT32_MAX, INT32_MIN),
              (std::vector<int32_t>{128, 2 * kPixel + 128, 4 * kPixel + 128, 9 * kPixel + 128,
                                    4 * kPixel + 128, 2 * kPixel + 128}));
    request.method = 0;
    // Method 0 holds to an offset of 32768, half a pixel: 4 * kPixel + 32769 loses 1, while 9 *
    // kPixel is in range and stays.
    EXPECT_EQ(pinned(0, 0, 4 * kPixel + 32769, 9 * kPixel, 100, 9 * kPixel + 32769),
              (std::vector<int32_t>{32768, 2 * kPixel + 32768, 4 * kPixel + 32768, 9 * kPixel, 32768,
                                    9 * kPixel + 32768}));
    ASSERT_EQ(calls.size(), 4u);
    EXPECT_EQ(calls[0].bottom, 5);
    EXPECT_EQ(calls[0].left, 2);
    EXPECT_EQ(calls[0].planes, 3);

    int64_t columns[] = {INT64_MIN, 5 * kPixel, INT64_MAX};
    SampleFixedOneAxisB(&host.record, columns, request);
    EXPECT_EQ(columns[0], 2 * kPixel + 32768);
    EXPECT_EQ(columns[2], 9 * kPixel + 32768);
    EXPECT_EQ(calls.back().bottom, 1);  // the rows of the destination
}

TEST(Sampling, OldHostsGetOneCallForEachPlane)
{
    Host host;
    // Just the first two routines count as present now, so the entries for all planes must not be
    // used although they are set.
    host.procs.routineCount = 2;
    char pixels[64] = {};
    int32_t map[2] = {};
    const SampleRequest request = {.source = pixels,
                                   .destination = pixels,
                                   .rows = 1,
                                   .columns = 1,
                                   .planes = 3,
                                   .sourceRowBytes = 3,
                                   .sourceColumnBytes = 3,
                                   .destinationRowBytes = 3,
                                   .destinationColumnBytes = 3,
                                   .top = 0,
                                   .bottom = 1,
                                   .left = 0,
                                   .right = 1,
                                   .method = 0};
    SampleFixedPoints8(&host.record, map, request);
    ASSERT_EQ(calls.size(), 3u);
    // The planes are interleaved, so the third one starts two bytes in.
    EXPECT_EQ(calls[2].source, pixels + 2);
    EXPECT_EQ(calls[2].planes, 1);
}

TEST(Sampling, TheMethodComesFromTheHost)
{
    static intptr_t setting;
    static ResultCode result;
    PropertyProcs procs = {.version = 1,
                           .routineCount = 2,
                           .get =
                               [](FourCharCode, FourCharCode key, int32_t, intptr_t* value, Handle*) {
                                   if (!result && key == "intp"_4cc)
                                       *value = setting;
                                   return result;
                               },
                           .set = {}};
    FilterRecord record = {};
    record.propertyProcs = &procs;
    setting = 3;
    EXPECT_EQ(GetInterpolationMethod(&record), 2);
    // The host's 3 gave 2 above; a failing host gives -1, and the value is not set then.
    result = kGeneralFailure;
    EXPECT_EQ(GetInterpolationMethod(&record), -1);
}
