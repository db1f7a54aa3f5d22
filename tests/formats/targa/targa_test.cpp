/*
 * Tests the Targa format by comparing saved files byte by byte and by opening small files put
 * together here. MakeFile supplies the 18 bytes of the header for a picture of 2 x 2 pixels, and
 * SamplesOf opens such a file and returns its samples. Further tests cover the run-length packets
 * on their own and the depth that is kept between choosing options and saving.
 */
#include "formats/common/packets.h"
#include "host/selectors.h"

#include "standin/host/files.h"
#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

Script Choose(int32_t bitsPerPixel, bool isRunLength = false)
{
    return {{"BtDp", bitsPerPixel}, {"Cmpr", isRunLength}};
}

std::string Bytes(std::initializer_list<int> values)
{
    return {values.begin(), values.end()};
}

// A picture of 2 x 2 pixels.
std::string MakeFile(int imageType, int bitsPerPixel, int descriptor, const std::string& rest)
{
    // Types 1 and 9, plain and run-length, are the ones with a colour map. Its size stays zero
    // here, so a test that needs colours has to set those bytes itself.
    const bool hasMap = imageType % 8 == 1;
    return Bytes({0, hasMap, imageType, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 2, 0, bitsPerPixel, descriptor}) +
           rest;
}

std::string SamplesOf(const std::string& file)
{
    const Picture picture = Open("Targa", file).picture;
    return {picture.samples.begin(), picture.samples.end()};
}

}  // namespace

TEST(Targa, KeepsItsPromisesToTheHost)
{
    CheckFormat("Targa", {}, MakeDocument(kMode_GrayScale, 1));
    CheckFormat("Targa", {}, MakeDocument(kMode_IndexedColor, 1));
    CheckFormat("Targa", Choose(24), MakeDocument(kMode_RGBColor, 3));
    CheckFormat("Targa", Choose(32, true), MakeDocument(kMode_RGBColor, 4));
}

TEST(Targa, SurvivesDamagedFiles)
{
    Document document = MakeDocument(kMode_RGBColor, 3);
    // Adds the directory and the data behind the picture, so damage can strike there, too.
    document.imageResources = "some resources of the document's";
    CheckDamagedFiles("Targa", Save("Targa", document, Choose(24, true)));
    CheckDamagedFiles("Targa", Save("Targa", document, Choose(16)));
    CheckDamagedFiles("Targa", Save("Targa", MakeDocument(kMode_IndexedColor, 1)));
}

TEST(Targa, WritesTheseBytes)
{
    Document document = MakeDocument(kMode_RGBColor, 3, 8, 2, 2);
    document.picture.samples = {255, 0, 0, 255, 0, 0, 1, 2, 3, 0, 255, 8};
    document.imageResources = "abc";
    const std::string footer = "TRUEVISION-XFILE." + Bytes({0});
    const std::string directory = Bytes({1, 0, 20, 0});
    // The bottom row comes first, each pixel as blue, green, red. Its two pixels differ and get a
    // packet each; the two red ones share a run, 0x81. Header and packets take 18 + 12 = 30 bytes,
    // the offset in the footer, and the resources follow 14 bytes later, at 44.
    EXPECT_EQ(Save("Targa", document, Choose(24, true)),
              Bytes({0, 0, 10, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 2, 0, 24, 0}) +
                  Bytes({0, 3, 2, 1, 0, 8, 255, 0, 0x81, 0, 0, 255}) + directory +
                  Bytes({44, 0, 0, 0, 3, 0, 0, 0, 0, 0}) + "abc" + Bytes({0, 0, 0, 0, 30, 0, 0, 0}) + footer);
    document.imageResources.clear();
    // Each colour is rounded to 5 bits, so 8 becomes 1 and 3 becomes 0. The pixel 0, 255, 8 gives
    // 0x83E1, low byte first, with the top bit set because it is opaque. Without resources both
    // offsets are zero.
    EXPECT_EQ(Save("Targa", document, Choose(16)),
              Bytes({0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 2, 0, 16, 1}) +
                  Bytes({0, 0x80, 0xE1, 0x83, 0, 0xFC, 0, 0xFC}) + std::string(8, '\0') + footer);
    EXPECT_EQ(Save("Targa", document, Choose(32)).substr(16, 10),
              Bytes({32, 8, 3, 2, 1, 255, 8, 255, 0, 255}));
}

TEST(Targa, KeepsABitOfTransparency)
{
    Document document = MakeDocument(kMode_RGBColor, 4, 8, 2, 1);
    document.picture.samples = {255, 0, 0, 128, 255, 0, 0, 127};
    // The top bit is set from 128 upwards: 0xFC00 for the first pixel, 0x7C00 for the second.
    EXPECT_EQ(Save("Targa", document, Choose(16)).substr(18, 4), Bytes({0, 0xFC, 0, 0x7C}));
}

TEST(Targa, CarriesTheImageResources)
{
    Document document = MakeDocument(kMode_GrayScale, 1);
    document.imageResources = "resources of all kinds";
    EXPECT_EQ(Open("Targa", Save("Targa", document)).imageResources, document.imageResources);
}

TEST(Targa, ReadsRowsInEveryOrder)
{
    const std::string grey = Bytes({1, 2, 3, 4});
    // Bit 0x20 puts the top row first and bit 0x10 runs each row from right to left. With neither,
    // the first two samples are the bottom row.
    EXPECT_EQ(SamplesOf(MakeFile(3, 8, 0, grey)), Bytes({3, 4, 1, 2}));
    EXPECT_EQ(SamplesOf(MakeFile(3, 8, 0x20, grey)), grey);
    EXPECT_EQ(SamplesOf(MakeFile(3, 8, 0x10, grey)), Bytes({4, 3, 2, 1}));
    // The run goes on past the end of the first row: 7 7, then 7 9, which is mirrored to 9 7.
    EXPECT_EQ(SamplesOf(MakeFile(11, 8, 0x30, Bytes({0x82, 7, 0, 9}))), Bytes({7, 7, 9, 7}));  // a run of 3
    EXPECT_EQ(SamplesOf(MakeFile(2, 16, 0x20, Bytes({0, 0x7C, 0xE0, 3, 0x1F, 0, 0x21, 0x84}))),
              Bytes({255, 0, 0, 0, 255, 0, 0, 0, 255, 8, 8, 8}));
}

// The map begins at colour 2, and its last entries count, too.
TEST(Targa, ReadsAPartOfAColourMap)
{
    std::string file = MakeFile(1, 8, 0x20, Bytes({1, 2, 3, 4, 5, 6, 7, 8, 9}) + Bytes({2, 3, 4, 2}));
    // These are the low bytes of the first index, the number of colours and their depth in bits.
    // Index 2 thus means the first three bytes of the map, stored as blue, green, red.
    file[3] = 2;
    file[5] = 3;
    file[7] = 24;
    const Picture picture = ExpandPalette(Open("Targa", file).picture);
    EXPECT_EQ(std::string(picture.samples.begin(), picture.samples.end()),
              Bytes({3, 2, 1, 6, 5, 4, 9, 8, 7, 3, 2, 1}));
}

TEST(Targa, RefusesWhatItCantRead)
{
    const std::string pixels = Bytes({1, 2, 3, 4});
    const std::string footer = "TRUEVISION-XFILE." + Bytes({0});
    // A type that doesn't go with its depth gets a result of its own. In the last case the offset
    // 20 falls among the pixels, which fill bytes 18 to 21.
    const struct {
        std::string file;
        ResultCode result;
    } cases[] = {
        {MakeFile(3, 8, 0, pixels), kNoError},
        {MakeFile(3, 8, 0, pixels.substr(1)), kFormatCannotRead},
        {MakeFile(4, 8, 0, pixels), kFormatCannotRead},
        {MakeFile(2, 8, 0, pixels), kFormatBadParameters},
        {MakeFile(1, 8, 0, pixels), kFormatCannotRead},  // no colours
        {MakeFile(3, 8, 0, pixels).substr(0, 17), kFormatCannotRead},
        // The developer area would lie within the picture.
        {MakeFile(3, 8, 0, pixels + Bytes({0, 0, 0, 0, 20, 0, 0, 0}) + footer), kFormatCannotRead},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ResultOfOpening("Targa", c.file), c.result) << testing::PrintToString(c.file);
}

TEST(Targa, SplitsLongRuns)
{
    std::vector<char> packets;
    Project::EncodePackets(std::string(300, 'a').data(), 300, 1, Project::PacketMark::Repeats, packets);
    // A packet holds 128 pixels at most and stores the count less one: 300 = 128 + 128 + 44 gives
    // 0xFF twice, then 0x80 + 43.
    EXPECT_EQ(std::string(packets.begin(), packets.end()), Bytes({0xFF, 'a', 0xFF, 'a', 0x80 + 43, 'a'}));
}

// The save for which the depth was chosen may not have come.
TEST(Targa, ForgetsTheDepthThatWasChosenForAnotherPicture)
{
    constexpr int16_t kChoose[] = {kFormat_OptionsPrepare, kFormat_OptionsStart, kFormat_OptionsFinish};
    Document document = MakeDocument(kMode_RGBColor, 3);
    ASSERT_TRUE(Format("Targa").Call(document, kChoose, {.script = Choose(24)}).Succeeded());
    const FormatOptions kept = document.formatOptions;
    document = MakeDocument(kMode_RGBColor, 4);
    // The new picture has a fourth channel, but the options still hold the choice of 24 bits.
    // Obeying them would lose that channel, and the samples compared below would differ.
    document.formatOptions = kept;
    const std::filesystem::path file = std::filesystem::temp_directory_path() / "targa_choice_test";
    ASSERT_TRUE(Format("Targa").WriteAgain(document, file).Succeeded());
    EXPECT_EQ(Open("Targa", ReadFile(file)).picture.samples, document.picture.samples);
    std::filesystem::remove(file);
}

TEST(Targa, TakesUnknownDepthsFor24Bits)
{
    const std::filesystem::path file = std::filesystem::temp_directory_path() / "targa_depth_test";
    Document document = MakeDocument(kMode_RGBColor, 3);
    // 272 is 256 + 16, so a depth cut to its low byte would wrongly pass for 16.
    const FormatOutcome outcome = Format("Targa").Write(document, file, {.script = Choose(272)});
    EXPECT_EQ(*outcome.recorded, Choose(24));
    std::filesystem::remove(file);
}
