#include "foundation/run/idler.h"

#include "foundation/error/reporter.h"

namespace Velmar {

// While it exists, the task is passed over: an alert that the task shows does idle work, too.
class CIdler::CWork {
public:
    explicit CWork(CIdler& task)
        : m_task(task)
        , m_place(&task)
    {
        m_task.m_isAtWork = true;
    }
    ~CWork()
    {
        if (IsTaskRunning())
            m_task.m_isAtWork = false;
    }
    // False when the task has stopped or deleted itself.
    bool IsTaskRunning() const { return m_place.Get() == &m_task; }

private:
    CIdler& m_task;
    const CCursor m_place;
};

CIdler* CIdler::FindNext()
{
    auto* task = First();
    while (task && task->m_isAtWork)
        task = Next(task);
    return task;
}

void CIdler::Insert(bool beforeEquals)
{
    auto* next = First();
    while (next && (next->m_priority > m_priority || (next->m_priority == m_priority && !beforeEquals)))
        next = Next(next);
    LinkBefore(next);
}

void CIdler::Start(bool beforeEquals)
{
    SetRunning(true, beforeEquals);
}

void CIdler::SetRunning(bool running, bool beforeEquals)
{
    if (running == IsRunning())
        return;
    if (running) {
        m_isAtWork = false;
        Insert(beforeEquals);
        Started();
    } else {
        Unlink();
        Stopped();
    }
}

bool CIdler::RunNext()
{
    if (auto* task = FindNext()) {
        task->Insert(false);
        const CWork work(*task);
        ReportExceptions([&] {
            const bool goesOn = task->Run();
            if (!goesOn && work.IsTaskRunning())
                task->SetRunning(false);
        });
    }
    return HasTasks();
}

void CIdler::RunUntilDone()
{
    if (!IsRunning())
        return;
    Insert(false);
    const CWork work(*this);
    while (work.IsTaskRunning()) {
        if (!Run() && work.IsTaskRunning())
            SetRunning(false);
    }
}

}  // namespace Velmar
