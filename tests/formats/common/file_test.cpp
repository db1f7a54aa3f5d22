#include "formats/common/file.h"

#include "formats/common/buffers.h"
#include "standin/host/files.h"
#include "standin/host/host.h"
#include "standin/host/run.h"

#include <gtest/gtest.h>

#include <random>

using namespace Project;

namespace {

class HostFiles : public testing::Test {
protected:
    HostFiles() { m_record.file = m_path.c_str(); }
    ~HostFiles() override { std::filesystem::remove(m_path); }

    // The n-th call of that name fails.
    void Fail(const char* call, int32_t number)
    {
        static StandIn::Document document{StandIn::Picture()};
        StandIn::StartRun({.failure = {call, number}}, document);
    }
    void TearDown() override { Fail("", 0); }

    std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("host_file_test" + std::to_string(std::random_device()()));
    FormatRecord m_record = {};
};

}  // namespace

// Pieces on both sides of the buffer's size, some of them over older ones.
TEST_F(HostFiles, HoldWhatWasWrittenAnywhere)
{
    std::mt19937 random;
    std::string expected;
    HostFile written;
    ASSERT_TRUE(written.OpenForWriting(m_record));
    for (int i = 0; i < 300; ++i) {
        const size_t place = random() % 3 && !expected.empty() ? random() % expected.size() : expected.size();
        const std::string piece(random() % (i % 20 ? 5000 : 200000), static_cast<char>(i));
        written.Seek(static_cast<int64_t>(place));
        written.Write(piece.data(), static_cast<int64_t>(piece.size()));
        expected.resize(std::max(expected.size(), place + piece.size()));
        expected.replace(place, piece.size(), piece);
        EXPECT_EQ(written.Size(), static_cast<int64_t>(expected.size()));
    }
    EXPECT_EQ(written.Close(), kNoError);
    EXPECT_TRUE(StandIn::ReadFile(m_path) == expected);

    HostFile read;
    ASSERT_TRUE(read.OpenForReading(m_record));
    for (int i = 0; i < 300; ++i) {
        const size_t place = random() % expected.size();
        std::string piece(std::min<size_t>(random() % 200000, expected.size() - place), '\0');
        read.Seek(static_cast<int64_t>(place));
        EXPECT_EQ(read.Read(piece.data(), static_cast<int64_t>(piece.size())), kNoError);
        EXPECT_TRUE(piece == expected.substr(place, piece.size()));
        EXPECT_EQ(read.Left(), static_cast<int64_t>(expected.size() - place - piece.size()));
    }
}

TEST_F(HostFiles, KeepTheirFirstErrorAndReadZerosThen)
{
    StandIn::WriteFile(m_path, "\x01\x02\x03");
    HostFile file;
    ASSERT_TRUE(file.OpenForReading(m_record));
    EXPECT_EQ(file.ReadBigEndian<uint16_t>(), 0x0102);
    EXPECT_EQ(file.ReadLittleEndian<uint32_t>() & 0xFFFFFF00, 0u);
    EXPECT_EQ(file.Error(), kEndOfFile);
    file.Seek(0);
    EXPECT_EQ(file.ReadByte(), 0);
    file.Seek(-1);
    EXPECT_EQ(file.Close(), kEndOfFile);
    EXPECT_FALSE(file);
}

// What is still in the buffer when the disk is full must not go unnoticed.
TEST_F(HostFiles, ReportAFullDiskWhenTheyClose)
{
    Fail("FastWrite", 1);
    HostFile file;
    ASSERT_TRUE(file.OpenForWriting(m_record));
    EXPECT_EQ(file.Write("abc", 3), kNoError);
    EXPECT_EQ(file.Close(), kDiskFull);
}

TEST(Sizes, DontWrapAround)
{
    EXPECT_EQ(SizeOf({30000, 30000, 8}), 7'200'000'000);
    EXPECT_EQ(SizeOf({1LL << 32, 1LL << 32, 1LL << 32}), std::numeric_limits<int64_t>::max());
}
