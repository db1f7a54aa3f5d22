#pragma once
// The host's record that the preview works on: its areas and planes, and the memory that is needed there.

#include "host/records.h"

namespace Project {

// All that the rectangle covers when so many pixels become one.
Rect16 ReduceRect(const Rect16& rect, int32_t factor);
// By a width for each side.
Rect16 GrowRect(const Rect16& rect, const Rect16& margins);

// How many of the image's planes the preview shows.
int32_t PreviewPlaneCount(const FilterRecord& record);

// The bytes of the preview's own buffers.
int32_t PreviewMemoryNeed(const FilterRecord& record);

}  // namespace Project
