/*
 * Checks how the host's callback tables for buffers, handles and resources are judged and used.
 * Buffers and Handles build small fake tables, which the tests then limit or damage: too few
 * routines, a null entry, too little space. For handles an unsuitable table means doing the work
 * without the host, for buffers it means failure. The lambdas are steered through global or static
 * variables, which have to be set before each case.
 */
#include "host/callbacks/tables.h"

#include "host/memory/handles.h"

#include <gtest/gtest.h>

namespace {

int hostCalls;
int32_t freeSpace;
int32_t largestBuffer;

// Nothing is allocated: a buffer's id is its size in bytes, so a test can read from the id what
// was asked for. The pointer from lock must not be followed.
BufferProcs Buffers()
{
    return {
        .version = 2,
        .routineCount = 8,
        .allocate = [](int32_t size, BufferId* buffer) -> ResultCode {
            if (size > largestBuffer)
                return kDiskFull;
            *buffer = reinterpret_cast<BufferId>(intptr_t{size});
            return kNoError;
        },
        .lock = [](BufferId buffer, uint8_t) { return reinterpret_cast<char*>(buffer); },
        .unlock = [](BufferId) {},
        .free = [](BufferId) {},
        .space = [] { return freeSpace; },
        .reserved = {},
    };
}

// Working handles with a counter on each call. Resizing always fails with kDiskFull, which shows
// that the table was used and not a fallback.
HandleProcs Handles(int16_t routineCount)
{
    return {
        .version = 1,
        .routineCount = routineCount,
        .create = [](int32_t size) { return ++hostCalls, NewHandle(size); },
        .dispose = [](Handle handle) { ++hostCalls, DisposeHandle(handle); },
        .getSize = [](Handle handle) { return ++hostCalls, GetHandleSize(handle); },
        .setSize = [](Handle, int32_t) -> ResultCode { return ++hostCalls, kDiskFull; },
        .lock = [](Handle handle, uint8_t) { return ++hostCalls, *handle; },
        .unlock = [](Handle) { ++hostCalls; },
        .recoverSpace = {},
        .disposeRegular = {},
    };
}

}  // namespace

TEST(HostTables, BuffersByRowsFitTheSpace)
{
    const BufferProcs procs = Buffers();
    // With 100 bytes a row and 20 rows wanted, half of 2'000 gives 1'000 / 100 = 10 rows. In the
    // last two cases one row would fit (100, and half of 300), which is too few: rows is 0, and
    // the error tells whether the host refused or the space was short.
    const struct {
        int32_t space, largest, rows;
        ResultCode result;
    } cases[] = {
        {10'000, 10'000, 20, kNoError},  // no more than wanted
        {2'000, 10'000, 10, kNoError},   // half of the space
        {2'000, 700, 7, kNoError},       // the host lends less than it has
        {2'000, 100, 0, kDiskFull},     {300, 10'000, 0, kOutOfMemory},
    };
    for (const auto& c : cases) {
        freeSpace = c.space;
        largestBuffer = c.largest;
        int32_t rows = -1;
        BufferId buffer;
        EXPECT_EQ(HostBufferSpaceRows(&procs, 100, 2, 20, 2, rows, buffer), c.result);
        EXPECT_EQ(rows, c.rows);
        EXPECT_EQ(reinterpret_cast<intptr_t>(buffer), c.rows * 100);
    }
}

TEST(HostTables, UnsuitableTablesAreNotCalled)
{
    BufferProcs buffers = Buffers();
    // One missing entry spoils the whole table, even for calls that do not need it.
    buffers.space = nullptr;
    BufferId buffer;
    EXPECT_EQ(HostAllocateBuffer(&buffers, 1, buffer), kOutOfMemory);
    EXPECT_EQ(HostAllocateBuffer(nullptr, 1, buffer), kOutOfMemory);
    EXPECT_EQ(HostBufferSpace(&buffers), 0);

    // All six operations reach a complete table. With four routines, lock and unlock lie beyond
    // the count and are done without the host; with three, the whole table is refused.
    const struct {
        HandleProcs procs;
        int calls;
    } cases[] = {{Handles(8), 6}, {Handles(4), 4}, {Handles(3), 0}};
    for (const auto& c : cases) {
        hostCalls = 0;
        const Handle handle = HostNewHandle(&c.procs, 10);
        EXPECT_GE(HostGetHandleSize(&c.procs, handle), 10);
        EXPECT_EQ(HostSetHandleSize(&c.procs, handle, 20), c.calls ? kDiskFull : kNoError);
        EXPECT_EQ(HostLockHandle(&c.procs, handle, false), *handle);
        HostUnlockHandle(&c.procs, handle);
        HostDisposeHandle(&c.procs, handle);
        EXPECT_EQ(hostCalls, c.calls);
    }
}

// Routines that don't know a block answer size 0, or an error, and can't resize it.
TEST(HostTables, KeptBlocksAreCompletedUnlessNobodyKnowsTheirSize)
{
    static int32_t keptBytes;
    static Handle unknown;
    static int32_t failures;
    static ResultCode failure;
    HandleProcs procs = Handles(8);
    procs.getSize = [](Handle) { return keptBytes; };
    // The unknown block fails each time, while failures strikes whichever block comes next and
    // then runs out.
    procs.setSize = [](Handle block, int32_t) {
        return block == unknown || failures-- > 0 ? failure : kNoError;
    };
    // With 2 bytes kept, the missing tail comes from the default: "ke" + "ul". With 0, a single
    // failure is overcome, nine are not. Content survives with kNoError where the block turns out
    // to be unknown, be it by the error code or because just this block fails.
    const struct {
        int32_t kept;
        bool isKnown;
        int32_t failures;
        ResultCode failure;
        const char* content;
        ResultCode result;
    } cases[] = {
        {4, true, 0, kOutOfMemory, "kept", kNoError},
        {2, true, 0, kOutOfMemory, "keul", kNoError},
        {2, true, 9, kOutOfMemory, "kept", kOutOfMemory},
        {0, true, 0, kOutOfMemory, "faul", kNoError},
        {0, true, 1, kOutOfMemory, "faul", kNoError},
        {0, true, 9, kOutOfMemory, "kept", kOutOfMemory},
        {0, true, 9, kNullHandle, "kept", kNoError},
        {0, false, 0, kOutOfMemory, "kept", kNoError},
        {0, false, 0, kNullHandle, "kept", kNoError},
        {kNullHandle, false, 0, kNullHandle, "kept", kNoError},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << c.kept << " bytes, known: " << c.isKnown << ", failures: " << c.failures);
        char content[] = "kept";
        char* master[] = {content, nullptr};
        keptBytes = c.kept;
        unknown = c.isKnown ? nullptr : master;
        failures = c.failures;
        failure = c.failure;
        EXPECT_EQ(HostCompleteBlock(&procs, master, "faul", 4), c.result);
        EXPECT_STREQ(content, c.content);
    }
    // An unknown block without memory has no content to keep, so this is an error.
    char* gone[] = {nullptr, nullptr};
    unknown = gone;
    EXPECT_EQ(HostCompleteBlock(&procs, gone, "faul", 4), kNullHandle);
}

TEST(HostTables, ResourcesComeFromACompleteTable)
{
    ResourceProcs procs = {
        .version = 3,
        .routineCount = 4,
        .count = [](FourCharCode) -> int16_t { return 0; },
        .get = [](FourCharCode, int16_t) -> Handle { return nullptr; },
        .remove = [](FourCharCode, int16_t) {},
        .add = [](FourCharCode, Handle) -> ResultCode { return kNoError; },
    };
    EXPECT_TRUE(AreResourceProcsPresent(&procs));
    procs.routineCount = 3;
    EXPECT_FALSE(AreResourceProcsPresent(&procs));
    procs.routineCount = 4;
    procs.add = nullptr;
    EXPECT_FALSE(AreResourceProcsPresent(&procs));
    EXPECT_FALSE(AreResourceProcsPresent(nullptr));
}

template <typename Procs>
static void ExpectVersion(bool (*check)(const Procs* procs, bool& newer), int16_t known)
{
    // The routines stay null: these checks go by the version alone.
    Procs procs = {};
    for (const int difference : {-1, 0, 1}) {
        procs.version = static_cast<int16_t>(known + difference);
        // Starts as the opposite of the expected answer, so a check that does not set it fails.
        bool newer = difference <= 0;
        EXPECT_EQ(check(&procs, newer), difference == 0) << procs.version;
        EXPECT_EQ(newer, difference > 0) << procs.version;
    }
}

TEST(HostTables, VersionsAreOlderRightOrNewer)
{
    ExpectVersion(CheckBufferProcs, 2);
    ExpectVersion(CheckHandleProcs, 1);
    ExpectVersion(CheckResourceProcs, 3);
}
