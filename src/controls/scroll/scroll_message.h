#pragma once

#include "foundation/math/geometry.h"
#include "foundation/run/message.h"

namespace Velmar {

// A scroll pane tells its supervisors that its content has moved, so that scroll bars can follow.
class CScrollMessage : public CMessage {
public:
    CScrollMessage(CMessenger* sender, CObjID what, const CPointD& delta, const CPointD& position,
                   const CPointD& range, const CPointD& visibleSize)
        : CMessage(sender, 0, GetTimeSeconds(), what)
        , delta(delta)
        , position(position)
        , range(range)
        , visibleSize(visibleSize)
    {
    }

    std::unique_ptr<CMessage> Clone() const override { return std::make_unique<CScrollMessage>(*this); }

    CPointD delta;
    CPointD position;
    CPointD range;  // of positions
    CPointD visibleSize;
};

}  // namespace Velmar
