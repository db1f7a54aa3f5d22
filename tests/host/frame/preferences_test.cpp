#include "host/frame/preferences.h"

#include "foundation/error/exception.h"

#include <gtest/gtest.h>

namespace Project {
namespace {

using Velmar::CMemoryContainer;
using Velmar::CRectD;

constexpr CRectD kUserRect = {10, 20.5, 640, 480};
constexpr uint64_t kWindowStateAt = 20;

PreferenceRecord MovedWindow()
{
    PreferenceRecord record;
    record.windowState.SetUserRect(kUserRect);
    return record;
}

bool IsDefault(const PreferenceRecord& record)
{
    return record.windowState.GetRect() == CRectD();
}

// The blob with every value in the other byte order: the words of the headers, then the window state's.
void Reverse(CMemoryContainer& blob)
{
    CMemoryContainer reversed;
    reversed.SetSwapped(true);
    blob.SetReadPosition(0);
    for (int word = 0; word < 14; ++word)  // two headers, version, length, state and monitor
        reversed.WriteUInt32(blob.ReadUInt32());
    for (int value = 0; value < 12; ++value)
        reversed.WriteUInt64(blob.ReadUInt64());
    reversed.WriteUInt16(blob.ReadUInt16());
    reversed.WriteUInt16(blob.ReadUInt16());
    while (blob.GetPosition() < blob.GetSize())
        reversed.WriteUInt32(blob.ReadUInt32());
    blob.SetSize(0);
    blob.WriteContainer(reversed);
}

void Overwrite(CMemoryContainer& blob, uint64_t position, uint32_t value)
{
    blob.SetWritePosition(position);
    blob.WriteUInt32(value);
}

TEST(PreferenceBlob, HoldsChunksBehindHeaders)
{
    CMemoryContainer blob;
    WritePreferenceBlob(MovedWindow(), blob);
    ASSERT_EQ(blob.GetSize(), 20u + 20 + 116 + 20 + 4);
    EXPECT_EQ(blob.GetPosition(), blob.GetSize()) << "a format's own chunk follows";
    blob.SetReadPosition(0);
    for (uint32_t expected : {"Vlmr"_4cc, "Proj"_4cc, 0u, 0u, 160u, "Vlmr"_4cc, "WnSt"_4cc, 0u, 0u, 116u})
        EXPECT_EQ(blob.ReadUInt32(), expected);
}

TEST(PreferenceBlob, ReadsEitherByteOrder)
{
    for (bool isReversed : {false, true}) {
        CMemoryContainer blob;
        WritePreferenceBlob(MovedWindow(), blob);
        if (isReversed)
            Reverse(blob);
        PreferenceRecord record;
        ReadPreferenceBlob(record, blob);
        EXPECT_EQ(record.windowState.GetRect(), kUserRect) << isReversed;
        EXPECT_EQ(blob.GetPosition(), blob.GetSize());
    }
}

TEST(PreferenceBlob, WhatItDoesNotKnowChangesNothing)
{
    struct {
        const char* what;
        uint64_t position;
        uint32_t value;
    } cases[] = {
        {"another signature", 0, "Vlms"_4cc},
        {"another key", 4, "Prok"_4cc},
        {"another version", 12, 1},
        {"no contents", 16, 4},
        {"another chunk", kWindowStateAt + 4, "WnSu"_4cc},
        {"another version of the chunk", kWindowStateAt + 12, 1},
        {"another version of the record", kWindowStateAt + 20, 1},
    };
    for (const auto& c : cases) {
        CMemoryContainer blob;
        WritePreferenceBlob(MovedWindow(), blob);
        Overwrite(blob, c.position, c.value);
        PreferenceRecord record;
        ReadPreferenceBlob(record, blob);
        EXPECT_TRUE(IsDefault(record)) << c.what;
    }
}

TEST(PreferenceBlob, ADamagedOneEndsWithAnError)
{
    // The last length leads 32-bit arithmetic back to the same chunk.
    for (uint32_t length : {117u, 100'000u, 0xFFFFFFFFu, 0xFFFFFFECu}) {
        CMemoryContainer blob;
        WritePreferenceBlob(MovedWindow(), blob);
        Overwrite(blob, kWindowStateAt + 16, length);
        PreferenceRecord record;
        EXPECT_THROW(ReadPreferenceBlob(record, blob), Velmar::CException) << length;
    }
    for (uint64_t size : {21, 40, 100, 179}) {
        CMemoryContainer blob;
        WritePreferenceBlob(MovedWindow(), blob);
        blob.SetSize(size);
        PreferenceRecord record;
        EXPECT_THROW(ReadPreferenceBlob(record, blob), Velmar::CException) << size;
    }
}

}  // namespace
}  // namespace Project
