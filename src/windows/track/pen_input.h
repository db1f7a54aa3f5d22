#pragma once
// The pen over a window. The system reports it in pointer messages, with its pressure and every place that it
// has passed since the last one, and makes mouse messages of the same contact. Each sample waits in the queue
// of posted events (see run/event_record.h) for the button handler or the tracker that the contact starts.

#include "foundation/base/platform.h"
#include "foundation/run/event_record.h"

namespace Velmar {

class CPenInput {
public:
    // Sees every message of the window before the window does.
    void Observe(const MSG& message);

    // From the touch until the mouse message of the lift has been handled.
    bool IsInContact() const { return m_phase != Phase::Idle; }
    // The sample that belongs to a press which is being handled. False when the pen has none: the mouse did
    // it.
    static bool TakePress(CEventRecord& event);
    // A drag with the pen has ended.
    void Reset();

    // Handles the pointer messages that wait, ahead of all others.
    static void PumpMessages();

private:
    enum class Phase { Idle, Down, Lifted };

    void QueueSamples(uint32_t pointer);

    Phase m_phase = Phase::Idle;
    uint32_t m_pointer = 0;
    double m_contactTime = -1;
    CPointI m_position = {};
};

}  // namespace Velmar
