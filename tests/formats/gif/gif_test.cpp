#include "tests/formats/common/format_checks.h"

#include <gtest/gtest.h>

using namespace StandIn;

namespace {

const Script kInterlaced = {{"Intr", true}};

std::string Bytes(std::initializer_list<int> values)
{
    return {values.begin(), values.end()};
}

std::string Word(int value)
{
    return Bytes({value & 255, value >> 8});
}

// In sub-blocks of so many bytes.
std::string SubBlocks(const std::string& data, size_t size = 255)
{
    std::string blocks;
    for (size_t at = 0; at < data.size(); at += size) {
        const std::string block = data.substr(at, size);
        blocks += static_cast<char>(block.size()) + block;
    }
    return blocks + '\0';
}

// Codes of three bits, for four colours. With the table cleared before each pixel they never grow.
constexpr int kClear = 4;
constexpr int kEnd = 5;
std::string Codes(const std::vector<int>& codes)
{
    std::string data((codes.size() * 3 + 7) / 8, '\0');
    for (size_t i = 0; i < codes.size() * 3; ++i)
        data[i / 8] |= static_cast<char>((codes[i / 3] >> i % 3 & 1) << i % 8);
    return data;
}

std::string Pixels(const std::string& pixels, size_t subBlock = 255)
{
    std::vector<int> codes;
    for (const char pixel : pixels) {
        codes.push_back(kClear);
        codes.push_back(pixel - '0');
    }
    codes.push_back(kEnd);
    return '\2' + SubBlocks(Codes(codes), subBlock);
}

constexpr int kHasColors = 0x81;  // four of them
const std::string kColors = Bytes({0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0, 255});

std::string Screen(int width, int height, const std::string& colors = kColors, int background = 0)
{
    return "GIF89a" + Word(width) + Word(height) + Bytes({colors.empty() ? 0 : kHasColors, background, 0}) +
           colors;
}

std::string Frame(int left, int top, int width, int height, const std::string& data, int flags = 0)
{
    return "," + Word(left) + Word(top) + Word(width) + Word(height) + static_cast<char>(flags) + data;
}

constexpr int kNone = -1;
std::string Control(int disposal, int delay = 0, int transparentIndex = kNone)
{
    return Bytes({0x21, 0xF9, 4, disposal << 2 | (transparentIndex != kNone)}) + Word(delay) +
           Bytes({transparentIndex & 255, 0});
}

// A digit for each pixel: its index, or for colours the one in the table, '-' for what is transparent.
std::string DigitsOf(const Picture& picture)
{
    std::string digits;
    for (size_t at = 0; at < picture.samples.size(); at += picture.planes) {
        const uint8_t* sample = &picture.samples[at];
        if (picture.planes == 1)
            digits += static_cast<char>('0' + sample[0]);
        else
            digits += sample[3] == 0 ? '-' : sample[0] ? '1' : sample[1] ? '2' : sample[2] ? '3' : '0';
    }
    return digits;
}

std::vector<std::string> FramesOf(const std::string& file)
{
    std::vector<std::string> frames;
    for (const Picture& picture : OpenAnimation("GIF", file).pictures)
        frames.push_back(DigitsOf(picture));
    return frames;
}

}  // namespace

TEST(GIF, WritesTheseBytes)
{
    Document document = MakeDocument(kMode_IndexedColor, 1, 8, 2, 2);
    document.picture.samples = {0, 1, 2, 3};
    document.picture.palette = {{0, 0, 0}, {255, 0, 0}, {0, 255, 0, 0}, {0, 0, 255}};
    const std::string start = "GIF89a" + Word(2) + Word(2) + Bytes({0x91, 0, 0}) + kColors;
    const std::string data = Bytes({2, 3, 0x44, 0x34, 0x05, 0, 0x3B});
    EXPECT_EQ(Save("GIF", document), start + Control(0, 0, 2) + Frame(0, 0, 2, 2, data));
    EXPECT_EQ(Open("GIF", Save("GIF", document)).picture.palette[2].alpha, 0);
    // A table has a power of two of colours.
    document.picture.samples = {0, 1, 2, 1};
    for (const size_t colors : {3, 5, 17}) {
        document.picture.palette.assign(colors, {9, 9, 9});
        document.picture.palette[1] = {0, 0, 255};
        EXPECT_EQ(ExpandPalette(Open("GIF", Save("GIF", document)).picture).samples,
                  ExpandPalette(document.picture).samples);
    }
}

// They open as indexed pictures of white and black.
TEST(GIF, WritesBitmaps)
{
    for (const int32_t width : {1, 10, 16, 17}) {
        const Document document = MakeDocument(kMode_Bitmap, 1, 8, width, 3);
        const Picture opened = Open("GIF", Save("GIF", document)).picture;
        std::string expected;
        for (const uint8_t sample : document.picture.samples)
            expected += sample ? '0' : '1';
        EXPECT_EQ(DigitsOf(opened), expected);
        EXPECT_EQ(opened.palette[0].red, 255);
        EXPECT_EQ(opened.palette[1].red, 0);
    }
}

// Interlacing needs five rows.
TEST(GIF, InterlacesRows)
{
    Document document = MakeDocument(kMode_IndexedColor, 1, 8, 1, 10);
    document.picture.palette.resize(4);
    for (size_t row = 0; row < 10; ++row)
        document.picture.samples[row] = static_cast<uint8_t>(row % 4);
    const std::string file = Save("GIF", document, kInterlaced);
    const std::string start = Screen(1, 10);
    ASSERT_EQ(file[start.size() + 9], 0x40);
    std::string inOrder = file;
    inOrder[start.size() + 9] = 0;
    EXPECT_EQ(DigitsOf(Open("GIF", inOrder).picture), "0002213131");  // rows 0 8 4 2 6 1 3 5 7 9
    EXPECT_EQ(DigitsOf(Open("GIF", file).picture), "0123012301");

    const Document low = MakeDocument(kMode_IndexedColor, 1, 8, 3, 4);
    EXPECT_EQ(Save("GIF", low, kInterlaced), Save("GIF", low));
}

TEST(GIF, ReadsCodesFromSubBlocksOfAnySize)
{
    for (const size_t size : {1, 2, 255})
        EXPECT_EQ(
            DigitsOf(Open("GIF", Screen(5, 1) + Frame(0, 0, 5, 1, Pixels("31201", size)) + ";").picture),
            "31201");
}

TEST(GIF, ReadsUnusualCodes)
{
    const struct {
        std::vector<int> codes;
        ResultCode result;
        std::string pixels;
    } cases[] = {
        {{kClear, kClear, 1, 6, kEnd}, kNoError, "1110"},  // 6 is used while it is made
        {{kClear, 1, 2, kEnd}, kNoError, "1200"},          // the rest is index 0
        {{kClear, 1, 7, 1, 1}, -1, ""},                    // not made yet
        {{kClear, 6, 1, 1, 1}, -1, ""},                    // nothing came before
        {{kClear, 1}, kFormatCannotRead, ""},              // cut off
    };
    for (const auto& c : cases) {
        const std::string file = Screen(4, 1) + Frame(0, 0, 4, 1, '\2' + SubBlocks(Codes(c.codes))) + ";";
        SCOPED_TRACE(testing::PrintToString(c.codes));
        EXPECT_EQ(ResultOfOpening("GIF", file), c.result);
        if (!c.result) {
            EXPECT_EQ(DigitsOf(Open("GIF", file).picture), c.pixels);
        }
    }
}

// One table, wherever it stands, gives indexes; a second one needs colours.
TEST(GIF, ChoosesTheModeByTheColourTables)
{
    const std::string local = kColors + Pixels("12");
    const std::string withLocal = Frame(0, 0, 2, 1, local, kHasColors) + ";";
    const struct {
        std::string file;
        ImageMode mode;
    } cases[] = {
        {Screen(2, 1) + Frame(0, 0, 2, 1, Pixels("12")) + ";", kMode_IndexedColor},
        {Screen(2, 1, "") + withLocal, kMode_IndexedColor},
        {Screen(2, 1, std::string(12, 'x')) + withLocal, kMode_RGBColor},
    };
    for (const auto& c : cases) {
        const Document document = Open("GIF", c.file);
        EXPECT_EQ(document.mode, c.mode);
        EXPECT_EQ(DigitsOf(document.picture), "12");
        EXPECT_EQ(ExpandPalette(document.picture).samples[0], 255);
    }
}

TEST(GIF, ReadsAnimations)
{
    const std::string screen = Screen(3, 2);
    const std::string all = Frame(0, 0, 3, 2, Pixels("111222"));
    const struct {
        std::string blocks;
        std::vector<std::string> frames;
    } cases[] = {
        // What a frame leaves open shows the one before.
        {Control(1) + all + Control(1, 0, 3) + Frame(1, 0, 2, 2, Pixels("3030")), {"111222", "110220"}},
        // A frame that gives way leaves the background.
        {Control(1) + all + Control(2) + Frame(0, 0, 1, 1, Pixels("3")) + Control(0, 0, 2) +
             Frame(2, 1, 1, 1, Pixels("3")),
         {"111222", "311222", "-11223"}},
        // Frames as large as the screen are pictures of their own.
        {all + Control(0, 0, 3) + Frame(0, 0, 3, 2, Pixels("333000")), {"111222", "---000"}},
        // Beyond the screen there is nothing.
        {all + Frame(2, 1, 2, 2, Pixels("3000")) + Frame(5, 5, 1, 1, Pixels("3")),
         {"111222", "111223", "111223"}},
        {all + Frame(0, 1, 3, 6, Pixels("333000000000000000"), 0x40), {"111222", "111333"}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(FramesOf(screen + c.blocks + ";"), c.frames);
}

TEST(GIF, TellsTheHostHowToPlay)
{
    const std::string frame = Frame(0, 0, 1, 1, Pixels("1"));
    const auto loop = [](int count) {
        return Bytes({0x21, 0xFF}) + "\x0BNETSCAPE2.0" + SubBlocks('\1' + Word(count));
    };
    const std::string frames = Control(1, 300) + frame + Control(2, 7) + frame + frame + ";";
    const Animation animation = OpenAnimation("GIF", Screen(1, 1) + loop(3) + frames);
    ASSERT_EQ(animation.frames.size(), 3u);
    EXPECT_EQ(animation.frames[0].delay, 300);
    EXPECT_EQ(animation.frames[0].disposal, AnimationFrame::kStays);
    EXPECT_EQ(animation.frames[1].delay, 7);
    EXPECT_EQ(animation.frames[1].disposal, AnimationFrame::kGivesWay);
    EXPECT_EQ(animation.frames[2].disposal, AnimationFrame::kUnspecified);
    EXPECT_EQ(animation.playCount, 4);
    EXPECT_EQ(OpenAnimation("GIF", Screen(1, 1) + loop(0) + frames).playCount, 0);
    EXPECT_EQ(OpenAnimation("GIF", Screen(1, 1) + frames).playCount, 1);
}

TEST(GIF, HandsOverTheCopyright)
{
    const std::string notice(200, 'c');
    const std::string file = Screen(1, 1) + Bytes({0x21, 0xFE}) + SubBlocks("<COPY>" + notice) +
                             Frame(0, 0, 1, 1, Pixels("1")) + ";";
    const Document document = Open("GIF", file);
    const Property* record = document.properties.Find("capt");
    ASSERT_TRUE(record);
    EXPECT_EQ(record->content,
              Bytes({0x1C, 2, 0, 0, 2, 0, 2, 0x1C, 2, 0x74, 0, 128}) + notice.substr(0, 128));
    ASSERT_TRUE(document.properties.Find("cpyr"));
    EXPECT_EQ(document.properties.Find("cpyr")->number, 1);
}

TEST(GIF, RefusesWhatItCantRead)
{
    const std::string frame = Frame(0, 0, 1, 1, Pixels("1"));
    const struct {
        std::string file;
        ResultCode result;
    } cases[] = {
        {Screen(1, 1) + frame + ";", kNoError},
        {Screen(1, 1) + frame.substr(0, frame.size() - 1) + ";", kNoError},  // without the last sub-block
        {Screen(1, 1) + frame, kEndOfFile},
        {Screen(1, 1) + ";", kFormatCannotRead},
        {Screen(1, 1) + "x" + frame + ";", kFormatCannotRead},
        {Screen(0, 1) + frame + ";", kFormatCannotRead},
        {Screen(1, 40000) + frame + ";", kFormatCannotRead},
        {Screen(1, 1) + Frame(0, 0, 1, 1, '\15' + SubBlocks("x")) + ";", kFormatCannotRead},
        {"GIF88a" + std::string(20, '\0'), kFormatCannotRead},
        {"GIF8", kFormatCannotRead},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ResultOfOpening("GIF", c.file), c.result) << testing::PrintToString(c.file);
}

TEST(GIF, KeepsItsPromisesToTheHost)
{
    CheckFormat("GIF", {}, MakeDocument(kMode_GrayScale, 1));
    CheckFormat("GIF", kInterlaced, MakeDocument(kMode_IndexedColor, 1));
}

TEST(GIF, SurvivesDamagedFiles)
{
    CheckDamagedFiles("GIF", Save("GIF", MakeDocument(kMode_IndexedColor, 1)));
    const std::string frame = Frame(1, 0, 2, 2, kColors + Pixels("1230"), kHasColors);
    CheckDamagedFiles("GIF", Screen(3, 3) + Control(1) + frame + Control(2, 5, 1) + frame + ";", true);
}
