#pragma once
// Raw input as the framework keeps it: where, with which keys, when.

#include "foundation/ident/object_id.h"
#include "foundation/math/geometry.h"

namespace Velmar {

struct CEventRecord {
    CPointD position;  // in screen coordinates when it comes from a window message
    uint32_t modifiers = 0;
    double time = 0;
    float pressure = 1;  // of a pen
    uint32_t flag = 0;   // the pen's eraser

    static CEventRecord FromMessage(const MSG& message);
    // Where the pointer is now.
    static CEventRecord FromCursor(bool synchronous);

    bool SamePlace(const CEventRecord& other) const
    {
        return position == other.position && modifiers == other.modifiers;
    }
};

// A press, a release or a movement of the pointer.
struct CMouseEvent : CEventRecord {
    CObjID button;  // kMouseButton_Primary and its companions
    CObjID kind;    // kMessage_MouseDown, kMessage_MouseUp or kMessage_MouseMoved
    uint32_t clickCount = 0;

    CMouseEvent() = default;
    CMouseEvent(const CEventRecord& record, CObjID button, CObjID kind, uint32_t clickCount = 0);
    // Button and kind are 0 when it is no mouse message.
    explicit CMouseEvent(const MSG& message);

    void Set(const CEventRecord& record, CObjID button, CObjID kind);
    void Clear() { *this = {}; }

    friend bool operator==(const CMouseEvent& a, const CMouseEvent& b)
    {
        return a.button == b.button && a.kind == b.kind && a.SamePlace(b) && a.time == b.time;
    }
};

// The queue of records that window procedures post for the trackers, first in, first out.
void PostEvent(const CEventRecord& record);
// False, and the record unchanged, when the queue is empty.
bool TakeEvent(CEventRecord& record);
void ClearEvents();

// From the moment a pen touches down until the button is released, places come from the queue.
bool IsPenPending();
void SetPenPending(bool pending);

}  // namespace Velmar
