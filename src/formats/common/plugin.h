#pragma once

#include "host/frame/description.h"
#include "host/frame/format.h"

namespace Project {

// The plug-in class of a format. Each document that the host works on has an object of its own, and so has
// globals of its own.
template <const auto& kDescription>
class PDescribedFormat : public PDescribedPlugin<PFormat, kDescription> {
public:
    void CallMain(int16_t selector, FormatRecord* record, intptr_t*, ResultCode* result) override
    {
        *result = this->CallMainWith(m_globals, selector, record);
    }

private:
    typename PDescribedFormat::Globals m_globals;
};

}  // namespace Project
