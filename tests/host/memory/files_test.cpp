#include "host/memory/files.h"

#include "foundation/base/platform.h"

#include <gtest/gtest.h>

TEST(ClassicFiles, ReadWriteAndMove)
{
    wchar_t folder[MAX_PATH], name[MAX_PATH];
    GetTempPathW(MAX_PATH, folder);
    GetTempFileNameW(folder, L"cls", 0, name);
    const HANDLE file = CreateFileW(name, GENERIC_READ | GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS,
                                    FILE_FLAG_DELETE_ON_CLOSE, nullptr);
    ASSERT_NE(file, INVALID_HANDLE_VALUE);

    int32_t count = 10;
    EXPECT_EQ(FileWrite(file, count, "0123456789"), kNoError);
    EXPECT_EQ(count, 10);

    const struct {
        FilePositionMode mode;
        int32_t offset;
        int32_t position;
    } moves[] = {
        {kPosition_FromStart, 4, 4},
        {kPosition_FromCurrent, -1, 3},
        {kPosition_FromEnd, -2, 8},
        {kPosition_FromEnd, 3, 7},
    };
    for (const auto& move : moves) {
        int32_t position = 0;
        EXPECT_EQ(FileSetPosition(file, move.mode, move.offset), kNoError);
        EXPECT_EQ(FileGetPosition(file, position), kNoError);
        EXPECT_EQ(position, move.position);
    }
    EXPECT_EQ(FileSetPosition(file, kPosition_FromStart, -1), kIoError);

    char text[10] = {};
    count = 5;
    EXPECT_EQ(FileRead(file, count, text), kReadError);
    EXPECT_EQ(count, 3);
    EXPECT_STREQ(text, "789");
    CloseHandle(file);

    count = 1;
    EXPECT_EQ(FileWrite(INVALID_HANDLE_VALUE, count, "x"), kWriteError);
    EXPECT_EQ(count, 0);
}
