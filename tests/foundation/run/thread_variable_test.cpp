#include "foundation/run/thread_variable.h"

#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <thread>

using namespace Velmar;

namespace {

struct Ending {
    char name;
    ~Ending();
};

CThreadVariable<std::unique_ptr<Ending>> first;
CThreadVariable<std::unique_ptr<Ending>> second;
CThreadVariable<int> number;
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

TEST(ThreadVariables, LeaveTheLastErrorAsItIs)
{
    SetLastError(ERROR_DISK_FULL);
    EXPECT_EQ(number, 0);
    EXPECT_EQ(GetLastError(), static_cast<DWORD>(ERROR_DISK_FULL));
}
