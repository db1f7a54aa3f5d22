#pragma once
// The pen over a window. While it touches the screen, each of its samples waits with its pressure in the
// queue of posted events, so that the handlers of the mouse messages that the system makes of the contact,
// and the trackers, miss none.

#include "foundation/run/event_record.h"

namespace Velmar {

// What the system knows of pens. Where it lacks a routine, a pen is a mouse.
struct PenRoutines {
    decltype(&::GetPointerType) getType;
    decltype(&::GetPointerPenInfo) getInfo;
    decltype(&::GetPointerPenInfoHistory) getHistory;  // the newest sample first

    static const PenRoutines& OfSystem();
    bool Exist() const { return getType && getInfo && getHistory; }
};

class CPenInput {
public:
    explicit CPenInput(const PenRoutines& routines = PenRoutines::OfSystem())
        : m_routines(routines)
    {
    }

    // Sees every message of the window before anybody else does.
    void Observe(const MSG& message);
    // The sample of the press that is being handled. False when the mouse did it.
    static bool TakePress(CEventRecord& event) { return IsPenPending() && TakeEvent(event); }
    // A drag with the pen has ended without the system's saying so.
    void Reset();

private:
    bool IsPen(UINT32 pointer) const;
    void Update(UINT32 pointer);
    void PostSamples(UINT32 pointer, const POINTER_PEN_INFO& newest);

    const PenRoutines& m_routines;
    bool m_isDown = false;
};

}  // namespace Velmar
