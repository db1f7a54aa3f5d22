#include "formats/bmp/run_length.h"

#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

#include <random>

using namespace Project;

namespace {

using Bytes = std::vector<uint8_t>;

Bytes Encode(int32_t bitsPerPixel, const std::vector<Bytes>& rows)
{
    Bytes codes;
    for (const Bytes& row : rows)
        (bitsPerPixel == 4 ? BMPEncodeRLE4Row : BMPEncodeRLE8Row)(row.data(),
                                                                  static_cast<int32_t>(row.size()), codes);
    return codes;
}

}  // namespace

TEST(BMPRunLength, EncodesAsItSays)
{
    const struct {
        int32_t bitsPerPixel;
        std::vector<Bytes> rows;
        Bytes codes;
    } cases[] = {
        {8, {{7, 7, 7, 7, 7}}, {5, 7, 0, 0}},
        {8, {{1, 2, 3}}, {0, 3, 1, 2, 3, 0, 0, 0}},
        {8, {{1, 2}}, {1, 1, 1, 2, 0, 0}},
        // Zeros are pixels like any other.
        {8, {{0, 0, 0, 0}, {0, 0, 0, 0, 0}}, {4, 0, 0, 0, 5, 0, 0, 0}},
        {4, {{1, 2, 1, 2, 1, 2, 1, 2}}, {8, 0x12, 0, 0}},
        {4, {{1, 2, 3, 4, 5, 6}}, {0, 6, 0x12, 0x34, 0x56, 0, 0, 0}},
        // The last pixel of an odd row stands alone.
        {4, {{1, 2, 3}, {0, 0, 0}}, {2, 0x12, 1, 0x30, 0, 0, 2, 0, 1, 0, 0, 0}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Encode(c.bitsPerPixel, c.rows), c.codes) << testing::PrintToString(c.rows);
}

// Rows of every kind, of few colours with many zeros, in widths on both sides of the longest groups.
TEST(BMPRunLength, EveryPictureComesBack)
{
    std::mt19937 random;
    for (const int32_t width : {1, 2, 3, 7, 254, 255, 256, 257, 600}) {
        for (const char* layout : {"BD4", "BD8"}) {
            StandIn::Document document = MakeDocument(kMode_IndexedColor, 1, 8, width, 30);
            uint8_t value = 0;
            for (uint8_t& sample : document.picture.samples) {
                if (random() % 8 < 3)
                    value = random() % 3 ? 0 : random() % 16;
                sample = value;
            }
            const std::string file =
                Save("BMP", document, {{"BtDp", StandIn::Enumeration{layout}}, {"Cmpr", true}});
            EXPECT_EQ(Open("BMP", file).picture.samples, document.picture.samples) << width << " " << layout;
        }
    }
}
