#include "foundation/run/task.h"

#include "foundation/text/string.h"

#include <algorithm>

namespace Velmar {

namespace {

bool GetTextWithTitle(const CTask& task, const char* pattern, CString& text)
{
    CString title;
    if (!task.GetTitle(title))
        return false;
    title.Localize();
    text = CString(pattern);
    text.Localize();
    text.ReplaceArgument(0, title);
    return true;
}

}  // namespace

bool CTask::GetTitle(CString&) const
{
    return false;
}

bool CTask::GetUndoText(CString& text) const
{
    return GetTextWithTitle(*this, "$$$/Velmar/Tasks/UndoOp=Undo ^0", text);
}

bool CTask::GetRedoText(CString& text) const
{
    return GetTextWithTitle(*this, "$$$/Velmar/Tasks/RedoOp=Redo ^0", text);
}

void CTask::Undo()
{
    if (!IsDone())
        return;
    DoUndo();
    m_isDone = false;
}

void CTask::Redo()
{
    if (IsDone())
        return;
    DoRedo();
    m_isDone = true;
}

void CTask::Toggle()
{
    if (IsDone())
        Undo();
    else
        Redo();
}

CTaskStack::~CTaskStack()
{
    CTaskStack::ClearRedo();
    CTaskStack::ClearUndo();
}

bool CTaskStack::GetUndoTitle(CString& title) const
{
    if (!CanUndo())
        title = CString("$$$/Velmar/Tasks/CannotUndo=Cannot Undo");
    else if (!m_done.front()->GetUndoText(title))
        title = CString("$$$/Velmar/Tasks/Undo=Undo");
    title.Localize();
    return CanUndo();
}

bool CTaskStack::GetRedoTitle(CString& title) const
{
    if (!CanRedo())
        title = CString("$$$/Velmar/Tasks/CannotRedo=Cannot Redo");
    else if (!m_undone.front()->GetRedoText(title))
        title = CString("$$$/Velmar/Tasks/Redo=Redo");
    title.Localize();
    return CanRedo();
}

void CTaskStack::Push(std::unique_ptr<CTask> task)
{
    if (task) {
        if (!task->IsDone())
            task->Toggle();
        ClearRedo();
        m_done.push_front(std::move(task));
        m_lastWasUndo = false;
        m_done.front()->Pushed();
    }
    Trim();
}

void CTaskStack::Undo()
{
    if (!CanUndo())
        return;
    m_done.front()->Undo();
    m_undone.push_front(std::move(m_done.front()));
    m_done.pop_front();
    m_lastWasUndo = true;
    m_undone.front()->Undone();
}

void CTaskStack::Redo()
{
    if (!CanRedo())
        return;
    m_undone.front()->Redo();
    m_done.push_front(std::move(m_undone.front()));
    m_undone.pop_front();
    m_lastWasUndo = false;
    m_done.front()->Redone();
}

void CTaskStack::Toggle()
{
    if (!CanRedo())
        m_lastWasUndo = false;
    if (m_lastWasUndo)
        Redo();
    else
        Undo();
}

void CTaskStack::ClearAll()
{
    ClearRedo();
    ClearUndo();
}

void CTaskStack::ClearUndo()
{
    m_done.clear();
}
void CTaskStack::ClearRedo()
{
    m_undone.clear();
}

void CTaskStack::Trim()
{
    uint32_t limit;
    if (!GetDepthLimit(limit))
        return;
    while (m_done.size() + m_undone.size() > std::max(limit, 1u)) {
        auto& tasks = m_undone.empty() ? m_done : m_undone;
        tasks.pop_back();
    }
}

bool CTaskStack::GetDepthLimit(uint32_t& limit) const
{
    limit = 1;
    return true;
}

}  // namespace Velmar
