#include "foundation/run/messenger.h"

#include "foundation/run/message.h"
#include "foundation/run/process.h"

#include <gtest/gtest.h>
#include <string>

using namespace Velmar;

namespace {

// Notes what happens to it, under its name.
class Node : public CMessenger {
public:
    Node(std::string& log, char name, CMessenger* supervisor)
        : m_log(log)
        , m_name(name)
    {
        SetSupervisor(supervisor);
        SetTargetEnabled(true);
        SetTargetActive(true);
    }

    bool CanResign(uint16_t) override { return mayResign; }
    bool HandleValueMessage(CValueMessage&) override { return Note('v'); }
    bool HandleCommand(CCommandMessage&) override { return Note('c'); }
    bool HandleOtherMessage(CMessage&) override { return Note('o'); }

    bool mayResign = true;
    bool handles = false;

private:
    void TargetFocused() override { Note('+'); }
    void TargetUnfocused() override { Note('-'); }

    bool Note(char what)
    {
        m_log += {m_name, what};
        return handles;
    }

    std::string& m_log;
    char m_name;
};

struct PayloadMessage : CValueMessage {
    double payload = 0;
};

struct OtherMessage : CMessage {
    OtherMessage()
        : CMessage(nullptr, 0, 0, 0)
    {
    }
    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<OtherMessage>(*this); }
};

// process > a > (b > c, d)
class Messengers : public testing::Test {
protected:
    std::string TakeLog() { return std::exchange(log, {}); }

    std::string log;
    CProcess process;
    Node a{log, 'a', &process};
    Node b{log, 'b', &a};
    Node c{log, 'c', &b};
    Node d{log, 'd', &a};
};

}  // namespace

TEST_F(Messengers, UnhandledMessagesGoUpWithinTheirFamily)
{
    PayloadMessage value;
    EXPECT_FALSE(c.DispatchMessage(value));
    EXPECT_EQ(TakeLog(), "cvbvav");
    OtherMessage other;
    EXPECT_FALSE(c.PassMessageUp(other));
    EXPECT_EQ(TakeLog(), "boao");
    b.handles = true;
    CCommandMessage command(1);
    EXPECT_TRUE(c.DispatchMessage(command));
    EXPECT_EQ(TakeLog(), "ccbc");
}

TEST_F(Messengers, TheTargetMovesThroughTheTree)
{
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &process);
    EXPECT_TRUE(c.BecomeTarget(false));
    EXPECT_TRUE(c.BecomeTarget(false)) << "again, without hooks";
    EXPECT_EQ(TakeLog(), "c+");
    EXPECT_TRUE(c.IsTarget() && b.IsInTargetChain() && !b.IsTarget());
    EXPECT_TRUE(d.MakeTarget(false));
    EXPECT_EQ(TakeLog(), "c-d+");
    EXPECT_FALSE(b.IsInTargetChain());
    EXPECT_EQ(a.GetTarget(), &d);
    EXPECT_TRUE(a.BecomeTarget(false));
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &a);
    EXPECT_FALSE(d.IsInTargetChain());
}

TEST_F(Messengers, ARefusalHoldsUnlessForced)
{
    c.BecomeTarget(false);
    b.mayResign = false;
    EXPECT_FALSE(d.BecomeTarget(false));
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &c);
    EXPECT_TRUE(d.BecomeTarget(true));
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &d);
}

TEST_F(Messengers, DisablingHandsTheTargetUp)
{
    c.BecomeTarget(false);
    b.SetTargetActive(false);
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &c) << "only the target itself passes its role on";
    c.SetTargetEnabled(false);
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &a) << "b is inactive";
    a.SetTargetEnabled(false);
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &process);
}

TEST_F(Messengers, DestructionLeavesNoReference)
{
    {
        Node e(log, 'e', &d);
        e.BecomeTarget(false);
        EXPECT_EQ(d.GetSubTarget(), &e);
    }
    EXPECT_EQ(d.GetSubTarget(), nullptr);
    EXPECT_EQ(CMessenger::GetCurrentTarget(), &process);
}
