#include "foundation/run/pointer_track.h"

namespace Velmar {

bool FeedTrack(CPointerTrack& track, const CEventRecord& pointer)
{
    if (!IsPenPending())
        return track.Step(pointer);
    bool changed = false;
    for (CEventRecord event; TakeEvent(event);)
        changed = changed || track.Step(event);
    return changed;
}

}  // namespace Velmar
