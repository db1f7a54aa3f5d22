#include "standin/direct/formats.h"
#include "standin/host/dialog_user.h"
#include "standin/host/files.h"
#include "tests/formats/common/format_checks.h"
#include "tests/support/screen.h"

#include <gtest/gtest.h>

#include <bit>
#include <limits>

using namespace StandIn;

namespace {

std::string Bytes(std::initializer_list<int> values)
{
    return {values.begin(), values.end()};
}

std::string Number(uint32_t value, size_t bytes)
{
    std::string text;
    for (size_t i = bytes; i > 0; --i)
        text += static_cast<char>(value >> 8 * (i - 1));
    return text;
}

constexpr int kColors = 0;
constexpr int kDepths = 2;

struct FrameLayout {
    int width;
    int height;
    int colorBits;
    int type = kColors;
    int packing = 0;
    int alphaBits = 0;
};

std::string Frame(const FrameLayout& layout, const std::string& data, const std::string& colors = {})
{
    return std::string(8, '\0') + Number(layout.height, 2) + Number(layout.width, 2) +
           Bytes({layout.colorBits, layout.type}) + std::string(4, '\0') + Number(layout.height, 2) +
           Number(layout.width, 2) + Bytes({layout.packing, layout.alphaBits}) +
           Number(static_cast<uint32_t>(data.size()), 4) +
           Number(static_cast<uint32_t>(colors.size() / 3), 2) + std::string(2, '\0') + colors + data;
}

std::string MakeFile(const std::string& frames, uint32_t count = 1)
{
    return Number(5, 2) + Number(count, 4) + frames;
}

std::string Floats(std::initializer_list<float> values)
{
    std::string bytes;
    for (const float value : values) {
        const auto bits = std::bit_cast<uint32_t>(value);
        for (int i = 0; i < 4; ++i)
            bytes += static_cast<char>(bits >> 8 * i);
    }
    return bytes;
}

std::string SamplesOf(const std::string& file)
{
    const Picture picture = Open("ElectricImage", file).picture;
    return {picture.samples.begin(), picture.samples.end()};
}

}  // namespace

TEST(ElectricImage, WritesTheseBytes)
{
    Document document = MakeDocument(kMode_RGBColor, 4, 8, 3, 1);
    document.picture.samples = {1, 2, 3, 4, 5, 6, 7, 8, 5, 6, 7, 8};
    const std::string file = Save("ElectricImage", document);
    const std::string header = Number(5, 2) + Number(1, 4) + std::string(8, '\0') + Number(1, 2) +
                               Number(3, 2) + Bytes({24, 0}) + std::string(4, '\0') + Number(1, 2) +
                               Number(3, 2) + Bytes({1, 8}) + Number(10, 4) + Number(1, 2) +
                               std::string(2, '\0');
    EXPECT_EQ(file.substr(0, 38), header);
    EXPECT_EQ(file.substr(41), Bytes({128, 4, 1, 2, 3, 1, 8, 5, 6, 7}));
}

TEST(ElectricImage, ReadsPixelsOfEverySize)
{
    const struct {
        FrameLayout layout;
        std::string data;
        std::string samples;
    } cases[] = {
        {{3, 1, 1}, Bytes({0xA0}), Bytes({1, 0, 1})},
        {{3, 1, 2}, Bytes({0x6C}), Bytes({1, 2, 3})},
        {{3, 1, 4}, Bytes({0x12, 0x30}), Bytes({1, 2, 3})},
        {{2, 1, 8}, Bytes({9, 200}), Bytes({9, 200})},
        {{2, 1, 16}, Bytes({0x00, 0x7C, 0x21, 0x00}), Bytes({255, 0, 0, 0, 8, 8})},
        {{1, 1, 24}, Bytes({1, 2, 3}), Bytes({1, 2, 3})},
        {{1, 1, 24, kColors, 0, 8}, Bytes({9, 1, 2, 3}), Bytes({1, 2, 3, 9})},
        // Runs and other packets go on in the next row.
        {{2, 3, 8, kColors, 1}, Bytes({2, 7, 130, 1, 2, 3}), Bytes({7, 7, 7, 1, 2, 3})},
    };
    for (const auto& c : cases)
        EXPECT_EQ(SamplesOf(MakeFile(Frame(c.layout, c.data))), c.samples) << c.layout.colorBits;
}

TEST(ElectricImage, ShowsDepthsAsGreyLevels)
{
    constexpr float kInfinite = std::numeric_limits<float>::infinity();
    constexpr float kNoNumber = std::numeric_limits<float>::quiet_NaN();
    const struct {
        std::string limits;
        std::string depths;
        std::string samples;
    } cases[] = {
        {Floats({0, 10}), Floats({0, 5, 20, kInfinite}), Bytes({0, 128, 255, 255})},
        {Floats({0, 0}), Floats({1, 2, 3, kInfinite}), Bytes({0, 128, 255, 255})},  // the frame tells
        {Floats({0, 0}), Floats({4, 4, kNoNumber, kInfinite}), Bytes({0, 0, 0, 255})},
    };
    for (const auto& c : cases) {
        std::string file = MakeFile(Frame({4, 1, 32, kDepths}, c.depths));
        file.insert(38, std::string(4, '\0') + c.limits);
        EXPECT_EQ(SamplesOf(file), c.samples);
    }
}

TEST(ElectricImage, RefusesWhatItCantRead)
{
    const std::string data = Bytes({1, 2, 3, 4});
    const struct {
        std::string file;
        ResultCode result;
    } cases[] = {
        {MakeFile(Frame({2, 2, 8}, data)), kNoError},
        {MakeFile(Frame({2, 2, 8}, data) + Frame({3, 3, 8}, data), 2), kNoError},  // nobody is asked
        {MakeFile(Frame({2, 2, 8}, data), 0), kFormatCannotRead},
        {MakeFile(Frame({0, 2, 8}, data)), kFormatCannotRead},
        {MakeFile(Frame({2, 40000, 8}, data)), kFormatCannotRead},
        {MakeFile(Frame({2, 2, 8}, "")), kFormatCannotRead},
        {MakeFile(Frame({2, 2, 7}, data)), kFormatCannotRead},
        {MakeFile(Frame({2, 2, 8, 3}, data)), kFormatCannotRead},
        {MakeFile(Frame({2, 2, 8, kColors, 2}, data)), kFormatCannotRead},
        {MakeFile(Frame({1, 1, 16, kColors, 0, 8}, data)), kFormatCannotRead},
        {MakeFile(Frame({2, 3, 8}, data)), kEndOfFile},
        {"1234", kFormatCannotRead},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ResultOfOpening("ElectricImage", c.file), c.result) << testing::PrintToString(c.file);
}

TEST(ElectricImageDisplay, AsksWhichFrameToOpen)
{
    const auto path = std::filesystem::temp_directory_path() / "frames.ei";
    std::string frames;
    for (const int level : {10, 20, 30})
        frames += Frame({1, 1, 8}, Bytes({level}));
    WriteFile(path, MakeFile(frames, 3));
    Document document((Picture()));
    DialogUser user([](HWND) {
        TypeText(L"2");
        PressKey(VK_RETURN);
    });
    const FormatOutcome outcome = Format(FindFormat(Module::Built(), "ElectricImage"))
                                      .Read(path, document, {.playInfo = kPlay_ShowDialog});
    std::filesystem::remove(path);
    EXPECT_TRUE(outcome.Succeeded() && outcome.IsClean()) << Describe(outcome);
    EXPECT_EQ(document.picture.samples, std::vector<uint8_t>{20});
    EXPECT_EQ(user.DialogCount(), 1);
}

TEST(ElectricImage, KeepsItsPromisesToTheHost)
{
    CheckFormat("ElectricImage", {}, MakeDocument(kMode_GrayScale, 1));
    CheckFormat("ElectricImage", {}, MakeDocument(kMode_IndexedColor, 1));
    CheckFormat("ElectricImage", {}, MakeDocument(kMode_RGBColor, 3));
    CheckFormat("ElectricImage", {}, MakeDocument(kMode_RGBColor, 4));
}

TEST(ElectricImage, SurvivesDamagedFiles)
{
    CheckDamagedFiles("ElectricImage", Save("ElectricImage", MakeDocument(kMode_IndexedColor, 1)));
    CheckDamagedFiles("ElectricImage", Save("ElectricImage", MakeDocument(kMode_RGBColor, 4)));
    std::string depths = MakeFile(Frame({3, 2, 32, kDepths}, Floats({1, 2, 3, 4, 5, 6})));
    CheckDamagedFiles("ElectricImage", depths.insert(38, std::string(12, '\0')));
}
