#pragma once
// What can be undone, and the stack that remembers it.

#include <cstdint>
#include <deque>
#include <memory>

namespace Velmar {

class CString;

class CTask {
public:
    explicit CTask(bool isDone = false)
        : m_isDone(isDone)
    {
    }
    CTask(const CTask&) = delete;
    CTask& operator=(const CTask&) = delete;
    virtual ~CTask() = default;

    virtual bool IsDone() const { return m_isDone; }
    virtual bool IsUndone() const { return !m_isDone; }

    // The operation's name for the menus; false when it has none.
    virtual bool GetTitle(CString& title) const;
    // "Undo" or "Redo" with the name, in the user's language; false without a name.
    virtual bool GetUndoText(CString& text) const;
    virtual bool GetRedoText(CString& text) const;

    // Run by the stack after the fact.
    virtual void Pushed() {}
    virtual void Undone() {}
    virtual void Redone() {}

    // Each does nothing when the task is in that state already.
    virtual void Undo();
    virtual void Redo();
    virtual void Toggle();

protected:
    virtual void DoUndo() = 0;
    virtual void DoRedo() = 0;

private:
    bool m_isDone;
};

class CTaskStack {
public:
    CTaskStack() = default;
    CTaskStack(const CTaskStack&) = delete;
    CTaskStack& operator=(const CTaskStack&) = delete;
    virtual ~CTaskStack();

    virtual bool CanUndo() const { return !m_done.empty(); }
    virtual bool CanRedo() const { return !m_undone.empty(); }
    size_t CountUndo() const { return m_done.size(); }
    size_t CountRedo() const { return m_undone.size(); }

    // The menu entries in the user's language, also when there is nothing to undo or redo. The answer is
    // whether there is.
    virtual bool GetUndoTitle(CString& title) const;
    virtual bool GetRedoTitle(CString& title) const;
    // Whether Toggle undoes: a toggle after an undo redoes it, one after anything else undoes.
    virtual bool ToggleWillUndo() const { return !CanRedo() || !m_lastWasUndo; }

    // Does the task unless it is done, and forgets what could be redone.
    virtual void Push(std::unique_ptr<CTask> task);
    virtual void Undo();
    virtual void Redo();
    virtual void Toggle();

    virtual void ClearAll();
    virtual void ClearUndo();
    virtual void ClearRedo();

    // Forgets the oldest tasks beyond the limit.
    virtual void Trim();
    // False when the stack has no limit.
    virtual bool GetDepthLimit(uint32_t& limit) const;

private:
    using Tasks = std::deque<std::unique_ptr<CTask>>;  // the latest first

    Tasks m_done;
    Tasks m_undone;
    bool m_lastWasUndo = false;
};

}  // namespace Velmar
