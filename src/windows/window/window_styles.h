#pragma once

#include "foundation/base/platform.h"

#include <cstdint>

namespace Velmar {

// How the system makes a window of a type, and which features it has then: the type leaves some of those that
// were asked for and insists on others.
struct WindowStyles {
    DWORD style;
    DWORD extendedStyle;
    uint32_t features;
};

WindowStyles GetWindowStyles(uint32_t type, uint32_t features);

// Who takes the tab key takes the target, and stands in its chain.
uint32_t WithImpliedFeatures(uint32_t features);

}  // namespace Velmar
