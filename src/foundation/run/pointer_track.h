#pragma once
// A drag, as far as the application object deals with it: it runs a loop for those that don't follow the
// window's messages by themselves.

#include "foundation/run/event_record.h"

namespace Velmar {

class CPointerTrack {
public:
    virtual CObjID GetButton() const = 0;  // the one whose release ends the drag
    virtual bool IsRunning() const = 0;
    virtual void Stop() = 0;
    // Positions are the screen's. Answers whether it changed anything.
    virtual bool Step(const CEventRecord& event) = 0;
    virtual bool WantsIdle() const = 0;
    virtual void Idle(double time) = 0;

protected:
    ~CPointerTrack() = default;
};

// Gives the drag what a pen has posted, up to the first record that changes something; the others are
// dropped. While no pen is down it gets the pointer's place instead.
bool FeedTrack(CPointerTrack& track, const CEventRecord& pointer);

}  // namespace Velmar
