#include "foundation/run/thread_variable.h"

#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <thread>
#include <vector>

using namespace Velmar;

namespace {

struct Ending {
    char name;
    ~Ending();
};

CThreadVariable<std::unique_ptr<Ending>> first;
CThreadVariable<std::unique_ptr<Ending>> second;
CThreadVariable<int> number;

// Needs the lock of the system's loader while it goes, as a thread does that begins.
struct Loading {
    bool isMade = false;
    ~Loading()
    {
        for (int i = 0; isMade && i < 20; ++i)
            GetModuleHandleW(L"user32.dll");
    }
};
CThreadVariable<Loading> loading;
std::string ended;

Ending::~Ending()
{
    ended += name;
    EXPECT_FALSE(*second) << "it is emptied before its value goes";
}

}  // namespace

TEST(ThreadVariables, AreEachThreadsOwn)
{
    number = 8;
    for (int i = 0; i < 3; ++i)
        std::thread([] { EXPECT_EQ((*number)++, 0); }).join();
    EXPECT_EQ(number, 8);
    number = 0;
}

TEST(ThreadVariables, EndWithTheirThreadNewestFirst)
{
    ended.clear();
    std::thread([] {
        first = std::make_unique<Ending>('1');
        second = std::make_unique<Ending>('2');
    }).join();
    EXPECT_EQ(ended, "21");
}

TEST(ThreadVariables, EndWhileOtherThreadsBegin)
{
    for (int round = 0; round < 30; ++round) {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 4; ++i)
            threads.emplace_back([] { loading->isMade = true; });
    }
}

TEST(ThreadVariables, LeaveTheLastErrorAsItIs)
{
    SetLastError(ERROR_DISK_FULL);
    EXPECT_EQ(number, 0);
    EXPECT_EQ(GetLastError(), static_cast<DWORD>(ERROR_DISK_FULL));
}
