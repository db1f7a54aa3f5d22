#include "host/memory/lent_memory.h"

#include <gtest/gtest.h>

// A host may move the data of a handle that isn't locked.
TEST(LentHandle, IsLockedAsLongAsItIsUsed)
{
    static char content[] = "where it is now";
    static int locks;
    static int disposed;
    HandleProcs procs = {};
    procs.version = 1;
    procs.routineCount = 7;
    procs.create = [](int32_t) -> Handle { return nullptr; };
    procs.dispose = [](Handle) { ++disposed; };
    procs.getSize = [](Handle) { return static_cast<int32_t>(sizeof(content)); };
    procs.setSize = [](Handle, int32_t) { return ResultCode{kNoError}; };
    procs.lock = [](Handle, uint8_t) { return ++locks, content; };
    procs.unlock = [](Handle) { --locks; };
    char* moved = nullptr;
    {
        Project::LentHandle first(&procs, &moved);
        EXPECT_EQ(first.Data(), content);
        const Project::LentHandle second = std::move(first);
        EXPECT_EQ(second.Data(), content);
        EXPECT_EQ(locks, 1);
    }
    EXPECT_EQ(locks, 0);
    EXPECT_EQ(disposed, 1);
    EXPECT_EQ(Project::LentHandle(&procs, &moved).Release(), &moved);
    EXPECT_EQ(locks, 0);
    EXPECT_EQ(disposed, 1) << "the host has it";
}
