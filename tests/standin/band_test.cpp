/*
 * Copies pixels between a Picture and a buffer laid out as a FormatRecord says, in both
 * directions, and compares the bytes. FillFrom writes the buffer and CopyTo reads it back, so a
 * round trip has to give the same picture. The last test has the host lend the buffer, which needs
 * a run around it.
 */
#include "standin/host/band.h"

#include "standin/host/host.h"
#include "standin/host/run.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

using Bytes = std::vector<uint8_t>;

// The right column of a picture of 3 x 2 pixels, or all of it, in a buffer of the format's.
FormatRecord MakeRecord(Bytes& buffer, const Rect16& area, int16_t columnBytes, int32_t rowBytes,
                        int32_t planeBytes, std::initializer_list<int16_t> planeMap)
{
    FormatRecord record = {};
    // The record only points into the buffer, which has to outlive it and keep its size.
    record.data = reinterpret_cast<char*>(buffer.data());
    record.depth = 8;
    record.rect = area;
    record.hiPlane = static_cast<int16_t>(planeMap.size() - 1);
    record.columnBytes = columnBytes;
    record.rowBytes = rowBytes;
    record.planeBytes = planeBytes;
    std::ranges::copy(planeMap, record.planeMap);
    return record;
}

}  // namespace

TEST(Bands, GoBothWaysInAnySteps)
{
    Picture picture(3, 2, 3);
    for (size_t i = 0; i < picture.samples.size(); ++i)
        picture.samples[i] = static_cast<uint8_t>(i + 1);
    const Rect16 all = {0, 0, 2, 3};
    // The samples count from 1 with the planes side by side, so row 1, column 2, plane 1 holds 1 *
    // 9 + 2 * 3 + 1 + 1 = 17. In the second case a row takes 10 bytes, and the spare one has to
    // stay 0.
    const struct {
        Rect16 area;
        int16_t columnBytes;
        int32_t rowBytes;
        int32_t planeBytes;
        std::initializer_list<int16_t> planeMap;
        Bytes buffer;
    } cases[] = {
        {all, 3, 9, 1, {0, 1, 2}, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18}},
        {all, 3, 10, 1, {2, 1, 0}, {3, 2, 1, 6, 5, 4, 9, 8, 7, 0, 12, 11, 10, 15, 14, 13, 18, 17, 16}},
        {all, 1, 3, 6, {0, 1, 2}, {1, 4, 7, 10, 13, 16, 2, 5, 8, 11, 14, 17, 3, 6, 9, 12, 15, 18}},
        {{1, 2, 2, 3}, 4, 4, 1, {1}, {17}},
    };
    for (const auto& c : cases) {
        Bytes buffer(c.buffer.size());
        const FormatRecord record =
            MakeRecord(buffer, c.area, c.columnBytes, c.rowBytes, c.planeBytes, c.planeMap);
        EXPECT_EQ(Band(record).FillFrom(picture), kNoError);
        EXPECT_EQ(buffer, c.buffer);
        Picture back = picture;
        // Cleared only if all three planes are in the band, since a smaller one can't bring the
        // rest back.
        std::fill_n(back.Row(0), c.planeMap.size() == 3 ? back.samples.size() : 0, uint8_t{0});
        EXPECT_EQ(Band(record).CopyTo(back), kNoError);
        EXPECT_EQ(back, picture);
    }
}

TEST(Bands, HaveBlackWhereABitIsSet)
{
    Picture picture(10, 1, 1);
    picture.samples = {0, 255, 255, 0, 255, 255, 255, 255, 255, 0};
    Bytes buffer(2);
    FormatRecord record = MakeRecord(buffer, {0, 0, 1, 10}, 1, 2, 1, {0});
    record.depth = 1;
    EXPECT_EQ(Band(record).FillFrom(picture), kNoError);
    // Black is 0 in the picture and 1 in the buffer, from the highest bit down: 1001 0000, then 01
    // and six unused bits.
    EXPECT_EQ(buffer, (Bytes{0x90, 0x40}));
    Picture back(10, 1, 1);
    EXPECT_EQ(Band(record).CopyTo(back), kNoError);
    EXPECT_EQ(back, picture);
}

TEST(Bands, StayWithinThePictureAndTheBuffer)
{
    Document document((Picture(3, 2, 1)));
    StartRun({}, document);
    const BufferId lent = TheHost().memory.NewBuffer(6);
    Bytes none;
    FormatRecord record = MakeRecord(none, {0, 0, 2, 3}, 1, 3, 1, {0});
    record.data = lent->block.Data();
    EXPECT_EQ(Band(record).FillFrom(document.picture), kNoError);
    // The buffer holds 6 bytes: with rows 4 apart the second would end at 4 + 3 = 7. The others
    // ask for a row or a plane that the picture lacks.
    const std::function<void(FormatRecord&)> faults[] = {
        [](FormatRecord& each) { each.rowBytes = 4; },
        [](FormatRecord& each) { each.rect.bottom = 3; },
        [](FormatRecord& each) { each.hiPlane = 1; },
        [](FormatRecord& each) { each.planeMap[0] = 1; },
    };
    for (const auto& spoil : faults) {
        FormatRecord spoilt = record;
        spoil(spoilt);
        EXPECT_EQ(Band(spoilt).FillFrom(document.picture), kFormatBadParameters);
    }
    TheHost().memory.FreeBuffer(lent);
    Outcome outcome;
    EndRun(outcome);
    EXPECT_FALSE(outcome.faults.empty());
}
