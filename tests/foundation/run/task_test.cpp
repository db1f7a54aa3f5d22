#include "foundation/run/task.h"

#include "foundation/text/string.h"

#include <gtest/gtest.h>
#include <string>

using namespace Velmar;

namespace {

// Writes its letter when it is done, and "-" with it when it is undone.
class LetterTask : public CTask {
public:
    LetterTask(std::string& log, char letter)
        : m_log(log)
        , m_letter(letter)
    {
    }

    bool GetTitle(CString& title) const override
    {
        title = CString(std::string(1, m_letter).c_str());
        return m_letter != '?';
    }

private:
    void DoUndo() override { m_log += {'-', m_letter}; }
    void DoRedo() override { m_log += m_letter; }

    std::string& m_log;
    char m_letter;
};

class DeepStack : public CTaskStack {
    bool GetDepthLimit(uint32_t& limit) const override
    {
        limit = 100;
        return true;
    }
};

class TaskStack : public testing::Test {
protected:
    void Push(CTaskStack& stack, char letter) { stack.Push(std::make_unique<LetterTask>(log, letter)); }

    std::string Titles()
    {
        CString undo, redo;
        deep.GetUndoTitle(undo);
        deep.GetRedoTitle(redo);
        std::string titles = undo.GetCString();
        titles += '|';
        return titles + redo.GetCString();
    }

    std::string log;
    DeepStack deep;
};

}  // namespace

TEST_F(TaskStack, UndoAndRedoNameTheirTasks)
{
    EXPECT_EQ(Titles(), "Cannot Undo|Cannot Redo");
    Push(deep, 'A');
    Push(deep, 'B');
    deep.Undo();
    EXPECT_EQ(log, "AB-B");
    EXPECT_EQ(Titles(), "Undo A|Redo B");
    Push(deep, '?');
    EXPECT_EQ(Titles(), "Undo|Cannot Redo");
}

TEST_F(TaskStack, ToggleGoesBackAndForth)
{
    Push(deep, 'A');
    EXPECT_TRUE(deep.ToggleWillUndo());
    deep.Toggle();
    EXPECT_FALSE(deep.ToggleWillUndo());
    deep.Toggle();
    EXPECT_EQ(log, "A-AA");
}

TEST_F(TaskStack, KeepsOneTaskWithoutALimitOfItsOwn)
{
    CTaskStack shallow;
    Push(shallow, 'A');
    Push(shallow, 'B');
    shallow.Undo();
    shallow.Undo();
    shallow.Redo();
    shallow.Redo();
    EXPECT_EQ(log, "AB-BB");
    EXPECT_EQ(shallow.CountUndo(), 1u);
}
