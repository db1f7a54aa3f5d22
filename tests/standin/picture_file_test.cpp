/*
 * Writes made-up pictures to temporary files, reads them again and expects equal pictures, for
 * each format with several numbers of planes. PNG is also tested in memory: its resolution, a
 * small interlaced file with a palette, and the same file cut short. The last test feeds damaged
 * files to the reader and compares the end of each message.
 */
#include "standin/host/picture_file.h"
#include "standin/host/png.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace StandIn;

namespace {

// Every sample differs from its neighbours, and white and black occur.
Picture MakePicture(int32_t planes, int32_t depth)
{
    // The loop below counts samples, not bytes, and reaches all rows through the pointer to row 0,
    // so the rows must follow each other without gaps.
    Picture picture(7, 5, planes, depth);
    const size_t count = picture.samples.size() / (depth / 8);
    for (size_t i = 0; i < count; ++i) {
        // 37 shares no factor with the counts used here, so i * 37 % count takes each value from 0
        // to count - 1 once. The share therefore reaches both 0 and 1. With one plane count is 35,
        // and the first shares are 0, 2/34 and 4/34.
        const float share = static_cast<float>(i * 37 % count) / static_cast<float>(count - 1);
        if (depth == 8)
            picture.Row(0)[i] = static_cast<uint8_t>(share * 255);
        else if (depth == 16)
            picture.Row<uint16_t>(0)[i] = static_cast<uint16_t>(share * 32768);
        else
            picture.Row<float>(0)[i] = share * 3 - 1;
    }
    return picture;
}

std::filesystem::path TemporaryName(const char* extension)
{
    return std::filesystem::temp_directory_path() /
           ("picture_file_test" + std::to_string(std::rand()) + extension);
}

}  // namespace

TEST(PictureFile, WhatIsWrittenIsReadAgain)
{
    // The extension picks the format, in capitals or small letters.
    const struct {
        const char* extension;
        int32_t planes;
        int32_t depth;
    } cases[] = {
        {".png", 1, 8}, {".png", 2, 16}, {".png", 3, 8},  {".png", 4, 16}, {".PAM", 1, 8},
        {".pam", 9, 8}, {".pam", 5, 16}, {".pfm", 1, 32}, {".pfm", 3, 32}, {".pfm", 4, 32},
    };
    for (const auto& c : cases) {
        const std::filesystem::path path = TemporaryName(c.extension);
        const Picture picture = MakePicture(c.planes, c.depth);
        WritePicture(path, picture);
        EXPECT_EQ(ReadPicture(path), picture) << c.extension << ", " << c.planes << " planes";
        std::filesystem::remove(path);
    }
}

TEST(PictureFile, PngKeepsTheResolution)
{
    Picture picture = MakePicture(3, 8);
    // PNG's own resolution field holds whole pixels per metre. 300 per inch are 11811.02, and
    // 11811 turned back gives 299.9994, so an exact match takes rounding after reading.
    for (const double resolution : {0.0, 72.0, 299.7, 300.0}) {
        picture.resolution = resolution;
        EXPECT_EQ(DecodePng(EncodePng(picture)).resolution, resolution);
    }
}

TEST(PictureFile, PngInPassesWithAPalette)
{
    // 5 x 3 pixels of 4 bits, made by another program.
    static constexpr uint8_t kFile[] = {
        0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0x00, 0x00, 0x00, 0x0d, 0x49, 0x48, 0x44, 0x52,
        0x00, 0x00, 0x00, 0x05, 0x00, 0x00, 0x00, 0x03, 0x04, 0x03, 0x00, 0x00, 0x01, 0xde, 0x1f, 0xe8,
        0x5d, 0x00, 0x00, 0x00, 0x0f, 0x50, 0x4c, 0x54, 0x45, 0x00, 0x00, 0xff, 0xff, 0xff, 0x00, 0x00,
        0xff, 0x00, 0x00, 0xff, 0xff, 0xff, 0x00, 0x00, 0xd2, 0x70, 0x7a, 0x92, 0x00, 0x00, 0x00, 0x19,
        0x49, 0x44, 0x41, 0x54, 0x08, 0x99, 0x63, 0x70, 0x60, 0x30, 0x60, 0x60, 0x60, 0x60, 0x56, 0x60,
        0x50, 0x64, 0x10, 0x61, 0x50, 0x10, 0x76, 0x00, 0x00, 0x0a, 0x00, 0x01, 0x3c, 0x91, 0x63, 0x8e,
        0x5d, 0x00, 0x00, 0x00, 0x00, 0x49, 0x45, 0x4e, 0x44, 0xae, 0x42, 0x60, 0x82};
    const std::string_view content(reinterpret_cast<const char*>(kFile), sizeof(kFile));
    const Picture colored = ExpandPalette(DecodePng(content));
    ASSERT_EQ(colored.planes, 3);
    // Red, green, blue, yellow, cyan; each row begins one further.
    static constexpr uint8_t kColors[5][3] = {
        {255, 0, 0}, {0, 255, 0}, {0, 0, 255}, {255, 255, 0}, {0, 255, 255}};
    // Row 2, column 4 has colour (2 + 4) % 5 = 1, which is green.
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 5; ++column)
            EXPECT_EQ(std::memcmp(colored.Row(row) + 3 * column, kColors[(row + column) % 5], 3), 0)
                << row << ", " << column;
    }
    // The whole file has 109 bytes, so the longest piece lacks only the last one. Even that must
    // be refused.
    for (const size_t length : {0, 8, 40, 80, 108})
        EXPECT_THROW(DecodePng(content.substr(0, length)), std::runtime_error) << length;
}

TEST(PictureFile, SaysWhatItCannotDo)
{
    // Each file has one thing wrong. The first PAM needs 2 * 2 * 1 = 4 bytes and has 3. The second
    // has the 8 bytes that 16-bit samples need, so only its MAXVAL can be the reason.
    const struct {
        const char* content;
        const char* message;
    } cases[] = {
        {"GIF89a", "this is no PNG, PAM or PFM picture"},
        {"P7\nWIDTH 2\nHEIGHT 2\nDEPTH 1\nMAXVAL 255\nENDHDR\nabc", "the picture is cut off"},
        {"P7\nWIDTH 2\nHEIGHT 2\nDEPTH 1\nMAXVAL 65535\nENDHDR\nabcdefgh",
         "a PAM's MAXVAL must be 255, or 32768 for 16 bits, not 65535"},
        {"PF\n-1 1\n-1.0\n", "the picture has a damaged header"},
    };
    for (const auto& c : cases) {
        const std::filesystem::path path = TemporaryName("");
        WriteFile(path, c.content);
        try {
            ReadPicture(path);
            ADD_FAILURE() << c.message;
        } catch (const FileError& error) {
            // Only the end is compared, since the message may begin with the name of the file,
            // which differs from call to call.
            EXPECT_TRUE(std::string(error.what()).ends_with(c.message)) << error.what();
        }
        std::filesystem::remove(path);
    }
    EXPECT_THROW(WritePicture("picture.jpg", MakePicture(3, 8)), FileError);
    EXPECT_THROW(ReadPicture("no such picture.png"), FileError);
}
