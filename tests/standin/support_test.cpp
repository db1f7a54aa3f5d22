/*
 * Tests the thread pool and the file functions of the support library. The first test counts
 * worker calls over many rounds and pool sizes, the second writes a small file, changes it and
 * reads it back in pieces.
 */
#include "foundation/base/platform.h"

#include "host/support_library.h"

#include <gtest/gtest.h>

#include <atomic>
#include <filesystem>

TEST(SupportLibrary, EachWorkerGetsItsOwnBlock)
{
    struct Block {
        // The worker captures nothing, so the shared counter reaches it through its block. It is
        // atomic because the workers add to it at the same time.
        std::atomic<int32_t>* calls;
        int32_t index;
    };
    std::atomic<int32_t> calls = 0;
    const ThreadWorker work = [](void* block, int32_t index, int32_t count) {
        auto& own = *static_cast<Block*>(block);
        EXPECT_EQ(own.index, index);
        EXPECT_LT(index, count);
        ++*own.calls;
    };
    for (const int32_t count : {1, 3, 3, 20}) {
        const ThreadPool pool = PIThreadsInitWithThreadCount(sizeof(Block), count);
        ASSERT_EQ(PIThreadsGetNumThreads(pool), count);
        for (int32_t i = 0; i < count; ++i)
            *static_cast<Block*>(PIThreadsGetParamsPtr(pool, i)) = {&calls, i};
        EXPECT_EQ(PIThreadsGetParamsPtr(pool, count), nullptr);
        for (int32_t round = 1; round <= 100; ++round) {
            // Resetting and comparing the counter is only right if PIThreadsDoAll returns after
            // the last worker is done.
            calls = 0;
            PIThreadsDoAll(nullptr, pool, work);
            ASSERT_EQ(calls, count);
        }
        PIThreadsEndThreads(pool);
    }
    Block alone = {&calls, 0};
    calls = 0;
    PIThreadsDoAll(&alone, nullptr, work);
    EXPECT_EQ(calls, 1);
}

TEST(SupportLibrary, ReadsBackWhatItWrote)
{
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("support_test" + std::to_string(GetCurrentProcessId()));
    FormatRecord record = {};
    // The record only borrows the name, so path has to outlive it.
    record.file = path.c_str();
    EXPECT_EQ(FastOpen(&record, false), nullptr);  // there is no such file yet

    FileRef file = FastOpen(&record, true);
    ASSERT_NE(file, nullptr);
    EXPECT_EQ(FastWrite(file, 6, "abcdef"), kNoError);
    // The second argument says where to count from: 0 is the start, 1 the current position. This
    // goes to byte 1, and the file becomes "aBcdef".
    EXPECT_EQ(FastSetPosition(file, 0, 1), kNoError);
    EXPECT_EQ(FastWrite(file, 1, "B"), kNoError);
    EXPECT_EQ(FastClose(file), kNoError);

    file = FastOpen(&record, false);
    int64_t size = 0;
    EXPECT_EQ(FastGetFileSize(file, &size), kNoError);
    EXPECT_EQ(size, 6);
    char text[8] = {};
    int32_t count = 2;
    EXPECT_EQ(FastRead(file, &count, text), kNoError);
    EXPECT_EQ(FastSetPosition(file, 1, 1), kNoError);
    EXPECT_EQ(FastGetPosition(file), 3);
    count = 5;
    // After "aB" the position skipped c and is 3. Five bytes are asked for and three are left, so
    // count comes back as 3 and "def" lands behind "aB".
    EXPECT_EQ(FastRead(file, &count, text + 2), kEndOfFile);
    EXPECT_EQ(count, 3);
    EXPECT_STREQ(text, "aBdef");
    EXPECT_EQ(FastSetPosition(file, 2, 0), kIoError);
    EXPECT_EQ(FastClose(file), kNoError);
    std::filesystem::remove(path);
}
