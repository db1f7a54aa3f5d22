#pragma once

#include "foundation/base/platform.h"

namespace Velmar {

// While one of these exists, the system's calls on this thread follow the module's own manifest, not the
// host's: windows and controls are made with the common controls that the module asks for.
class CActivationContext {
public:
    CActivationContext();
    ~CActivationContext();
    CActivationContext(const CActivationContext&) = delete;
    CActivationContext& operator=(const CActivationContext&) = delete;

private:
    ULONG_PTR m_cookie = 0;
    bool m_isActive;
};

}  // namespace Velmar
