#pragma once
// Pens: while one touches the screen, each of its samples is posted as an event with its pressure, so that
// the handlers of the mouse messages that the system makes of it, and the trackers, miss none.

#include "foundation/base/platform.h"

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
    explicit CPenInput(const PenRoutines& routines)
        : m_routines(routines)
    {
    }

    // The pen of this process.
    static CPenInput& Instance();

    // Sees every message of every window before anybody else does.
    void HandleMessage(UINT message, WPARAM wParam, LPARAM lParam);
    // The contact ends without the system's saying so.
    void Reset();

private:
    bool IsPen(UINT32 pointer) const;
    void Update(UINT32 pointer);
    void PostSamples(UINT32 pointer, const POINTER_PEN_INFO& newest);

    const PenRoutines& m_routines;
    bool m_isDown = false;
};

}  // namespace Velmar
