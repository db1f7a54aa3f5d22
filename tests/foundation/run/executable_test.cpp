/*
 * Checks the tree of executables and their nested event loops: entering and leaving, stopping,
 * exceptions, deletion in the middle of a run, and the idle tasks, timers and events that a loop
 * serves. Nodes write each step to a shared log, and the tests compare that log with the expected
 * sequence. Since Run blocks, whatever should happen during a loop is arranged beforehand as a
 * timer, an idle task or a posted event.
 */
#include "foundation/run/executable.h"

#include "foundation/error/exception.h"
#include "foundation/run/event.h"
#include "foundation/run/idler.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "foundation/run/timer.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <string>
#include <thread>

using namespace Velmar;

namespace {

// Notes what happens to it, under its name.
class Node : public CExecutable {
public:
    // Each log entry is the node's name and a sign: "(" for entering, ")" for leaving, "<" when
    // one of its children left and "~" for its destruction.
    Node(std::string& log, char name, CExecutable* parent, bool enters = true, bool owned = false)
        : CExecutable(parent, enters, owned)
        , m_log(log)
        , m_name(name)
    {
    }
    ~Node() override { Note('~'); }

    bool mayStop = true;

private:
    bool MayStop() override { return mayStop; }
    void EnterHook() override { Note('('); }
    void LeaveHook() override { Note(')'); }
    void ChildLeft(CExecutable&) override { Note('<'); }

    void Note(char what) { m_log += {m_name, what}; }

    std::string& m_log;
    char m_name;
};

class Executables : public testing::Test {
protected:
    std::string TakeLog() { return std::exchange(log, {}); }

    // Runs the executable and calls the work about every 10 ms from within its loop. The work must
    // stop the executable at some point, or Run does not return.
    void RunUntil(CExecutable& executable, std::function<void()> work)
    {
        CTimer timer(0.01, [&](CTimer&, double, double) { work(); });
        timer.Start();
        executable.Run();
    }

    std::string log;
    CProcess process;
};

struct Work : CProcessEvent {
    explicit Work(std::function<void()> w)
        : work(std::move(w))
    {
    }
    void Process() override { work(); }

    std::function<void()> work;
};

class CountingIdler : public CIdler {
public:
    using CIdler::CIdler;
    int runs = 0;

private:
    // Returns false on the third run, which ends the task.
    bool Run() override { return ++runs < 3; }
};

}  // namespace

TEST_F(Executables, ChildrenEnterAndLeaveWithTheirParent)
{
    Node parent(log, 'p', &process);
    Node child(log, 'c', &parent);
    // Does not enter with its parent and so never shows in the log.
    Node alone(log, 'a', &parent, false);
    // The parent owns this one and deletes it when it leaves, hence the "o~" in the log.
    new Node(log, 'o', &parent, true, true);
    parent.Enter();
    EXPECT_EQ(TakeLog(), "p(c(o(");
    parent.Stop(true);
    // Entering again only withdraws the stop request; the log shows no second "p(".
    parent.Enter();
    EXPECT_FALSE(parent.IsStopRequested());
    parent.Leave();
    // Children leave in reverse order, each reported to the parent, before the parent itself
    // leaves.
    EXPECT_EQ(TakeLog(), "o)p<o~c)p<p)");
}

TEST_F(Executables, AStopEndsTheLoopUnlessVetoed)
{
    Node dialog(log, 'd', &process);
    dialog.mayStop = false;
    int requests = 0;
    RunUntil(dialog, [&] {
        EXPECT_EQ(CExecutable::GetCurrent(), &dialog);
        // Refuses the first two requests and allows the third; the loop goes on after each
        // refusal, so the timer fires again.
        dialog.mayStop = ++requests == 3;
        dialog.StopWithParents(true);
    });
    EXPECT_EQ(requests, 3);
    EXPECT_EQ(CExecutable::GetCurrent(), nullptr);
    EXPECT_EQ(TakeLog(), "d(d)");
}

TEST_F(Executables, LoopsNestAndSurviveExceptions)
{
    struct Failing : Node {
        using Node::Node;
        // Throws while the inner run is ending. The node must still leave, and the outer one must
        // become current again.
        void Finish() override { throw std::runtime_error("finish"); }
    };
    Node outer(log, 'o', &process);
    RunUntil(outer, [&] {
        Failing inner(log, 'i', &outer);
        inner.Enter();
        inner.Stop(true);
        struct Stopper : CIdler {
            CExecutable& executable;
            explicit Stopper(CExecutable& e)
                : executable(e)
            {
            }
            // Asks for the stop from within the inner loop, as an idle task.
            bool Run() override
            {
                executable.Stop(true);
                return false;
            }
        } stopper(inner);
        stopper.Start();
        EXPECT_THROW(inner.Run(), std::runtime_error);
        EXPECT_EQ(CExecutable::GetCurrent(), &outer);
        outer.Stop(true);
    });
    EXPECT_EQ(TakeLog(), "o(i(i)i~o)");
}

TEST_F(Executables, AStopWaitsForALoopAbove)
{
    Node dialog(log, 'd', &process);
    // Kept from entering with the dialog, so that it enters only by its own Run.
    Node alert(log, 'a', &dialog, false);
    const auto post = [&](std::function<void()> work) {
        process.PostEvent(std::make_unique<Work>(std::move(work)));
    };
    post([&] {
        // The dialog is asked to stop while one of its events is still running, and that event
        // then opens the alert. The alert's loop must go on serving events until its own stop
        // arrives; the dialog's loop ends only afterwards.
        dialog.Stop(true);
        post([] {});
        post([&] { alert.Stop(true); });
        alert.Run();
        // Posted when the alert is over, so only a dialog that ignored its stop would run it. The
        // stop inside keeps a failing test from hanging.
        post([&] {
            ADD_FAILURE() << "the dialog went on";
            dialog.Stop(true);
        });
    });
    dialog.Run();
    EXPECT_EQ(TakeLog(), "d(a(a)d)");
}

// Whoever hears of a dialog may delete it, and those around it.
TEST_F(Executables, DeletedNodesEndTheirRun)
{
    auto outer = std::make_unique<Node>(log, 'o', &process);
    auto inner = std::make_unique<Node>(log, 'i', outer.get(), false);
    process.PostEvent(std::make_unique<Work>([&] {
        // Runs in the inner loop and deletes the outer node while the outer Run is still on the
        // stack. Both runs must end without using it, and no executable is current afterwards.
        process.PostEvent(std::make_unique<Work>([&] { outer = nullptr; }));
        inner->Run();
        EXPECT_EQ(CExecutable::GetCurrent(), nullptr);
    }));
    outer->Run();
    EXPECT_EQ(TakeLog(), "o(i(o~i)");

    process.PostEvent(std::make_unique<Work>([&] { inner = nullptr; }));
    inner->Run();
    // There is no "i)" because the node is deleted during its run: once ~Node is done, a call from
    // the base class no longer reaches its hooks.
    EXPECT_EQ(TakeLog(), "i(i~");
    EXPECT_EQ(CExecutable::GetCurrent(), nullptr);
}

TEST_F(Executables, ChildrenMayOutliveTheirParent)
{
    auto parent = std::make_unique<Node>(log, 'p', &process);
    Node child(log, 'c', parent.get());
    child.SetTargetEnabled(true);
    child.SetTargetActive(true);
    // The child is the current target when its parent goes, so the parent is also removed from the
    // chain of supervisors.
    child.BecomeTarget(true);
    parent.reset();
    EXPECT_EQ(child.GetParent(), nullptr);
    EXPECT_EQ(child.GetSupervisor(), nullptr);
}

TEST_F(Executables, TheLoopRunsIdleTasksTimersAndEvents)
{
    Node dialog(log, 'd', &process);
    struct Stop : CProcessEvent {
        CExecutable& executable;
        explicit Stop(CExecutable& e)
            : executable(e)
        {
        }
        void Process() override { executable.Stop(true); }
    };
    CountingIdler idler;
    idler.Start();
    int fired = 0;
    // Lives outside the timer's function so that it can be joined after the loop; destroying a
    // thread that is not joined would end the program.
    std::thread worker;
    CTimer timer(0.01, [&](CTimer& self, double, double elapsed) {
        EXPECT_GE(elapsed, 0.01);
        if (++fired < 3)
            return;
        self.Stop();
        // The timer is stopped by now, so the dialog ends only if an event posted from another
        // thread reaches its loop.
        worker = std::thread([&] { process.PostEvent(std::make_unique<Stop>(dialog)); });
    });
    timer.Start();
    dialog.Run();
    worker.join();
    EXPECT_EQ(fired, 3);
    EXPECT_EQ(idler.runs, 3);
    EXPECT_FALSE(CIdler::HasTasks());
}

TEST_F(Executables, AQuitEndsTheLoopAndStaysForTheHost)
{
    Node dialog(log, 'd', &process);
    // Nobody calls Stop here; the quit message alone must end the run.
    PostQuitMessage(7);
    dialog.Run();
    MSG message;
    // The message must still be in the queue with its code of 7, for a loop further out. Taking it
    // off also keeps it from later tests.
    ASSERT_TRUE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.message, UINT{WM_QUIT});
    EXPECT_EQ(message.wParam, 7u);
}
