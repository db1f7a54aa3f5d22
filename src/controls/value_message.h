#pragma once
// How controls report a change of their value: a message that goes up the supervisors, where a dialog or a
// compound control handles it. It carries the value now, before this change, and when the gesture began.

#include "foundation/run/message.h"

#include <cstdint>

namespace Velmar {

struct CNumber {
    double value = 0;

    friend bool operator==(const CNumber&, const CNumber&) = default;
};

enum EButtonValue : uint32_t { kOff = 0, kOn = 1, kNeutral = 2 };

template <class Value>
class CValMsg : public CValueMessage {
public:
    CValMsg(CMessenger* sender, CObjID what, uint32_t kind, Value value, Value previous, Value start)
        : CValMsg(sender, 0, GetTimeSeconds(), what, kind, value, previous, start)
    {
    }
    // With the modifiers and the time of the event that changed the value.
    CValMsg(CMessenger* sender, uint32_t modifiers, double time, CObjID what, uint32_t kind, Value value,
            Value previous, Value start)
        : CValueMessage(sender, modifiers, time, what, kind)
        , value(value)
        , previous(previous)
        , start(start)
    {
    }

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CValMsg>(*this); }

    Value value;
    Value previous;
    Value start;
};

}  // namespace Velmar
