#include "foundation/run/timer.h"

#include "foundation/error/exception.h"
#include "foundation/run/messenger.h"
#include "foundation/run/time.h"

#include <gtest/gtest.h>
#include <memory>
#include <vector>

using namespace Velmar;

TEST(Timers, FireWhenTheIntervalHasPassed)
{
    std::vector<double> elapsedTimes;
    CTimer timer(0.5, [&](CTimer&, double, double elapsed) { elapsedTimes.push_back(elapsed); });
    timer.Start();
    const double start = GetTimeSeconds();
    CTimer::FireDue(start + 0.4);
    EXPECT_TRUE(elapsedTimes.empty());
    CTimer::FireDue(start + 0.6);
    ASSERT_EQ(elapsedTimes.size(), 1u);
    EXPECT_NEAR(elapsedTimes[0], 0.6, 0.1);

    double wait = -1;
    CTimer::TimeUntilDue(start + 0.7, wait);
    EXPECT_NEAR(wait, 0.4, 1e-9);
    CTimer::TimeUntilDue(start + 2, wait);
    EXPECT_EQ(wait, 0);
}

TEST(Timers, MayDeleteOrStopEachOther)
{
    std::string log;
    auto note = [&](char name) { return [&log, name](CTimer&, double, double) { log += name; }; };
    auto victim = std::make_unique<CTimer>(1.0, note('v'));
    auto self = std::make_unique<CTimer>(1.0);
    CTimer last(1.0, note('l'));
    self->SetCallback([&](CTimer&, double now, double) {
        log += 's';
        victim.reset();
        self.reset();
        CTimer::FireDue(now);  // does nothing in here
    });
    self->Start();
    victim->Start();
    last.Start();
    CTimer::FireDue(GetTimeSeconds() + 2);
    EXPECT_EQ(log, "sl");
}

TEST(Timers, GoOnAfterAnException)
{
    int fired = 0;
    CTimer failing(1.0, [](CTimer&, double, double) { throw CAbort(true, false); });
    CTimer next(1.0, [&](CTimer&, double, double) { ++fired; });
    failing.Start();
    next.Start();
    const double now = GetTimeSeconds();
    CTimer::FireDue(now + 2);
    CTimer::FireDue(now + 4);
    EXPECT_EQ(fired, 2);
}

TEST(Timers, AWindowDrivesItsOwn)
{
    struct Owner : CMessenger {
        HWND window =
            CreateWindowExW(0, L"STATIC", nullptr, 0, 0, 0, 0, 0, HWND_MESSAGE, nullptr, nullptr, nullptr);
        ~Owner() override { DestroyWindow(window); }
        HWND GetNativeWindow() override { return window; }
    } owner;
    const auto pumpMessages = [] {
        MSG message;
        for (int i = 0; i < 50; ++i) {
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
                DispatchMessageW(&message);
            Sleep(1);
        }
    };
    int fired = 0, depth = 0;
    CTimer timer(
        0.01,
        [&](CTimer&, double, double) {
            EXPECT_EQ(++depth, 1) << "what the callback shows may pump messages, too";
            if (++fired == 1)
                pumpMessages();
            --depth;
        },
        &owner);
    timer.Start();
    CTimer::FireDue(GetTimeSeconds() + 10);
    EXPECT_EQ(fired, 0);
    while (fired < 2)
        pumpMessages();
}
