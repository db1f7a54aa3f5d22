#pragma once
// The host's record that the preview works on, and the memory that it needs there.

#include "host/records.h"

namespace Project {

// How many of the image's planes the preview shows.
int32_t PreviewPlaneCount(const FilterRecord& record);

// The bytes of the preview's own buffers.
int32_t PreviewMemoryNeed(const FilterRecord& record);

}  // namespace Project
