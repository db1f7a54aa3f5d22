#pragma once

#include <cstdint>

namespace Velmar {

// The values that layout texts give as "control_size".
enum ControlSize : uint32_t { kControlSize_Normal = 0, kControlSize_Small = 1, kControlSize_Large = 2 };

}  // namespace Velmar
