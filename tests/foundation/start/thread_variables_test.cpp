#include <gtest/gtest.h>

#include <cstdint>
#include <string>
#include <thread>

namespace {

std::string ended;

// Is still whole when its end comes.
struct Ending {
    explicit Ending(char name)
        : name(name)
    {
    }
    ~Ending() { ended += text == std::string(100, name) ? name : '?'; }

    const char name;
    const std::string text = std::string(100, name);
};

// Asks for another variable while it goes.
struct Asking {
    ~Asking() { static thread_local const Ending late('L'); }
};

thread_local int32_t number = 7;
thread_local int64_t aligned alignas(16) = 0;

}  // namespace

TEST(ThreadVariables, EndNewestFirst)
{
    ended.clear();
    std::thread([] {
        static thread_local const Ending first('1');
        static thread_local const Asking asking;
        static thread_local const Ending second('2');
    }).join();
    EXPECT_EQ(ended, "2L1");
}

TEST(ThreadVariables, AreEachThreadsOwn)
{
    number = 8;
    for (int i = 0; i < 3; ++i) {
        std::thread([] {
            EXPECT_EQ(number++, 7);
            EXPECT_EQ(aligned++, 0);
            EXPECT_EQ(reinterpret_cast<uintptr_t>(&aligned) % 16, 0u);
        }).join();
    }
    EXPECT_EQ(number, 8);
}
