#pragma once

#include "foundation/run/task.h"

namespace Project {

// The undo stack of a plug-in's dialog. It remembers more than the framework's own, which keeps one task.
class PTaskStack : public Velmar::CTaskStack {
public:
    bool GetDepthLimit(uint32_t& limit) const override
    {
        limit = 100;
        return true;
    }
};

}  // namespace Project
