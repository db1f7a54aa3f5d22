#include "foundation/run/idler.h"

#include "foundation/error/reporter.h"

namespace Velmar {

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
        Insert(beforeEquals);
        Started();
    } else {
        Unlink();
        Stopped();
    }
}

bool CIdler::RunNext()
{
    if (auto* task = First()) {
        task->Insert(false);
        const CCursor place(task);
        ReportExceptions([&] {
            const bool goesOn = task->Run();
            if (!goesOn && place.Get() == task)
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
    const CCursor place(this);
    while (place.Get() == this) {
        if (!Run() && place.Get() == this)
            SetRunning(false);
    }
}

}  // namespace Velmar
