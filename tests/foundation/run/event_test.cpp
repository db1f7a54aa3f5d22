/*
 * Checks the queue of posted messages: the order in which they run, and what becomes of them when
 * their receiver or sender is deleted. A test posts to a receiver that records what it gets, then
 * runs the events of the process one by one. Posting and running are separate steps, so objects
 * can go or change in between.
 */
#include "foundation/run/event.h"

#include "foundation/run/message.h"
#include "foundation/run/process.h"

#include <gtest/gtest.h>
#include <string>

using namespace Velmar;

namespace {

struct Receiver : CMessenger {
    bool HandleCommand(CCommandMessage& message) override
    {
        // The command numbers are letters, so the order of arrival can be read as a string.
        received += static_cast<char>(message.GetWhat());
        lastSender = message.GetSender();
        return true;
    }
    std::string received;
    CMessenger* lastSender = nullptr;
};

class Events : public testing::Test {
protected:
    void RunAll()
    {
        while (process.PeekEvent())
            process.RunNextEvent();
    }

    // Declared before the receiver and therefore destroyed after it.
    CProcess process;
    Receiver receiver;
};

}  // namespace

TEST_F(Events, RunByPriorityAndThenInOrder)
{
    CMessageEvent::Post(CCommandMessage('A'), &receiver);
    CMessageEvent::Post(CCommandMessage('B'), &receiver);
    // A higher number runs sooner: 50 comes before the default of A and B, and 0 after it.
    CMessageEvent::Post(CCommandMessage('C'), &receiver, CMessageEvent::kToTarget, 50);
    CMessageEvent::Post(CCommandMessage('D'), &receiver, CMessageEvent::kToTarget, 0);
    RunAll();
    EXPECT_EQ(receiver.received, "CABD");
}

TEST_F(Events, AreDroppedWithTheirReceiver)
{
    EXPECT_EQ(CMessageEvent::Post(CCommandMessage('A'), nullptr), nullptr);
    {
        Receiver gone;
        CMessageEvent::Post(CCommandMessage('B'), &gone);
        // Here the sender goes and the receiver stays, so the event survives but loses its sender.
        CMessageEvent::Post(CCommandMessage(&gone, 'C'), &receiver);
    }
    ASSERT_NE(process.PeekEvent(), nullptr);
    // Set to something other than null, so that the null below must come from the message.
    receiver.lastSender = &receiver;
    process.RunNextEvent();
    EXPECT_EQ(receiver.received, "C");
    EXPECT_EQ(receiver.lastSender, nullptr);
    EXPECT_EQ(process.PeekEvent(), nullptr);
}

TEST_F(Events, AreDroppedWithTheirReceiverAlsoWhileAnotherApplicationIsCurrent)
{
    auto gone = std::make_unique<Receiver>();
    CMessageEvent::Post(CCommandMessage('A'), gone.get());
    {
        const CProcess other;
        // The event waits in the queue of the first process, not in that of the current one.
        gone.reset();
    }
    EXPECT_EQ(process.PeekEvent(), nullptr);
}

TEST_F(Events, FindTheCurrentTarget)
{
    receiver.SetTargetEnabled(true);
    receiver.SetTargetActive(true);
    // The target is looked up when the event runs, so it may be chosen after posting.
    CMessageEvent::Post(CCommandMessage('A'), nullptr, CMessageEvent::kToCurrentTarget);
    receiver.BecomeTarget(true);
    RunAll();
    EXPECT_EQ(receiver.received, "A");
}
