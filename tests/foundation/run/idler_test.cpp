/*
 * Checks how idle tasks share the spare time: by priority, in turns among equals, and nested when
 * a task runs others from within its own run. The tasks write letters to a log, and each call of
 * RunNext gives one of them a turn. All of them share one schedule, so a task left behind would
 * show in the next test.
 */
#include "foundation/run/idler.h"

#include <gtest/gtest.h>
#include <string>

using namespace Velmar;

namespace {

struct Letter : CIdler {
    Letter(std::string& log, char name, int16_t priority = 5)
        : CIdler(priority)
        , log(log)
        , name(name)
    {
    }
    // Returning true keeps the task scheduled; after false it ends and Stopped adds the dot.
    bool Run() override
    {
        log += name;
        return goesOn;
    }
    void Stopped() override { log += '.'; }

    std::string& log;
    char name;
    bool goesOn = true;
};

std::string RunTimes(std::string& log, int times)
{
    log.clear();
    while (times-- > 0)
        CIdler::RunNext();
    return log;
}

}  // namespace

TEST(IdleTasks, EqualPrioritiesTakeTurns)
{
    std::string log;
    Letter a(log, 'A'), b(log, 'B'), c(log, 'C'), front(log, 'F'), high(log, 'H', 6);
    for (auto* task : {&a, &b, &c})
        task->Start();
    EXPECT_EQ(RunTimes(log, 6), "ABCABC");
    // Starts at the head of the queue for one turn, then lines up behind the others.
    front.Start(true);
    EXPECT_EQ(RunTimes(log, 2), "FA");
    high.Start();
    EXPECT_EQ(RunTimes(log, 2), "HH");
    high.goesOn = false;
    // H has the higher priority and so runs first, then ends. A had its turn just before H
    // started, so B is next.
    EXPECT_EQ(RunTimes(log, 2), "H.B");
}

TEST(IdleTasks, MayDeleteThemselves)
{
    struct Suicidal : CIdler {
        bool Run() override
        {
            // The object is gone when Run returns, so the scheduler may use only the result.
            delete this;
            return false;
        }
    };
    (new Suicidal)->Start();
    EXPECT_FALSE(CIdler::RunNext());
}

TEST(IdleTasks, RunUntilDoneLeavesTheOthersAlone)
{
    std::string log;
    Letter a(log, 'A'), b(log, 'B');
    a.Start();
    b.Start();
    b.goesOn = false;
    // A is ahead in the queue but gets no turn, because only B is run.
    b.RunUntilDone();
    EXPECT_EQ(log, "B.");
    EXPECT_TRUE(a.IsRunning());
}

// As an alert does that a task shows.
TEST(IdleTasks, OthersRunMeanwhile)
{
    struct Nested : Letter {
        using Letter::Letter;
        bool Run() override
        {
            Letter::Run();
            // Runs the other tasks from within this one. The task itself must not be entered
            // again, or the log would show a second A.
            while (CIdler::RunNext()) {
            }
            return false;
        }
    };
    // The result must be the same whether the task is run by itself or gets its turn from the
    // schedule.
    for (const bool alone : {false, true}) {
        std::string log;
        Nested task(log, 'A');
        Letter other(log, 'B');
        other.goesOn = false;
        task.Start();
        other.Start();
        if (alone)
            task.RunUntilDone();
        else
            CIdler::RunNext();
        // B runs and ends inside A's run, so the first dot is B's and the second A's.
        EXPECT_EQ(log, "AB..");
        EXPECT_FALSE(task.IsRunning());
        log.clear();
        task.Start();
        CIdler::RunNext();
        EXPECT_EQ(log, "A.") << "it can be used again";
    }
}
