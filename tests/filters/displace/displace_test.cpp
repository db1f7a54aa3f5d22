#include "filters/displace/displacement_map.h"
#include "host/memory/handles.h"
#include "support/screen.h"
#include "tests/filters/common/displacement.h"
#include "tests/filters/common/filter_checks.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

using namespace StandIn;

namespace {

const Enumeration kTile = {"Tile"};
const Enumeration kWrapAround = {"WrpA"};

std::string BigEndian(uint32_t value, int32_t bytes)
{
    std::string text;
    for (int32_t shift = 8 * (bytes - 1); shift >= 0; shift -= 8)
        text += static_cast<char>(value >> shift);
    return text;
}

// A file of the host's own format, which a test may spoil.
struct MapFile {
    std::string Bytes() const
    {
        return signature + BigEndian(version, 2) + std::string(6, 0) + BigEndian(channels, 2) +
               BigEndian(rows, 4) + BigEndian(columns, 4) + BigEndian(depth, 2) + BigEndian(mode, 2) +
               BigEndian(0, 4) + BigEndian(3, 4) + "abc" + BigEndian(layerBytes, 4) +
               BigEndian(compression, 2) + samples;
    }

    std::string signature = "QVDM";
    uint32_t version = 1;
    uint32_t channels = 1;
    uint32_t rows = 1;
    uint32_t columns = 1;
    uint32_t depth = 8;
    uint32_t mode = 1;
    uint32_t layerBytes = 0;
    uint32_t compression = 0;
    std::string samples = "\x80";
};

class Displace : public testing::Test {
protected:
    ~Displace() override { std::filesystem::remove(m_path); }

    Script With(const std::string& bytes, Script script)
    {
        std::ofstream(m_path, std::ios::binary) << bytes;
        script.Set("DspF", FileName{m_path});
        return script;
    }
    Script With(const MapFile& map, const Script& script) { return With(map.Bytes(), script); }

    Picture Displaced(const Picture& source, const MapFile& map, const Script& script)
    {
        Document document(source);
        EXPECT_TRUE(Filter("Displace").Run(document, {.script = With(map, script)}).Succeeded());
        return document.picture;
    }

    std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("displace_test" + std::to_string(GetCurrentProcessId()));
};
using DisplaceDisplay = Displace;

// 100 pixels to the right and 50 up at a scale of 100 percent.
const MapFile kRightAndUp = {.channels = 2, .samples = "\xE4\x4E"};

}  // namespace

TEST_F(Displace, KeepsItsPromisesToTheHost)
{
    const MapFile map = {.channels = 2,
                         .rows = 2,
                         .columns = 3,
                         .samples = "\x10\x80\xF0\x77\x99\xAA"
                                    "abcdef"};
    CheckFilter("Displace", With(map, {{"HrzS", 20}}));
    CheckFilter("Displace", With(map, {{"VrtS", -50}, {"DspM", kTile}, {"UndA", kWrapAround}}));
}

TEST_F(Displace, FetchesColoursFromWhereTheMapSays)
{
    const Script script = {{"HrzS", 10}, {"VrtS", 20}};
    const Picture columns = Displaced(MakeColumnRamp(100, 60), kRightAndUp, script);
    EXPECT_EQ(columns.Row(30)[20], 2 * 30);
    EXPECT_EQ(columns.Row(30)[99], 2 * 99);  // the edge goes on
    const Picture rows = Displaced(MakeRowRamp(100, 60), kRightAndUp, script);
    EXPECT_EQ(rows.Row(30)[20], 2 * 20);
    EXPECT_EQ(rows.Row(3)[20], 0);
}

TEST_F(Displace, WrapsAround)
{
    const Script script = {{"HrzS", 10}, {"VrtS", 20}, {"UndA", kWrapAround}};
    EXPECT_EQ(Displaced(MakeColumnRamp(100, 60), kRightAndUp, script).Row(30)[95], 2 * 5);
    EXPECT_EQ(Displaced(MakeRowRamp(100, 60), kRightAndUp, script).Row(3)[20], 2 * 53);
}

TEST_F(Displace, OneChannelMovesBothWays)
{
    const MapFile map = {.samples = "\xE4"};
    EXPECT_EQ(Displaced(MakeColumnRamp(100, 60), map, {}).Row(30)[20], 2 * 30);
    EXPECT_EQ(Displaced(MakeRowRamp(100, 60), map, {}).Row(30)[20], 2 * 40);
}

TEST_F(Displace, TheMapIsStretchedOrRepeated)
{
    const MapFile map = {.channels = 3, .columns = 2, .samples = "\x80\xE4\x80\x80--"};
    const Picture source = MakeColumnRamp(100, 10);
    const Picture stretched = Displaced(source, map, {});
    const Picture repeated = Displaced(source, map, {{"DspM", kTile}});
    EXPECT_EQ(stretched.Row(5)[0], 0);
    EXPECT_EQ(stretched.Row(5)[70], 2 * 80);
    for (int32_t column = 0; column < 80; ++column)
        EXPECT_EQ(repeated.Row(5)[column], 2 * (column + column % 2 * 10)) << column;
}

TEST_F(Displace, RefusesDamagedMaps)
{
    const struct {
        MapFile map;
        ResultCode result;
    } cases[] = {
        {{.signature = "QV"}, Project::kMap_Invalid},
        {{.signature = "QDK2"}, kGeneralFailure},
        {{.version = 2}, Project::kMap_UnknownVersion},
        {{.depth = 16}, kGeneralFailure},
        {{.channels = 0}, Project::kMap_Invalid},
        {{.rows = 0}, Project::kMap_Invalid},
        {{.columns = 30'001}, Project::kMap_Invalid},
        {{.columns = 0xFFFFFFFF}, Project::kMap_Invalid},
        {{.mode = 10}, Project::kMap_Invalid},
        {{.mode = 2}, Project::kMap_Invalid},  // without a palette
        {{.layerBytes = 0xFFFFFFFF}, kGeneralFailure},
        {{.compression = 2}, Project::kMap_UnknownVersion},
        {{.rows = 30'000, .columns = 30'000}, kGeneralFailure},
        {{.compression = 1, .samples = "\xFF\xFF\x7F"}, kGeneralFailure},
        {{.compression = 1, .samples = std::string("\0\2\1a", 4)}, kGeneralFailure},
    };
    for (const auto& [map, result] : cases) {
        Document document(MakeColumnRamp(10, 10));
        const FilterOutcome outcome = Filter("Displace").Run(document, {.script = With(map, {})});
        EXPECT_EQ(outcome.result, result) << &map - &cases[0].map;
        EXPECT_TRUE(outcome.IsClean());
    }
    Document document(MakeColumnRamp(10, 10));
    EXPECT_EQ(Filter("Displace").Run(document, {.script = With("QVD", {})}).result,
              Project::kMap_NoSignature);
}

TEST(DisplacementMap, UnpacksRows)
{
    const struct {
        std::string packed;
        std::string row;  // empty: refused
    } cases[] = {
        {{"\2abc"}, "abc"},
        {{"\xFE"
          "a\0b",
          4},
         "aaab"},
        {{"\2abc--"}, "abc"},  // what follows belongs to nobody
        {{"\2ab"}, ""},        // too few bytes
        {{"\xFD"
          "a"},
         "aaaa"},
        {{"\x80"
          "a"},
         ""},
        {{""}, ""},
    };
    for (const auto& [packed, row] : cases) {
        std::string unpacked(row.empty() ? 3 : row.size(), ' ');
        const bool isValid = Project::DisplaceDecodeRow(
            reinterpret_cast<const uint8_t*>(packed.data()), static_cast<int32_t>(packed.size()),
            reinterpret_cast<uint8_t*>(unpacked.data()), static_cast<int32_t>(unpacked.size()));
        EXPECT_EQ(isValid, !row.empty()) << packed;
        EXPECT_TRUE(!isValid || unpacked == row) << packed;
    }
    uint8_t pixels[3];
    EXPECT_FALSE(Project::DisplaceDecodeRow(reinterpret_cast<const uint8_t*>("\xFD"
                                                                             "a"),
                                            2, pixels, 3));
}

TEST_F(Displace, PackedMapsAreTheSame)
{
    const Picture source = MakePicture(40, 30, 3);
    const MapFile plain = {.channels = 2,
                           .rows = 1,
                           .columns = 4,
                           .samples = "aaab"
                                      "wxyz"};
    MapFile packed = plain;
    packed.compression = 1;
    packed.samples = std::string("\0\4\0\5"
                                 "\xFE"
                                 "a\0b"
                                 "\3wxyz",
                                 13);
    EXPECT_EQ(Displaced(source, packed, {}), Displaced(source, plain, {}));
}

TEST_F(Displace, ARecordedActionCanHoldTheMap)
{
    const Picture source = MakePicture(40, 30, 3);
    const auto run = [&](const Script& script) {
        Document document(source);
        document.properties.Set("liss", 1);
        const FilterOutcome outcome = Filter("Displace").Run(document, {.script = script});
        EXPECT_TRUE(outcome.IsClean());
        return std::tuple(outcome.result, outcome.recorded.value_or(Script()), document.picture);
    };
    const auto [result, recorded, picture] = run(With(kRightAndUp, {{"HrzS", 7}}));
    ASSERT_EQ(result, kNoError);
    std::filesystem::remove(m_path);
    const auto [resultWithoutFile, recordedWithoutFile, pictureWithoutFile] = run(recorded);
    EXPECT_EQ(resultWithoutFile, kNoError);
    EXPECT_EQ(pictureWithoutFile, picture);
    EXPECT_NE(recordedWithoutFile.Find("DspD"), nullptr);

    Script damaged = recorded;
    for (const std::string& bytes : {std::string(), std::string(11, 0), std::string(11, '\1')}) {
        damaged.Set("DspD", Data{bytes});
        EXPECT_EQ(std::get<0>(run(damaged)), kFileNotFound);
    }
}

TEST_F(Displace, WhatCannotBeRecordedIsPaintedAllTheSame)
{
    const Script script = With(kRightAndUp, {});
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome recorded = Filter("Displace").Run(document, {.script = script});
    const int32_t lastSuite = recorded.calls.at("acquireSuite");
    EXPECT_TRUE(Filter("Displace")
                    .Run(document, {.script = script, .failure = {"acquireSuite", lastSuite}})
                    .Succeeded());
}

// The host may have kept anything.
TEST_F(Displace, KeptParametersArePinned)
{
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome outcome =
        Filter("Displace")
            .Run(document, {.script = With(kRightAndUp, {}), .changeFilterRecord = [](FilterRecord& record) {
                                record.parameters = NewHandle(20);
                                std::fill_n(*record.parameters, 20, '\x7F');
                            }});
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, (Script{{"HrzS", 999},
                                         {"VrtS", 999},
                                         {"DspM", kTile},
                                         {"UndA", Enumeration{"RptE"}},
                                         {"DspF", FileName{m_path}}}));
}

TEST_F(Displace, ScriptsArePinnedAndRecorded)
{
    Document document(MakeColumnRamp(10, 10));
    const Script script = With(kRightAndUp, {{"HrzS", 5000}, {"VrtS", -5000}, {"EmbF", true}});
    const FilterOutcome outcome = Filter("Displace").Run(document, {.script = script});
    ASSERT_TRUE(outcome.recorded);
    EXPECT_EQ(*outcome.recorded, (Script{{"HrzS", 999},
                                         {"VrtS", -999},
                                         {"DspM", Enumeration{"StrF"}},
                                         {"UndA", Enumeration{"RptE"}},
                                         {"DspF", FileName{m_path}}}));
}

TEST_F(DisplaceDisplay, TellsTheUserWhatIsWrongWithTheMap)
{
    std::wstring text;
    std::thread person([&] {
        text = GetChildText(WaitForWindow(L"Displace Failed"), L"Static");
        PressKey(VK_RETURN);
    });
    Document document(MakeColumnRamp(10, 10));
    const FilterOutcome outcome =
        Filter("Displace")
            .Run(document, {.script = With(MapFile{.depth = 16}, {}), .playInfo = kPlay_WithoutAsking});
    person.join();
    EXPECT_EQ(outcome.result, kGeneralFailure);
    EXPECT_EQ(text, L"Could not continue. Displacement maps must be 8 bits/pixel.");
}
