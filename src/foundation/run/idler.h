#pragma once
// Work that the message loop does in slices while no message waits: the tasks of the highest priority in
// turn.

#include "foundation/run/link.h"

#include <cstdint>

namespace Velmar {

class CIdler : public CLink<CIdler> {
public:
    explicit CIdler(int16_t priority = 0)
        : m_priority(priority)
    {
    }
    virtual ~CIdler() = default;

    int16_t GetPriority() const { return m_priority; }
    bool IsRunning() const { return IsLinked(); }

    // A new task goes behind those of its priority, or before them.
    void Start(bool beforeEquals = false);
    void SetRunning(bool running, bool beforeEquals = false);
    // Runs this task alone until it has finished or stops.
    void RunUntilDone();

    // Whether one waits for its next slice; those whose Run is still at work don't.
    static bool HasTasks() { return FindNext() != nullptr; }
    // Runs one slice of the first that waits and reports its exceptions. Answers whether tasks remain.
    static bool RunNext();

protected:
    // Does a slice of the work; false when all is done. The task may stop or delete itself.
    virtual bool Run() { return true; }
    virtual void Started() {}
    virtual void Stopped() {}

private:
    class CWork;

    static CIdler* FindNext();
    void Insert(bool beforeEquals);  // or moves it there

    int16_t m_priority;
    bool m_isAtWork = false;
};

}  // namespace Velmar
